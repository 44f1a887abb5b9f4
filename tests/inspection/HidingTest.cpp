/*
 * Checks hiding and showing parts of a model, in the style that removes them and the one that
 * makes them see-through. Tests give orders to the hide manager, wait with Settle while parts are
 * being switched, and then compare two views of the result: LookOf reads the renderers and
 * colliders, VisibilityState the tree's nodes. The later tests add a session, where edits are
 * published to peers or arrive from them by path and may have to wait for their part. The order of
 * edits matters in most tests, since "show last" and waiting edits both depend on it.
 */
#include <set>

#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "InspectionFixture.h"
#include "model/ModelMaterials.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using enum CADNode::VisStates;

// Mixed stands for meshes that differ from each other, or whose collider doesn't fit what is
// drawn.
enum class Look { Solid, SeeThrough, Gone, Mixed };

// Collects the look of each mesh below the part in a set, so that equal looks fall together. One
// entry means a uniform look; several, or none because there are no colliders, give Mixed.
Look LookOf(const SceneObject& part) {
  std::set<Look> looks;
  for (const auto* collider : part.GetAllBelow<engine::MeshCollider>()) {
    const auto& renderer = *collider->Owner().Get<engine::MeshRenderer>();
    const bool isClear = renderer.SharedMaterials().front() == ModelMaterials::Current().TransparentMaterial;
    const Look look = !renderer.IsEnabled() ? Look::Gone : isClear ? Look::SeeThrough : Look::Solid;
    // Only a solid part may be hit by a pointer. A collider left on for a hidden part, or off for
    // a solid one, therefore counts as Mixed and fails the comparison.
    looks.insert(collider->IsEnabled() == (look == Look::Solid) ? look : Look::Mixed);
  }
  return looks.size() == 1 ? *looks.begin() : Look::Mixed;
}

// Stands in for the other participants and writes down what would be sent to them, in order. It
// ignores the handler, so nothing comes back from it.
struct Peers : engine::Object, IHideShowActionListener {
  void SetActionHandler(IHideShowActionHandler*) override {}
  void SetInstanceVisibility(int, bool isVisible, const std::string& path) override {
    heard.push_back((isVisible ? "show " : "hide ") + path);
  }
  void ShowAllInstances() override { heard.push_back("show all"); }
  std::vector<std::string> heard;
};

class HidingFixture : public InspectionFixture {
 protected:
  // Needed before checking looks when an assembly or the style has changed, as the manager may
  // still be working through the parts.
  void Settle() {
    driver.WaitFor("the parts", [] { return !Hiding().IsSwitching(); });
  }
};

// Opens the gear drive for each test. Tests that need another model derive from HidingFixture and
// open it themselves.
class HidingTest : public HidingFixture {
 protected:
  void SetUp() override {
    InspectionFixture::SetUp();
    Open("Gear drive GU 250");
  }
};

TEST_F(HidingTest, PartsComeBackLastFirstAndWithTheirParent) {
  SceneObject &unit = Part("Gear unit"), &cover = Part("Cover"), &motor = Part("Motor");
  Hiding().Hide(cover, true);
  Hiding().Hide(motor, true);
  // The cover belongs to the gear unit and the motor doesn't, so the unit counts as partly visible
  // because of the cover alone.
  EXPECT_EQ(NodeOf(unit).VisibilityState(), SomeChildrenVisible);
  EXPECT_EQ(Hiding().Show(), &motor);
  EXPECT_EQ(LookOf(motor), Look::Solid);
  EXPECT_EQ(LookOf(cover), Look::Gone);

  // The cover is still hidden from before. Showing the unit must bring it back too and remove its
  // older entry, or CanShow would still offer a part that is already visible.
  Hiding().Hide(unit, true);
  EXPECT_EQ(Hiding().Show(), &unit);
  Settle();
  EXPECT_EQ(LookOf(unit), Look::Solid);
  EXPECT_EQ(NodeOf(*unit.Parent()).VisibilityState(), Visible);
  EXPECT_FALSE(Hiding().CanShow());
  Hiding().Hide(cover, true);  // its first hiding must not prevent the second
  Settle();
  EXPECT_EQ(LookOf(cover), Look::Gone);
}

TEST_F(HidingTest, APartHiddenTwiceOrDestroyedLeavesTheStackUsable) {
  SceneObject& cover = Part("Cover");
  Hiding().Hide(cover, true);
  Hiding().Hide(cover, true);
  Hiding().Hide(Part("Motor"), true);
  engine::World::Get().DestroyNow(&Part("Motor"));
  // The motor was hidden last but no longer exists, so its entry is passed over. The cover was
  // hidden twice yet comes back with one call, after which nothing is left to show.
  EXPECT_EQ(Hiding().Show(), &cover);
  EXPECT_EQ(LookOf(cover), Look::Solid);
  EXPECT_EQ(Hiding().Show(), nullptr);
  EXPECT_FALSE(Hiding().ShowAll());
}

