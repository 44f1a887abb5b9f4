/*
 * Reduces animation actions to at most two records per instance, one for the selection and one for
 * playback, under separate keys so that a new playback command leaves the selection standing.
 * GetState writes them in the order in which they were last put, so a selection goes out before
 * the playback that followed it.
 */
#pragma once

#include "OrderedRecords.h"
#include "protocol/BaseNetworkedBehaviour.h"
#include "protocol/records/StateRecords.h"

namespace brindlow::server {

// For each instance the chosen animation, and the last playback command since.
class AnimationKeeper : public BaseNetworkedBehaviour {
 public:
  void ClearState() override { records_.Clear(); }
  std::optional<engine::Bytes> GetState() override { return records_.Written(); }

  void PerformIntIntAction(int instance, int, int definition, int animation) override {
    // The earlier playback was about the previous animation, so a late joiner must not replay it
    // on the new one.
    records_.Erase({instance, AnimationCommandType::Playback});
    records_.Put({instance, AnimationCommandType::Selection},
                 AnimationSelectionRecord{instance, definition, animation});
  }
  void PerformIntBoolAction(int instance, int command, int frame, bool loop) override {
    records_.Put({instance, AnimationCommandType::Playback}, AnimationPlaybackRecord{instance, command, frame, loop});
  }
  void PerformBoolAction(int instance, int, bool) override {
    records_.Erase({instance, AnimationCommandType::Selection});
    records_.Erase({instance, AnimationCommandType::Playback});
  }

 private:
  OrderedRecords<std::pair<int, AnimationCommandType>, AnimationRecord> records_;
};

}  // namespace brindlow::server
