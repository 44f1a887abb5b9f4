#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "experiences/snapshots/SnapshotMaterials.h"

namespace brindlow {

// Arranges a model as a stage describes it: which parts show, with which material, and where.
//
// A stage is first planned and then applied, both in slices, and only what differs is touched: parts that stay don't
// flicker. The result doesn't depend on what was shown before, so a change may be stopped anywhere and another begun.
// The root itself is never moved. Run one change at a time.
class StagedModel {
 public:
  // The model's present arrangement is the one that stages start from.
  StagedModel(engine::SceneObject& root, std::shared_ptr<engine::Material> transparentMaterial);

  engine::SceneObject* Root() const { return nodes_.front().object; }
  engine::SceneObject* FindPart(const std::string& instancePath) const;

  engine::Task<> ShowStage(const SnapshotEntry* stage);  // which must outlive the task
  engine::Task<> ShowHome();                             // everything as it was loaded
  engine::Task<> ShowAll();                              // the same, but parts stay where they are
  void SetAllHidden(bool isHidden);                      // off: what was shown before comes back

 private:
  // An object of the model. Those below it follow it in the list, up to `end`.
  struct Node {
    engine::Ref<engine::SceneObject> object;
    engine::Ref<engine::Renderable> renderer;
    size_t parent = 0, end = 0;
    bool isPart = false;  // else a mesh of one
    engine::Pose pose;
    engine::Vec3 scale;
    MaterialOverride* look = nullptr;  // as it is applied now
  };
  struct Wanted {
    bool isActive = true;
    MaterialOverride* look = nullptr;
  };
  using Plan = std::vector<Wanted>;  // by node
  struct Move {
    size_t node;
    const SnapshotInstance* instance;
  };

  void AddNodes(engine::SceneObject& object, size_t parent);
  std::optional<size_t> FindNode(const SnapshotInstance& instance) const;
  void PlanShown(Plan& plan, size_t part) const;
  void PlanLook(Plan& plan, size_t part, const SnapshotInstance& instance);
  void PlanTransparent(Plan& plan, size_t part);

  engine::Task<> Hide(const Plan* plan, engine::TimeSlice* slice);
  engine::Task<> ResetPoses(engine::TimeSlice* slice);
  void Apply(const Move& move);
  engine::Task<> Show(const Plan* plan, engine::TimeSlice* slice);

  std::vector<Node> nodes_;  // the root first
  std::unordered_map<std::string, size_t> instances_;
  std::vector<engine::Ref<engine::SceneObject>> hidden_;  // by SetAllHidden
  SnapshotMaterials materials_;
  MaterialOverride transparent_;
};

}  // namespace brindlow
