/*
 * Puts an open layout through edits that are drawn from a seed. Each call of Edit draws a kind by
 * weight and runs the member function for it, which then picks its own target from what the layout
 * holds at that moment and may find none. The targets are reached through the managers' shared
 * instances, so those have to exist and a layout has to be open before the first call. The editor
 * itself keeps just its dice and one flag, so the outcome depends on the seed, the draws so far
 * and the state of the layout.
 */
#pragma once

#include <string>

#include "Dice.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "input/gestures/GestureManager.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/measuring/RulerLine.h"
#include "inspection/structure/ProductStructureManager.h"
#include "layout/editing/arrange/CopyPasteManager.h"
#include "layout/editing/grab/GrabManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/tools/MeshLineRenderer.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/undo/EditActions.h"
#include "layoutmodel/undo/GroupingAction.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/MaterialValues.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/MeshNodeViewModel.h"
#include "SampleLayout.h"
#include "scenes/waypoints/WaypointsManager.h"

namespace brindlow {

// Makes one edit of the open layout as its presenter, by the calls that the tools make.
class RandomEditor : private Dice {
 public:
  // No state tells that lines of the stored layout were erased, so a saved one keeps its lines.
  explicit RandomEditor(unsigned seed, bool hasBeenSaved = false) : Dice(seed), hasBeenSaved_(hasBeenSaved) {}

  // The name comes back even when the edit found no target and changed nothing, so it tells what
  // was tried, not what happened.
  std::string Edit() {  // gives its name
    struct Kind {
      const char* name;
      int weight;
      void (RandomEditor::*make)();
    };
    using E = RandomEditor;
    // The weights add up to 103, so "move" comes 12 times in 103. A lot of 17 passes "move" (17 -
    // 12 = 5) and "move part" (5 - 4 = 1) and stops at "add", as 1 is below 3. A change to a
    // weight or to the order gives other edits for the same seed.
    static constexpr Kind kKinds[] = {{"move", 12, &E::Move},        {"move part", 4, &E::MovePart},
                                      {"add", 3, &E::Add},           {"paste", 3, &E::Paste},
                                      {"delete", 4, &E::Delete},     {"lock", 4, &E::Lock},
                                      {"group", 5, &E::Group},       {"undo", 14, &E::Undo},
                                      {"redo", 6, &E::Redo},         {"undo all", 1, &E::UndoAll},
                                      {"hide", 8, &E::Hide},         {"show", 5, &E::Show},
                                      {"paint", 8, &E::Paint},       {"outline", 8, &E::Outline},
                                      {"ruler", 6, &E::Measure},     {"waypoint", 4, &E::EditWaypoints},
                                      {"box", 3, &E::Box},           {"line", 4, &E::Draw},
                                      {"scenery", 1, &E::AddScenery}};
    const Kind& kind = ByWeight(kKinds);
    (this->*kind.make)();
    return kind.name;
  }

  // Random edits may happen to leave none of these, and then their comparison would show nothing.
  void LeaveOneOfEach() {
    constexpr int kRuler = 31;
    Add();
    DrawLine(99);
    WaypointsManager::Instance->AddNewWaypoint(WaypointType::FeetPosition);
    MeasurementBehaviour::Instance->MeasurementPosition(kRuler, {"", Point()});
    PublishRuler(kRuler);
  }
  // As the panel does.
  void AddScenery() {
    Layout().LoadSelectedComponent(LibraryManager::Instance->GetCADFileFromGUID(sample_layout::kWorkshop), nullptr,
                                   false, nullptr);
  }
  void Add() {
    const engine::Guid model = sample_layout::ModelId(OneOf<std::string>({"13", "14", "15", "16"}));
    Layout().LoadCopiedComponent(LibraryManager::Instance->GetCADFileFromGUID(model), nullptr, false, nullptr);
  }

 private:
  using Vec3 = engine::Vec3;

