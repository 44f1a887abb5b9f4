/*
 * Measures with a simulated pointer or through received messages, then reads the text on the
 * newest ruler and the messages sent to a recording listener. The measuring tool holds the rulers,
 * and a frame or two must run before a label is up to date. Points travel as a mesh path with a
 * position in that mesh's units, or with an empty path for a free point. This keeps a length the
 * same under zoom, on the table top and for the other users of a session.
 */
#include <cstring>

#include "engine/math/Math.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/measuring/RulerDisplayManager.h"
#include "inspection/measuring/RulerLine.h"
#include "InspectionFixture.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;
using Points = std::vector<StringVector3Struct>;

// Keeps the last two-point message.
struct Peers : engine::Object, IMeasurementActionListener {
  void SetActionHandler(IMeasurementActionHandler*) override {}
  void MeasurementPointToPoint(int instanceId, const std::string& meshA, Vec3 pointA, const std::string& meshB,
                               Vec3 pointB) override {
    id = instanceId;
    points = {{meshA, pointA}, {meshB, pointB}};
  }
  void MeasurementOffset(int, const std::string&, Vec3, const std::string&, Vec3) override {}
  void MeasurementPointToFloor(int, const std::string&, Vec3) override {}
  void MeasurementPosition(int, const std::string&, Vec3) override {}
  // Stays at -1, with no points, until a two-point message arrives.
  int id = -1;
  Points points;
};

class RulersTest : public InspectionFixture {
 protected:
  static constexpr double kBushFace = 69.998;  // mm, from corner to corner

  static MeasurementBehaviour& Tool() { return *MeasurementBehaviour::Instance; }
  std::string Label() {
    // Lets the labels catch up with what the test has just changed.
    driver.RunFrames(2);
    return Tool().Rulers().empty() ? "no ruler" : Tool().Rulers().back()->LabelText();
  }

  // With the pointer, from in front of the bracket's bush, wherever that is and however large.
  void MeasureBush() {
    const SceneObject& bracket = *AssemblyManager::Instance().Root();
    Tool().MeasurePoint(true);
    // The bush is located in the bracket's own frame, but the distances to hand and viewer are
    // added in world metres, so they stay the same at any zoom.
    const Vec3 hand = bracket.ToWorld({0, 0.13f, 0}) - bracket.Forward() * 0.4f;
    driver.StandAt(hand - bracket.Forward() * 0.3f - Vec3(0, 1.3f, 0));
    driver.MoveHandTo(hand);
    // The two aims are 70.4 mm apart. A reading of 69.998 mm therefore shows that both points were
    // drawn to the corners.
    driver.PointAt(bracket.ToWorld({-0.0352f, 0.1301f, -0.0348f}));
    driver.Wait(0.5f);  // the steadied pointer comes to rest
    program.Play("hold trigger");
    driver.PointAt(bracket.ToWorld({0.0352f, 0.1301f, -0.0348f}));
    driver.Wait(0.5f);
    program.Play("release trigger");
  }
  void OpenBracket() {
    Open("Bearing bracket");
    program.Play("press trigger left\nwait until gone MeasureRow");
  }
};

TEST_F(RulersTest, LengthsAreWrittenWithoutNeedlessZeros) {
  OpenBracket();
  const struct {
    double metres;
    bool isInches;
    int places;
    // Lengths are divided by the scale: 0.1 m at 0.1 reads 1000mm. A negative scale is not
    // applied, so -0.25 m at -2 reads -250mm.
    float scale;
    const char* text;
  } cases[] = {{1.2345, false, 3, 1, "1234.5mm"}, {0.1, false, 3, 1, "100mm"},    {0, false, 3, 1, "0mm"},
               {-1e-9, false, 3, 1, "0mm"},       {0.254, true, 0, 1, "10in"},    {0.0635, true, 3, 1, "2.5in"},
               {0.1, false, 3, 0.1f, "1000mm"},   {-0.25, false, 3, -2, "-250mm"}};
  RulerDisplayManager& display = *RulerDisplayManager::Instance;
  for (const auto& length : cases) {
    // Units, places and scale outlive a case, so each case sets all three. Zeros at the end are
    // cut, and a tiny negative length loses its sign: -1e-9 m reads 0mm.
    MeasurementBehaviour::MeasureUnits(length.isInches);
    display.SetDecimalPlaces(length.places);
    display.SetGlobalScale(length.scale);
    EXPECT_EQ(display.GetDistanceString(length.metres), length.text);
  }
}

