#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "inspection/hiding/HideShowActions.h"
#include "inspection/hiding/PartVisibilityQueue.h"
#include "model/MeshVisibility.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/RemoteEditQueue.h"

namespace brindlow {

// Hides parts, or makes them transparent, and shows them again, the last one first. Also keeps the table of parts by
// instance path, such as "0:Axle:Wheel:", by which sessions name them.
class HideShowManager : public engine::Component, public IHideShowActionHandler {
  RECORD(HideShowManager);
  static inline engine::Ref<HideShowManager> Instance;
  static constexpr int kMaximumTries = 241;  // two minutes, for an edit whose part has not been loaded

  // Instance paths ------------------------------------------------------------------------------
  // Replaces the table by the given map from instance path to part, and forgets the order of hiding.
  template <class Map>
  void SetIntialInstances(const Map& instances) {
    hiddenComponents_.clear();
    instances_ = {instances.begin(), instances.end()};
  }
  void AddToInstances(const engine::SceneObject& modelRoot);
  void AddInstance(MeshNodeViewModel& part);                       // an existing entry is kept
  void RemoveFromInstances(const engine::SceneObject& modelRoot);  // its hidden parts are forgotten, not shown
  // A part, or with "0:Axle:Wheel:MESH_7" a direct child of one. None when there is no such object.
  engine::SceneObject* GetInstanceObject(const std::string& instanceName) const;

  // Hiding: `component` is the object of a part; all objects below it are included ---------------------
  void Hide(engine::SceneObject& component, bool updateParents);
  void Show(engine::SceneObject& component, bool updateParents);
  engine::SceneObject* Show();  // the part that was hidden last; none when nothing is hidden
  bool ShowAll();               // false when nothing was hidden
  bool CanShow() const;
  bool IsTransparent() const { return MeshVisibility::IsSeeThrough(); }
  void SetHideMode(bool useTransparency);                   // also for the parts that are hidden already
  bool IsSwitching() const { return switching_.IsBusy(); }  // large sub-assemblies take several frames
  void Reset();                                             // forgets what is hidden, without showing it
  void RemoveFromHiddenStructsIfPresent(engine::SceneObject* objectToRemove);  // all its parts have been shown
  static inline engine::Event<> Changed;  // CanShow or IsTransparent may have changed

  // Other users' edits --------------------------------------------------------------------------
  void SetActiveState(bool isActive) override {
    if (isActive) ProcessRequests();  // before this user's own edits
  }
  void SetInstanceVisibility(int instanceId, bool visibility, const std::string& instanceName) override;
  void ShowAllInstances() override;
  // Edits whose part is not in the table yet are retried automatically. This retries them now.
  void ProcessRequests();

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  using HiddenStruct = PartVisibilityQueue::HiddenStruct;

  bool IsPartlyShown(const engine::SceneObject& component) const;
  void Reveal(engine::SceneObject& component, bool updateParents);
  void ForgetHiddenBelow(const engine::SceneObject& component);
  void DropDestroyedParts();
  bool ApplyRemote(bool visibility, const std::string& instanceName);

  std::unordered_map<std::string, engine::Ref<MeshNodeViewModel>> instances_;
  std::vector<engine::Ref<engine::SceneObject>> hiddenComponents_;             // oldest first; may hold a part twice
  std::unordered_map<uint64_t, std::shared_ptr<HiddenStruct>> hiddenStructs_;  // by the key of the part's object
  PartVisibilityQueue switching_;
  RemoteEditQueue delayedRequests_{kMaximumTries};
};

}  // namespace brindlow