  // Quarter steps, which a float holds exactly: x and z run from -5 to 4.75, y from 0.25 to 2 and
  // so stays above zero.
  Vec3 Point() { return Vec3{Below(40) - 20, 1 + Below(8), Below(40) - 20} * 0.25f; }
  engine::Color Colour() { return {Below(5) * 0.25f, Below(5) * 0.25f, Below(5) * 0.25f, 1}; }

  static ApplicationManager& Hub() { return ApplicationManager::Instance(); }
  static LayoutBehaviour& Layout() { return *LayoutBehaviour::Instance; }
  static UndoManager& History() { return UndoManager::Instance(); }

  // Null when nothing is left to choose from, which callers have to check. Components without
  // layout data are left out because Move, Lock and Box use that data unchecked.
  ComponentInstance* Component() {
    std::vector<ComponentInstance*> all = BaseComponentManager::Instance->GetComponentInstances();
    std::erase_if(
        all, [](const ComponentInstance* component) { return !component->LinkedLayoutData() || component->Scenery(); });
    return OneOf(all);
  }
  // Accepts null, so that the result of Component can be passed straight in.
  MeshNodeViewModel* PartOf(const LayoutModelInstance* model) {
    if (!model) return nullptr;
    std::vector<MeshNodeViewModel*> parts = model->Owner().GetAllBelow<MeshNodeViewModel>();
    // A part stays only if a lookup by its instance name leads back to this same object; of
    // several with one name, at most one can pass. The assembly node is required because Outline
    // dereferences it.
    std::erase_if(parts, [](MeshNodeViewModel* part) {
      return !part->AssemblyNode() ||
             HideShowManager::Instance->GetInstanceObject(part->InstanceName()) != &part->Owner();
    });
    return OneOf(parts);
  }
  MeshNodeViewModel* Part() { return PartOf(Component()); }

