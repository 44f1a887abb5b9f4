/*
 * Checks how a registry of layout components hands out ids, counts model files, saves poses and
 * names the parts split off a scenery. A typical test opens a stored layout, adds records or a
 * scenery, moves something and reads back what a save would hold. Components and split-off parts
 * draw on the same ids, so a change to the numbering touches several tests. Poses are compared as
 * text where a save must keep the stored form, and as vectors where rounding is allowed.
 */
#include <random>

#include "layoutmodel/components/ComponentLoadManager.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/package/PoseText.h"
#include "LayoutScene.h"

using testing::ElementsAre;

namespace {

class RegistryTest : public LayoutScene {
 protected:
  void Open(brindlow::Layout layout) { registry.KeepStoredLayout({.ProductionLayout = std::move(layout)}); }
  // Asks the registry for an up-to-date layout on each call, so a result taken before a move does
  // not show that move.
  LayoutComponents Saved() { return registry.GetUpdatedLayout().ProductionLayout->Components; }
  // Keeps the order of the save, because the tests check the order as well as the numbers.
  std::vector<int> SavedIds() {
    std::vector<int> ids;
    for (const auto& record : Saved()) ids.push_back(record->InstanceID);
    return ids;
  }
  // A scenery with the part "Gate" two levels down, which is given.
  SceneObject& AddHall(int id) {
    SceneObject& container = MakeModel("Hall");
    SceneObject* gate = MakeNode("Gate", MakeNode("Wall", container.Child(0), {5, 0, 0}), {1, 0, 0});
    // With id 0 the split-off parts are saved in the layout's base list; with another id they go
    // into that scenery's own record.
    registry.AddFixedAssembly(File(100, "Hall"), id, container, id != 0);
    return *gate;
  }
  // Turns a part inside a scenery into a component of its own. Without an id the registry picks a
  // free one, such as 10 when 7, 8 and 9 are stored; a given id ties the part to a stored entry.
  ComponentInstance& Split(SceneObject& part, std::optional<int> id = {}) {
    auto* instance = ComponentInstance::EnsureComponentInstance(part, SceneryAssembly::Around(part)->Owner());
    instance->AssignInstanceId(id);
    return *instance;
  }
};

}  // namespace

TEST_F(RegistryTest, IdsAreNeverHandedOutTwice) {
  // The zeros, the second 7 and the -4 cannot be kept as they stand: saved ids must be positive
  // and distinct, and 3 already belongs to a split-off part.
  Open({.BaseDisassembledParts = {{.InstanceID = 3}},
        .Components = {Record(7, ""), Record(0, ""), Record(0, ""), Record(7, ""), Record(-4, "")}});
  EXPECT_THAT(SavedIds(), ElementsAre(2, 7, 8, 9, 10));
  // Numbering goes on from the highest id in use, here 10, and a reserved id is spent even if no
  // component takes it.
  EXPECT_EQ(registry.ReserveInstanceId(), 11);
  EXPECT_EQ(registry.ReserveInstanceId(), 12);

  // A second record with id 20 yields the component that already has that id. Adding 20 also
  // pushes the counter on to 21.
  const ComponentInstance& first = Add(Record(20, "1,0,0"));
  EXPECT_EQ(&Add(Record(20, "2,0,0")), &first);
  EXPECT_EQ(registry.CurrentInstanceId(), 21);
}

TEST_F(RegistryTest, FilesAreCountedAndTheNewestAreRecent) {
  for (int id = 1; id <= 19; ++id) Add(Record(id, ""), File(id));
  Add(Record(20, ""), File(16));
  // Nineteen files are loaded but the recent list stops at 18. Using file 16 again moves it to the
  // front, so the order is 16, 19, 18, 17, 15 and on down to 2, and file 1 has dropped out.
  ASSERT_EQ(registry.RecentFiles().size(), 18u);
  EXPECT_EQ(registry.RecentFiles().front()->Id, Id(16));
  EXPECT_EQ(registry.RecentFiles().back()->Id, Id(2));
  EXPECT_THAT(registry.GetMatchingComponentInstances(*FindComponent(20)), ElementsAre(FindComponent(16)));
  // Components 16 and 20 share a file, so it stays loaded until the second of them is deleted.
  editor->ComponentDeleted(16, true);
  EXPECT_EQ(registry.LoadedFiles().size(), 19u);
  editor->ComponentDeleted(20, true);
  EXPECT_EQ(registry.LoadedFiles().size(), 18u);
}

TEST_F(RegistryTest, APositionIsDerivedFromAGlobalPosition) {
  registry.SetSceneryOffset({10, 0, 0});
  const auto record = Record(1, "");
  // Global positions are in millimetres: 2000,0,3000 becomes 2,0,3, and the scenery offset then
  // takes x to 12.
  record->GlobalPosition = "2000,0,3000";
  const ComponentInstance& component = AddStored(record);
  EXPECT_THAT(component.Owner().Child(0)->Position(), IsNear(Vec3(12, 0, 3)));
  // The global position applies to the model's child. The component's root sits 1 higher, half the
  // model's height of 2, and it is the root that is saved.
  EXPECT_EQ(registry.CalculatedComponentPositions().at(1), "12,1,3");
  EXPECT_EQ(Saved().at(0)->Position, "12,1,3");
}

