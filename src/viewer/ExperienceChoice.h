#pragma once

#include <memory>

#include "viewer/VRStart.h"

namespace brindlow {

// What the viewer opens for a model and the experience that was chosen with it, if any.
struct ExperienceChoice {
  VRStart::ViewType view = VRStart::ViewType::Visualization;
  std::shared_ptr<Experience> experience;  // a copy; for a guide, of the layout that it runs on
  bool isGuide = false;

  static ExperienceChoice For(const CADFile& file, const Experience* chosen);
  static bool IsShrinkwrap(const Experience& experience);
};

}  // namespace brindlow