  // As a hand carries them: below a holder, from which they return to their parents.
  void Carry(const std::vector<ComponentInstance*>& components) {
    // All or nothing: one component away from its original parent stops the whole move before
    // anything has changed. The list must not be empty, since the holder takes its place from the
    // first entry.
    for (const ComponentInstance* component : components)
      if (component->Owner().Parent() != component->OriginalParentTransform) return;  // in the box: no hand takes it
    // Made before the components change parents and committed once they are back, so the whole
    // move lies between the two.
    MoveRecorder recorder(components);
    engine::SceneObject* holder = engine::World::Get().Create("Holder");
    holder->SetPosition(components.front()->Owner().Position());
    for (ComponentInstance* component : components) {
      GrabManager::Instance->RememberParent(*component);
      component->SetTracking(true);
      component->Owner().SetParent(holder);
    }
    const engine::SceneObject& layout = BaseComponentManager::Instance->Owner();
    // The point is in the layout's space and is converted for the holder. The turn is one of 24
    // steps of 15 about the y axis, from 0 to 345.
    holder->SetPose(layout.ToWorld(Point()), engine::FromAngles({0, 15.0f * Below(24), 0}));
    for (ComponentInstance* component : components) {
      component->SetTracking(false);
      GrabManager::Instance->RestoreParent(*component);
    }
    recorder.Commit();
    // Last, when the holder no longer carries any component.
    engine::World::Get().Destroy(holder);
  }
  void Move() {
    ComponentInstance* component = Component();
    if (!component) return;
    const auto* member = component->Owner().Get<GroupedComponent>();
    // A grouped component takes its whole group along, and a single locked member keeps all of
    // them in place.
    const std::vector<ComponentInstance*> carried =
        member ? GroupingManager::Instance->GetGroupedComponentCollection(member->GroupedIndex())
               : std::vector{component};
    if (std::ranges::none_of(carried,
                             [](const ComponentInstance* each) { return each->LinkedLayoutData()->IsLocked(); }))
      Carry(carried);
  }
  void MovePart() {
    // Without a hall, PartOf gives null, and the condition below ends before it uses the hall. The
    // hall itself and its direct children are not moved, only parts further down.
    SceneryAssembly* hall = BaseComponentManager::Instance->GetSceneryForInstance(0);
    MeshNodeViewModel* part = PartOf(hall);
    if (part && part->Owner().Parent() != &hall->Owner() && &part->Owner() != &hall->Owner())
      Carry({ComponentInstance::EnsureComponentInstance(part->Owner(), hall->Owner())});
  }
  // With its group.
  void Paste() {
    ComponentInstance* component = Component();
    if (!component || CopyPasteManager::Instance->IsPasting()) return;
    // The mode has to be on for both the copy and the grip press, and is switched off again so
    // that later edits start without it.
    Layout().CopyPasteMode(true);
    CopyPasteManager::Instance->Copy(*component);
    GestureManager::Instance->PrimaryControllerGestureHandler()->GripPressed();
    Layout().CopyPasteMode(false);
  }
  void Delete() {
    if (ComponentInstance* component = Component())
      Layout().DeleteComponentByInstance(component, component->CADFile()->IsPosedModel, false);
  }
  void Lock() {
    const ComponentInstance* component = Component();
    if (!component) return;
    const int id = component->InstanceId();
    // Toggles between the two types and leaves a component of another type alone. The change is
    // made first and then recorded under the same id.
    if (component->LinkedLayoutData()->Type == LayoutComponent::ComponentType::Locked) {
      Layout().ComponentUnlocked(id);
      History().Record(std::make_shared<UnlockAction>(id));
    } else if (component->LinkedLayoutData()->Type == LayoutComponent::ComponentType::Movable) {
      Layout().ComponentLocked(id);
      History().Record(std::make_shared<LockAction>(id));
    }
  }
  void Group() {
    const ComponentInstance* component = Component();
    if (!component) return;
    const auto* member = component->Owner().Get<GroupedComponent>();
    // The target is -1 to 2, where -1 is also what the argument before it uses for a component
    // without a group. Unlike in Lock, the action makes the change itself, through Redo, and is
    // then recorded.
    const auto action = std::make_shared<GroupingAction>(component, member ? member->GroupedIndex() : -1, Below(4) - 1);
    action->Redo();
    History().Record(action);
  }
  void Undo() { History().Undo(); }
  void Redo() { History().Redo(); }
  void UndoAll() {
    // With its weight of 1 in 103, this clears the history about once in 309 edits, so that a
    // history can grow in between.
    if (Below(3) == 0) History().UndoAll();
  }

