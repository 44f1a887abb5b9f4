#pragma once

#include <filesystem>
#include <string>

#include "web/ExperienceLoading.h"

namespace brindlow {

// Puts one model file of an "ungroup" package into a folder. A file that is there already is kept only if it equals the
// package's entry. Names that are paths are refused.
class DetailFileExtractor : public IExperienceFileLoader {
 public:
  DetailFileExtractor(std::filesystem::path folder, std::string fileName)
      : folder_(std::move(folder)), fileName_(std::move(fileName)) {}

  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>&, std::string&) override { return false; }

 private:
  void ExtractSpecificBinaryFileToCache(const std::filesystem::path& zipFile) const;

  std::filesystem::path folder_;
  std::string fileName_;
};

}  // namespace brindlow
