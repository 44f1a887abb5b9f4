/*
 * Builds the small world that the layout tests run in, with short makers for ids, files, records
 * and box-shaped models. A test class derives from LayoutScene, hands a record and a fresh model
 * to the registry through Add, and steps time with Frames. Requests to edit the layout end in
 * Editor, which deletes and locks at once but brings models back in a routine. Much of the state
 * sits in process-wide singletons, so the fixture sets it up in its constructor and puts it back
 * in its destructor.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Layers.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Template.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/groups/GroupingManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "layoutmodel/undo/UndoManager.h"
#include "model/builder/NodeBounds.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

using namespace brindlow;
using engine::Guid;
using engine::Quat;
using engine::SceneObject;
using engine::Vec3;
using Status = LayoutComponent::ComponentStatus;
using Type = LayoutComponent::ComponentType;

// Compares by distance, so the errors of the three axes count together; turned or scaled parents
// leave rounding errors that == would not forgive.
MATCHER_P(IsNear, expected, fmt::format("is near ({}, {}, {})", expected.x, expected.y, expected.z)) {
  *result_listener << fmt::format("({}, {}, {})", arg.x, arg.y, arg.z);
  return glm::distance(arg, expected) < 1e-4f;
}

// Equal numbers give equal ids, so a test can name the same file twice without keeping the object.
// The number must fit a byte.
inline Guid Id(uint8_t number) {
  Guid id;
  id.bytes.back() = number;
  return id;
}

inline std::shared_ptr<CADFile> File(uint8_t number, std::string name = "") {
  auto file = std::make_shared<CADFile>();
  file->Id = Id(number);
  file->Name = name.empty() ? fmt::format("Model {}", number) : name;
  return file;
}

// The defaults fit together: the id is that of File(1), which LayoutScene::Add takes unless told
// otherwise, and the orientation is an identity matrix, so the component isn't turned.
inline std::shared_ptr<LayoutComponent> Record(int id, std::string position,
                                               std::string orientation = "1,0,0,0,1,0,0,0,1") {
  auto record = std::make_shared<LayoutComponent>();
  record->InstanceID = id;
  record->Type = Type::Movable;
  record->GUID = Id(1);
  record->Position = std::move(position);
  record->Orientation = std::move(orientation);
  return record;
}

// A node with a mesh of 1 by 2 by 4 metres whose centre lies a metre above the node's origin.
inline SceneObject* MakeNode(const std::string& name, SceneObject* parent, Vec3 position = Vec3(0)) {
  SceneObject* node = engine::World::Get().Create(name, parent);
  node->SetLocalPosition(position);
  SceneObject* mesh = engine::World::Get().Create("Mesh", node);
  mesh->SetLayer(engine::kCadModelLayer);
  mesh->SetLocalPosition(engine::kUp);
  mesh->SetLocalScale({1, 2, 4});
  mesh->Add<engine::MeshRenderer>()->SetMesh(engine::shapes::SharedBox());
  // The bounds include the node's position and so are in the parent's space, while the centre is
  // relative to the node: at position (5, 0, 0) the box's centre is (5, 1, 0) and `centre` stays
  // (0, 1, 0).
  const auto box = engine::Bounds::Around(position + engine::kUp, {1, 2, 4});
  node->Add<MeshNodeViewModel>()->SetBounds({.meshBounds = box, .rendererBounds = box, .centre = engine::kUp});
  return node;
}

inline SceneObject& MakeModel(const std::string& name = "Container") {
  SceneObject* container = engine::World::Get().Create(name);
  MakeNode("Frame", container);
  return *container;
}

// Stands in for layout editing. Models come back after `loadFrames`, as real ones do.
class Editor : public engine::Component, public ILayoutEdits {
 public:
  int loadFrames = 0;

  void ComponentAdded(int id, Guid, bool, Vec3 position, Quat rotation, const std::vector<Guid>&) override {
    StartRoutine(Load(id, {position, rotation}));
  }
  void ComponentDeleted(int id, bool) override {
    // The container is fetched by id before its entry goes and destroyed last, since Remove still
    // takes it. The id must belong to a placed component.
    SceneObject& container = FindComponent(id)->Owner();
    BaseComponentManager::Instance->Remove(id, container);
    engine::World::Get().Destroy(&container);
  }
  void ComponentRemove(int id, bool isComponent) override { ComponentDeleted(id, isComponent); }
  void ComponentLock(int id) override { SetLock(id, true); }
  void ComponentUnlock(int id) override { SetLock(id, false); }
  void ComponentLocked(int id) override { SetLock(id, true); }
  void ComponentUnlocked(int id) override { SetLock(id, false); }

  void PosedComponentAdded(int, const std::string&, Vec3, Quat) override {}
  void AddPointCloudUndoHandler(int, Guid, uint32_t) override {}
  void PointCloudRemove(int) override {}
  void UndoUngroup(int, const std::string&) override {}
  void RedoUngroup(int, const std::string&) override {}
  bool IsUngroupNodeLoading(int, const std::string&) const override { return false; }
  void ShowUnlockPrompt(ComponentInstance&) override {}
  void ManipulationBoxComponentSelectionMode(bool) override {}
  bool LockedComponentBoundsVisibile() const override { return true; }
  std::shared_ptr<engine::Material> LockedComponentMaterial() const override { return nullptr; }

 private:
  static void SetLock(int id, bool isLocked) {
    // The type changes before the announcement, so that whoever hears of it reads the new state.
    // Unlocking gives Movable, whatever the type was before.
    BaseComponentManager::Instance->GetLayoutDataById(id)->Type = isLocked ? Type::Locked : Type::Movable;
    LayoutState::Instance().LockChanged(id, isLocked);
  }
  // The pose is taken by value because the routine can outlast the call that started it. The
  // layout counts as loading until the model is registered and posed.
  engine::Routine Load(int id, engine::Pose pose) {
    LayoutState::Instance().SetIsLoading(true);
    for (int frame = 0; frame < loadFrames; ++frame) co_await engine::NextFrame();
    BaseComponentManager& registry = *BaseComponentManager::Instance;
    // The record of the removed component is used again, so it comes back with its former data;
    // the pose is set afterwards, when the id can be found.
    registry.Add(MakeModel(), File(1), registry.GetRemovedLayoutData(id), id, false);
    FindComponent(id)->SetLocalPose(pose);
    LayoutState::Instance().SetIsLoading(false);
  }
};

// An empty layout scene.
class LayoutScene : public testing::Test {
 protected:
  LayoutScene() {
    engine::Log::SetConsole(false);
    ILayoutEdits::Instance = editor;
    undo.Activate();
    ApplicationManager::Instance().SetCurrentBaseCADFile(File(100, "Hall"));
  }
  // Runs while the members still exist, so the editor is unhooked before it is destroyed. The undo
  // settings are reset because the manager outlives the test.
  ~LayoutScene() override {
    ILayoutEdits::Instance = nullptr;
    undo.Deactivate();
    undo.UndoAllAction = nullptr;
    undo.SetIsIgnoringMoveActions(false);
    LayoutState::Instance().Reset();
    SessionState::Instance().Leave();
    ApplicationManager::Instance().SetCurrentBaseCADFile(nullptr);
    engine::Log::SetConsole(true);
  }

  ComponentInstance& Add(const std::shared_ptr<LayoutComponent>& record, std::shared_ptr<CADFile> file = File(1)) {
    registry.Add(MakeModel(), std::move(file), record, record->InstanceID, false);
    return *registry.GetComponentForInstance(record->InstanceID);
  }
  // As a component of the opened package is.
  ComponentInstance& AddStored(const std::shared_ptr<LayoutComponent>& record) {
    registry.AddInitialComponentState(record->InstanceID, *record);
    // Set explicitly so that a test can see a later move change it to Moved.
    record->Status = Status::Unchanged;
    return Add(record);
  }
  void ShrinkToTableTop() {
    root->SetLocalScale(Vec3(0.1f));
    root->SetLocalPosition({0, 0.8f, 0});
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) world.RunFrame(0.02);
  }

  // The order of these members matters: the root is made in the world, and the registry, groups
  // and editor are then taken from what the root brought with it.
  engine::World world;
  SceneObject* root = engine::Template::Get("LayoutRoot")->Make(nullptr);
  ComponentManager& registry = *root->Get<ComponentManager>();
  GroupingManager& groups = *GroupingManager::Instance;
  Editor* editor = root->Add<Editor>();
  UndoManager& undo = UndoManager::Instance();
};
