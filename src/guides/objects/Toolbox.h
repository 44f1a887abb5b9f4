#pragma once

#include <memory>
#include <optional>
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

// Keeps the hand tools, which stand below it, and puts the chosen one into the right hand. It makes the tool activators
// of a guide, from its data and for its author.
class Toolbox : public engine::Component {
  RECORD(Toolbox, "ToolboxVR");

 public:
  static inline engine::Ref<Toolbox> Instance;

  // Hand tools ----------------------------------------------------------------------------------------
  engine::Event<> EquipStateChanged;

  void EquipTool(GuidesTool tool);  // in place of the one in the hand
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

  // No caller yet.
  void UseTool(GuidesTool, ToolActivator&) {}  // the hand does that
  void UseToolForAutoPlayback(ToolActivator&) {}

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;
  void OnDestroy() override;

 private:
  Tool* FindTool(GuidesTool type) const;
  void OnOverlayMenuActiveStateChanged(bool isOpen);
  void CancelAnimations();
  void PutEverythingAway();

  const ActivatorKind* FindKind(ActivatorType type) const;
  ToolActivator* Make(ActivatorType type) const;
  engine::Routine CreateStartingActivators();

  std::vector<engine::Ref<Tool>> tools_;
  engine::Ref<Tool> equippedTool_;
  std::optional<GuidesTool> putAwayForMenu_;
  engine::Ref<engine::SceneObject> toolSlot_;

  engine::Ref<engine::SceneObject> activatorContainer_;
  std::vector<ActivatorKind> activators_;
  std::shared_ptr<engine::Material> linkedToolActivatorMat_;
  engine::RoutineHandle loading_;
};

using ToolboxVR = Toolbox;

}  // namespace brindlow
