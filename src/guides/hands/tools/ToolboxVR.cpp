/*
 * Equips a tool on request and takes it out of the hand when events call for it. Unloading a step
 * just stops the animations, while returning to the title or exiting empties the hand as well.
 * Opening the menu remembers the equipped tool for its closing.
 */
#include "guides/hands/tools/ToolboxVR.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "guides/hands/tools/Tool.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "manipulation/Pointer.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

COMPONENT(ToolboxVR, BASE(Toolbox))

void ToolboxVR::OnStart() {
  Toolbox::OnStart();
  toolSlot_ = Owner().World().Create("ToolSlot", &Pointer::Hand()->Owner());
  GuidesManager::Instance->OnReturnToTitle.Add(this, &ToolboxVR::PutEverythingAway);
  GuidesManager::Instance->OnExiting.Add(this, &ToolboxVR::PutEverythingAway);
  StepTracker::Instance->OnUnloadStep.Add(this, &ToolboxVR::CancelAnimations);
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &ToolboxVR::OnOverlayMenuActiveStateChanged);
}

// A tool that is still in the hand goes with the slot.
void ToolboxVR::OnDestroy() {
  if (toolSlot_) Owner().World().Destroy(toolSlot_);
}

void ToolboxVR::EquipTool(GuidesTool type) {
  Tool* tool = FindTool(type);
  if (!tool) return;
  tool->SetEquippedState(true);
  equippedTool_ = tool;
  EquipStateChanged();
}

// With an empty hand nothing is remembered, so closing the menu then equips nothing.
void ToolboxVR::OnOverlayMenuActiveStateChanged(bool isOpen) {
  if (isOpen && ToolEquipped()) {
    putAwayForMenu_ = EquippedTool()->ToolType();
    RemoveEquippedTool();
  } else if (!isOpen && putAwayForMenu_) {
    EquipTool(*std::exchange(putAwayForMenu_, std::nullopt));
  }
}

// Goes through all tools, since one that has left the hand may still be running its animation.
void ToolboxVR::CancelAnimations() {
  for (Tool* tool : tools_)
    if (tool) tool->CancelAnimation();
}

void ToolboxVR::PutEverythingAway() {
  // Forgotten first, or closing the menu later would bring the tool back.
  putAwayForMenu_.reset();
  CancelAnimations();
  RemoveEquippedTool();
}

}  // namespace brindlow
