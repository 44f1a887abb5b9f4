#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"
#include "web/records/CADFile.h"

namespace engine {
class Material;
}

namespace brindlow {

class SceneryAssembly;
class UngroupBehaviour;
class UngroupNode;

// The mode "Load Detail": a trigger pull replaces the node of a scenery under the pointer by the detailed model that
// the scenery's "ungroup" experience has for it.
class UngroupManager : public engine::Component, public ILayoutTool {
  RECORD(UngroupManager);

 public:
  static inline engine::Ref<UngroupManager> Instance;

  // Keeps IsProcessing true for as long as it lives.
  using Processing = std::shared_ptr<const void>;

  engine::Event<bool> UngroupModeChanged;

  // Gives the scenery its UngroupBehaviour, if its model has the experience and the site enables the feature.
  engine::Task<> LoadUngroupExperience(engine::Ref<engine::SceneObject> scenery, std::shared_ptr<CADFile> file);
  void StartLoadingUngroupExperience(engine::SceneObject& scenery, std::shared_ptr<CADFile> file);
  void AddNewUngroupBehaviour(UngroupBehaviour& behaviour);
  void RemoveUngroupBehaviour(UngroupBehaviour& behaviour);

  bool IsProcessing() const { return processing_.use_count() > 1; }  // a package or a detail is being loaded
  Processing BeginProcessing() const { return processing_; }
  bool IsLoadingDetail() const { return detail_.use_count() > 1; }
  Processing BeginDetail() const { return std::make_shared<std::pair<Processing, Processing>>(processing_, detail_); }
  // Details are loaded one at a time, so that undo records follow the order of the details' ids. The ids are not sent:
  // a late joiner gives them out in the order of those records.
  engine::Semaphore& DetailLoads() { return detailLoads_; }

  bool IsUngroupModeOn() const { return hover_.IsRunning(); }
  void EnableUngroup();
  void DisableUngroup();
  void EnterMode() override { EnableUngroup(); }
  void LeaveMode() override { DisableUngroup(); }
  void UngroupFocusedNode();  // the one pointed at last, also when the pointer is on nothing now

  // For redo, undo and the presenter's edits: neither recorded nor published.
  void UngroupNodeFromName(const ComponentInstance& instance, const std::string& nodeName);
  void UndoUngroup(int instanceId, const std::string& nodeName);
  void UndoAllUngroups();  // published
  // To be called before a scenery is taken out: if that is undone, the presenter loads its details again.
  void KeepDetailsOf(const SceneryAssembly& scenery);
  static UngroupNode* GetChildUngroupNodeByName(const ComponentInstance& instance, const std::string& nodeName);

  const std::shared_ptr<engine::Material>& BoundingBoxMaterial() const { return boundingBoxMaterial_; }
  const std::shared_ptr<engine::Material>& HoveredMaterial() const { return hoveredMaterial_; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  engine::Routine MonitorHover();
  void ClearHover();
  void LoadKeptDetails(int sceneryId, const UngroupBehaviour& behaviour);

  std::shared_ptr<engine::Material> boundingBoxMaterial_, hoveredMaterial_;
  std::vector<engine::Ref<UngroupBehaviour>> ungroupBehaviours_;
  Processing processing_ = std::make_shared<bool>(), detail_ = std::make_shared<bool>();
  engine::Semaphore detailLoads_{1};
  std::map<int, std::map<int, std::string>> keptDetails_;  // by scenery: the details' former ids and their nodes
  engine::RoutineHandle hover_;
  engine::Ref<engine::SceneObject> focusedObject_;
  engine::Ref<UngroupNode> focusedUngroupNode_;
};

}  // namespace brindlow
