/*
 * Declares a channel that shares material edits: the listener overrides send them, and the Perform
 * overrides and LoadState apply them to the action handler. Which Perform method receives an edit
 * depends on the relay call that sent it, so the two have to be changed together.
 */
#pragma once

#include "collaboration/channels/FeatureChannel.h"
#include "manipulation/SwapMaterialActions.h"

namespace brindlow {

// Carries paint, its reset and the choice of a material configuration.
class NetworkedSwapMaterialBehaviour : public FeatureChannel<ISwapMaterialActionListener, ISwapMaterialActionHandler> {
 public:
  NetworkedSwapMaterialBehaviour() : FeatureChannel(NetworkedActionType::SwapMaterial) {}

  void ResetMaterials() override;
  void ResetMaterial(const std::string& path, MaterialSelectionMode selectionMode) override;
  void ChangeMaterial(int instanceId, const std::string& path, MaterialSelectionMode selectionMode,
                      const engine::Material& material) override;
  void ChangeConfiguration(int index) override;
  void RemoveMaterialChanges(int instanceId) override;

  // Serves three actions; modelRef is used by RemoveMaterialChanges and value by
  // ChangeConfiguration.
  void PerformIntAction(int modelRef, int actionId, int value) override;
  void PerformIntStringAction(int modelRef, int actionId, int mode, const std::string& path) override;
  // material is the text form made by ChangeMaterial, not a name or a path.
  void PerformStringIntStringAction(int modelRef, int actionId, const std::string& path, int mode,
                                    const std::string& material) override;
  void SelectModel(const std::string&, MaterialSelectionMode) override {}  // a selection is not shared

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  // Runs the handler's closing step after the replay and expects the handler to be set.
  void StateLoaded() override { actionHandler_->ProcessedLateJoinState(); }
};

}  // namespace brindlow