TEST_F(RegistryTest, TheTableTopChangesNoSavedPose) {
  AddStored(Record(1, "123.4567,0.1,-98.7654"));
  // The table top shows the layout at a tenth of its size and raised by 0.8, so a height of 2
  // lands at 0.2 + 0.8 = 1. Saves must stay in layout units.
  ShrinkToTableTop();
  const ComponentInstance& added = Add(Record(2, "1,2,3"));
  EXPECT_THAT(added.Owner().Position(), IsNear(Vec3(0.1, 1, 0.3)));
  ComponentInstance& held = AddStored(Record(3, "0,0,0"));
  held.Owner().SetParent(world.Create("Holder"));
  // Half a unit in the world is 5 in the layout, and it has to be saved so even while the
  // component hangs under another parent.
  held.Owner().Parent()->SetPosition({0.5f, 0, 0});

  const LayoutComponents saved = Saved();
  EXPECT_EQ(saved.at(0)->Status, Status::Unchanged);
  EXPECT_EQ(saved.at(0)->Position, "123.4567,0.1,-98.7654");
  EXPECT_EQ(saved.at(1)->Position, "1,2,3");
  EXPECT_THAT(PoseText::ToPosition(saved.at(2)->Position), IsNear(Vec3(5, 0, 0)));
  held.ResetPosition();
  EXPECT_THAT(held.Owner().Position(), IsNear(Vec3(0, 0.8, 0)));
}

TEST_F(RegistryTest, AMoveThatWasSavedAndTakenBackIsSavedAsUnchanged) {
  const auto record = Record(1, "1,0,0");
  record->UniqueOccurrenceID = "occurrence";
  ComponentInstance& component = AddStored(record);
  component.SetTransform({1.001f, 0, 0}, {0, 90, 0}, true);  // still on its way when it is saved
  LayoutComponents saved = Saved();
  // A save takes the target of a running glide, not the place reached so far. The orientation is
  // the rotation matrix written row by row, here for 90 degrees about y.
  EXPECT_EQ(saved.at(0)->Status, Status::Moved);
  EXPECT_EQ(saved.at(0)->Position, "1.001,0,0");
  EXPECT_EQ(saved.at(0)->Orientation, "0,0,1,0,1,0,-1,0,0");

  // The status is judged against the pose the layout was opened with, not against the last save,
  // so a return to 1,0,0 counts as no move.
  component.SetTransform({1, 0, 0}, {}, false);
  saved = Saved();
  EXPECT_EQ(saved.at(0)->Status, Status::Unchanged);
  EXPECT_EQ(saved.at(0)->Position, "1,0,0");
  EXPECT_EQ(saved.at(0)->Orientation, "1,0,0,0,1,0,0,0,1");
  EXPECT_EQ(saved.at(0)->UniqueOccurrenceID, "occurrence");
}

TEST_F(RegistryTest, AnyOrientationSurvivesSavingAndOpening) {
  std::mt19937 random(1);
  std::uniform_real_distribution<float> angle(0, 360);
  std::vector<Quat> rotations;
  for (const float pitch : {90.0f, 270.0f, 89.99f, 89.95f, 89.9f, 89.0f})  // Euler angles lose an axis at 90
    for (int i = 0; i < 20; ++i) rotations.push_back(engine::FromAngles({pitch, angle(random), angle(random)}));
  for (int i = 0; i < 200; ++i) rotations.push_back(engine::FromAngles({angle(random), angle(random), angle(random)}));

  for (int id = 1; const Quat& rotation : rotations) {
    const ComponentInstance& opened = AddStored(Record(id++, "0,0,0", PoseText::FromRotation(rotation)));
    // Two axes pin down a rotation, and comparing them avoids the double sign of quaternions,
    // where q and -q turn alike.
    for (const Vec3 axis : {engine::kRight, engine::kUp})
      ASSERT_LT(glm::distance(opened.Owner().Rotation() * axis, rotation * axis), 1e-5f) << id;
  }
  for (const auto& record : Saved()) EXPECT_EQ(record->Status, Status::Unchanged) << record->Orientation;
}

TEST_F(RegistryTest, WhatIsSaved) {
  const auto loading = Record(1, "1,0,0"), deleted = Record(2, "2,0,0"), missing = Record(3, "3.0,0,0");
  Open({.Components = {loading, deleted, missing}});
  AddStored(loading);
  AddStored(deleted);
  editor->ComponentDeleted(2, true);
  const auto figure = std::make_shared<LayoutComponentPoseable>();
  figure->InstanceID = 4;
  figure->Type = Type::Movable;
  Add(figure, File(0));
  const auto withoutModel = Record(5, "0,0,0");
  withoutModel->GUID = {};
  Add(withoutModel, File(0));
  // Placed components come first, then the record whose model has not been placed, with its text
  // untouched. The deleted record 2 must not return from the opened layout, and record 5 is left
  // out for its empty GUID.
  EXPECT_THAT(SavedIds(), ElementsAre(1, 4, 3));
  EXPECT_EQ(Saved().back()->Position, "3.0,0,0");
}

