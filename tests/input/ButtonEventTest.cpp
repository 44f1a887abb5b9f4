/*
 * Checks that a tool which has taken over a button can give it back from inside its own press.
 */
#include "input/gestures/ButtonEvent.h"

#include <gtest/gtest.h>

namespace brindlow {
namespace {

struct OnePressTool : engine::Object {
  void Pressed() { button->Restore(this, &OnePressTool::Pressed); }
  ButtonEvent* button = nullptr;
};

TEST(ButtonEventTest, AToolMayGiveItsButtonBackInsideThePress) {
  ButtonEvent button;
  engine::Object listener;
  std::string calls;
  OnePressTool tool;
  tool.button = &button;
  button.Add(&listener, [&] { calls += "before "; });
  button.Replace(&tool, &OnePressTool::Pressed);
  button.Add(&listener, [&] { calls += "meanwhile "; });
  button();
  // The restored listener is first heard on the next press, after the one that was added
  // meanwhile.
  EXPECT_EQ(std::exchange(calls, {}), "meanwhile ");
  button();
  EXPECT_EQ(calls, "meanwhile before ");
}

}  // namespace
}  // namespace brindlow
