/*
 * Adapts the menu and the manipulation box once, at start, to the type of the loaded experience. A
 * design review gets its own texts and a box that moves the whole root, and a routine turns the
 * box on after loading. Any other type is treated as a factory layout, where the box works on
 * components and isn't turned on from here.
 */
#include "layout/editing/menu/InteractionMenuDesignReviewManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layout/editing/menu/MenuRowLayoutManipulate.h"
#include "layoutmodel/LayoutState.h"
#include "manipulation/box/ManipulationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/menu/QuickSelectableHandler.h"
#include "ui/menu/ShowOnHoverBehaviour.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

using BoxMode = ManipulationManager::ManipulationBoxMode;

// The title and the hover behaviour are not required, which is why the code tests them before use.
FIELDS(UIReplacementStruct, FIELD(InteractionMenuSelectable), FIELD(TooltipName), FIELD(TooltipDescription),
       FIELD(SelectableName))
COMPONENT(InteractionMenuDesignReviewManager, FIELD(menuRowLayoutManageQuickSelectable_).Required(),
          FIELD(replacementStructs_), FIELD(checklistTitle_), FIELD(manipulationBoxToggle_).Required(),
          FIELD(manipulationBoxHoverBehaviour_))

void InteractionMenuDesignReviewManager::OnStart() {
  // Without an experience, the menu keeps its default texts and the box its mode.
  if (!ExperienceData::Experience) return;
  if (ExperienceData::Experience->Type == "DesignReview")
    SetUpDesignReview();
  else
    SetUpFactoryLayout();
}

void InteractionMenuDesignReviewManager::SetUpDesignReview() {
  menuRowLayoutManageQuickSelectable_->SetDefaultName("Design Review");
  for (const UIReplacementStruct& texts : replacementStructs_)
    if (texts.InteractionMenuSelectable)
      texts.InteractionMenuSelectable->SetTextElements(texts.TooltipName, texts.TooltipDescription,
                                                       texts.SelectableName);
  if (checklistTitle_) checklistTitle_->SetText("Design Review - Checklists");
  ManipulationManager::Instance->ChangeManipulationBoxMode(BoxMode::RootManipulation, false);
  // Keeps the menu row in step with the box mode set just before.
  MenuRowLayoutManipulate::Instance->ShowRootManipulationChosen();
  StartRoutine(ShowBoxWhenLoaded());
}

void InteractionMenuDesignReviewManager::SetUpFactoryLayout() {
  menuRowLayoutManageQuickSelectable_->SetDefaultName("Factory Layout");
  ManipulationManager::Instance->ChangeManipulationBoxMode(BoxMode::ComponentManipulation, false);
  if (manipulationBoxHoverBehaviour_) Owner().World().Destroy(manipulationBoxHoverBehaviour_.Get());
}

engine::Routine InteractionMenuDesignReviewManager::ShowBoxWhenLoaded() {
  constexpr double kSettleSeconds = 0.5;
  // The layout loads over many frames, so this waits without blocking. If loading ends at 4 s, the
  // conditions below are tested at 4.5 s, and a tool chosen in between still counts.
  co_await engine::Until([] { return LayoutState::Instance().IsLoaded(); });
  co_await engine::Seconds(kSettleSeconds);
  const bool isToolChosen = LayoutState::Instance().Interaction() != InteractionMode::None;  // by a quicker user
  // The box stays off if a tool is in use, if its toggle is inactive, or if the user follows
  // someone else's session.
  if (!isToolChosen && manipulationBoxToggle_->Owner().IsActive() && !SessionState::Instance().IsFollower())
    manipulationBoxToggle_->SetToggleState(true, false);
}

}  // namespace brindlow
