#pragma once

#include <cstdint>
#include <span>

#include "engine/render/gl/Device.h"

namespace engine {

class ProgramStore;

// The graphics card's copy of an array of records, of which few change from frame to frame.
class RecordTable {
 public:
  RecordTable(gpu::Device& device, ProgramStore& programs, uint32_t recordBytes);
  ~RecordTable();

  void Update(const void* records, size_t count, std::span<const uint32_t> changed);
  gpu::Handle Buffer() const { return buffer_; }

 private:
  gpu::Device& device_;
  ProgramStore& programs_;
  uint32_t recordBytes_;  // a multiple of 16
  gpu::Handle buffer_ = 0;
  size_t capacity_ = 0;
};

}  // namespace engine
