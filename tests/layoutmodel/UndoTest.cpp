/*
 * Checks an undo history in two ways: with letter records that log the order in which they run,
 * and with real edits to a layout whose saved state must return. Edits reach the history as action
 * objects or through a move recorder, which takes the start pose when it is built and the end pose
 * at its commit. Some undo steps need several frames, so tests run frames before they look at the
 * result. Records mirrored from another user enter the same history without being run.
 */
#include <random>

#include "../engine/core/LoggedLines.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/GroupingAction.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "LayoutScene.h"

namespace {

// Writes its letter when it is undone, and the capital when it is redone.
struct Letter : IUndoAction {
  // The log is held by reference and must outlive the record.
  Letter(std::string& log, char letter) : log(log), letter(letter) {}
  void Undo() override {
    // Stands for a record that fails while it is undone, to show that the history carries on after
    // it.
    if (letter == '!') throw std::runtime_error("broken record");
    log += letter;
  }
  void Redo() override { log += static_cast<char>(std::toupper(letter)); }
  void NetworkUndoAction(IUndoActionListener&) const override {}
  std::string& log;
  char letter;
};

class UndoTest : public LayoutScene {
 protected:
  void Push(std::string_view letters) {
    for (const char letter : letters) undo.Add(std::make_shared<Letter>(log, letter));
  }
  void Move(std::vector<ComponentInstance*> components, Vec3 by, Vec3 angles) {
    // The recorder has to exist before the components change parent, as it notes where they start.
    MoveRecorder recorder(components);
    SceneObject* holder = world.Create("Holder");
    for (ComponentInstance* component : components) component->Owner().SetParent(holder);
    holder->SetPose(by, engine::FromAngles(angles));
    // The components go back to their own parents before the commit and keep the pose the holder
    // gave them.
    for (ComponentInstance* component : components) component->Owner().SetParent(component->OriginalParentTransform);
    recorder.Commit();
  }
  // All that a save would store, by id.
  std::map<int, std::string> Snapshot() {
    std::map<int, std::string> all;
    // Station and class are included because a deleted component must come back with them,
    // although the delete action is not handed either.
    for (const auto& record : registry.GetUpdatedLayoutComponents())
      all[record->InstanceID] =
          fmt::format("{} {} {} {} {}", record->Position, record->Orientation, engine::EnumText(record->Type),
                      record->Station, record->Class.value_or(""));
    return all;
  }
  void RandomEdit(std::mt19937& random) {
    const std::vector<ComponentInstance*> all = registry.GetComponentInstances();
    const auto number = [&] { return std::uniform_real_distribution<float>(-20, 20)(random); };
    ComponentInstance* target = all[random() % all.size()];
    const int id = target->InstanceId();
    const engine::Pose pose = target->LayoutPose();
    const int kind = static_cast<int>(random() % 4);
    if (kind == 0) {
      const ComponentInstance& added = Add(Record(registry.ReserveInstanceId(), "1,2,3"));
      undo.Add(std::make_shared<AddAction>(added.InstanceId(), Id(1), Vec3(1, 2, 3), engine::kNoRotation, true,
                                           std::vector<Guid>()));
    } else if (target->LinkedLayoutData()->IsLocked()) {
      // A locked target is unlocked instead of being deleted or moved, so locks do not pile up
      // over a long run.
      editor->ComponentUnlocked(id);
      undo.Add(std::make_shared<UnlockAction>(id));
    } else if (kind == 1) {
      editor->ComponentLocked(id);
      // Deleting needs more than two components, which keeps the list from running empty and the
      // choice of a target valid.
      undo.Add(std::make_shared<LockAction>(id));
    } else if (kind == 2 && all.size() > 2) {
      // The action is built while the component still exists, and the deletion follows.
      undo.Add(std::make_shared<DeleteAction>(id, Id(1), pose.position, pose.rotation, true, std::vector<Guid>()));
      editor->ComponentDeleted(id, true);
    } else {
      // The target may itself be the first component, so a move must cope with the same component
      // listed twice.
      Move({target, all.front()}, {number(), number(), number()}, {number(), number(), number()});
    }
  }

