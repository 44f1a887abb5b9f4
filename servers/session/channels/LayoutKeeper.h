#pragma once

#include "OrderedRecords.h"
#include "protocol/records/LayoutActionDecoder.h"

namespace brindlow::server {

// The edits that turn the stored layout into the present one: the latest of each kind for each component, in an order
// in which a component comes before its parts and its edits.
class LayoutKeeper : public LayoutActionDecoder<BaseNetworkedBehaviour> {
 public:
  void ClearState() override;
  std::optional<engine::Bytes> GetState() override;

 protected:
  void Receive(const LayoutEdit& edit) override;

 private:
  struct Key {
    LayoutAction kind;
    int id = 0;           // an instance or a line
    uint64_t serial = 0;  // tells a line's segments apart
    auto operator<=>(const Key&) const = default;
  };
  using Records = OrderedRecords<Key, LayoutRecord>;

  void Keep(const LayoutRecord& record);
  void KeepAdd(int instance, const LayoutRecord& record);
  void KeepEdit(LayoutAction kind, int instance, const LayoutRecord& record);
  void KeepRemoval(const layout_record::Remove& removal);
  void KeepModification(const layout_record::ChecklistModification& change);
  void UndoUngroup(const layout_record::UndoUngroup& undo);

  Records records_;
  // By removed model: what applies when an undo brings it back.
  std::map<int, Records> removed_;
  std::map<int, std::vector<std::string>> ungroups_;                 // node names by instance
  std::vector<layout_record::ChecklistModification> modifications_;  // of the open checklist
  uint64_t lastSerial_ = 0;
};

}  // namespace brindlow::server
