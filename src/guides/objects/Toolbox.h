#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "guides/objects/ActivatorType.h"

namespace engine {
class Material;
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

class Tool;
class ToolActivator;

// The template, picture and name of one type of tool activator.
struct ActivatorKind {
  RECORD(ActivatorKind);
  ActivatorType Type{};
  std::shared_ptr<engine::Template> Template;
  std::shared_ptr<engine::Sprite> Sprite;
  std::string Caption;
};

// Keeps the hand tools, which stand below it, and makes the tool activators of a guide, from its data and for its
// author.
class Toolbox : public engine::Component {
  RECORD(Toolbox);

 public:
  static inline engine::Ref<Toolbox> Instance;

  // Hand tools ----------------------------------------------------------------------------------------
  engine::Event<> EquipStateChanged;

  virtual void EquipTool(GuidesTool tool) = 0;  // in place of the one in the hand
  virtual void UseTool(GuidesTool tool, ToolActivator& activator) = 0;
  virtual void UseToolForAutoPlayback(ToolActivator& activator) = 0;
  void RemoveEquippedTool();
  Tool* EquippedTool() const { return equippedTool_; }
  bool ToolEquipped() const { return EquippedTool(); }
  engine::SceneObject* ToolSlot() const { return toolSlot_; }         // on the right controller
  std::shared_ptr<engine::Sprite> ToolSprite(GuidesTool tool) const;  // or none, with an error in the log

  // Activators ----------------------------------------------------------------------------------------
  ToolActivator* CreateNewToolActivator(ActivatorType type);
  ToolActivator* CreateToolActivatorFromData(ActivatorType type, int instanceIndex);
  bool StartingActivatorsLoaded() const { return !loading_.IsRunning(); }  // they are made in slices
  void UnloadTools();

  std::shared_ptr<engine::Template> GetToolActivatorPrefab(ActivatorType type) const;  // or none
  std::shared_ptr<engine::Sprite> ToolSprite(ActivatorType activator) const;           // or none
  std::string ToolCaption(ActivatorType activator) const;                              // or none
  const std::shared_ptr<engine::Material>& LinkedToolActivatorMat() const { return linkedToolActivatorMat_; }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;
  Tool* FindTool(GuidesTool type) const;

  std::vector<engine::Ref<Tool>> tools_;
  engine::Ref<Tool> equippedTool_;
  engine::Ref<engine::SceneObject> toolSlot_;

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