TEST_F(HidingTest, HiddenPartsChangeWithTheStyleAndCanBeShownInEither) {
  SceneObject& unit = Part("Gear unit");
  for (const bool beginsSeeThrough : {false, true}) {
    Hiding().SetHideMode(beginsSeeThrough);
    Hiding().Hide(unit, true);
    // The style changes while the unit is hidden, so parts that were gone have to become
    // see-through and the other way round.
    Hiding().SetHideMode(!beginsSeeThrough);
    Settle();
    EXPECT_EQ(LookOf(unit), beginsSeeThrough ? Look::Gone : Look::SeeThrough);
    EXPECT_TRUE(Hiding().ShowAll());
    Settle();
    EXPECT_EQ(LookOf(unit), Look::Solid);
    EXPECT_EQ(NodeOf(unit).VisibilityState(), Visible);
  }
}

TEST_F(HidingTest, OfAHiddenAssemblyEachPartIsShownAndHiddenByItselfInBothStyles) {
  SceneObject &unit = Part("Gear unit"), &cover = Part("Cover"), &housing = Part("Housing");
  for (const Look hidden : {Look::Gone, Look::SeeThrough}) {
    Hiding().SetHideMode(hidden == Look::SeeThrough);
    Hiding().Hide(unit, true);
    Hiding().Show(cover, true);
    // Two changes of style lead back to the first one, so the shown cover is checked in both and
    // the housing can be compared with its original look afterwards.
    for (int i = 0; i < 2; ++i) {
      Hiding().SetHideMode(!Hiding().IsTransparent());
      Settle();
      EXPECT_EQ(LookOf(cover), Look::Solid);
      EXPECT_EQ(NodeOf(cover).VisibilityState(), Visible);
      EXPECT_EQ(NodeOf(housing).VisibilityState(), Hidden);
    }
    EXPECT_EQ(LookOf(housing), hidden);
    Hiding().Hide(unit, true);  // what was shown of it, too
    Settle();
    EXPECT_EQ(LookOf(cover), hidden);
    // The cover is now shown and hidden by itself while the rest of its assembly stays hidden; it
    // must take on the current style again.
    Hiding().Show(cover, true);
    Hiding().Hide(cover, true);
    EXPECT_EQ(LookOf(cover), hidden);

    // Once all its parts are shown, "show last" goes on to what was hidden before.
    Hiding().ShowAll();
    // The motor goes on the stack before the unit. When the unit's children have been shown one by
    // one, its entry has no more to do, and the next "show last" must reach the motor.
    Hiding().Hide(Part("Motor"), true);
    Hiding().Hide(unit, true);
    for (const CADNode* child : NodeOf(unit).Children()) Hiding().Show(*child->Transform(), true);
    Settle();
    EXPECT_EQ(Hiding().Show(), &Part("Motor"));
    EXPECT_FALSE(Hiding().CanShow());
  }
}

// A workbench has meshes besides the part below it, so showing that part doesn't show all of it.
TEST_F(HidingFixture, WhatHasMeshesOfItsOwnStaysHiddenWhenItsPartsAreShown) {
  Open("Workbench");
  SceneObject &bench = Part("Workbench"), &vice = Part("Vice");
  Hiding().Hide(bench, true);
  Hiding().Show(vice, true);
  Settle();
  EXPECT_EQ(NodeOf(bench).VisibilityState(), SomeChildrenVisible);
  // The bench's own meshes are still hidden although its only shown part is back, so there is
  // something left for ShowAll and it returns true.
  EXPECT_TRUE(Hiding().ShowAll());
  Settle();
  EXPECT_EQ(LookOf(bench), Look::Solid);
  EXPECT_EQ(NodeOf(bench).VisibilityState(), Visible);
}

TEST_F(HidingTest, AChangeOfStyleLeavesPartsAloneThatWereShownAgain) {
  SceneObject &unit = Part("Gear unit"), &motor = Part("Motor");
  Hiding().Hide(unit, true);
  for (const CADNode* child : NodeOf(unit).Children()) Hiding().Show(*child->Transform(), true);
  Hiding().Hide(motor, true);
  Hiding().Hide(motor, true);
  Hiding().Show(motor, true);
  Settle();
  // The unit came back through its children and the motor was hidden twice but shown once. Neither
  // may be left in a list that the change of style goes through, or it would turn see-through
  // here.
  Hiding().SetHideMode(true);
  Settle();
  EXPECT_EQ(LookOf(unit), Look::Solid);
  EXPECT_EQ(LookOf(motor), Look::Solid);
}

