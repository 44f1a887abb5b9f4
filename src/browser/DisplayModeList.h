#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

enum class ModelsViewType { Models, Guides, Panoramic, Experiences };
ENUM_NAMES(ModelsViewType, Models, Guides, Panoramic, Experiences)

// Guides and panoramas, which a session can't open.
inline bool IsSingleUserView(ModelsViewType view) {
  return view == ModelsViewType::Guides || view == ModelsViewType::Panoramic;
}

// A button that names what the main browser lists, and opens a list of the other views.
class DisplayModeList : public engine::Component {
  RECORD(DisplayModeList);

 public:
  static bool IsOffered(ModelsViewType view);
  void ShowCurrent(ModelsViewType view);  // also closes the list
  void ToggleList() { list_->SetActive(!list_->IsActive()); }

 private:
  engine::Ref<engine::UiImage> displayModeImage_;
  engine::Ref<engine::UiText> displayModeText_;
  engine::Ref<engine::SceneObject> list_;
  std::vector<engine::Ref<engine::SceneObject>> entries_;  // by ModelsViewType, each with an "Icon" and a "Text"
};

}  // namespace brindlow
