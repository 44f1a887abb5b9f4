/*
 * Aligns components of a sample layout by faces, by dragging with snapping, in rows and by rulers,
 * then measures where they end up. The expected positions come from the bounds of the meshes, so
 * an error in the alignment's own boxes cannot hide itself. Tools are chosen through the menu and
 * most moves are made by a scripted hand, while face alignment is confirmed through the manager.
 * Positions carry over from one drag to the next, and many numbers depend on that.
 */
#include <gtest/gtest.h>

#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/ui/UiText.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "layout/alignment/AlignableObject.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/alignment/faces/AlignableSurface.h"
#include "layout/alignment/rulers/AlignmentDistanceRuler.h"
#include "layout/alignment/rulers/ModelRulerManager.h"
#include "layout/alignment/snapping/MultiAlignmentBehaviour.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "LayoutTest.h"
#include "ui/menu/InteractionMenuManager.h"
#include "web/PreferenceManager.h"

using namespace brindlow;
using engine::Vec3;
using enum AlignableSurfaceSide;

namespace {

// In metres, so a tenth of a millimetre.
constexpr float kExact = 1e-4f;

// The pallet stands to the left of the trolley.
class AlignmentTest : public LayoutTest {
 protected:
  void OpenWith(const std::string& tool) {
    Open();
    program.Play("click \"AddComponentPanel > Minimise\"");
    Choose(tool);
  }
  void Choose(const std::string& tool) {
    program.Play("click Align/Slot/Exclusive\ninclude layout-cell Align " + tool);
  }

  static ComponentInstance& Trolley() { return Named("Tool trolley"); }
  static ComponentInstance& Pallet() { return Named("Loaded pallet"); }
  static AlignableObject& Alignable(const ComponentInstance& component) {
    return *component.Owner().GetBelow<AlignableObject>();
  }
  static AlignmentManager& Faces() { return *AlignmentManager::Instance; }

  // How far the meshes' own bounds reach along a direction: measured without the alignment's boxes.
  static float Reach(const ComponentInstance& component, Vec3 direction) {
    float reach = -1e9f;
    for (const auto* mesh : component.Owner().GetAllBelow<engine::MeshRenderer>()) {
      // Leaves out what is not part of the model, such as helpers drawn on other layers. A
      // component without model meshes would return the start value.
      if (mesh->Owner().Layer() != engine::kCadModelLayer) continue;
      // The box is built in the component's frame and its corners are then taken to the world, so
      // it stays tight when the component is turned by itself.
      const engine::Bounds own =
          engine::Transformed(mesh->LocalBounds(), component.Owner().WorldToLocal() * mesh->Owner().LocalToWorld());
      for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the index choose min or max for x, y and z: corner 5 is max, min, max.
        const Vec3 point = glm::mix(own.min, own.max, Vec3(corner & 1, corner >> 1 & 1, corner >> 2));
        reach = std::max(reach, glm::dot(component.Owner().ToWorld(point), direction));
      }
    }
    return reach;
  }
  static float Gap(Vec3 towardsTrolley = engine::kRight) {
    // The trolley's near side minus the pallet's far side along the direction. With the pallet
    // reaching to 1 and the trolley starting at 1.25 the gap is 0.25; an overlap is negative.
    return -Reach(Trolley(), -towardsTrolley) - Reach(Pallet(), towardsTrolley);
  }
  // Also half a metre up, out of reach of the plane that the pallet stands on.
  // Beside the pallet, both as high as the hand that drags it.
  static void PlaceTrolley(float gap) {
    // The pallet has to move first, because the gap is measured from its new place. If 0.6 is
    // measured and 0.1 wanted, the trolley moves by -0.5.
    Pallet().Owner().SetPosition({-1.5f, 0.73f, 2.6f});
    Trolley().Owner().SetPosition({Trolley().Owner().Position().x - Gap() + gap, 1.3f, 2.6f});
  }