TEST_F(RulersTest, LabelsCallTheUprightAxisZ) {
  OpenBracket();
  // The engine's y points up, so the 2 is written as Z and the 3 as Y. The total is the root of 1
  // + 4 + 9, or 3.741657 m.
  Tool().MeasurementOffset(0, {{"", {0, 0, 0}}, {"", {1, 2, 3}}});
  EXPECT_EQ(Label(),
            "Offset:\n<color=red>X</color> = 1000mm\n<color=blue>Y</color> = 3000mm\n<color=green>Z</color> = 2000mm\n"
            "(3741.657mm)");
  Tool().MeasurementPosition(1, {"", {-2, 1.5f, 3}});
  EXPECT_EQ(Label(), "Position:\nX = -2000mm\nY = 3000mm\nZ = 1500mm");
  Tool().MeasurementPointToFloor(2, {"", {2, 1.5f, 3}});
  EXPECT_EQ(Label(), "1500mm");
}

TEST_F(RulersTest, ALengthHoldsAtAnyZoomFarFromTheOrigin) {
  OpenBracket();
  SceneObject& holder = *Hub().ModelRoot()->Parent();
  // At 141.7 m, neighbouring single-precision values lie about 0.015 mm apart, far more than the
  // tolerance of 0.001 mm. The length has to come from points in the model's own frame, not from
  // world positions.
  holder.SetPose({141.7f, 1.2f, -143.3f}, engine::FromAngles({0, 37, 0}));
  holder.SetLocalScale(Vec3(4));
  MeasureBush();
  for (const float zoom : {4.0f, 0.02f, 1.0f, 50.0f}) {
    holder.SetLocalScale(Vec3(zoom));
    // The turn adds up over the rounds, so no zoom is checked with the face parallel to an axis.
    holder.RotateAround(holder.Position(), glm::normalize(Vec3(1, 2, 3)), 23);
    const std::string label = Label();
    EXPECT_NEAR(std::atof(label.c_str()), kBushFace, 0.001) << label << " at zoom " << zoom;
  }
}

TEST_F(RulersTest, TheTableTopShowsFullSizeValuesAndOnlyRulersOnModels) {
  program.Play("include open-layout \"Second assembly line\"");
  const ComponentInstance& component = *BaseComponentManager::Instance->GetComponentInstances().back();
  // A ruler is shown only when its part is among these instances; otherwise it waits.
  Hiding().AddToInstances(component.Owner());
  const std::string path = component.MeshNodeVM()->InstanceName();
  // The number of mesh units in a metre: 1000 where a unit is 0.001 m.
  const float metre = 1 / MeasurementBehaviour::UnitScaleOf(component.MeshNodeVM()->Owner());
  // The points differ by 0.3 m and 0.4 m, so the ruler reads 500mm.
  Tool().MeasurementPointToPoint(0, {{path, Vec3(0.1f, 0, 0) * metre}, {path, Vec3(0.4f, 0.4f, 0) * metre}});
  Tool().MeasurementPointToFloor(1, {path, Vec3(0, 1, 0) * metre});
  Tool().MeasurementPosition(2, {path, Vec3(0, 1, 0) * metre});
  const auto coordinate = [](const std::string& label, const char* axis) {
    // Reading stops at the unit, so "X = 1500mm" gives 1500.
    return std::stod(label.substr(label.find(axis) + std::strlen(axis)));
  };
  const std::string fullSize = Label();

  LayoutBehaviour::Instance->Remote().HandleActionTableMode(true);
  driver.WaitFor("the table top", [] { return BaseComponentManager::Instance->FloorLevel() >= 0.8f; });
  for (const char* axis : {"X = ", "Y = ", "Z = "})
    EXPECT_NEAR(coordinate(Label(), axis), coordinate(fullSize, axis), 0.01) << axis;
  EXPECT_EQ(Tool().Rulers()[0]->LabelText(), "500mm");
  // The floor ruler has one end off the model, so it is hidden on the table top and returns with
  // full size.
  EXPECT_FALSE(Tool().Rulers()[1]->Owner().IsActive());
  LayoutBehaviour::Instance->Remote().HandleActionTableMode(false);
  EXPECT_TRUE(Tool().Rulers()[1]->Owner().IsActive());
}