  std::string log;
};

engine::Task<> ResetLater(std::string* log) {
  // The reset ends a frame later, which leaves time for a redo to arrive while it is still
  // running.
  co_await engine::NextFrame();
  *log += '0';
}

}  // namespace

TEST_F(UndoTest, FindsPartsWhoseNamesHoldTheSeparator) {
  SceneObject* model = Add(Record(4, "0,0,0")).Owner().Child(0);
  world.Create("Plate", model);
  SceneObject* bolt = world.Create("M8 | 40", world.Create("Plate|Bolts", model));
  // The separator also occurs inside names, so the search cannot simply split the path. The
  // sibling "Plate" matches the start but has no such child, and the search must go on to
  // "Plate|Bolts".
  EXPECT_EQ(undo.GetTransform("<default>|Model 1|Frame|Plate|Bolts|M8 | 40"), bolt);
  EXPECT_EQ(undo.GetTransform("<default>|Model 1|Frame|Plate|M8 | 40"), nullptr);
}

TEST_F(UndoTest, TheStacks) {
  Push("ab");
  undo.Undo();
  Push("c!");
  // Adding a record drops what could be redone, here the b.
  EXPECT_FALSE(undo.CanRedo());
  {
    const LoggedLines lines;
    undo.Undo();
    EXPECT_THAT(lines.lines, testing::Contains(testing::HasSubstr("broken record")));
  }
  // While undo is switched off the call does nothing, so the log holds a single c.
  undo.SetState(false, false);
  undo.Undo();
  undo.SetState(true, false);
  undo.Undo();
  undo.Redo();
  EXPECT_EQ(log, "bcC");

  undo.UndoAll();  // nothing can put the layout back yet
  EXPECT_TRUE(undo.CanUndo());
  undo.UndoAllAction = [this] { return ResetLater(&log); };
  undo.UndoAll();
  // The redo must wait for the reset: the 0 comes before the A. Undoing everything runs no single
  // record, but leaves the oldest one, a, as the first to be redone.
  undo.Redo();
  Frames(4);
  EXPECT_EQ(log, "bcC0A");
}

TEST_F(UndoTest, ManyEditsUndoneAsFastAsOneCanPressGiveTheLayoutBack) {
  for (int id = 1; id <= 6; ++id) {
    const auto record = Record(id, fmt::format("{}.25,0,-7", id), "0,0,1,0,1,0,-1,0,0");
    record->Station = fmt::format("Station {}", id % 2);
    record->Class = "Class";
    AddStored(record);
  }
  const auto before = Snapshot();
  std::mt19937 random(7);
  constexpr int kEdits = 400;
  for (int i = 0; i < kEdits; ++i) {
    RandomEdit(random);
    if (i % 50 == 0) Snapshot();  // saves in between
  }
  const auto after = Snapshot();
  // Without this check the test would also pass if the edits had changed nothing.
  ASSERT_NE(before, after);

  // Loading now takes frames, so the undo calls below arrive long before the earlier ones are done
  // and have to run in order.
  editor->loadFrames = 2;
  for (int i = 0; i < kEdits; ++i) undo.Undo();
  Frames(4 * kEdits);
  EXPECT_EQ(Snapshot(), before);
  for (int i = 0; i < kEdits; ++i) undo.Redo();
  Frames(4 * kEdits);
  EXPECT_EQ(Snapshot(), after);
}

