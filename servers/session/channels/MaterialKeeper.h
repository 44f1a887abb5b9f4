/*
 * Keeps the paints and resets that a late joiner has to replay, along with the latest
 * configuration. The configuration is written first and the picks follow in the order of their
 * last change. Clearing the picks does not touch the configuration, and a new configuration leaves
 * the picks in place; only ClearState drops both.
 */
#pragma once

#include "OrderedRecords.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// The last paint or reset for each pick (a part and a selection mode), in order, as picks may overlap.
class MaterialKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override {
    picks_.Clear();
    configuration_.reset();
  }
  std::optional<engine::Bytes> GetState() override {
    StateWriter writer;
    if (configuration_) writer.WriteTyped(*configuration_);
    writer.WriteBytes(picks_.Written());
    return writer.Take();
  }

  void PerformIntAction(int instance, int actionId, int value) override {
    const SwapMaterialAction action{actionId};
    if (action == SwapMaterialAction::ResetMaterials) picks_.Clear();
    if (action == SwapMaterialAction::ChangeConfiguration) configuration_ = MaterialConfigurationRecord{value};
    // Resets have no instance to compare and stay; only the paints made for this instance go.
    if (action == SwapMaterialAction::RemoveMaterialChanges)
      picks_.EraseIf([=](const auto&, const MaterialRecord& record) {
        const auto* change = std::get_if<MaterialChangeRecord>(&record);
        return change && change->instance == instance;
      });
  }
  void PerformIntStringAction(int, int actionId, int mode, const std::string& path) override {
    // A reset is stored rather than just erasing the paint, since an earlier paint on an
    // overlapping pick would otherwise show on this part after a replay.
    if (SwapMaterialAction{actionId} == SwapMaterialAction::ResetMaterial)
      picks_.Put({path, mode}, MaterialResetRecord{path, mode});
  }
  void PerformStringIntStringAction(int instance, int actionId, const std::string& path, int mode,
                                    const std::string& material) override {
    if (SwapMaterialAction{actionId} == SwapMaterialAction::ChangeMaterial)
      picks_.Put({path, mode}, MaterialChangeRecord{instance, path, mode, material});
  }

 private:
  OrderedRecords<std::pair<std::string, int>, MaterialRecord> picks_;
  std::optional<MaterialConfigurationRecord> configuration_;
};

}  // namespace brindlow::server