  void Confirm(const AlignableObject& target, AlignableSurfaceSide targetSide, const AlignableObject& moving,
               AlignableSurfaceSide side) {
    // The target face is chosen before the moving one, each after its own nomination. Confirming
    // is a routine that runs over several frames, so positions may be read only when it has ended.
    Faces().ToggleNominateAlignmentSurface();
    target.Surface(targetSide)->Selected();
    Faces().ToggleNominateAlignableSurface();
    moving.Surface(side)->Selected();
    const engine::RoutineHandle confirming = engine::StartRoutine(Faces().ConfirmAlignment(nullptr));
    driver.WaitFor("the confirmation", [&] { return !confirming.IsRunning(); });
  }
  void Drag(Vec3 by) {
    // The movement is relative, in metres, and starts from the hand's resting place, so drags do
    // not depend on where the last one left the hand.
    program.Play(fmt::format(
        "rest right\npoint at \"<default>/Tool trolley\"\nhold trigger\nmove hand by {} {} {}\nrelease trigger", by.x,
        by.y, by.z));
  }
};

TEST_F(AlignmentTest, TurnedFacesMeetAlsoOnTheTableTop) {
  OpenWith("Faces");
  struct Case {
    Vec3 angles;  // of the trolley, from those of the pallet
    float turn;
    bool isFlush;
  };
  // The table top shrinks the layout, so the start is given in local coordinates and the tolerance
  // for the gap is multiplied by the world scale.
  for (const bool isTableTop : {false, true}) {
    Controller().TableView(isTableTop);
    program.Play("wait 1");
    // The trolley takes the smaller turn that makes the faces parallel. From 80 degrees it turns
    // back by 80 and the faces meet. From 100 it goes on by 80 to 180, and the faces look the same
    // way and lie flush.
    for (const Case& one : {Case{{0, 0, 0}, 0, false}, Case{{0, 0.02f, 0}, 0, false}, Case{{0, 80, 0}, 80, false},
                            Case{{0, 90, 0}, 90, false}, Case{{0, -90, 0}, 90, false}, Case{{0, 100, 0}, 80, true},
                            Case{{0, 0, 30}, 30, false}}) {
      SCOPED_TRACE(fmt::format("table top {}, angles {} {}", isTableTop, one.angles.y, one.angles.z));
      Pallet().Owner().SetAngles({0, 25, 0});
      const engine::Quat start = Pallet().Owner().Rotation() * engine::FromAngles(one.angles);
      Trolley().Owner().SetRotation(start);
      Trolley().Owner().SetLocalPosition({1.4f, 0.49f, 2.6f});
      const Vec3 normal = Pallet().Owner().Right(), from = Trolley().Owner().Position();

      // The names run against the axes: NegX is the face that looks to a component's right and
      // PosX the one to its left. So this pair brings the trolley's left side to the pallet's
      // right. NegY is likewise the top and PosY the underside.
      Confirm(Alignable(Pallet()), NegX, Alignable(Trolley()), PosX);
      EXPECT_NEAR(one.isFlush ? Reach(Trolley(), normal) - Reach(Pallet(), normal) : Gap(normal), 0,
                  kExact * Registry().WorldScale());
      EXPECT_NEAR(engine::AngleBetween(start, Trolley().Owner().Rotation()), one.turn, 0.1f);
      // The trolley may move only along the normal of the target face. Any sideways shift would
      // leave a cross product.
      EXPECT_LT(glm::length(glm::cross(Trolley().Owner().Position() - from, normal)), kExact);
    }
  }
}

TEST_F(AlignmentTest, TheLegacyRuleReplacesTheRotation) {
  program.Platform().SetPreference("UseLegacyAlignmentBehaviour", "true");
  PreferenceManager& site = PreferenceManager::Instance();
  driver.WaitFor("the preference", [&] {
    // Asks again on each check until the preference has arrived.
    if (!site.UseLegacyAlignmentBehaviour()) site.BeginRefresh();
    return site.UseLegacyAlignmentBehaviour();
  });
  OpenWith("Faces");
  Trolley().Owner().SetAngles({20, 30, 0});
  Confirm(Alignable(Pallet()), NegX, Alignable(Trolley()), PosX);
  // Either sign will do, since what counts is that the trolley's axes lie along the world's.
  EXPECT_NEAR(std::abs(Trolley().Owner().Right().x), 1, kExact);
  EXPECT_NEAR(std::abs(Trolley().Owner().Up().y), 1, kExact);  // the shortest turn would keep the tilt
}