TEST_F(HidingTest, PathsNamePartsAndTheirDirectChildren) {
  SceneObject& cover = Part("Cover");
  const std::string path = PathOf(cover);
  // A child's name is appended directly to its part's path. Partial names, names with something
  // after them and bare part names must give null instead of the nearest match.
  const std::pair<std::string, SceneObject*> cases[] = {
      {path, &cover},
      {path + "MESH_Hood", cover.FindChild("MESH_Hood")},
      {path + "MESH_", nullptr},
      {path + "MESH_Hood:x", nullptr},
      {"Cover", nullptr},
      {"", nullptr},
  };
  for (const auto& [name, object] : cases) EXPECT_EQ(Hiding().GetInstanceObject(name), object) << name;
}

TEST_F(HidingTest, OnlyThePresenterPublishesAndEditsWaitForTheirPart) {
  Peers peers;
  Hub().SetHideShowActionListener(&peers);
  SceneObject &cover = Part("Cover"), &motor = Part("Motor");
  EnterSession(true);
  Hiding().Hide(cover, true);
  Hiding().ShowAll();
  Hiding().ShowAll();
  // The second ShowAll found nothing hidden and so sent nothing. The exchange also empties the
  // list, so the check at the end covers only what follows.
  EXPECT_EQ(std::exchange(peers.heard, {}), (std::vector<std::string>{"hide " + PathOf(cover), "show all"}));

  EnterSession(false);
  Hub().SetIsEverythingLoaded(true);
  // Without their entries in the table the two paths lead to no object, so the edits that follow
  // can't be carried out and have to be kept.
  Hiding().RemoveFromInstances(cover);
  Hiding().RemoveFromInstances(motor);
  Hiding().SetInstanceVisibility(0, false, PathOf(cover));
  Hiding().SetInstanceVisibility(0, false, PathOf(motor));
  // The parts stay away for two seconds, to show that an edit isn't given up in the meantime.
  driver.Wait(2);
  Hiding().AddToInstances(cover);
  Hiding().AddToInstances(motor);
  Hiding().SetInstanceVisibility(0, true, PathOf(motor));  // it overtakes the one that waits
  driver.WaitFor("the edit", [&] { return LookOf(cover) == Look::Gone; });
  // The older "hide" for the motor was still waiting when "show" arrived. Carrying it out later
  // would undo the newer edit, so it has to be dropped.
  EXPECT_EQ(LookOf(motor), Look::Solid);
  // Someone who isn't presenting publishes nothing, and edits received from others aren't sent
  // back.
  EXPECT_TRUE(peers.heard.empty());
}

TEST_F(HidingTest, AnEditThatWaitedForItsModelDoesNotUndoANewerOneOfItsAssembly) {
  SceneObject &unit = Part("Gear unit"), &cover = Part("Cover"), &motor = Part("Motor");
  // The test rests on the cover being inside the unit and the motor outside it, so this is made
  // certain first.
  ASSERT_TRUE(cover.IsSelfOrBelow(&unit) && !motor.IsSelfOrBelow(&unit));
  Hub().SetIsEverythingLoaded(true);
  for (const bool isOwnEdit : {false, true}) {
    SCOPED_TRACE(isOwnEdit);
    EnterSession(false);
    Hiding().RemoveFromInstances(unit);
    // The cover's entry went with that of its assembly, so this edit waits.
    Hiding().SetInstanceVisibility(0, false, PathOf(cover));
    SessionState::Instance().SetPresenter(isOwnEdit);
    Hiding().SetActiveState(isOwnEdit);
    Hiding().AddToInstances(unit);
    // The newer edit names the assembly and not the cover, and comes either from this user or from
    // a peer. Both ways must cancel the waiting edit of the part inside it.
    isOwnEdit ? Hiding().Show(unit, true) : Hiding().SetInstanceVisibility(0, true, PathOf(unit));
    Hiding().ProcessRequests();
    Settle();
    EXPECT_EQ(LookOf(cover), Look::Solid);
  }

  // However many edits of other parts pass it by, it goes on waiting.
  EnterSession(false);
  Hiding().RemoveFromInstances(cover);
  Hiding().SetInstanceVisibility(0, false, PathOf(cover));
  // Each edit of the motor could count as another attempt at the waiting one. As many as the limit
  // allows are sent, and the cover must still be hidden once it is back.
  for (int i = 0; i < HideShowManager::kMaximumTries; ++i) Hiding().SetInstanceVisibility(0, true, PathOf(motor));
  Hiding().AddToInstances(cover);
  Hiding().ProcessRequests();
  Settle();
  EXPECT_EQ(LookOf(cover), Look::Gone);
}

}  // namespace
}  // namespace brindlow