  void Hide() {
    if (MeshNodeViewModel* part = Part()) HideShowManager::Instance->Hide(part->Owner(), true);
  }
  void Show() {
    // One in twelve shows everything, five in twelve call Show without a target, and the other
    // half name a part, which need not be hidden.
    const int way = Below(12);
    if (way == 0)
      HideShowManager::Instance->ShowAll();
    else if (way < 6)
      HideShowManager::Instance->Show();
    else if (MeshNodeViewModel* part = Part())
      HideShowManager::Instance->Show(part->Owner(), true);
  }
  void Paint() {
    SwapMaterialManager& materials = *SwapMaterialManager::Instance;
    if (Below(25) == 0) return materials.ResetAllMaterials();
    MeshNodeViewModel* part = Part();
    // Null also for a part without a mesh, as OneOf gives null for an empty list.
    const engine::Renderable* mesh = part ? OneOf(part->Owner().GetAllBelow<engine::Renderable>()) : nullptr;
    if (!mesh) return;
    // The selection comes first, because SwapMaterial is not told which mesh it is for.
    materials.SelectComponent(SwapMaterialManager::GetRendererString(*mesh),
                              Below(2) ? MaterialSelectionMode::Selected : MaterialSelectionMode::Siblings);
    materials.SwapMaterial(MaterialValues{.name = "Paint", .colour = Colour()}.Make());
  }
  void Outline() {
    MeshNodeViewModel* part = Part();
    if (!part) return;
    CADNode& node = *part->AssemblyNode();
    // On in two of three cases. The colour is set in either case, and the last call passes on the
    // state that was set here.
    const bool isOn = Below(3) > 0;
    node.SetOutlineEffectColor(Colour(), true);
    node.SetOutlineEffectActive(isOn);
    ProductStructureManager::Instance->NetworkOutlineStateChange(node, isOn);
  }
  // Made like another user's, which needs no pointer, and then published like one's own.
  void Measure() {
    MeasurementBehaviour& tool = *MeasurementBehaviour::Instance;
    // The second draw happens only if there is a ruler, and then one in four is removed.
    if (RulerLine* ruler = OneOf(tool.Rulers()); ruler && Below(4) == 0) return ruler->Remove();
    const auto end = [this] {
      // One end in three belongs to no part and gets an empty name, as does an end for which no
      // part was found.
      const MeshNodeViewModel* part = Below(3) ? Part() : nullptr;
      return StringVector3Struct{part ? part->InstanceName() : "", Point()};
    };
    // The number also decides the kind, so a number that comes again has the same kind: 14 % 4 is
    // 2, which measures to the floor each time.
    const int number = Below(30);
    switch (number % 4) {
      case 0:
        tool.MeasurementPointToPoint(number, {end(), end()});
        break;
      case 1:
        tool.MeasurementOffset(number, {end(), end()});
        break;
      case 2:
        tool.MeasurementPointToFloor(number, end());
        break;
      default:
        tool.MeasurementPosition(number, end());
    }
    PublishRuler(number);
  }
  // Does nothing if no ruler has this number.
  static void PublishRuler(int number) {
    for (const RulerLine* ruler : MeasurementBehaviour::Instance->Rulers())
      if (ruler->InstanceId() == number) ruler->NotifyPosition();
  }
  void EditWaypoints() {
    WaypointsManager& waypoints = *WaypointsManager::Instance;
    if (!waypoints.CanEdit()) return;
    const std::shared_ptr<Waypoint> old = OneOf(waypoints.ShownWaypoints());
    // Adds when there is no waypoint yet, and otherwise in two of three cases. The remaining third
    // is split evenly between deleting and moving.
    if (!old || Below(3) > 0) return waypoints.AddNewWaypoint(WaypointType::FeetPosition);
    if (Below(2)) return waypoints.DeleteWaypoint(old);
    old->SetPosition(Point());
    waypoints.NotifyWaypointEdit(*old);
  }
  // Applied like another user's line, and published.
  void Draw() {
    const auto* old = OneOf(engine::World::Get().FindAll<MeshLineRenderer>());
    // When a line exists and erasing is allowed, one in three draws erases it. The listener can be
    // null, and then the erasure is only published.
    if (old && !hasBeenSaved_ && Below(3) == 0) {
      if (auto* others = Hub().LayoutActionListener().Get()) others->EraseSealerLine(old->LineIndex());
      return Layout().Remote().EraseSealerLine(old->LineIndex());
    }
    DrawLine(100 + Below(30'000));
  }
  void DrawLine(int line) {
    // Two fixed entries come before three random points. The same list and number go to the
    // listener and to the remote side, so both get the same line.
    const std::vector<Vec3> segment{{3, 0.01f, 255}, {0, 1, 0}, Point(), Point(), Point()};
    if (auto* others = Hub().LayoutActionListener().Get()) others->SealerGunLine(line, segment);
    Layout().Remote().SealerGunLine(line, segment);
  }
  void Box() {
    ComponentInstance* component = Component();
    // Also runs when no component was found or it is locked, so this edit may do no more than end
    // an earlier manipulation. The component is drawn before the reset.
    ManipulationManager::Instance->ForceManipulationReset();
    if (component && !component->LinkedLayoutData()->IsLocked() && Below(3) > 0)
      ManipulationManager::Instance->ManipulateSpecifiedModel(*component, nullptr, true);
  }

  // Set once by the constructor, so an editor that was made before a save goes on erasing lines
  // after it.
  bool hasBeenSaved_;
};

}  // namespace brindlow