TEST_F(AlignmentTest, AGroupMovesAsOneAndLocksHold) {
  Open();
  program.Play("click \"AddComponentPanel > Minimise\"");
  ComponentInstance &rack = Named("Pallet rack"), &cabinet = Named("Switch cabinet");
  for (const ComponentInstance* member : {&Trolley(), &rack})
    GroupingManager::Instance->GroupingComponent(member->InstanceId(), 0);
  const Vec3 trolleyStart = Trolley().Owner().Position(), rackStart = rack.Owner().Position();
  const Vec3 cabinetStart = cabinet.Owner().Position();
  const auto colliders = Pallet().Owner().GetAllBelow<engine::MeshCollider>();
  colliders.front()->SetEnabled(false);  // as of a hidden part

  Choose("Faces");
  EXPECT_FALSE(colliders.back()->IsEnabled());
  EXPECT_FALSE(Trolley().Owner().GetBelow<engine::MeshCollider>()->IsEnabled());  // it would cover the group's face
  // A grouped component has no faces of its own. The group has one shared box, which stands under
  // the registry's object.
  EXPECT_EQ(Alignable(Trolley()).Surface(PosX), nullptr);
  const auto* group = Registry().Owner().FindChild("CollectiveAlignableObject/AlignableGO")->Get<AlignableObject>();
  Confirm(Alignable(Pallet()), NegX, *group, PosX);
  EXPECT_NEAR(Gap(), 0, kExact);
  EXPECT_LT(glm::distance(rack.Owner().Position() - rackStart, Trolley().Owner().Position() - trolleyStart), kExact);
  // The move is not recorded until the alignment ends.
  EXPECT_FALSE(History().CanUndo());

  Confirm(Alignable(Pallet()), NegX, Alignable(cabinet), PosX);
  // The cabinet is locked, so confirming leaves it where it was.
  EXPECT_EQ(cabinet.Owner().Position(), cabinetStart);
  program.Play("expect material \"Switch cabinet\" AlignmentLocked 6\nexpect material LayoutRoot AlignmentTarget 1");
  Faces().ToggleNominateAlignmentSurface();
  Alignable(Pallet()).Surface(NegX)->Selected();  // once more: no longer the target
  program.Play("expect material \"Loaded pallet\" AlignmentSurface 6");

  // Leaving the mode ends the alignment. Each collider gets back the state it had before, so the
  // one switched off by hand stays off.
  InteractionMenuManager::Instance->SetInteractionMenuMode(InteractionMenuMode::SingleUserLayouts);
  program.Play("expect off Align/Slot/Exclusive\nexpect no AlignmentSurface\nexpect no CollectiveAlignableObject");
  EXPECT_FALSE(colliders.front()->IsEnabled());
  EXPECT_TRUE(colliders.back()->IsEnabled());
  EXPECT_TRUE(Trolley().Owner().GetBelow<engine::MeshCollider>()->IsEnabled());
  History().Undo();
  EXPECT_LT(glm::distance(Trolley().Owner().Position(), trolleyStart), kExact);
  EXPECT_LT(glm::distance(rack.Owner().Position(), rackStart), kExact);
  // The whole alignment is a single step, with the group's members moved back together.
  EXPECT_FALSE(History().CanUndo());
}

TEST_F(AlignmentTest, ANewFigureEndsTheAlignmentAndCanBeAligned) {
  OpenWith("Faces");
  const int id = Registry().ReserveInstanceId();
  Manager().LoadPosedModel(PoseableModelManager::Instance->GetPoseableModelByName("Worker"), id, true, nullptr);
  // The new figure arrives while faces are shown, which ends the tool. It has to be chosen again
  // before the figure gets faces.
  program.Play("expect off Align/Slot/Exclusive");

  Choose("Faces");
  const ComponentInstance& figure = *FindComponent(id);
  Confirm(Alignable(Pallet()), NegY, Alignable(figure), PosY);
  const auto* skin = figure.Owner().GetBelow<engine::SkinnedMeshRenderer>();
  // A figure is a skinned mesh, so its posed world bounds are used here in place of the helper
  // that reads plain meshes.
  EXPECT_NEAR(skin->WorldBounds().min.y, Reach(Pallet(), engine::kUp), kExact);
}

