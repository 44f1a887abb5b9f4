#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/render/gl/Device.h"
#include "engine/render/MaterialLook.h"

namespace engine {

// The shader programs, compiled from assets/shaders when first needed.
class ProgramStore {
 public:
  explicit ProgramStore(gpu::Device& device);
  ~ProgramStore();

  gpu::Handle ForDraws(const DrawKey& key);
  gpu::Handle ForShadows(const DrawKey& key);
  enum class Fixed { Panorama, Gradient, Copy, Video, Canvas, Scatter, Occlusion, OcclusionBlend, Probe, Count };
  gpu::Handle For(Fixed program);
  // Compiles the common variants, so that the first outline or section doesn't stutter. Each takes longer than a frame.
  void WarmUp();

  const std::string& Fault() const { return fault_; }  // the first one: the program can't go on; empty without any

 private:
  // Files by name, with words that they ask for by #ifdef.
  gpu::Handle Make(const std::string& vertexFile, const std::string& fragmentFile, const std::string& words = {});
  gpu::Handle MakeCompute(const std::string& file);
  void Note(gpu::Handle program, const std::string& name, const std::string& fault);
  std::string Source(const std::string& file, const std::string& words);
  const std::string& Text(const std::string& file);

  gpu::Device& device_;
  std::filesystem::path folder_;
  std::unordered_map<std::string, std::string> texts_;
  std::vector<gpu::Handle> programs_;
  gpu::Handle forDraws_[static_cast<size_t>(ShaderKind::Count)][8] = {};
  gpu::Handle forShadows_[4] = {};
  gpu::Handle fixed_[static_cast<size_t>(Fixed::Count)] = {};
  std::string fault_;
};

}  // namespace engine
