/*
 * Rebuilds a state that arrives in pieces: an announcement sets the count, chunks are joined as
 * they come, and the last one hands the whole to SetState. Chunks carry no index, so they must
 * arrive in order.
 */
#include "protocol/BaseNetworkedBehaviour.h"

namespace brindlow {

using engine::Log;

void BaseNetworkedBehaviour::ReceiveStateAlert(int numberSegments) {
  Log::Write(ChunkLogLevel(), fmt::format("Waiting for {} state segments.", numberSegments));
  // A new announcement drops whatever was left of an unfinished state.
  joined_.clear();
  announcedChunks_ = numberSegments;
  receivedChunks_ = 0;
  // No chunk will follow to complete it, so an empty state is delivered at once.
  if (numberSegments <= 0) FinishState();
}

void BaseNetworkedBehaviour::ReceiveChunk(const engine::Bytes& chunk) {
  // Ignores chunks beyond the announced count or before any announcement.
  if (receivedChunks_ >= announcedChunks_) return;
  joined_.insert(joined_.end(), chunk.begin(), chunk.end());
  if (++receivedChunks_ == announcedChunks_) FinishState();
}

void BaseNetworkedBehaviour::FinishState() {
  Log::Write(ChunkLogLevel(), fmt::format("Assembling state from chunks. Number of chunks: {}", receivedChunks_));
  Log::Write(ChunkLogLevel(), fmt::format("Total length of sum of chunks: {}", joined_.size()));
  Log::Write(ChunkLogLevel(), fmt::format("Total length of assembled state: {}", joined_.size()));
  // The exchange empties the buffer before SetState runs, ready for the next state.
  SetState(std::exchange(joined_, {}));
}

}  // namespace brindlow