TEST_F(AlignmentTest, ADraggedFaceSnapsAndSticks) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  PlaceTrolley(1);
  const std::string quarterTurn =
      "point at \"<default>/Tool trolley\"\nhold trigger\npush 1 0\npress thumbstick\npush 0 0\nrelease trigger";
  // Each drag begins where the last has ended.
  for (const auto& [travel, gap] : {std::pair{-0.75f, 0.25f}, {-0.13f, 0}, {0.25f, 0.25f}, {-0.13f, 0}, {0.15f, 0}}) {
    Drag({travel, 0, 0});
    EXPECT_NEAR(Gap(), gap, kExact) << "after " << travel;
  }
  // While it sticks to the pallet the trolley refuses to turn. Pulled a metre away, it takes the
  // quarter turn.
  program.Play("remember \"<default>/Tool trolley\"\n" + quarterTurn + "\nexpect turned \"<default>/Tool trolley\" 0");
  Drag({1, 0, 0});
  program.Play(quarterTurn + "\nexpect turned \"<default>/Tool trolley\" 90");

  Trolley().Owner().SetPosition({1, 1.3f, 2.6f});
  program.Play("press trigger left\ninclude layout-cell Align SnapSteps\ninclude close-menu");
  Drag({0.27f, 0.04f, -0.13f});
  // The position is rounded to steps of 0.1 m: 1.27 becomes 1.3, 1.34 becomes 1.3 and 2.47 becomes
  // 2.5.
  EXPECT_LT(glm::distance(Trolley().Owner().Position(), Vec3(1.3f, 1.3f, 2.5f)), kExact);

  History().Undo();
  program.Play("point at \"<default>/Tool trolley\"\npress trigger");
  // A new step in the history would discard the one to redo, so a press without movement must
  // record nothing.
  EXPECT_TRUE(History().CanRedo()) << "a mere press";
  History().Redo();

  Trolley().LinkedLayoutData()->Type = LayoutComponent::ComponentType::Locked;
  Drag({0.5f, 0, 0});
  EXPECT_NEAR(Trolley().Owner().Position().x, 1.3f, kExact);
  Trolley().LinkedLayoutData()->Type = LayoutComponent::ComponentType::Movable;

  program.Play("point at \"<default>/Tool trolley\"\nhold trigger\nexpect AlignmentTrackingPoint");
  // The layout is unloaded in the middle of a drag. The tracking point must go too, although the
  // trigger is let go only afterwards.
  Manager().UnloadProductionLayout([] { ApplicationManager::Instance().ShowModelSelection(); });
  program.Play("wait until gone LayoutRoot\nrelease trigger\nexpect no AlignmentTrackingPoint");
}

TEST_F(AlignmentTest, TheSnapAndTheLineUpTakeGroupsAlong) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  ComponentInstance& rack = Named("Pallet rack");
  const Vec3 apart = rack.Owner().Position() - Trolley().Owner().Position();
  for (const ComponentInstance* member : {&Trolley(), &rack})
    GroupingManager::Instance->GroupingComponent(member->InstanceId(), 0);
  const auto expectTogether = [&] {
    EXPECT_LT(glm::distance(rack.Owner().Position() - Trolley().Owner().Position(), apart), 0.001f);
  };
  PlaceTrolley(0.1f);
  rack.Owner().SetPosition(Trolley().Owner().Position() + apart);
  // The gap of 0.1 is within snapping range, but without any movement nothing may snap.
  Drag(Vec3(0));
  EXPECT_NEAR(Gap(), 0.1f, kExact) << "a click has snapped it";
  // This moves away to 0.15, still in range, so it snaps back to the pallet.
  Drag({0.05f, 0, 0});
  EXPECT_NEAR(Gap(), 0, kExact);
  expectTogether();

  // The pallet is picked first and sets the line. The trolley joins it on z, and the rack follows
  // as a member of its group.
  program.Play(R"(press trigger left
    include layout-cell Align LineUp
    include close-menu
    point at "<default>/Loaded pallet"
    press trigger
    point at "<default>/Tool trolley"
    press trigger
    press trigger left
    include layout-cell Align DragRow
    include close-menu)");
  Drag({0.3f, 0.3f, 0.2f});
  EXPECT_NEAR(Trolley().Owner().Position().z, Pallet().Owner().Position().z, kExact);
  expectTogether();
}

TEST_F(AlignmentTest, APushSlidesAlongTheFloor) {
  OpenWith("SnapGrab");
  const auto underside = [] { return -Reach(Trolley(), -engine::kUp); };
  const float floor = underside();
  const Vec3 start = Trolley().Owner().Position();
  program.Play("include close-menu");
  for (const float height : {0.0f, 0.3f}) {
    Trolley().Owner().SetPosition(start + Vec3(0, height, 0));
    // From 2.4 m up the pointer slopes down, so pushing drives the trolley at the floor. It must
    // go on forwards, and come down if it began 0.3 m higher.
    program.Play(R"(move hand to 1.4 2.4 1.8
                    point at "<default>/Tool trolley"
                    hold trigger
                    push 0 1
                    wait 1.5
                    push 0 0
                    release trigger)");
    EXPECT_GT(Trolley().Owner().Position().z, start.z + 0.05f) << height;
    EXPECT_NEAR(underside(), floor, 0.01f) << height;
  }
}

