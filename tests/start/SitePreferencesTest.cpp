/*
 * Checks that the frame rate panel is still shown once a model is open, on a platform whose
 * FrameRate preference is set beforehand.
 */
#include "../support/WholeProgramTest.h"

#include "shell/ApplicationManager.h"

using namespace brindlow;

namespace {

class SiteWithFrameRateTest : public WholeProgramTest {
 protected:
  SiteWithFrameRateTest() { program.Platform().SetPreference("FrameRate", "true"); }
};

}  // namespace

TEST_F(SiteWithFrameRateTest, TheFrameRateStaysInTheViewer) {
  program.OpenModel("Gear drive GU 250");
  EXPECT_TRUE(ApplicationManager::Instance().CurrentBaseCADFile());
  EXPECT_TRUE(driver.IsShown("FrameRatePanel"));
}
