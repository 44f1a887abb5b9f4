#include "guides/author/menu/AuthorMenu.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(AuthorMenu, BASE(HandheldMenu), FIELD(keyboardAnchor_).Required())

void AuthorMenu::OnWake() {
  Instance = this;
  for (auto* field : Owner().GetAllBelow<InputFieldSelectBehaviour>(Reach::InactiveToo))
    field->SetAnchorOverride(keyboardAnchor_);
}

void AuthorMenu::OnStart() {
  SetScale(GuidesSettings::Instance->UIScale());
  SetMenuActive(false);
}

void AuthorMenu::SetScale(float scale) {
  Owner().SetLocalScale(Vec3(scale / 1000));
}

void AuthorMenu::StartGuide() {
  MediaPanel::Instance->Initialise();
  SetMenuActive(GuidesManager::Instance->IsAuthorMode());
}

}  // namespace brindlow