TEST_F(AlignmentTest, WhatIsNotLiftedClearlySlidesAlongTheFloor) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  const float floor = Trolley().Owner().Position().y;
  // A lift of 0.15 is too little and the trolley drops back, while 0.3 holds. From there, 0.5 down
  // ends on the floor and not 0.2 below it.
  for (const auto& [travel, height] : {std::pair{-0.3f, 0.0f}, {0.15f, 0}, {0.3f, 0.3f}, {-0.5f, 0}}) {
    Drag({0.02f, travel, 0});
    EXPECT_NEAR(Trolley().Owner().Position().y, floor + height, 0.001f) << "after " << travel;
  }
}

TEST_F(AlignmentTest, WhatSlidesAlongTheFloorSnapsToItsNeighboursSide) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  const Vec3 start = Trolley().Owner().Position();
  // Leaves a gap of 0.1 and lifts by 1 cm. The side has to snap without the height being given up.
  Drag({0.1f - Gap(), 0.01f, 0});
  EXPECT_NEAR(Gap(), 0, kExact);
  EXPECT_NEAR(Trolley().Owner().Position().y, start.y, kExact);

  // The trolley's top is 0.12 m above the pallet's: nearer than its side.
  Trolley().Owner().SetPosition(start);
  const float height = Pallet().Owner().Position().y;
  program.Play(fmt::format(
      "point at \"<default>/Loaded pallet\"\nhold trigger\nmove hand by {} 0.01 0\nrelease trigger", Gap() - 0.15f));
  EXPECT_NEAR(Gap(), 0, kExact);
  EXPECT_NEAR(Pallet().Owner().Position().y, height, kExact);
}

TEST_F(AlignmentTest, WhatHangsBesideItsNeighbourComesDown) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  const Vec3 start = Trolley().Owner().Position();
  // Already touching the pallet, 0.1 m above the floor. The contact at the side must not keep it
  // from finding the floor.
  Trolley().Owner().SetPosition(start + Vec3(-Gap(), 0.1f, 0));
  Drag({0, 0.01f, 0.02f});
  EXPECT_NEAR(Trolley().Owner().Position().y, start.y, 0.001f);
}

TEST_F(AlignmentTest, WhatStandsOnRollersDoesNotSinkBetweenThem) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  Named("Conveyor").Owner().SetPosition({0.9f, 0.39f, 3.2f});
  const float height = Trolley().Owner().Position().y + 0.755f;  // of the rollers, between the cartons
  Trolley().Owner().SetPosition({0.7f, height, 3.2f});
  // Five steps of 3 cm, each pressed down by 5 cm, stop at different places over the rollers.
  // Following the gaps between them would exceed the 6 mm allowed.
  for (int i = 0; i < 5; ++i) {
    Drag({0.03f, -0.05f, 0});
    EXPECT_NEAR(Trolley().Owner().Position().y, height, 0.006f) << "at " << Trolley().Owner().Position().x;
  }
}

