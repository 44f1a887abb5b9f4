/*
 * Ties a scene object to its minimap icon: it holds the look and tooltip, and reports its start,
 * changes, activity and destruction to the minimap manager. Setters store the new value and then
 * call RefreshIndicator, which does nothing until OnStart has run. Values set before that stay in
 * the element, where the icon reads them when it is initialised.
 */
#include "scenes/minimap/MinimapElement.h"

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/scene/Assets.h"
#include "scenes/minimap/MinimapManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(MinimapElement, FIELD(type_), FIELD(graphic_), FIELD(matchRotation_), FIELD(trackOutOfFrame_),
          FIELD(tooltipName_), FIELD(tooltipDescription_))

const MinimapIconLook& MinimapElement::Graphic() const {
  // The fallback is static because a reference to it is returned.
  static const MinimapIconLook kPlain;
  return graphic_ ? *graphic_ : kPlain;
}

void MinimapElement::SetElementColor(Color color) {
  MinimapIconLook look = Graphic();
  look.Color = color;
  SetGraphic(std::move(look));
}

void MinimapElement::SetSecondaryColor(Color color) {
  MinimapIconLook look = Graphic();
  look.SecondaryColor = color;
  SetGraphic(std::move(look));
}

void MinimapElement::SetIsHost(bool isHost) {
  // The manager keeps both user types in one list, so switching between them leaves a registered
  // element in the right place.
  type_ = isHost ? MinimapElementType::CollaborationHost : MinimapElementType::CollaborationUser;
  // The look starts again from the role's asset, so a colour from SetElementColor is lost here;
  // only the secondary colour is carried over.
  MinimapIconLook look = *Assets::Get<MinimapIndicatorGraphic>(isHost ? "CollaborationHost" : "CollaborationUser");
  look.SecondaryColor = Graphic().SecondaryColor;
  SetGraphic(std::move(look));
}

void MinimapElement::SetGraphic(MinimapIconLook look) {
  graphic_ = std::make_shared<MinimapIndicatorGraphic>(std::move(look));
  RefreshIndicator();
}

void MinimapElement::SetElementTooltip(std::string name, std::string description) {
  tooltipName_ = std::move(name);
  tooltipDescription_ = std::move(description);
  RefreshIndicator();
}

// Not before OnStart: an element that never wakes gets no OnDestroy either, and its icon would stay.
void MinimapElement::RefreshIndicator() {
  if (hasStarted_ && MinimapManager::Instance) MinimapManager::Instance->UpdateElementIndicator(*this);
}

void MinimapElement::OnIndicatorSelected() {
  Log::Warning("Minimap Element attached to {} selected", Owner().Name());
  // Calling a copy lets the action replace or clear onSelected_ without destroying the function
  // that is running.
  if (const auto action = onSelected_) action();
}

void MinimapElement::OnStart() {
  hasStarted_ = true;
  if (MinimapManager* minimap = MinimapManager::Instance) minimap->AddNewElement(*this);
}

void MinimapElement::OnEnable() {
  if (hasStarted_ && MinimapManager::Instance) MinimapManager::Instance->SetElementActiveState(*this, true);
}

void MinimapElement::OnDisable() {
  if (hasStarted_ && MinimapManager::Instance) MinimapManager::Instance->SetElementActiveState(*this, false);
}

void MinimapElement::OnDestroy() {
  if (hasStarted_ && MinimapManager::Instance) MinimapManager::Instance->RemoveElement(*this);
}

}  // namespace brindlow
