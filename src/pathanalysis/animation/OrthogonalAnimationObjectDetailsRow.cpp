/*
 * Binds a list row to one animation and turns its presses into calls to
 * OrthogonalAnimationManager. The row type given to Initialise decides whether the delete button
 * shows, whether the row reacts at all, and whether a press picks the animation for playback or
 * reopens its set-up.
 */
#include "pathanalysis/animation/OrthogonalAnimationObjectDetailsRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"

namespace brindlow {

using enum OrthogonalAnimationDisplayRowType;

COMPONENT(OrthogonalAnimationObjectDetailsRow, FIELD(componentThumbnail_).Required(),
          FIELD(componentNameText_).Required(), FIELD(rowButton_).Required(), FIELD(deleteButton_).Required(),
          FIELD(defaultThumbnail_), METHOD(RowPressed), METHOD(DeleteComponentButtonPressed))

void OrthogonalAnimationObjectDetailsRow::Initialise(OrthogonalAnimationComponent& component,
                                                     OrthogonalAnimationDisplayRowType type) {
  const auto thumbnail = component.LinkedComponentThumbnail();
  componentThumbnail_->SetSprite(thumbnail ? thumbnail : defaultThumbnail_);
  componentNameText_->SetText(component.LinkedComponentName());
  linkedComponent_ = &component;
  type_ = type;
  deleteButton_->SetActive(type == EditRow);
  rowButton_->SetInteractable(type != ViewOnlyRow);
}

void OrthogonalAnimationObjectDetailsRow::RowPressed() {
  // Empty until Initialise has run.
  if (!linkedComponent_) return;
  OrthogonalAnimationManager& manager = *OrthogonalAnimationManager::Instance;
  if (type_ == AnimationControlRow) {
    manager.ComponentToAnimateSelected(linkedComponent_);
  } else if (type_ == EditRow) {
    // Editing takes the same entry as picking the component in the layout, so the manager decides
    // what becomes current. SetStartPosition follows only if something did, because the set-up
    // page dereferences the current component as soon as that state arrives.
    manager.ComponentPartSelected(*linkedComponent_->LinkedComponent());
    if (manager.CurrentComponent()) manager.SetCurrentState(OrthogAnimState::SetStartPosition);
  }
}

void OrthogonalAnimationObjectDetailsRow::DeleteComponentButtonPressed() {
  OrthogonalAnimationManager::Instance->DestroyComponent(linkedComponent_);
}

}  // namespace brindlow
