/*
 * Tracks the outlines of nodes by instance, path and action. As the action is part of the key, a
 * node can have an outline record and a colour record side by side, and switching the outline off
 * erases just the first. GetState writes both sorts in the order in which they were last put.
 */
#pragma once

#include "OrderedRecords.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// Which nodes are outlined, and their colours, which outlast an outline.
class OutlineKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { records_.Clear(); }
  std::optional<engine::Bytes> GetState() override { return records_.Written(); }

  void PerformBoolStringAction(int instance, int actionId, bool isOn, const std::string& path) override {
    const ProductStructureAction action{actionId};
    if (action != ProductStructureAction::SetOutlineState) return;
    if (isOn)
      records_.Put({instance, path, action}, OutlineOnRecord{instance, path});
    else
      records_.Erase({instance, path, action});
  }
  void PerformAnyAction(int instance, int actionId, const std::vector<bool>&, const std::vector<int>&,
                        const std::vector<std::string>& strings, const std::vector<engine::Vec3>&) override {
    const ProductStructureAction action{actionId};
    // The first string is the node's path and the second its colour; a message with fewer than two
    // is ignored.
    if (action == ProductStructureAction::SetOutlineColour && strings.size() >= 2)
      records_.Put({instance, strings[0], action}, OutlineColourRecord{instance, strings[0], strings[1]});
  }
  void PerformBoolAction(int instance, int actionId, bool) override {
    // This goes by instance alone, so the colours are dropped here along with the outlines.
    if (ProductStructureAction{actionId} == ProductStructureAction::RemoveOutlineChanges)
      records_.EraseIf([=](const Key& key, const auto&) { return std::get<int>(key) == instance; });
  }

 private:
  using Key = std::tuple<int, std::string, ProductStructureAction>;
  OrderedRecords<Key, OutlineRecord> records_;
};

}  // namespace brindlow::server
