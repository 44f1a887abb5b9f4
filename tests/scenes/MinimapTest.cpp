/*
 * Tests the minimap by running the whole program with a known hall and checking the map camera,
 * the icons and the number of times the map is drawn. Pins made from a template get icons on the
 * panel, and arrows once they lie outside the view. The tests act through scripted clicks or
 * direct calls, let some frames pass, and then read the state. Making the map available has to
 * come before showing its panel, which is what Open does.
 */
#include "../support/WholeProgramTest.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiImage.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "scenes/minimap/MinimapElement.h"
#include "scenes/minimap/MinimapElementIndicator.h"
#include "scenes/minimap/MinimapManager.h"
#include "scenes/minimap/MinimapOutOfFrameIndicator.h"
#include "scenes/minimap/MinimapPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "web/ExperienceLoading.h"

using namespace brindlow;
using namespace engine;

namespace {

class MinimapTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    ApplicationManager::Instance().SetTransitionMode(false);
    program.OpenModel("Production hall");
    SceneObject& holder = *World::Get().FindObject("ModelHolder");
    // Only x and z are cleared, so that the positions in the tests count from the hall's origin;
    // the height stays as loaded.
    holder.SetPosition({0, holder.Position().y, 0});
    // Added after the model is open, so earlier draws are not counted.
    Map().OnAfterMinimapRender.Add(nullptr, [this] { ++renders; });
  }

  static MinimapManager& Map() { return *MinimapManager::Instance; }
  static MinimapPanel& Panel() { return *Map().MinimapPanel(); }
  static Vec3 CameraPlace() { return Map().MinimapCamera().Owner().Position(); }
  void Open() {
    Map().SetMinimapAvailability(true);
    Panel().ShowPanel();
    driver.RunFrames(5);
  }
  MinimapElement& AddPin(Vec3 position) {
    SceneObject* pin = Template::Get("MinimapPin")->Make();
    pin->SetPosition(position);
    // The frames give the panel time to make the icon, which callers ask for right after this.
    driver.RunFrames(2);
    return *pin->Get<MinimapElement>();
  }

  int renders = 0;
};

TEST_F(MinimapTest, IsDrawnOnlyWhileItIsAvailableAndShown) {
  // Neither request may draw: at the first the map is not available, at the second its panel is
  // not shown.
  Map().UpdateMapRender();
  Map().SetMinimapAvailability(true);
  Map().UpdateMapRender();
  driver.RunFrames(5);
  EXPECT_EQ(renders, 0);

  Open();
  // Still one draw after 30 more frames, so the map is drawn on request and not in every frame.
  driver.RunFrames(30);
  EXPECT_EQ(renders, 1);
  Map().UpdateMapRenderAfterTime(1);
  // The delay is 1 s: nothing may happen by 0.9 s, and the draw must be there by 1.1 s.
  driver.Wait(0.9f);
  EXPECT_EQ(renders, 1);
  driver.Wait(0.2f);
  EXPECT_EQ(renders, 2);

  Map().SetMinimapAvailability(false);
  EXPECT_FALSE(driver.IsShown("MinimapPanel"));
}

TEST_F(MinimapTest, PansZoomsCutsAndFollowsTheUser) {
  Open();
  AddPin({8, 0, 4});
  AddPin({-60, 0, 5});
  program.Play("look at MinimapPanel\npicture minimap\nclick PanUp");
  EXPECT_EQ(CameraPlace().z, 5);
  // Three steps reach the closest zoom, which the disabled button shows; the reset returns to 20.
  program.Play("click ZoomIn\nclick ZoomIn\nclick ZoomIn\nexpect disabled ZoomIn\nclick ZoomReset");
  EXPECT_EQ(Map().CameraOrthoSize(), 20);

  const int before = renders;
  program.Play("slide CutHeight/Slider to 0.5\npicture cut-above-the-roof");
  EXPECT_NEAR(Map().MinimapCamera().NearDistance(), 15, 0.5);
  EXPECT_EQ(renders, before + 1) << "once, on release";

  driver.StandAt({21, 0, 0});
  driver.RunFrames(3);
  EXPECT_EQ(CameraPlace().x, 0) << "panned by hand";
  // The user goes back to the origin before ToUser is clicked, so that the next walk tests
  // following from a known start.
  driver.StandAt({0, 0, 0});
  program.Play("look at MinimapPanel\nclick ToUser\nclick LayersTab\nexpect no ShowUsers\npicture layers");
  driver.StandAt({21, 0, 0});
  driver.RunFrames(3);
  // At an ortho size of 20 the view ends 20 from its centre, so a user at 21 has left it. The map
  // moves on by a full view of 40 instead of centring on the user.
  EXPECT_NEAR(CameraPlace().x, 40, 0.3);

  Map().SetLayoutsSceneryRootSize(*AssemblyManager::Instance().RootNode());
  // Half the hall's length, 18, plus a margin of 2. Fitting the map again also ends the shift to
  // 40.
  EXPECT_NEAR(Map().CameraOrthoSize(), 18 + 2, 1) << "the hall is 36 m long";
  EXPECT_EQ(CameraPlace().x, 0);
}