// A desk with another up axis takes the trolley's place, on the table top.
TEST_F(AlignmentTest, AnAlternativeIsAlignedByItsOwnBoxAndTakesItsComponentAlong) {
  Open();
  program.Play("click \"AddComponentPanel > Minimise\"");
  ComponentInstance& trolley = Trolley();
  trolley.Owner().SetPosition({1.4f, 1.8f, 2.6f});
  const Vec3 start = trolley.Owner().Position();
  const std::shared_ptr<CADFile> model = Model("16");
  // The model brings its own rotation, so its box has other axes than the component it replaces.
  model->RendererRecommendations.push_back({.Name = std::string(CADFile::PROPERTY_ROTATION), .Value = "-90,0,0"});
  // The swap happens on the table top and the checks at full size, so a position or box kept at
  // the wrong scale would show.
  Controller().TableView(true);
  program.Play("wait 1");
  const int id = SwapComponentManager::Instance->SwapComponentForAlternative(trolley, model, {});
  WaitForLoads();
  Controller().TableView(false);
  program.Play("wait 1");
  const ComponentInstance& desk = *FindComponent(id);
  const engine::SceneObject& node = Alignable(desk).Owner();
  EXPECT_LT(glm::distance(node.Position(), trolley.Owner().Child(0)->Position()), kExact);
  EXPECT_LT(engine::AngleBetween(node.Rotation(), trolley.Owner().Rotation() * engine::FromAngles({-90, 0, 0})), 0.1f);
  EXPECT_NEAR(desk.BoundingBoxMeshBounds().max.y, Reach(desk, engine::kUp), 0.002);
  EXPECT_NEAR(Alignable(desk).WorldBounds().max.y, Reach(desk, engine::kUp), kExact);

  const auto gap = [&] { return -Reach(desk, -engine::kRight) - Reach(Pallet(), engine::kRight); };
  Choose("Faces");
  // Looked up and not named, because the model's rotation changes which of its sides looks which
  // way.
  const auto side = static_cast<AlignableSurfaceSide>(Alignable(desk).SideFacing(engine::kRight));
  Confirm(Alignable(Pallet()), NegX, Alignable(desk), side);
  EXPECT_NEAR(gap(), 0, kExact);
  // The replaced trolley moves along with the desk, and its layout record is marked as moved.
  EXPECT_LT(glm::distance(trolley.Owner().Position(), desk.Owner().Position()), kExact);
  EXPECT_EQ(trolley.LinkedLayoutData()->Status, LayoutComponent::ComponentStatus::Moved);
  Faces().EndAlignment();
  History().Undo();
  driver.WaitFor("the undo", [&] { return glm::distance(desk.Owner().Position(), start) < kExact; });

  // The pallet snaps to the desk.
  Pallet().Owner().SetPosition({Pallet().Owner().Position().x, Alignable(desk).WorldBounds().Centre().y, 2.6f});
  Choose("SnapGrab");
  program.Play(fmt::format(
      "include close-menu\npoint at \"<default>/Loaded pallet\"\nhold trigger\nmove hand by {} 0 0\nrelease trigger",
      gap() - 0.02f));
  EXPECT_NEAR(gap(), 0, kExact);
}

TEST_F(AlignmentTest, RulersShowGapsWithinTheirRange) {
  Open();
  ModelRulerManager& rulers = *Trolley().Owner().GetBelow<ModelRulerManager>();
  const auto label = [&](AlignmentDirection direction) -> std::string {
    // The entry may be null for a direction without a ruler; that and a hidden ruler both count as
    // no text.
    const AlignmentDistanceRuler* ruler = rulers.GetAlignmentDistanceRulers()[static_cast<int>(direction)];
    return ruler && ruler->GetVisibility() ? ruler->GetTextTransform().Get<engine::UiText>()->Text() : "";
  };
  // Gaps from 0.05 to 0.5 m get a ruler, both ends included. Just outside, at 0.04 and 0.51, there
  // is none.
  for (const auto& [gap, text] : {std::pair{0.04f, ""}, {0.05f, "50mm"}, {0.5f, "500mm"}, {0.51f, ""}}) {
    PlaceTrolley(gap);
    rulers.PollRays();
    EXPECT_EQ(label(AlignmentDirection::Left), text);
  }

  // Another user's dimension, and one with an index that names no ruler.
  for (const float index : {2.0f, 6.0f})
    MeasurementBehaviour::Instance->UpdateAutoDimension(Trolley().InstanceId(), {index, 1, 0}, {0, 1, 2},
                                                        {0, 1.25f, 2});
  EXPECT_EQ(label(AlignmentDirection::Top), "250mm");
}

