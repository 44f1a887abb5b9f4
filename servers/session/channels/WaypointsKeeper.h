/*
 * Joins the numbered pieces of a text and replaces the kept list only once the last piece is in,
 * so GetState gives no half-received list.
 */
#pragma once

#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/StateWriter.h"

namespace brindlow::server {

// The last list of waypoints of which all pieces have come.
class WaypointsKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override {
    xml_.clear();
    joined_.clear();
    nextIndex_ = 0;
  }
  std::optional<engine::Bytes> GetState() override {
    StateWriter writer;
    if (!xml_.empty()) writer.WriteText(xml_);
    return writer.Take();
  }

  void PerformIntStringAction(int, int total, int index, const std::string& piece) override {
    // Piece 0 starts afresh at any time; another piece counts only directly after its predecessor.
    // If 2 follows 0, it is dropped.
    if (index != 0 && index != nextIndex_) return;
    if (index == 0) joined_.clear();
    joined_ += piece;
    nextIndex_ = index + 1;
    if (nextIndex_ == total) xml_ = joined_;
  }

 private:
  std::string xml_, joined_;
  int nextIndex_ = 0;
};

}  // namespace brindlow::server
