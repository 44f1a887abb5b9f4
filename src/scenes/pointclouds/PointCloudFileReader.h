#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "scenes/pointclouds/PtsFile.h"

namespace brindlow {

// Reads one PTS file at a time in the background, and gives its progress.
class PointCloudFileReader : public engine::Component {
  RECORD(PointCloudFileReader);

 public:
  struct Result {
    std::vector<engine::MeshData> blocks;
    std::string error;  // for the user; empty when the file was read or the read cancelled
  };

  static inline engine::Ref<PointCloudFileReader> Instance;

  engine::Job<Result> StartFileRead(std::filesystem::path file, PtsFile::Options options);
  void CancelFileParse() { cancel_.request_stop(); }  // later reads are not affected

  // Of the latest read.
  int64_t TotalPoints() const { return progress_->totalPoints; }
  int64_t NoOfLinesToRead() const { return progress_->linesToRead; }
  int64_t GoodLinesRead() const { return progress_->goodLinesRead; }

 protected:
  void OnWake() override { Instance = this; }
  void OnDestroy() override { CancelFileParse(); }

 private:
  std::shared_ptr<PtsFile::Progress> progress_ = std::make_shared<PtsFile::Progress>();
  std::stop_source cancel_;
};

}  // namespace brindlow
