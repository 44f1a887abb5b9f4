/*
 * Records each alternative under its instance and id and marks at most one per instance as active.
 * An instance with none active shows its original. Loading, resetting and removing all work on the
 * same records, which GetState writes whole.
 */
#pragma once

#include "OrderedRecords.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// Every alternative that was loaded for a component, so that all users know them by the same ids, and which is shown.
class SwapKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { alternatives_.Clear(); }
  std::optional<engine::Bytes> GetState() override { return alternatives_.Written(); }

  void PerformIntStringAction(int instance, int actionId, int alternative, const std::string& text) override {
    const std::optional<engine::Guid> model = engine::Guid::Parse(text);
    if (SwapComponentAction{actionId} != SwapComponentAction::LoadAlternativeModel || !model) return;
    // The others must be switched off before the new one is put: after loading 1 and then 2, both
    // are kept, but only 2 is active.
    ShowOriginal(instance);
    alternatives_.Put({instance, alternative}, {instance, alternative, *model, true});
  }
  void PerformBoolAction(int instance, int actionId, bool) override {
    const SwapComponentAction action{actionId};
    // A reset keeps the alternatives and their ids, whereas a removal forgets them.
    if (action == SwapComponentAction::ResetModel) ShowOriginal(instance);
    if (action == SwapComponentAction::RemoveModel)
      alternatives_.EraseIf([=](const auto&, const AlternativeRecord& record) { return record.instance == instance; });
  }

 private:
  void ShowOriginal(int instance) {
    alternatives_.ForEach([=](AlternativeRecord& record) {
      if (record.instance == instance) record.isActive = false;
    });
  }

  OrderedRecords<std::pair<int, int>, AlternativeRecord> alternatives_;
};

}  // namespace brindlow::server
