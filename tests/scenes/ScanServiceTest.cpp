/*
 * Tries out the rows and position markers of the scan service inside a running program with an
 * open layout. The objects are made straight from their templates and given callbacks that count
 * or record, and scripted pointing and clicking then shows which callbacks run.
 */
#include "../support/WholeProgramTest.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "scenes/scanservice/CintooNodeIdentifierRow.h"
#include "scenes/scanservice/CintooTagPropertyRow.h"
#include "scenes/scanservice/ScanVisitorIndicator.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"

using namespace brindlow;
using namespace engine;

namespace {

class ScanServiceTest : public WholeProgramTest {
 protected:
  // The log line has to appear before the waypoints panel is used, since the first test borrows
  // that panel's list.
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("include open-layout \"Safety review\"\nexpect log \"Obtained waypoints\"");
    program.Play("click \"AddComponentPanel > Minimise\"");
  }
};

TEST_F(ScanServiceTest, RowsReportTheirPressesAndALongTagScrollsUnderTheRay) {
  WaypointsPanel& panel = *WaypointsManager::Instance->WaypointsPanel();  // lends its list
  panel.ShowPanel();
  SceneObject* list = World::Get().FindObject("WaypointRow Gate")->Parent();
  auto& node = *Template::Get("ScanNodeRow")->Make(list)->Get<CintooNodeIdentifierRow>();
  auto& tag = *Template::Get("ScanTagRow")->Make(list)->Get<CintooTagPropertyRow>();

  std::vector<std::string> calls;
  node.SetIdentifierRow(
      "Zone A", [&] { calls.push_back("row"); }, [&](bool isOn) { calls.push_back(isOn ? "on" : "off"); });
  program.Play("click \"Zone A\"\nclick \"ScanNodeRow/Shown\"\npicture rows");
  // The second call reuses the row: the old callbacks must be gone, so the click on Zone B adds
  // nothing to the list, and without a toggle callback the toggle disappears.
  node.SetIdentifierRow("Zone B", nullptr, nullptr);
  program.Play("click \"Zone B\"\nexpect no \"ScanNodeRow/Shown\"");
  EXPECT_THAT(calls, testing::ElementsAre("row", "on"));

  // The 200 dots make the text too long for its row. It scrolls while the ray is on the row, and
  // an offset of 0 0 0 means that it is back at the remembered place afterwards.
  tag.SetTagDetails("Height", "2.5 m" + std::string(200, '.'));
  program.Play(R"(expect "Height : 2.5 m*"
                  remember "ScanTagRow/Space/Text"
                  point at "ScanTagRow"
                  expect moved "ScanTagRow/Space/Text"
                  point at "Zone B"
                  expect moved "ScanTagRow/Space/Text" by 0 0 0)");
}

TEST_F(ScanServiceTest, AScanPositionIsSelectedOnlyWhileItIsPointedAt) {
  auto& place = *Template::Get("ScanPosition")->Make()->Get<ScanVisitorIndicator>();
  place.Owner().SetPosition({3, 2.5f, 0});
  int selections = 0;
  place.SetDetails("7", "Station 7", [&](ScanVisitorIndicator&) { ++selections; });
  // The ray first rests on the marker and then moves 2.5 m above it, so the trigger must find the
  // selection already withdrawn.
  program.Play("point at 3 2.5 0\nwait 0.3\npoint at 3 5 0\nwait 0.3\npress trigger");
  EXPECT_EQ(selections, 0);
  program.Play("point at 3 2.5 0\nwait 0.3\npress trigger");
  EXPECT_EQ(selections, 1);

  place.TransitionUser(Camera::Main()->Owner());
  program.Play("expect position @head 3 2.5 0 within 0.05");
}

}  // namespace