TEST_F(RegistryTest, SplitOffPartsAreSavedWhenMovedOrStored) {
  Open({.BaseDisassembledParts = {{"no|such|part", 8, "1,2,3", ""},
                                  {"", 9, "", ""},
                                  {"<default>|Hall_FixedOrigin|Hall|Frame|Wall|Gate", 7, "", ""}}});  // once too often
  SceneObject& gate = AddHall(0);
  ComponentInstance& moved = Split(gate);
  Split(*gate.Parent(), 9);  // stored, and not moved since
  Split(*gate.Parent()->Parent());
  EXPECT_FALSE(registry.HasRootModelDisassemblyOccurred());
  moved.SetTransform({1.5f, 0, 0}, {}, false);
  gate.SetParent(world.Create("Holder"));

  const auto parts = registry.GetBaseDisassembledSceneryParts();
  // The frame was split off but neither moved nor stored, so it is missing here. The stored entry
  // for the gate gives way to the live one with id 10, and the entry that matches no object is
  // kept for the next save.
  ASSERT_EQ(parts.size(), 3u);
  // The name is the path inside the scenery, although the gate now hangs under a holder.
  EXPECT_EQ(parts[0].Name, "<default>|Hall_FixedOrigin|Hall|Frame|Wall|Gate");
  EXPECT_EQ(parts[0].InstanceID, 10);
  EXPECT_EQ(parts[0].Position, "1500,0,0");
  EXPECT_EQ(parts[1].InstanceID, 9);
  EXPECT_EQ(parts[2].Name, "no|such|part");
  EXPECT_TRUE(registry.HasRootModelDisassemblyOccurred());
}

TEST_F(RegistryTest, APathLeadsIntoItsOwnPlacementOfASceneryAndADeletedOneKeepsItsParts) {
  SceneObject& first = AddHall(1);
  SceneObject& second = AddHall(2);
  ComponentInstance& part = Split(first);
  // Both placements come from one file and hold the same paths, so the scenery that is asked
  // decides which gate is found.
  EXPECT_EQ(registry.GetSceneryForInstance(1)->GetMeshByName(part.FullPath()), &first);
  EXPECT_EQ(registry.GetSceneryForInstance(2)->GetMeshByName(part.FullPath()), &second);
  EXPECT_EQ(registry.GetSceneryForInstance(1)->GetMeshByName("Nowhere|Gate"), nullptr);

  part.SetTransform({2, 0, 0}, {}, false);
  registry.Remove(1, registry.GetSceneryForInstance(1)->Owner());
  EXPECT_FALSE(registry.HasInstance(1) || registry.HasInstance(part.InstanceId()));
  EXPECT_EQ(registry.GetRemovedLayoutData(1)->DisassembledSceneryParts.at(0).Position, "2000,0,0");
}

TEST_F(RegistryTest, TheBoxEnclosesTheModelOrThePart) {
  const ComponentInstance& component = Add(Record(1, "3,1,0"));
  EXPECT_EQ(component.Bounds(), Vec3(1, 2, 4));
  // The world box is 0.001 larger on each side than the model.
  EXPECT_THAT(component.GetWorldBounds(), IsNear(Vec3(1.002, 2.002, 4.002)));
  EXPECT_THAT(component.GetLowerCentre(), IsNear(Vec3(3, 0, 0)));

  SceneObject& gate = AddHall(0);
  gate.Parent()->SetLocalAngles({0, 90, 0});
  ComponentInstance& part = Split(gate);
  // The wall's turn carries the gate's offset of 1 along x to -z, and the centre lies 1 above the
  // gate's origin. The same turn swaps the box's width and depth.
  EXPECT_THAT(part.WorldCentre(), IsNear(Vec3(5, 1, -1)));
  EXPECT_THAT(part.GetWorldBounds(), IsNear(Vec3(4.002, 2.002, 1.002)));

  part.SetTransform({7, 7, 7}, {90, 0, 0}, false);
  const Vec3 centre = part.WorldCentre();
  // The centre is what stays put or returns, not the origin; as they lie 1 apart, a plain turn
  // about the origin would shift the part.
  part.ResetSceneryRotation(false);
  EXPECT_THAT(part.WorldCentre(), IsNear(centre));
  gate.SetLocalAngles({0, 0, 45});
  part.ResetSceneryPosition();
  EXPECT_THAT(part.WorldCentre(), IsNear(Vec3(5, 1, -1)));
}

TEST_F(RegistryTest, InstanceNamesRunFromTheIdDown) {
  SceneObject* frame = MakeModel().Child(0);
  const SceneObject* bolt = MakeNode("Bolt", world.Create("Plain", frame));
  ComponentLoadManager::CreateInstanceNames("12", *frame);
  EXPECT_EQ(frame->Get<MeshNodeViewModel>()->InstanceName(), "12:Frame:");
  // A node made without MakeNode still adds its name to the path of those below it.
  EXPECT_EQ(bolt->Get<MeshNodeViewModel>()->InstanceName(), "12:Frame:Plain:Bolt:");
}