TEST_F(AlignmentTest, ARowThatRestsOnAPlaneStaysOnIt) {
  OpenWith("LineUp");
  // The rack is far taller than the others. The conveyor's top lies under the middle of the row.
  ComponentInstance &rack = Named("Pallet rack"), &conveyor = Named("Conveyor");
  conveyor.Owner().SetPosition({0.5f, 0.69f, 4});
  // The conveyor's middle is at 0.69, plus half its height of 0.78.
  const float top = 1.08f;  // of its frame, which is 0.78 m high
  Pallet().Owner().SetPosition({-3, top + 1.2f, 4});
  rack.Owner().SetPosition({-0.5f, top + 3, 4.2f});
  Trolley().Owner().SetPosition({4, top + 1.5f, 3.8f});
  program.Play("include close-menu");
  for (const char* name : {"Loaded pallet", "Pallet rack", "Tool trolley"})
    program.Play(fmt::format("point at \"<default>/{}\"\npress trigger", name));
  program.Play("press trigger left\ninclude layout-cell Align DragRow\ninclude close-menu");

  const auto expectRow = [&](float z) {
    // The outer two keep their x. The rack goes from -0.5 to 0.5, halfway between -3 and 4.
    for (const auto& [member, x] : {std::pair{&Pallet(), -3.0f}, {&rack, 0.5f}, {&Trolley(), 4.0f}}) {
      SCOPED_TRACE(member->Owner().Name());
      EXPECT_NEAR(member->Owner().Position().x, x, kExact);
      EXPECT_NEAR(member->Owner().Position().z, z, kExact);
      EXPECT_NEAR(-Reach(*member, -engine::kUp), top, kExact);
    }
  };
  // Reach downwards is the negated underside, so this brings the pallet to 0.1 m above the plane,
  // close enough to snap.
  Drag({0, top + 0.1f + Reach(Pallet(), -engine::kUp), 0});
  expectRow(4);
  Drag({0, 0.1f, 0.2f});  // stuck, without a new snap
  expectRow(4.2f);
  History().Undo();
  // Lining up and the first drag form one step: the second undo returns the rack to its old x, and
  // a single redo restores the finished row.
  History().Undo();
  EXPECT_NEAR(rack.Owner().Position().x, -0.5f, kExact);
  History().Redo();
  expectRow(4);
}

TEST_F(AlignmentTest, ARowOfDifferentHeightStaysOnTheFloor) {
  OpenWith("LineUp");
  ComponentInstance& rack = Named("Pallet rack");
  rack.Owner().SetPosition({4.5f, rack.Owner().Position().y, 3});
  program.Play("include close-menu");
  for (const char* name : {"Tool trolley", "Pallet rack"})
    program.Play(fmt::format("point at \"<default>/{}\"\npress trigger", name));
  program.Play("press trigger left\ninclude layout-cell Align DragRow\ninclude close-menu");
  // Even a drag of zero lines the row up, bringing the rack from z 3 to the trolley's 2.6. The
  // second drag then moves both.
  for (const Vec3 by : {Vec3(0), Vec3(0, 0.01f, -0.5f)}) {
    Drag(by);
    EXPECT_NEAR(rack.Owner().Position().z, 2.6f + by.z, kExact);
    for (const ComponentInstance* member : {&Trolley(), &rack})
      EXPECT_NEAR(Reach(*member, -engine::kUp), 0, 0.001f) << member->Owner().Name();
  }
}

TEST_F(AlignmentTest, AGroupStandsOnItsLowestMember) {
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  ComponentInstance& rack = Named("Pallet rack");
  rack.Owner().SetPosition({4.5f, rack.Owner().Position().y, 3});
  Trolley().Owner().SetPosition(Pallet().Owner().Position());
  // Stands the trolley on the pallet: the pallet's top plus the distance from the trolley's origin
  // down to its underside.
  Trolley().Owner().SetPosition(Trolley().Owner().Position() +
                                engine::kUp * (Reach(Pallet(), engine::kUp) + Reach(Trolley(), -engine::kUp)));
  for (const ComponentInstance* member : {&Trolley(), &Pallet()})
    GroupingManager::Instance->GroupingComponent(member->InstanceId(), 0);
  // Pressed down by 0.3 m, the group stops where the pallet meets the floor, though it is the
  // trolley that is held.
  Drag({0.1f, -0.3f, 0});
  EXPECT_NEAR(Reach(Pallet(), -engine::kUp), 0, 0.001f);

  program.Play("press trigger left\ninclude layout-cell Align LineUp\ninclude close-menu");
  for (const char* name : {"Tool trolley", "Pallet rack"})
    program.Play(fmt::format("point at \"<default>/{}\"\npress trigger", name));
  program.Play("press trigger left\ninclude layout-cell Align DragRow\ninclude close-menu");
  Drag({0, 0.01f, 0.1f});
  EXPECT_NEAR(rack.Owner().Position().z, Trolley().Owner().Position().z, kExact);
  for (const ComponentInstance* member : {&Pallet(), &rack})
    EXPECT_NEAR(Reach(*member, -engine::kUp), 0, 0.001f) << member->Owner().Name();
}

