/*
 * Makes random but repeatable edits to an open guide, for tests that check what editing, undoing
 * and changing steps do to it. MakeEdit draws an entry from a weighted table, calls its method and
 * returns the entry, whose Reach tells the caller what may have changed on other steps. The
 * methods pick their targets from what the open step offers at that moment and work through the
 * running program's singletons, so a guide has to be open and its step loaded.
 */
#pragma once

#include <string>

#include "../support/Dice.h"
#include "engine/math/Math.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/commands/GhostMethods.h"
#include "guides/author/commands/SelectableMethods.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/ShapeMethods.h"
#include "guides/objects/ShapesManager.h"
#include "inspection/hiding/HideShowManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/tree/CADAssembly.h"

namespace brindlow {

// Edits the open step of a guide as its author, by the calls that the menu and the hands make.
class RandomAuthor : private Dice {
 public:
  // The seed fixes the sequence of draws, so a run can be repeated from the same starting guide.
  explicit RandomAuthor(unsigned seed) : Dice(seed) {}

  // What an edit may change on the steps that aren't open.
  enum class Reach {
    None,
    Poses,         // poses and flags of the part, on the steps that it names; no ghost
    PreviousStep,  // all of it
    Removal,       // records are removed, and those that stay are as they were
  };
  // Weights are relative shares and don't have to add up to 100. An edit without a Reach claims to
  // leave the other steps alone, so a new one that touches them has to say so.
  struct Edit {
    const char* name;
    int weight;
    void (RandomAuthor::*make)();
    Reach reach = Reach::None;
  };
  // The entry is returned even if the edit found nothing to work on, such as a ghost to delete.
  // The table is static, so the reference stays good after the call.
  const Edit& MakeEdit() {
    using A = RandomAuthor;
    static constexpr Edit kEdits[] = {
        {"move", 20, &A::Move},
        {"undo", 8, &A::Undo},
        {"redo", 4, &A::Redo},
        {"detach", 5, &A::Detach},
        {"re-attach", 2, &A::Reattach, Reach::Removal},
        {"assemble", 8, &A::Assemble},
        {"copy the assembled state", 6, &A::CopyAssembledState, Reach::Poses},
        {"group", 5, &A::Group},
        {"leave a group", 2, &A::LeaveGroup, Reach::Removal},
        {"delete a group", 2, &A::DeleteGroup, Reach::Removal},
        {"hide or show", 6, &A::HideOrShow},
        {"hide on other steps", 2, &A::HideElsewhere, Reach::Poses},
        {"copy the pose", 2, &A::CopyPose, Reach::Poses},
        {"to its place in the model", 2, &A::RestorePlace},
        {"turn back", 2, &A::RestoreOrientation},
        {"look inside", 4, &A::LookInside},
        {"rename", 3, &A::Rename, Reach::Removal},  // a group is known by its name
        {"ask for a selection", 3, &A::AskForSelection},
        {"add a ghost", 10, &A::AddGhost},
        {"use a tool", 5, &A::UseTool},
        {"delete a ghost", 2, &A::DeleteGhost},
        {"ghost on the previous step", 1, &A::AddGhostBefore, Reach::PreviousStep},
        {"begin at the last ghost", 1, &A::BeginAtLastGhost, Reach::Poses},
        {"add a shape", 2, &A::AddShape},
        {"label a shape", 2, &A::LabelShape},
        {"comment", 2, &A::Comment},
    };
    const Edit& edit = ByWeight(kEdits);
    (this->*edit.make)();
    return edit;
  }
  // Lets the caller draw from the same sequence, as the base class is private.
  int Number(int limit) { return Below(limit); }

 private:
  static GuideDataManager& Guide() { return GuidesManager::Instance->DataManager(); }
  static engine::Guid Step() { return StepTracker::Instance->CurrentStep(); }

