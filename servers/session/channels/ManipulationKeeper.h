#pragma once

#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// The presenter's box, if there is one, with its pose and the section planes that were moved.
class ManipulationKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { box_.reset(); }
  std::optional<engine::Bytes> GetState() override {
    StateWriter writer;
    writer.Write(box_.has_value());
    if (box_) writer.Write(*box_);
    return writer.Take();
  }

  void PerformBoolAction(int, int, bool) override { box_.reset(); }
  void PerformIntBoolAction(int, int, int index, bool grouped) override { box_ = BoxRecord{grouped, index}; }
  // The plane that was moved last is the one on show.
  void PerformIntVectorAction(int, int, int plane, engine::Vec3 position) override {
    if (!box_) return;
    std::erase_if(box_->planes, [=](const SectionPlaneRecord& earlier) { return earlier.plane == plane; });
    box_->planes.push_back({plane, position});
  }
  // A short message has only the pose, and leaves the size that a full one gave.
  void PerformIntVectorArrayAction(int, int, int, const std::vector<engine::Vec3>& vectors) override {
    if (!box_) return;
    box_->transform.resize(std::max(box_->transform.size(), vectors.size()));
    std::ranges::copy(vectors, box_->transform.begin());
  }

 private:
  std::optional<BoxRecord> box_;
};

}  // namespace brindlow::server
