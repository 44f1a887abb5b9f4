/*
 * Runs the behaviours that keep panels, labels and screens before the user's eyes, in a scene that
 * the driver moves on frame by frame. Tests build objects with Add or Make, fill fields by name
 * through SetField, let frames or seconds pass and then read poses, scales and visibility. The
 * largest group deals with the handler that draws a panel towards the eyes when something solid
 * cuts or covers it, and shrinks it by the same factor. Where the distance to the viewer matters,
 * places are given relative to the main camera. AnnotationTest adds a label from a template, which
 * a ray drags and points at.
 */
#include "engine/devices/Devices.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "Interface.h"
#include "ui/panels/SingleUserUI.h"
#include "ui/space/BuriedCanvasHandler.h"
#include "ui/space/CameraFacingBillboard.h"
#include "ui/space/DraggableAnnotationHandler.h"
#include "ui/space/EyeLevel.h"
#include "ui/space/FaceCamera.h"
#include "ui/space/ModelBackstop.h"
#include "ui/space/ScaleByDistanceToCamera.h"
#include "ui/widgets/UIColliderBehaviour.h"

using namespace brindlow;
using engine::SceneObject;
using engine::Vec3;
using Button = engine::Driver::Button;

namespace {

class SpaceTest : public InterfaceTest {
 protected:
  static SceneObject* Add(const char* name, Vec3 position) {
    SceneObject* object = engine::World::Get().Create(name);
    object->SetPosition(position);
    return object;
  }
};

// Forward points away from the viewer: a label 2 to the right of the eyes gets the forward x = 1.
// The billboard tilts as well: its direction (0, 1, 3) has the length sqrt(10), so z comes to 3 /
// sqrt(10) and not to 1.
TEST_F(SpaceTest, ThingsTurnToTheViewerAndScale) {
  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  SceneObject* label = Add("Label", eyes + Vec3(2, 0, 0));
  label->Add<FaceCamera>();
  SceneObject* board = Add("Board", eyes + Vec3(0, 1, 3));
  SceneObject* elsewhere = Add("Elsewhere", eyes + Vec3(-3, 0, 0));
  auto* billboard = board->Add<CameraFacingBillboard>();
  SceneObject* parent = Add("Parent", eyes);
  // The parent's scale has to be allowed for: a local scale of 0.275 under a parent of 2 is 0.55
  // in the world, a tenth of the distance of 5.5.
  parent->SetLocalScale(Vec3(2));
  SceneObject* scaled = engine::World::Get().Create("Scaled", parent);
  scaled->SetPosition(eyes + Vec3(0, 0, 5.5f));
  scaled->Add<ScaleByDistanceToCamera>();
  driver->RunFrames(2);
  EXPECT_NEAR(label->Forward().x, 1, 1e-4f);
  EXPECT_NEAR(board->Forward().z, 3 / std::sqrt(10.0f), 1e-4f);
  EXPECT_NEAR(scaled->LocalScale().x, 0.275f, 1e-4f);

  // With the alternate in use, the direction runs from the camera to that object and the board's
  // own place no longer counts. Elsewhere lies at (-3, 0, 0) from the eyes, hence x = -1; seen
  // from Elsewhere, the board would be at (3, 1, 3).
  SetField<CameraFacingBillboard>(*billboard, "alternateTransform", engine::Ref(elsewhere));
  billboard->SetUseAlternateTransform(true);
  // The label now stands along z, so turning would make its x 0. At a distance of 0.3 it keeps the
  // direction it had.
  label->SetPosition(eyes + Vec3(0, 0, 0.3f));
  driver->RunFrames(2);
  EXPECT_NEAR(board->Forward().x, -1, 1e-4f);
  EXPECT_NEAR(label->Forward().x, 1, 1e-4f) << "too near to turn";
}

// The menu begins far off at (9, 9, 9) and has to arrive 0.3 before the head. Unlike the label
// above, its forward is opposed to the head's. The second round shows that hiding sets the fade
// back: 15 frames must again give about 0.29, not a menu that is opaque at once.
TEST_F(SpaceTest, AMenuFadesInBeforeTheUserAndAgainAfterItWasHidden) {
  const SceneObject& head = engine::Camera::Main()->Owner();
  SceneObject* object = Add("Menu", Vec3(9));
  auto* menu = object->Add<SingleUserUI>();
  const auto alpha = [&] { return object->Get<engine::CanvasGroup>()->Alpha(); };
  for (int round = 0; round < 2; ++round) {
    driver->RunFrames(15);
    EXPECT_NEAR(alpha(), 0.29f, 0.06f) << "slowly at first";
    driver->WaitFor("the menu", [&] { return alpha() == 1; });
    EXPECT_LT(glm::distance(object->Position(), head.Position() + head.Forward() * 0.3f), 1e-4f);
    EXPECT_LT(glm::dot(object->Forward(), head.Forward()), -0.99f);
    menu->Toggle();
    // Hiding takes its time, so the object has to be inactive before the next Toggle shows it
    // again.
    driver->WaitFor("its end", [&] { return !object->IsActive(); });
    menu->Toggle();
  }
}

// The handler moves a panel along its line to the eyes and scales it by the share of the distance
// that remains. At 0.8 of the distance it has 0.8 of its size and so fills the same part of the
// view.
TEST_F(SpaceTest, APanelThatIsCutThroughComesNearerAndGoesBackWhenItsPlaceIsFree) {
  SceneObject& panel = Make("Board");
  engine::RectOf(panel).SetSize({800, 300});
  auto* handler = panel.Add<BuriedCanvasHandler>();
  SetField(*handler, "watched", std::vector{engine::Ref(&panel)});
  // The box is only 0.05 wide and sits 0.3 beside the middle of the board, so looking along the
  // line to the middle alone would miss it.
  SceneObject* model = Add("Model", panel.Position() + Vec3(0.3f, -0.1f, 0));
  model->Add<engine::BoxCollider>()->SetSize(Vec3(0.05f));
  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  const Vec3 place = panel.Position();
  const float size = panel.LocalScale().x, distance = glm::distance(eyes, place);
  driver->Wait(0.2f);
  const float part = glm::distance(eyes, panel.Position()) / distance;
  EXPECT_LT(part, 0.98f);
  EXPECT_GT(part, 0.5f);
  EXPECT_NEAR(panel.LocalScale().x, size * part, size * 1e-3f) << "it looks as large as before";
  EXPECT_FALSE(panel.Get<engine::Canvas>()->IsOnTop());

  // A position set from outside is the panel's new place, and the handler must give up the scale
  // it had set. Otherwise the shrunk size would pass for the full one.
  panel.SetPosition(eyes + (place - eyes) * 0.5f);
  driver->RunFrames(1);
  EXPECT_NEAR(panel.LocalScale().x, size, size * 1e-3f) << "whoever places it does so at its full size";
  panel.SetPosition(place);
  driver->Wait(0.2f);
  model->SetPosition(place + Vec3(0.3f, -0.1f, 0.1f));
  driver->Wait(0.2f);
  EXPECT_LT(glm::distance(panel.Position(), place), 1e-4f) << "the model stands behind now";

  // With the model a tenth of the way from the eyes, the panel can't come before it. The canvas is
  // drawn on top instead.
  model->SetPosition(eyes + (place - eyes) * 0.1f);
  driver->Wait(0.2f);
  EXPECT_TRUE(panel.Get<engine::Canvas>()->IsOnTop()) << "there is no room before it";
}

// This model has no collider. What keeps the panel off is the box that ModelBackstop holds around
// it, from -0.1 to 0.1 on each axis, for as long as the backstop lives.
TEST_F(SpaceTest, APanelStaysBeforeAModelWhoseMovingPartsLetRaysPass) {
  SceneObject& panel = Make("Board");
  engine::RectOf(panel).SetSize({800, 300});
  SetField(*panel.Add<BuriedCanvasHandler>(), "watched", std::vector{engine::Ref(&panel)});
  const Vec3 place = panel.Position(), eyes = engine::Camera::Main()->Owner().Position();
  SceneObject* model = Add("Model", place);
  {
    const ModelBackstop backstop(*model, {Vec3(-0.1f), Vec3(0.1f)});
    driver->Wait(0.2f);
    EXPECT_LT(glm::distance(eyes, panel.Position()), glm::distance(eyes, place) - 0.1f);
    // With the eyes inside the box there is no place before it, so the box doesn't count and the
    // panel returns exactly.
    model->SetPosition(eyes);
    driver->Wait(0.2f);
    EXPECT_EQ(panel.Position(), place) << "the user stands within it now";
    model->SetPosition(place);
    driver->Wait(0.2f);
  }
  // The end of the block has destroyed the backstop. The model itself hasn't moved, so the panel
  // can only have gone back because the box is gone.
  driver->Wait(0.2f);
  EXPECT_EQ(panel.Position(), place) << "its parts are still";
}

// The collider stays whole when the shader cuts the model, so the handler has to take the section
// into account as well. The plane passes through the eyes with its normal towards the panel, and
// both models lie on the side the normal points to, which is the side cut away.
TEST_F(SpaceTest, APanelStaysWhereASectionHasCutTheModelAway) {
  SceneObject& panel = Make("Board");
  engine::RectOf(panel).SetSize({800, 300});
  auto* handler = panel.Add<BuriedCanvasHandler>();
  SetField(*handler, "watched", std::vector{engine::Ref(&panel)});
  const Vec3 eyes = engine::Camera::Main()->Owner().Position(), place = panel.Position();
  const auto cuttable = engine::Material::Opaque();
  cuttable->SetInt("_PerformSectioning", 1);
  for (const float part : {1.0f, 0.5f}) {  // through it, and before it
    SceneObject* model = Add("Model", eyes + (place - eyes) * part);
    model->SetLocalScale(Vec3(0.1f));
    model->Add<engine::MeshRenderer>()->Show(engine::shapes::SharedBox(), cuttable);
    model->Add<engine::MeshCollider>()->SetMesh(engine::shapes::SharedBox());
    driver->Wait(0.2f);
    EXPECT_GT(glm::distance(panel.Position(), place), 0.01f);

    engine::ShaderGlobals::SetVector("_SectionPoint", engine::Vec4(eyes, 0));
    engine::ShaderGlobals::SetVector("_SectionPlane", engine::Vec4(place - eyes, 0));
    engine::ShaderGlobals::EnableKeyword("CLIP_PLANE");
    driver->Wait(0.2f);
    EXPECT_LT(glm::distance(panel.Position(), place), 1e-4f);
    // The point and the plane stay set for the next round; the keyword decides whether they count.
    // Left on, it would make the next model count as cut away, and the panel wouldn't move.
    engine::ShaderGlobals::DisableKeyword("CLIP_PLANE");
    engine::World::Get().DestroyNow(model);
    driver->Wait(0.2f);
  }
}

// Here the handler is given the parent of the panels instead of a list. The panel within reach
// comes nearer, while the one about 1.9 away (0.6 aside and 1.8 ahead) and the one behind the user
// stay where they are.
TEST_F(SpaceTest, PanelsWithinReachComeBeforeWhatIsInTheWay) {
  const Vec3 eyes = engine::Camera::Main()->Owner().Position(), place = eyes + Vec3(0, 0, 1.2f);
  SceneObject* interface = Add("Interface", Vec3(0));
  SceneObject* panels = engine::World::Get().Create("Panels", interface);
  const auto open = [&](Vec3 at) {
    SceneObject& panel = Make("Board", at);
    engine::RectOf(panel).SetSize({800, 300});
    panel.SetParent(panels);
    return &panel;
  };
  SceneObject* panel = open(place);
  const Vec3 away = eyes + Vec3(0.6f, 0, 1.8f), behind = eyes - Vec3(0, 0, 1);
  const SceneObject *farPanel = open(away), *panelBehind = open(behind);
  auto* handler = interface->Add<BuriedCanvasHandler>();
  SetField(*handler, "panels", engine::Ref(panels));
  SceneObject* machine = Add("Machine", behind);
  machine->Add<engine::BoxCollider>()->SetSize(Vec3(0.2f));
  driver->Wait(0.2f);
  EXPECT_LT(glm::distance(panel->Position(), place), 1e-4f) << "nothing is in its way";

  machine->SetPosition(place);
  driver->Wait(0.2f);
  const float part = glm::distance(eyes, panel->Position()) / glm::distance(eyes, place);
  EXPECT_LT(part, 0.95f);
  EXPECT_LT(glm::distance(farPanel->Position(), away), 1e-4f) << "out of reach";
  EXPECT_LT(glm::distance(panelBehind->Position(), behind), 1e-4f);

  SceneObject* next = nullptr;
  const Vec3 above = place + Vec3(0, 0.3f, 0);
  // While the callback runs, the panel is back at its own place, so the new one can be placed by
  // true positions. One frame later the new one has the same factor as the other, without an
  // approach of its own.
  BuriedCanvasHandler::PlacePanel(*panels, [&] {
    EXPECT_LT(glm::distance(panel->Position(), place), 1e-4f);
    next = open(above);
  });
  driver->RunFrames(1);
  EXPECT_LT(glm::distance(next->Position(), eyes + (above - eyes) * part), 1e-4f);
  EXPECT_NEAR(next->WorldScale().x, panel->WorldScale().x, 1e-6f) << "one looks as large as the other";

  // A ray takes it by its title bar and puts it down again.
  const Vec3 held = panel->Position();
  // Without its parent the panel is no longer among those the handler moves, so it stays where the
  // ray holds it.
  panel->SetParent(nullptr);
  driver->Wait(0.2f);
  EXPECT_LT(glm::distance(panel->Position(), held), 1e-4f);
  panel->SetParent(panels);
  driver->Wait(0.2f);
  EXPECT_LT(glm::distance(panel->Position(), held), 1e-4f);
  // Being put down at the drawn-in spot didn't make that its new place: with the way free, the
  // panel returns to the first one.
  machine->SetPosition(behind);
  driver->Wait(0.2f);
  EXPECT_LT(glm::distance(panel->Position(), place), 1e-4f);
}

TEST_F(SpaceTest, APanelOnTheHandComesBeforeWhatTheHandReachesInto) {
  SceneObject& hand = GestureManager::Instance->SecondaryControllerGestureHandler()->Owner();
  SceneObject& panel = Make("Board");
  engine::RectOf(panel).SetSize({200, 100});
  // The panel's place is the hand itself, at local position zero, and travels with it.
  panel.SetParent(&hand, engine::KeepPose::Local);
  panel.SetLocalPosition(Vec3(0));
  auto* handler = panel.Add<BuriedCanvasHandler>();
  SetField(*handler, "watched", std::vector{engine::Ref(&panel)});
  const float size = panel.LocalScale().x;
  const Vec3 eyes = engine::Camera::Main()->Owner().Position();
  // The box is 2 deep with its middle at 1.7, so it fills z from 0.7 to 2.7 before the eyes, and a
  // hand at 0.9 is inside it. The panel then has to come to less than 0.7 / 0.9, about 0.78 of the
  // distance.
  constexpr float kFront = 0.7f;
  SceneObject* machine = Add("Machine", eyes + Vec3(0, 0, kFront + 1));
  machine->Add<engine::BoxCollider>()->SetSize(Vec3(4, 4, 2));
  for (const Vec3 place : {Vec3(0, 0, 0.9f), Vec3(-0.2f, -0.1f, 0.9f)}) {
    driver->MoveHandTo(eyes + place, engine::Hand::Left);
    driver->Wait(0.2f);
    const Vec3 seen = panel.Position() - eyes;
    const float part = glm::length(seen) / glm::length(place);
    EXPECT_LT(seen.z, kFront);
    EXPECT_LT(glm::distance(seen, place * part), 1e-3f) << "the hand still covers it";
    EXPECT_NEAR(panel.LocalScale().x, size * part, size * 1e-3f);
    EXPECT_FALSE(panel.Get<engine::Canvas>()->IsOnTop());
  }
  // At 0.5 the hand is before the box again. Position and scale must be exactly the first ones,
  // with no remainder from moving and scaling to and fro.
  driver->MoveHandTo(eyes + Vec3(0, 0, 0.5f), engine::Hand::Left);
  driver->Wait(0.2f);
  EXPECT_EQ(panel.LocalPosition(), Vec3(0));
  EXPECT_EQ(panel.LocalScale().x, size);
}

TEST_F(SpaceTest, ScreensInTheRoomAreAtTheEyesOfWhoeverSits) {
  SceneObject* screens = Add("Screens", Vec3(0));
  screens->Add<EyeLevel>();
  auto& device = dynamic_cast<engine::SimulatedDevice&>(engine::Devices::Get().Current());
  // One object goes through these in turn. Eyes at 1.2 lower the screens by 0.45, which is 1.65 -
  // 1.2; at 1.3 the drop is still 0.45 and not 0.35. Eyes at 1.65 bring the screens back to 0, and
  // eyes as low as 0.7 leave them there.
  const std::pair<float, float> eyesAndScreens[] = {{1.2f, -0.45f}, {1.3f, -0.45f}, {1.65f, 0}, {0.7f, 0}};
  for (const auto& [eyes, height] : eyesAndScreens) {
    device.SetHead({{0, eyes, 0}, engine::kNoRotation});
    driver->Wait(1.5f);
    EXPECT_NEAR(screens->Position().y, height, 1e-3f) << eyes;
  }
}

TEST_F(SpaceTest, AColliderKeepsTheSizeOfItsRectangleUnlessThatHasNoArea) {
  SceneObject* object = Add("Tag", Vec3(0));
  auto* fitter = object->Add<UIColliderBehaviour>();
  SetField(*fitter, "monitorForSizeChangesOnUpdate", true);
  // The second round sets a width of 0, which must leave the collider as the first round made it.
  for (const float width : {30.0f, 0.0f}) {
    object->Get<engine::RectTransform>()->SetSize({width, 20});
    driver->RunFrames(2);
    EXPECT_EQ(object->Get<engine::BoxCollider>()->Size(), Vec3(30, 20, 1));
  }
  fitter->SetEnabled(false);
  EXPECT_FALSE(object->Get<engine::BoxCollider>()->IsEnabled());
}

// A label with its line and pop-up.
class AnnotationTest : public SpaceTest {
 protected:
  AnnotationTest() {
    SceneObject* object = engine::Template::Get("DraggableAnnotation")->Make();
    label = object->Get<DraggableAnnotationHandler>();
    start = object->FindChild("Anchor");
    start->SetPosition({0, 1.5f, 1.5f});
    line = object->FindChild("Line");
    canvas = label->TextCanvas();
    popup = canvas->FindChild("PopUp");
    engine::Template::Get("Label")->Make(canvas->FindChild("Text"))->Get<engine::UiText>()->SetText("Loose screw");
    driver->RunFrames(3);
  }
  // A Ref goes empty when its object is destroyed, which the test of dragging relies on. The label
  // is a plain pointer and must not be used after that.
  engine::Ref<SceneObject> start, line, canvas, popup;
  DraggableAnnotationHandler* label;
};

TEST_F(AnnotationTest, IsDraggedWithItsLineBehind) {
  int moved = 0;
  label->OnAnnotationRepositioned.Add(label, [&] { ++moved; });
  driver->PointAt(canvas->Position());
  driver->Hold(Button::Trigger);
  driver->Release(Button::Trigger);
  EXPECT_EQ(moved, 0) << "a short press moves nothing";
  EXPECT_FALSE(line->IsActive());
  // Held for 0.2 s before the ray moves, the trigger takes the label along; the press above was
  // too short for that.
  driver->Hold(Button::Trigger);
  driver->Wait(0.2f);
  driver->PointAt(canvas->Position() + Vec3(0.5f, 0, 0));
  driver->RunFrames(3);
  driver->Release(Button::Trigger);
  EXPECT_GT(moved, 0);
  EXPECT_NEAR(label->Offset().x, 0.5f, 0.1f);
  EXPECT_TRUE(line->IsActive());
  // The scale is half the length: an offset of 0.5 gives 0.25.
  EXPECT_NEAR(line->LocalScale().y, glm::length(label->Offset()) / 2, 1e-4f);

  label->SetDraggableBlockedState(true);
  const Vec3 offset = label->Offset();
  driver->PointAt(canvas->Position());
  driver->Hold(Button::Trigger);
  driver->Wait(0.2f);
  driver->PointAt(Vec3(0, 2, 1.5f));
  driver->Release(Button::Trigger);
  EXPECT_EQ(label->Offset(), offset);
  // Taken before the label goes, because the hand outlives it. A listener left behind on the
  // trigger would be called for a label that no longer exists.
  GestureHandler& hand = *GestureManager::Instance->PrimaryControllerGestureHandler();
  engine::World::Get().Destroy(&label->Owner());
  driver->RunFrames(2);
  EXPECT_FALSE(start);
  EXPECT_EQ(hand.TriggerReleased.Count(), 0);
}

// The pop-up is still closed 0.4 s after PointAt has returned, and open after 0.8 s. It outlasts
// the ray's move away and is gone 0.4 s later.
TEST_F(AnnotationTest, ThePopUpOpensAfterAMomentAndLingers) {
  driver->PointAt(canvas->Position());  // takes 0.4 s
  driver->Wait(0.4f);
  EXPECT_FALSE(popup->IsActive());
  driver->Wait(0.4f);
  EXPECT_TRUE(popup->IsActive());
  driver->PointAt(Vec3(0, 3, 1));
  EXPECT_TRUE(popup->IsActive());
  driver->Wait(0.4f);
  EXPECT_FALSE(popup->IsActive());

  int asked = 0;
  // With a listener on PopUpActivated, the label leaves its own pop-up closed.
  label->PopUpActivated.Add(label, [&] { ++asked; });
  driver->PointAt(canvas->Position());
  driver->Wait(1.2f);
  EXPECT_GT(asked, 5) << "whoever listens decides, and is asked in each frame";
  EXPECT_FALSE(popup->IsActive());
}

}  // namespace
