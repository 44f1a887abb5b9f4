/*
 * Keeps a buffer on the graphics card equal to an array of records. Update either writes the whole
 * array or, when few records changed, uploads just those with their indices and lets a compute
 * program put them in place.
 */
#include "engine/render/RecordTable.h"

#include "engine/render/ProgramStore.h"

namespace engine {

RecordTable::RecordTable(gpu::Device& device, ProgramStore& programs, uint32_t recordBytes)
    : device_(device), programs_(programs), recordBytes_(recordBytes) {
  // Gives Buffer() a handle from the start. capacity_ stays 0, so the first records replace this
  // buffer.
  buffer_ = device_.CreateBuffer(recordBytes);
}

RecordTable::~RecordTable() {
  device_.DeleteBuffer(buffer_);
}

void RecordTable::Update(const void* records, size_t count, std::span<const uint32_t> changed) {
  const bool grows = count > capacity_;
  if (grows) {
    device_.DeleteBuffer(buffer_);
    // Half as much again is spare: 1000 records make room for 1500. The handle changes here, so
    // Buffer() must be asked again after Update.
    capacity_ = count + count / 2;
    buffer_ = device_.CreateBuffer(capacity_ * recordBytes_);
  }
  // A new buffer holds nothing yet and needs every record. Otherwise, of 1000 records, 250 changes
  // are scattered and 251 cause a full write.
  if (grows || changed.size() > count / 4) {
    if (grows || !changed.empty()) device_.WriteBuffer(buffer_, 0, records, count * recordBytes_);
    return;
  }
  if (changed.empty()) return;

  const auto* source = static_cast<const std::byte*>(records);
  const size_t changeBytes = changed.size() * recordBytes_;
  const gpu::Stream changes = device_.Allocate(changeBytes);
  for (size_t i = 0; i < changed.size(); ++i)
    std::memcpy(changes.data + i * recordBytes_, source + size_t{changed[i]} * recordBytes_, recordBytes_);
  const gpu::Stream places = device_.Allocate(changed.size_bytes());
  std::memcpy(places.data, changed.data(), changed.size_bytes());
  const uint32_t sizes[4] = {static_cast<uint32_t>(changed.size()), recordBytes_ / 16};
  const gpu::Stream sizeStream = device_.Allocate(sizeof sizes);
  std::memcpy(sizeStream.data, sizes, sizeof sizes);

  device_.UseProgram(programs_.For(ProgramStore::Fixed::Scatter));
  device_.BindStorage(0, buffer_);
  device_.BindStorage(1, changes, changeBytes);
  device_.BindStorage(2, places, changed.size_bytes());
  device_.BindUniforms(2, sizeStream, sizeof sizes);
  // One group for each 64 pieces of 16 bytes, rounded up: 100 records of 48 bytes are 300 pieces
  // and take 5 groups.
  device_.Dispatch(static_cast<int>((sizes[0] * sizes[1] + 63) / 64));
}

}  // namespace engine
