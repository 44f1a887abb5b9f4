#pragma once

#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

struct ShrinkwrapInternalObject {
  RECORD(ShrinkwrapInternalObject, "InternalObject");
  std::string Parent, Name;
};

// The parts inside a model's outer shell.
struct ShrinkwrapInternals {
  RECORD(ShrinkwrapInternals);
  std::string RootName;
  std::vector<ShrinkwrapInternalObject> ArrayOfInternalObject;

  // Finds them below the object named RootName, which is `model` or below it. Entries without a match are ignored.
  void InitializeReferences(engine::SceneObject& model);
  void ToggleInternalObjectsVisibility(bool isVisible);

 private:
  std::vector<engine::Ref<engine::SceneObject>> found_;
};

// The content of "shrinkwrap.xml".
struct ShrinkwrapDefinition {
  RECORD(ShrinkwrapDefinition, "Shrinkwrap");
  brindlow::ShrinkwrapInternals ShrinkwrapInternals;

  void InitializeReferences(engine::SceneObject& model) { ShrinkwrapInternals.InitializeReferences(model); }
  void ToggleInternalObjectsVisibility();

 private:
  bool currentVisibility_ = true;
};

}  // namespace brindlow
