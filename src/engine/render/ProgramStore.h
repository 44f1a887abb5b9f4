#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>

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
  // Files by name, with words that they ask for by #ifdef.
  gpu::Handle Find(const std::string& vertexFile, const std::string& fragmentFile, const std::string& words = {});
  gpu::Handle FindCompute(const std::string& file);

  bool HasFault() const { return !fault_.empty(); }
  const std::string& Fault() const { return fault_; }  // the first one: the program can't go on

 private:
  std::string Source(const std::string& file, const std::string& words);
  const std::string& Text(const std::string& file);

  gpu::Device& device_;
  std::filesystem::path folder_;
  std::unordered_map<std::string, std::string> texts_;
  std::map<std::string, gpu::Handle> programs_;
  gpu::Handle forDraws_[static_cast<size_t>(ShaderKind::Count)][8] = {};
  gpu::Handle forShadows_[4] = {};
  std::string fault_;
};

}  // namespace engine
