/*
 * Mirrors the undo and redo stacks by replaying the relayed undo actions on two vectors. An undo
 * or redo moves the top record from one stack to the other, while other kept records are pushed as
 * new steps. GetState writes both stacks, undo first.
 */
#pragma once

#include "engine/data/DataError.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/Overloaded.h"
#include "protocol/records/UndoRecords.h"
#include "protocol/StateReader.h"

namespace brindlow::server {

// The presenter's undo and redo stacks.
class UndoKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { undo_ = redo_ = {}; }
  std::optional<engine::Bytes> GetState() override {
    StateWriter writer;
    writer.WriteAll(undo_, redo_);
    return writer.Take();
  }

  // A record that can't be read is dropped, as by the clients.
  void PerformByteArrayAction(int, int actionId, const engine::Bytes& payload) override {
    // Undoing all moves the records one by one, which turns their order round: from A, B the redo
    // stack becomes B, A, so the next redo is A.
    const Overloaded keep{[this](undo_record::Undo) { MoveTop(undo_, redo_); },
                          [this](undo_record::Redo) { MoveTop(redo_, undo_); },
                          [this](undo_record::UndoAll) {
                            while (!undo_.empty()) MoveTop(undo_, redo_);
                          },
                          [](const undo_record::DeletePointCloud&) {}, [this](const auto& record) { Push(record); }};
    try {
      StateReader reader(payload);
      if (const auto record = undo_record::Read(reader, actionId)) std::visit(keep, *record);
    } catch (const engine::DataError& error) {
      engine::Log::Warning("[Session] An undo record of type {} was dropped: {}", actionId, error.what());
    }
  }

 private:
  using Stack = std::vector<undo_record::Any>;  // the top is last

  void Push(undo_record::Any record) {
    // At the limit the oldest step gives way. As a push empties redo_ and a move keeps the total,
    // neither stack can outgrow kLongestList.
    if (undo_.size() == StateWriter::kLongestList) undo_.erase(undo_.begin());
    undo_.push_back(std::move(record));
    redo_.clear();
  }
  static void MoveTop(Stack& from, Stack& to) {
    if (from.empty()) return;
    to.push_back(std::move(from.back()));
    from.pop_back();
  }

  Stack undo_, redo_;
};

}  // namespace brindlow::server