TEST_F(MinimapTest, ShowsALayoutOnTheTableTopAsAtFullSize) {
  Open();
  program.Play("look at MinimapPanel\nclick PanUp");
  MinimapElement& pin = AddPin({8, 0, 4});
  driver.RunFrames(1);
  const SceneObject& icon = Panel().IndicatorOf(pin)->Owner();
  const Vec3 place = icon.LocalPosition();

  ExperienceState::Instance().SetIsTableTop(true);
  // The table top shows the layout at a tenth of its size, 0.8 above the ground: (8, 0, 4) becomes
  // (0.8, 0.8, 0.4). The icon must stay where it was, as the same place in the layout is meant.
  pin.Owner().SetPosition({0.8f, 0.8f, 0.4f});
  driver.RunFrames(1);
  EXPECT_LT(glm::distance(icon.LocalPosition(), place), 0.1f);
  // The camera's height minus its near distance is the height of the cut. At a tenth, 5 m become
  // 0.5 above the table's 0.8.
  EXPECT_NEAR(CameraPlace().y - Map().MinimapCamera().NearDistance(), 0.8f + 0.5f, 1e-3) << "cut 5 m above its floor";
  program.Play("click ZoomIn\nclick ZoomReset");
  // The zoom is still given in full-size metres, so the reset yields 20 and not 2.
  EXPECT_NEAR(Map().CameraOrthoSize(), 20, 1e-3);

  ExperienceState::Instance().SetIsTableTop(false);
  // The pan made before the switch survives the way there and back.
  EXPECT_NEAR(CameraPlace().z, 5, 1e-3);

  ExperienceData::HonourHeightOffset = true;  // people stand 3 m above the lowest point
  Map().SetLayoutsSceneryRootSize(*AssemblyManager::Instance().RootNode(), {0, 3, 0});
  ExperienceState::Instance().SetIsTableTop(true);
  // The offset of 3 m shrinks to 0.3 as well, which gives 1.6 in all.
  EXPECT_NEAR(CameraPlace().y - Map().MinimapCamera().NearDistance(), 0.8f + 0.3f + 0.5f, 1e-3);
  ExperienceState::Instance().SetIsTableTop(false);
  // The flag is static and would reach later tests. A failed EXPECT does not leave the function,
  // so this line still runs.
  ExperienceData::HonourHeightOffset = false;
}

TEST_F(MinimapTest, ArrowsPointToWhatIsOffTheMap) {
  Open();
  // Past the view's edge at 20, but by so little that the icon needs no arrow yet.
  MinimapElement& pin = AddPin({20.5f, 0, 0});
  const MinimapElementIndicator& icon = *Panel().IndicatorOf(pin);
  EXPECT_FALSE(icon.OutOfFrameIndicator()) << "still within the margin";

  // Angles run anticlockwise from up: left is 90, down 180, right 270. Each axis only counts as
  // inside or outside, so (30, 0, -90) gives the plain diagonal 225 despite its steeper slope, and
  // (3, 0, 40), whose x is within the view, gives 0.
  const std::pair<Vec3, float> directions[] = {
      {{25, 0, 0}, 270}, {{0, 0, -30}, 180}, {{-30, 0, 30}, 45}, {{30, 0, -90}, 225}, {{3, 0, 40}, 0}};
  for (const auto& [position, degrees] : directions) {
    pin.Owner().SetPosition(position);
    driver.RunFrames(1);
    const SceneObject& arrow = icon.OutOfFrameIndicator()->Owner();
    EXPECT_NEAR(arrow.LocalAngles().z, degrees, 0.1);
    EXPECT_TRUE(arrow.IsActive());
  }

  // A Ref turns false once its object is destroyed, which lets the last check ask about an arrow
  // that no longer exists.
  const Ref<SceneObject> arrow = &icon.OutOfFrameIndicator()->Owner();
  pin.Owner().SetActive(false);
  EXPECT_FALSE(arrow->IsActive());
  World::Get().Destroy(&pin.Owner());
  driver.RunFrames(2);
  EXPECT_FALSE(arrow);
}

TEST_F(MinimapTest, IconsKeepTheirOwnColourAndCanBeSelected) {
  Open();
  MinimapElement &first = AddPin({10, 0, 10}), &second = AddPin({-10, 0, 10});
  // Read before the first pin is coloured, so a change that leaked into the shared graphic would
  // show in the second icon.
  const Color shared = second.Graphic().Color;
  first.SetElementColor({0, 1, 0, 1});
  second.SetElementTooltip("Pin", "Placed by you");
  EXPECT_EQ(Panel().IndicatorOf(first)->Color(), (Color{0, 1, 0, 1}));
  EXPECT_EQ(Panel().IndicatorOf(second)->Color(), shared);

  bool isSelected = false;
  first.SetOnSelectedAction([&] { isSelected = true; });
  // Icons come from one template; a name of its own lets the driver click exactly this one.
  Panel().IndicatorOf(first)->Owner().SetName("First pin");
  driver.Click("First pin");
  EXPECT_TRUE(isSelected);
}

}  // namespace
