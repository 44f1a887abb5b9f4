#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "guides/objects/ActivatorType.h"

namespace engine {
class Material;
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

class ToolActivator;

// The template and picture of one type of tool activator.
struct ActivatorKind {
  RECORD(ActivatorKind);
  ActivatorType Type{};
  std::shared_ptr<engine::Template> Template;
  std::shared_ptr<engine::Sprite> Sprite;
};

// Makes the tool activators of a guide, from its data and for its author.
// TODO(guides): the hand tools: ToolboxVR, EquipTool, RemoveEquippedTool, the tool slot.
class Toolbox : public engine::Component {
  RECORD(Toolbox);

 public:
  static inline engine::Ref<Toolbox> Instance;

  ToolActivator* CreateNewToolActivator(ActivatorType type);
  ToolActivator* CreateToolActivatorFromData(ActivatorType type, int instanceIndex);
  bool StartingActivatorsLoaded() const { return !loading_.IsRunning(); }  // they are made in slices
  void UnloadTools();

  std::shared_ptr<engine::Template> GetToolActivatorPrefab(ActivatorType type) const;  // or none
  std::shared_ptr<engine::Sprite> ToolSprite(ActivatorType activator) const;           // or none
  const std::shared_ptr<engine::Material>& LinkedToolActivatorMat() const { return linkedToolActivatorMat_; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  const ActivatorKind* FindKind(ActivatorType type) const;
  ToolActivator* Make(ActivatorType type) const;
  engine::Routine CreateStartingActivators();

  engine::Ref<engine::SceneObject> activatorContainer_;
  std::vector<ActivatorKind> activators_;
  std::shared_ptr<engine::Material> linkedToolActivatorMat_;
  engine::RoutineHandle loading_;
};

}  // namespace brindlow