  // Members of a group are edited through it.
  std::vector<GuideAssemblyNode*> FreeNodes() const {
    // The list is a copy, so the erasing below leaves the manager's own alone. The top node is
    // left out too; HideOrShow picks it separately.
    std::vector<GuideAssemblyNode*> nodes = Guide().NodeObjects();
    std::erase_if(nodes, [](const GuideAssemblyNode* node) { return node->IsInGroup() || node->IsTopNode(); });
    return nodes;
  }
  // Callers check for null, since all nodes can be in groups.
  GuideAssemblyNode* Node() { return OneOf(FreeNodes()); }
  AssemblyNodeGroup* SomeGroup() { return OneOf(Guide().GroupObjects()); }
  // Callers use the result unchecked, so the guide needs at least one free node, group or
  // component at all times.
  GhostParent* Part() {
    std::vector<GhostParent*> parts;
    for (GuideAssemblyNode* node : FreeNodes()) parts.push_back(node);
    for (AssemblyNodeGroup* group : Guide().GroupObjects()) parts.push_back(group);
    for (GuidesComponent* component : Guide().ComponentObjects()) parts.push_back(component);
    return OneOf(parts);
  }
  // Looks only at ghosts of the open step. There may be none, so callers check for null.
  GuidesGhost* Ghost() {
    std::vector<GuidesGhost*> ghosts;
    for (GuidesObject* object : Guide().AllObjects())
      if (object->IsGhostParent())
        for (const auto& ghost : object->AsGhostParent()->GhostsThisStep()) ghosts.push_back(ghost);
    return OneOf(ghosts);
  }
  // False for a part that is neither node nor group, and SetAssembled does nothing to such a part.
  static bool IsAssembled(GuidesObject& part) {
    return (part.IsAssemblyNode() && part.AsAssemblyNode()->IsAssembled()) ||
           (part.IsGroup() && part.AsGroup()->IsAssembled());
  }
  static void SetAssembled(GuidesObject& part, bool isAssembled) {
    if (part.IsAssemblyNode()) AssemblyMethods::ToggleAssembledState(*part.AsAssemblyNode(), isAssembled);
    if (part.IsGroup()) AssemblyMethods::ToggleAssembledState(*part.AsGroup(), isAssembled);
  }

  void Move() {
    GuidesObject* object = Part();
    // One time in four a ghost is moved instead. If the step has none, the part drawn above is
    // kept.
    if (GuidesGhost* ghost = OneIn(4) ? Ghost() : nullptr) object = ghost;
    // An assembled part is taken out of that state instead of being moved.
    if (IsAssembled(*object)) return SetAssembled(*object, false);
    // The recorder is made before the pose changes and committed after, so that the move can be
    // undone.
    MoveRecorder recorder(*object->CompInstance());
    // On a grid: x and z run from -2 to 1.75 and y from 0.5 to 2.25 in steps of 0.25, and the turn
    // about y from 0 to 345 degrees in steps of 15.
    object->ActiveTransform()->SetPose(engine::Vec3{Below(16) - 8, 2 + Below(8), Below(16) - 8} * 0.25f,
                                       engine::FromAngles({0, 15.0f * Below(24), 0}));
    recorder.Commit();
  }
  void Undo() { UndoManager::Instance().Undo(); }
  void Redo() { UndoManager::Instance().Redo(); }