TEST_F(UndoTest, AMoveWithoutAnEndTakesItAtItsUndoAndWinsOverAnAnimation) {
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  undo.Add(std::make_shared<MoveAction>(1, Vec3(1, 0, 0), engine::kNoRotation));
  component.SetTransform({5, 0, 0}, {}, false);
  // The record has no end pose, so the undo takes the current 5,0,0 as the end, and the redo
  // returns there.
  undo.Undo();
  EXPECT_EQ(component.Owner().Position(), Vec3(1, 0, 0));
  component.SetTransform({-9, 0, 0}, {}, true);
  Frames(2);
  EXPECT_LT(component.Owner().Position().x, 1);
  undo.Redo();
  // Long enough for a glide that was not stopped to carry the component away from 5,0,0 again.
  Frames(50);
  EXPECT_EQ(component.Owner().Position(), Vec3(5, 0, 0));

  undo.SetIsIgnoringMoveActions(true);
  Move({&component}, {1, 0, 0}, {});
  // The ignored move left no record, so this undoes the first one and empties the history.
  undo.Undo();
  EXPECT_FALSE(undo.CanUndo());
}

TEST_F(UndoTest, AMoveIsRecordedInTheLayoutsFrameWhileTheComponentIsStillHeld) {
  ShrinkToTableTop();
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  MoveRecorder recorder(component);
  SceneObject* holder = world.Create("Holder");
  component.Owner().SetParent(holder);
  // A change of parent alone is not a move.
  EXPECT_FALSE(recorder.HasMoved());
  holder->SetPosition({0, 0, 0.5f});
  EXPECT_TRUE(recorder.HasMoved());
  recorder.Commit();
  component.Owner().SetParent(component.OriginalParentTransform);
  undo.Undo();
  EXPECT_EQ(component.Owner().LocalPosition(), Vec3(1, 0, 0));
  // An empty commit must add nothing and must also leave the redo stack alone, as the redo below
  // still needs it. A world shift of 0.5 is 5 in the layout.
  MoveRecorder(component).Commit();  // a press without a move
  EXPECT_FALSE(undo.CanUndo());
  undo.Redo();
  EXPECT_THAT(component.Owner().LocalPosition(), IsNear(Vec3(1, 0, 5)));
}

TEST_F(UndoTest, MirroredRecordsAreNotRunUntilThisUserUndoesThem) {
  const ComponentInstance& component = Add(Record(1, "2,0,0"));
  const int ids[] = {1};
  undo.NetworkedMultiModelMove(ids, {{Vec3(1, 0, 0)}, {engine::kNoRotation}, {Vec3(2, 0, 0)}, {engine::kNoRotation}},
                               false);
  undo.NetworkedMultiModelMove(ids, {}, false);  // damaged: it keeps its place, so that the stacks stay in step
  undo.NetworkedLock(1, true);
  undo.NetworkedUndo();
  // The mirrored undo took back the lock record without touching the component; the move record is
  // still in place.
  EXPECT_EQ(component.Owner().Position(), Vec3(2, 0, 0));
  EXPECT_EQ(undo.RecordedPlace(1)->position, Vec3(2, 0, 0));
  // One undo passes over the damaged record and reaches the move.
  undo.Undo();
  EXPECT_EQ(component.Owner().Position(), Vec3(1, 0, 0));
  EXPECT_EQ(undo.RecordedPlace(1)->position, Vec3(1, 0, 0));
  for (int i = 0; i < 3; ++i) undo.Redo();
  EXPECT_TRUE(component.LinkedLayoutData()->IsLocked());
  // The record names the component by its path, yet its place is found by id.
  undo.NetworkedMoveScenery(component.FullPath(), {}, engine::kNoRotation, Vec3(3, 0, 0), engine::kNoRotation, false);
  EXPECT_EQ(undo.RecordedPlace(1)->position, Vec3(3, 0, 0));
}

TEST_F(UndoTest, GroupingIsUndoneAndRedoneWithinOneFrame) {
  Add(Record(1, ""));
  groups.GroupingComponent(1, 2);
  undo.Add(std::make_shared<GroupingAction>(1, -1, 2));
  undo.Undo();
  // No frame has passed, so the undo must have taken effect at once.
  EXPECT_EQ(groups.GetGroupedCollectionCount(2), 0);
  undo.Redo();
  Frames(1);
  EXPECT_THAT(groups.GetGroupedComponentCollection(2), testing::ElementsAre(FindComponent(1)));
}
