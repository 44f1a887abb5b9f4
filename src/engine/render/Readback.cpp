/*
 * Copies pictures from the graphics card into mapped buffers without waiting for it. Start takes a
 * free buffer of the right size and begins the copy, IsReady watches its fence, and ToImage makes
 * an Image of the bytes. The mutex keeps Release from unmapping the pixels under a copying thread.
 */
#include "engine/render/Readback.h"

namespace engine {
namespace {
constexpr double kSecondsKept = 5;
}

bool Readback::IsReady() {
  if (fence_ && device_->HasPassed(fence_)) device_->DeleteFence(std::exchange(fence_, nullptr));
  return !fence_;
}

Image Readback::ToImage() const {
  std::lock_guard lock(mutex_);
  if (!pixels_) return {};
  Image image(size_.x, size_.y);
  const size_t rowBytes = size_.x * sizeof(Color32);
  // OpenGL delivers the bottom row first and Image starts at the top: of 4 rows, row 0 goes to row
  // 3.
  for (int row = 0; row < size_.y; ++row)
    std::memcpy(&image.At(0, size_.y - 1 - row), pixels_ + row * rowBytes, rowBytes);
  for (Color32& pixel : image.Pixels()) pixel.a = 255;
  return image;
}

void Readback::Release() {
  std::lock_guard lock(mutex_);
  pixels_ = nullptr;
  device_->DeleteFence(std::exchange(fence_, nullptr));
  device_->DeleteBuffer(buffer_);
}

ReadbackPool::~ReadbackPool() {
  for (const auto& readback : all_) readback->Release();
}

std::shared_ptr<Readback> ReadbackPool::FindOrMake(Int2 size) {
  // A count of 1 means that only the pool holds it.
  for (const auto& readback : all_)
    if (readback.use_count() == 1 && readback->size_ == size) return readback;
  auto readback = all_.emplace_back(std::make_shared<Readback>());
  readback->device_ = &device_;
  readback->size_ = size;
  readback->buffer_ = device_.CreateReadBuffer(sizeof(Color32) * size.x * size.y, readback->pixels_);
  return readback;
}

std::shared_ptr<Readback> ReadbackPool::Start(gpu::Handle framebuffer, Int2 size) {
  std::shared_ptr<Readback> readback = FindOrMake(size);
  std::lock_guard lock(readback->mutex_);
  // A reused Readback can still have a fence, if its holder let go before the copy was done.
  device_.DeleteFence(readback->fence_);
  readback->fence_ = device_.ReadPixelsInto(readback->buffer_, framebuffer, size);
  // Restarts the whole size, so that spare buffers of a size in use survive Trim too.
  for (const auto& each : all_)
    if (each->size_ == size) each->sinceUse_.Restart();
  return readback;
}

Job<void> ReadbackPool::Reserve(Int2 size, int count) {
  std::vector<std::shared_ptr<Readback>> reserved;
  // `reserved` holds each one found, so the next call can't return it again.
  for (int i = 0; i < count; ++i) reserved.emplace_back(FindOrMake(size))->sinceUse_.Restart();
  return StartJob([reserved = std::move(reserved), size] {
    for (const auto& readback : reserved) {
      std::lock_guard lock(readback->mutex_);
      // The pool may have released the buffer before the job gets here.
      if (readback->pixels_) std::memset(readback->pixels_, 0, sizeof(Color32) * size.x * size.y);
    }
  });
}

void ReadbackPool::Trim() {
  std::erase_if(all_, [](const auto& readback) {
    const bool isOld = readback.use_count() == 1 && readback->sinceUse_.Seconds() > kSecondsKept;
    if (isOld) readback->Release();
    return isOld;
  });
}

}  // namespace engine