  void Detach() {
    GuideAssembly& assembly = *Guide().NodeObjects().front()->ParentAssembly();
    std::vector<CADNode*> nodes = assembly.CADAssembly()->Nodes();
    // Leaves the nodes that have a mesh and aren't objects of the guide yet.
    std::erase_if(nodes, [](const CADNode* node) { return !node->MeshNode() || GuideAssemblyNode::Of(node); });
    if (CADNode* node = OneOf(nodes)) AssemblyMethods::DetachNode(*node);
  }
  void Reattach() {
    if (GuideAssemblyNode* node = Node()) node->Reattach();
  }
  void Assemble() {
    GhostParent* part = Part();
    SetAssembled(*part, !IsAssembled(*part));
  }
  void CopyAssembledState() {
    const GuideAssemblyNode* node = Node();
    if (!node) return;
    if (OneIn(2)) return AssemblyMethods::CopyAssembledStateToFutureSteps(*node);
    AssemblyMethods::CopyAssembledStateToPrevousSteps(*node);
  }
  void Group() {
    GuideAssemblyNode* node = Node();
    if (!node) return;
    AssemblyNodeGroup* group = SomeGroup();
    // Even if there are groups, one time in three a new one is begun.
    if (group && OneIn(3)) group = nullptr;
    if (group && std::ranges::any_of(group->NodesInGroup(), [node](const GuideAssemblyNode* member) {
          return node->CADNode()->IsAncestorOf(*member->CADNode());
        }))
      return;  // trainees would find a group that holds what carries its first part aside
    node->ParentAssembly()->AddNodeToGroup(*node, group ? group->Name() : fmt::format("G{}", Below(1000)));
  }
  void LeaveGroup() {
    AssemblyNodeGroup* group = SomeGroup();
    // A group can be empty, and then there is nothing to take out.
    if (group && !group->NodesInGroup().empty())
      group->ParentAssembly()->RemoveNodeFromGroup(*OneOf(group->NodesInGroup()), group->Name());
  }
  void DeleteGroup() {
    if (AssemblyNodeGroup* group = SomeGroup()) AssemblyMethods::DeleteGroup(*group);
  }

  void HideOrShow() {
    // One time in eight the top node is taken, which Part never gives.
    GuidesObject* object = OneIn(8) ? Guide().NodeObjects().front()->ParentAssembly()->TopNode() : Part();
    object->SetVisibilityStateOnStep(!object->IsCurrentlyActive(), Step());
  }
  void HideElsewhere() { OneIn(2) ? Part()->HideInFutureSteps() : Part()->HideInPreviousSteps(); }
  void CopyPose() { OneIn(2) ? Part()->CopyToFutureSteps() : Part()->CopyToPreviousSteps(); }
  void RestorePlace() { AssemblyMethods::RestoreToCADPosition(*Part()); }
  void RestoreOrientation() { Part()->RestoreOrientation(); }
  void LookInside() {
    // Draws from all nodes, including the top one and those in groups.
    const std::vector<GuideAssemblyNode*> nodes = Guide().NodeObjects();
    HideShowManager::Instance->Hide(OneOf(nodes)->Owner(), true);
  }
  void Rename() { Part()->SetName(fmt::format("N{}", Below(1000))); }
  void AskForSelection() {
    GhostParent* part = Part();
    SelectableMethods::SetSelectionRequirement(*part, !part->SelectionRequired());
  }

  void AddGhost() {
    GhostParent* part = Part();
    // Done first, as in Move, so that the ghost is added to a part that isn't assembled.
    SetAssembled(*part, false);
    GhostMethods::AddGhost(*part);
    // The last ghost is the one just added. Its random text helps to tell it from others when
    // states are compared.
    part->LastGhost()->SetSnapCommentText(fmt::format("M{}", Below(1000)));
  }
  void UseTool() {
    using enum GhostType;
    if (GuidesGhost* ghost = Ghost()) ghost->SetType(OneOf(std::vector{Normal, Pliers, PistolGun, Combiwrench}), true);
  }
  void DeleteGhost() {
    if (GuidesGhost* ghost = Ghost()) ghost->Delete();
  }
  void AddGhostBefore() { GhostMethods::AddGhostOnPreviousStep(*Part()); }
  void BeginAtLastGhost() {
    if (GuidesGhost* ghost = Ghost()) ghost->Parent()->CopyGhostPosition();
  }

  void AddShape() { ShapesManager::Instance->LoadNewShape(OneOf(ShapesManager::Instance->ShapeLibrary())); }
  void LabelShape() {
    // Only a shape that is active on the open step gets a label. The check for null comes first,
    // as there may be no shapes.
    if (GuideShape* shape = OneOf(Guide().ShapeObjects()); shape && shape->IsCurrentlyActive())
      ShapeMethods::AddShapeLabel(*shape, fmt::format("L{}", Below(1000)));
  }
  void Comment() { Guide().AddComment(Step(), GuideCommentType::Text, fmt::format("C{}", Below(1000)), {}); }
};

}  // namespace brindlow
