/*
 * Fills the button from the entry of the view on show and decides which other views its list
 * offers. ShowCurrent asks IsOffered about the other entries, so preferences and session state
 * count as they are at that call.
 */
#include "browser/DisplayModeList.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "shell/SessionState.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(DisplayModeList, FIELD(displayModeImage_).Required(), FIELD(displayModeText_).Required(),
          FIELD(list_).Required(), FIELD(entries_).Required(), METHOD(ToggleList))

bool DisplayModeList::IsOffered(ModelsViewType view) {
  if (view == ModelsViewType::Guides && !PreferenceManager::Instance().GuidesSupport()) return false;
  return !IsSingleUserView(view) || !SessionState::Instance().IsInSession();
}

void DisplayModeList::ShowCurrent(ModelsViewType view) {
  // The view's number is the index, so entries_ must keep the enum's order; at() throws if the
  // scene has too few.
  const engine::SceneObject& current = *entries_.at(static_cast<size_t>(view));
  displayModeImage_->SetSprite(current.FindChild("Icon")->Get<engine::UiImage>()->Sprite());
  displayModeText_->SetText(current.FindChild("Text")->Get<engine::UiText>()->Text());
  for (size_t i = 0; i < entries_.size(); ++i) {
    const auto entry = static_cast<ModelsViewType>(i);
    entries_[i]->SetActive(entry != view && IsOffered(entry));
  }
  list_->SetActive(false);
}

}  // namespace brindlow