TEST_F(AlignmentTest, ARowInACornerStaysOnBothPlanes) {
  OpenWith("LineUp");
  ComponentInstance& rack = Named("Pallet rack");
  const float top = 1.08f;  // of the conveyor
  Named("Conveyor").Owner().SetPosition({0.5f, 0.69f, 4});
  Pallet().Owner().SetPosition({-1, top + 1.2f, 4});
  Trolley().Owner().SetPosition({2, top + 1.5f, 3.8f});
  rack.Owner().SetPosition({0.5f, 2.1f, 12});
  program.Play("include close-menu");
  for (const char* name : {"Loaded pallet", "Tool trolley"})
    program.Play(fmt::format("point at \"<default>/{}\"\npress trigger", name));
  program.Play("press trigger left\ninclude layout-cell Align DragRow\ninclude close-menu");
  Drag({0, top + 0.1f + Reach(Pallet(), -engine::kUp), 0});

  const Vec3 back = engine::kForward;
  // The rack's near side becomes a wall 0.3 m behind the deeper of the two members.
  const float wall = std::max(Reach(Pallet(), back), Reach(Trolley(), back)) + 0.3f;
  rack.Owner().SetPosition(rack.Owner().Position() + back * (wall + Reach(rack, -back)));
  // The first drag leaves 0.1 to the wall and snaps. The second pulls 0.1 up and away, too little
  // to come loose, so just the 0.3 along x remains.
  for (const Vec3 by : {Vec3(0, 0, 0.2f), Vec3(0.3f, 0.1f, -0.1f)}) {
    Drag(by);
    for (const ComponentInstance* member : {&Pallet(), &Trolley()}) {
      EXPECT_NEAR(-Reach(*member, -engine::kUp), top, kExact) << member->Owner().Name();
      EXPECT_NEAR(Reach(*member, back), wall, kExact) << member->Owner().Name();
    }
  }
  EXPECT_NEAR(Pallet().Owner().Position().x, -0.7f, kExact);
  EXPECT_NEAR(Trolley().Owner().Position().x, 2.3f, kExact);
}

// The gear drive's file counts in millimetres, the trolley's in metres.
TEST_F(AlignmentTest, ModelsOfDifferentUnitsMeet) {
  const auto entry = [](int id, const char* model) {
    return fmt::format("<Component><InstanceID>{}</InstanceID><Type>Movable</Type><GUID>{}</GUID></Component>", id,
                       sample_layout::ModelId(model).ToText());
  };
  StoreLayout("<layout>" + entry(1, "01") + entry(2, "1b") + "</layout>");
  OpenWith("SnapGrab");
  program.Play("include close-menu");
  const ComponentInstance &drive = *FindComponent(1), &other = *FindComponent(2);
  drive.Owner().SetPosition({-1, 1.3f, 2.6f});
  other.Owner().SetPosition({1, 1.3f, 2.6f});
  const auto gap = [&] { return -Reach(other, -engine::kRight) - Reach(drive, engine::kRight); };
  // Stops 0.1 m short, so the snap has to close the rest in world metres whatever each file counts
  // in.
  program.Play(fmt::format("point at \"<default>/{}\"\nhold trigger\nmove hand by {} 0 0\nrelease trigger",
                           drive.Owner().Name(), gap() - 0.1f));
  EXPECT_NEAR(gap(), 0, kExact);
  drive.Owner().SetPosition({-1, 0.5f, 2});
  program.Play("press trigger left\ninclude layout-cell Align Faces");
  Confirm(Alignable(other), PosX, Alignable(drive), NegX);
  EXPECT_NEAR(gap(), 0, kExact);
}

TEST(LineUpTest, TiesGoToTheEarlierAxis) {
  using enum MultiAlignmentBehaviour::Axis;
  // The earlier axis wins a tie: equal spans give X, and 0, 1, 1 gives Y. A later axis must be
  // longer, as in 1, 1, 2, and without any span there is no axis.
  for (const auto& [span, axis] :
       {std::pair{Vec3(4, 0.3f, 1), X}, {Vec3(1), X}, {Vec3(0, 1, 1), Y}, {Vec3(1, 1, 2), Z}, {Vec3(0), None}})
    EXPECT_EQ(MultiAlignmentBehaviour::CalculateLargestAxis(span.x, span.y, span.z), axis);
}

}  // namespace
