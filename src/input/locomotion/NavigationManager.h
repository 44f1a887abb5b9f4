#pragma once

#include <memory>
#include <span>
#include <stop_token>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Mesh;
class MeshRenderer;
class MeshShape;
struct NavMeshSource;
}  // namespace engine

namespace brindlow {

// Keeps the walkable area of the loaded models: a navigation mesh that users see and teleport onto. It is
// built in the background, and only when teleport mode is on and something has changed. The object's first
// child shows it.
class NavigationManager : public engine::Component {
  RECORD(NavigationManager);

 public:
  static constexpr int kOrder = -310;  // before the TeleportController
  static inline engine::Ref<NavigationManager> Instance;

  // Registers the active model meshes below `root`; nothing when there are none. The main model registers itself.
  void AddMeshes(engine::SceneObject* root);
  void RemoveMeshes(engine::SceneObject* root, bool canRefresh);
  void ClearMeshes();

  // After something below a root has moved; an unknown root is registered instead. Cheap enough for every
  // frame of a move: the poses are read when the area is next built.
  void ModifyMeshes(engine::SceneObject* root, engine::SceneObject* modified);
  void ModifyMeshes(std::span<engine::SceneObject* const> roots, std::span<engine::SceneObject* const> modified);
  void RefreshMeshes();  // the same for all roots

  void SetCanAutoGenerate(bool isAllowed);  // forbidding hides the area at once
  void UpdateNavigation(bool isActive);     // shows the area, after building it if need be, or hides it
  bool IsUpdating() const { return build_.IsRunning(); }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  using Meshes = std::vector<engine::Ref<engine::MeshRenderer>>;

  bool Unregister(uint64_t rootKey);
  void OnMainModelChanged();
  void MarkChanged();
  void MarkChangedAndRefresh();
  engine::Routine Build();
  engine::Task<std::vector<engine::NavMeshSource>> CollectSources(std::stop_token cancel) const;
  void ShowIfReady();

  float tiling_ = 1;  // texture repeats across the area
  float userRadius_ = 0.15f;
  float slopeAngle_ = 5;
  float stepHeight_ = 0;
  float minArea_ = 0.7f;

  std::unordered_map<uint64_t, Meshes> navRoots_;  // by the root's key
  std::unordered_set<uint64_t> meshSources_;       // the keys of all those meshes
  uint64_t mainModelKey_ = 0;
  engine::Ref<engine::SceneObject> navigationObject_;
  std::shared_ptr<engine::Mesh> navMesh_;
  std::shared_ptr<engine::MeshShape> navShape_;  // keeps the search tree that the collider uses
  engine::RoutineHandle build_;
  std::stop_source cancelBuild_;
  bool hasChanged_ = true;  // since the last finished build
  bool canAutoGenerate_ = true;
  bool isWanted_ = false;  // to be shown
};

}  // namespace brindlow
