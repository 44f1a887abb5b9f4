/*
 * Reduces the viewer's input state to a map of named numbers, so that two moments can be compared
 * entry by entry. The constructor's snapshot is the yardstick: ExpectBack opens the model afresh,
 * takes a second snapshot and fails on the differences. Equal counts don't show that a button
 * still does its work, so real presses follow.
 */
#include "ViewerButtons.h"

#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "model/HiddenItem.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "Wayfinder.h"

void ViewerButtons::ExpectBack() {
  OpenGearDrive();
  // Differences are gathered before failing, so that one run names them together. A trigger with 2
  // listeners at first and 3 now gives "listeners of the right trigger: 3, at first 2".
  std::string differences;
  for (const auto& [what, value] : Describe())
    if (value != fresh_[what]) differences += fmt::format("\n  {}: {}, at first {}", what, value, fresh_[what]);
  if (!differences.empty()) driver_.Fail("the viewer is not as it was:" + differences);
  TryThem();
}

// Both snapshots are taken after these same steps, so a difference stems from what happened in
// between and not from another model or pose.
void ViewerButtons::OpenGearDrive() {
  Wayfinder(driver_).Open(Wayfinder::kGearDrive);
  program_.Play("stand at 0 0 0\nlook at 0 1.6 10\nrest left\nrest right\ninclude place-model");
}

// Expects that no part is hidden yet: otherwise the first wait would end at once, whatever the
// thumbstick did.
void ViewerButtons::TryThem() {
  const auto isAnyHidden = [] {
    const auto meshes = engine::World::Get().FindAll<brindlow::MeshVisibility>(engine::Reach::InactiveToo);
    return std::ranges::any_of(meshes, [](const auto* mesh) { return brindlow::HiddenItem::IsOn(mesh->Owner()); });
  };
  program_.Play("include close-menu\nlook at ModelHolder\npoint at Cover/MESH_Hood\ninclude click-left-stick 1");
  driver_.WaitFor("the left thumbstick to hide a part", isAnyHidden);
  program_.Play("press grip left");
  driver_.WaitFor("the left grip to show it", [&] { return !isAnyHidden(); });
  program_.Play("look at 0 1.6 10\ninclude toggle-menu\nwait for MeasureRow");
}

// The side is part of each key, so both hands fit into one map without overwriting each other.
static void DescribeHand(const brindlow::GestureHandler& hand, const std::string& side,
                         std::map<std::string, int>& state) {
  state["listeners of the " + side + " trigger"] = hand.TriggerPressed.Count();
  state["listeners of the " + side + " trigger's release"] = hand.TriggerReleased.Count();
  state["listeners of the " + side + " grip"] = hand.GripPressed.Count();
  state["listeners of the " + side + " grip's release"] = hand.GripReleased.Count();
  state["listeners of the " + side + " thumbstick's click"] = hand.TouchPressed.Count();
  state["listeners of the " + side + " thumbstick's click up"] = hand.TouchUpPressed.Count();
  state["listeners of the " + side + " thumbstick's click down"] = hand.TouchDownPressed.Count();
  state["listeners of the " + side + " menu button"] = hand.MenuPressed.Count();
  state["the " + side + " trigger is blocked"] = hand.BlockTrigger();
}

// Call it after OpenGearDrive: the managers' instances are used without a check, so they must
// exist by then.
ViewerButtons::State ViewerButtons::Describe() {
  using namespace brindlow;
  const GestureManager& gestures = *GestureManager::Instance;
  const ApplicationManager& hub = ApplicationManager::Instance();
  // For the two callbacks only their presence counts, as 1 or 0, not which function is set.
  State state{{"buttons count", gestures.IsActive()},
              {"gesture", static_cast<int>(gestures.CurrentGesture())},
              {"moving about is on", NavigationBehaviour::Instance->IsNavigationActive()},
              {"teleporting is allowed", NavigationBehaviour::Instance->TeleportIsAllowed()},
              {"the menu is taken over", static_cast<int>(InteractionMenuManager::Instance->MenuOverrideState())},
              {"a tool picks parts", static_cast<bool>(hub.OnSelectMeshNode)},
              {"a tool follows the ray", static_cast<bool>(hub.OnGazeEnterMeshNode)},
              {"leaving is asked about", hub.HasChooseModelCheck()},
              {"the trigger paints", hub.IsSwapMaterialMode()},
              {"the trigger shows data", hub.IsShowInfoMode()},
              {"the trigger hides", hub.IsSelectToHide()},
              {"in a panorama", hub.IsInPanoramic()}};
  DescribeHand(*gestures.PrimaryControllerGestureHandler(), "right", state);
  DescribeHand(*gestures.SecondaryControllerGestureHandler(), "left", state);
  return state;
}
