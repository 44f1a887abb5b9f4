#pragma once

#include <memory>

#include "experiences/snapshots/SnapshotData.h"
#include "web/ExperienceLoading.h"

namespace brindlow {

// Reads the package of a snapshot sequence. Never throws.
class LoadSnapshotSequenceFile : public IExperienceFileLoader {
 public:
  bool LoadFromZip(const std::filesystem::path& zipFile, std::string& error) override;
  bool LoadFromZips(const std::vector<std::filesystem::path>&, std::string& error) override;  // always fails

  const std::shared_ptr<const SnapshotData>& Snapshots() const { return snapshots_; }  // none after a failure

 private:
  std::shared_ptr<const SnapshotData> snapshots_;
};

}  // namespace brindlow