TEST_F(RulersTest, ASharedRulerReadsTheSameAndGoesWithItsPart) {
  OpenBracket();
  Peers peers;
  Hub().SetMeasurementActionListener(&peers);
  EnterSession(true);
  // The next ruler takes the number after the received one, hence 8.
  Tool().NewMeasurementIndexReceived(7);
  MeasureBush();
  EXPECT_EQ(peers.id, 8);
  const Points sent = peers.points;
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_EQ(sent[0].StringValue, "0:");
  // Sent points are in the mesh's units. The scale turns them into metres: half the face, or
  // 0.035.
  EXPECT_NEAR(sent[1].VectorValue.x * BaseUnitScale(), 0.035, 1e-5);
  Tool().RemoveAll();
  // Two empty points under a ruler's number are the message that removes it.
  EXPECT_EQ(peers.points, Points(2));

  EnterSession(false);
  // The recorded points come back as a received message and must give the same length as the
  // original.
  Tool().MeasurementPointToPoint(8, sent);
  EXPECT_NEAR(std::atof(Label().c_str()), kBushFace, 0.001);
  engine::World::Get().DestroyNow(AssemblyManager::Instance().Root());
  EXPECT_EQ(Label(), "no ruler");
}

TEST_F(RulersTest, AClientKeepsItsRulersToItselfAndRemovesNoOthers) {
  OpenBracket();
  Peers peers;
  Hub().SetMeasurementActionListener(&peers);
  EnterSession(false);
  Tool().MeasurementPointToFloor(3, {"", {5, 1, 5}});
  MeasureBush();
  ASSERT_EQ(Tool().Rulers().size(), 2u);
  // Ruler 3 was received, so it survives. Neither the client's own ruler nor its removal is sent.
  Tool().RemoveAll();
  ASSERT_EQ(Tool().Rulers().size(), 1u);
  EXPECT_EQ(Tool().Rulers()[0]->InstanceId(), 3);
  EXPECT_TRUE(peers.points.empty());
}

TEST_F(RulersTest, ReceivedRulersWaitForTheirPartsAndMalformedOnesAreLeftOut) {
  OpenBracket();
  Hub().SetIsEverythingLoaded(true);
  const SceneObject& root = *AssemblyManager::Instance().Root();
  // With the root taken out, rulers on its parts have to wait although loading is finished.
  Hiding().RemoveFromInstances(root);
  const Points points{{"0:", {1, 0, 0}}, {"0:", {2, 0, 0}}};
  Tool().MeasurementPointToPoint(1, points);
  Tool().MeasurementPointToPoint(2, points);
  Tool().MeasurementPointToPoint(1, Points(2));  // removed while it waits
  // One point too few, a coordinate that is no number and a negative id. None of them names a
  // part, so if accepted they would show during the wait below.
  Tool().MeasurementPointToPoint(3, {{"", {1, 0, 0}}});
  Tool().MeasurementPointToFloor(4, {"", {NAN, 1, 0}});
  Tool().MeasurementPointToFloor(-1, {"", {1, 1, 0}});
  driver.Wait(2);
  EXPECT_TRUE(Tool().Rulers().empty());
  Hiding().AddToInstances(root);
  driver.WaitFor("the ruler", [] { return !Tool().Rulers().empty(); });
  ASSERT_EQ(Tool().Rulers().size(), 1u);
  EXPECT_EQ(Tool().Rulers()[0]->InstanceId(), 2);
}

}  // namespace
}  // namespace brindlow
