/*
 * Checks that two ToolScopes can lie over each other on one trigger, and that nothing of them
 * remains once both have ended.
 */
#include "ui/ToolScope.h"

#include "../input/Rig.h"
#include "input/locomotion/NavigationBehaviour.h"

namespace brindlow {
namespace {

using ToolScopeTest = RigTest;

TEST_F(ToolScopeTest, ScopesNestAndEndInAnyOrder) {
  GestureHandler& hand = *GestureManager::Instance->PrimaryControllerGestureHandler();
  NavigationBehaviour& navigation = *NavigationBehaviour::Instance;
  navigation.StartNavigation();
  const int handlers = hand.TriggerPressed.Count();
  std::string pressed;
  ToolScope outer;
  auto inner = std::make_unique<ToolScope>();
  outer.TakeOver(hand, &GestureHandler::TriggerPressed, [&] { pressed += "outer "; });
  outer.StopWalking();
  hand.TriggerPressed();
  inner->TakeOver(hand, &GestureHandler::TriggerPressed, [&] { pressed += "inner "; });
  inner->StopWalking();
  hand.TriggerPressed();
  // The outer scope ends beneath the inner one. The inner handler must stay in force, and walking
  // stays stopped until the last scope goes, here by setting inner to null.
  outer.End();
  hand.TriggerPressed();
  EXPECT_EQ(pressed, "outer inner inner ");
  EXPECT_FALSE(navigation.IsNavigationActive());
  inner = nullptr;
  EXPECT_TRUE(navigation.IsNavigationActive());
  EXPECT_EQ(hand.TriggerPressed.Count(), handlers);
}

}  // namespace
}  // namespace brindlow
