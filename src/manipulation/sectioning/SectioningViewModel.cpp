/*
 * Turns the buttons of the sectioning panel into mode and size events, and closes the panel when
 * the menu enters a mode that doesn't offer it. Initialise ends with Close, so the panel starts
 * hidden with no mode chosen. The mode buttons and Close share ChangeMode, which sets the sphere
 * controls before it informs the listeners.
 */
#include "manipulation/sectioning/SectioningViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

COMPONENT(SectioningViewModel, BASE(BasePanelBehaviour), FIELD(sphereControls_).Required(), METHOD(Show), METHOD(Close),
          METHOD(HandHeldPlane), METHOD(HandHeldSphere), METHOD(EnlargeSphere), METHOD(ReduceSphere))

void SectioningViewModel::Initialise() {
  Instance = this;
  InitialisePanel();
  constexpr engine::Vec3 kBelowItsMenuRow(0.5f, -0.2f, 1.2f);  // which would hide so low a panel
  SetOpeningPlace(*this, kBelowItsMenuRow);
  InteractionMenuManager::Instance->MenuModeChanged.Add(this, &SectioningViewModel::OnMenuModeChanged);
  Close();
}

void SectioningViewModel::OnMenuModeChanged(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  if (IsAvailable() && mode != SingleUserVisualisation && mode != SingleUserExperience && mode != MultiUserHost)
    Close();
}

void SectioningViewModel::Show() {
  SetPanelIsAvailable(true);
  ShowPanel();
}

void SectioningViewModel::Close() {
  ChangeMode(SectionMode::None);
  // The base class must be named here: ClosePanel is overridden to call Close, so a plain call
  // would recurse without end.
  BasePanelBehaviour::ClosePanel();
}

void SectioningViewModel::ChangeMode(SectionMode mode) {
  auto* controls = sphereControls_->Get<engine::CanvasGroup>();
  controls->SetInteractable(mode == SectionMode::HandHeldSphere);
  OnChangeMode(mode);
}

}  // namespace brindlow
