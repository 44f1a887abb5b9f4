#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "shell/Property.h"

namespace engine {
struct MeshData;
}

namespace brindlow {

class CADFile;
class PointCloudFileReader;
class PointCloudManager;

enum class LoadState { Waiting, LoadingFile, ProcessingPoints, Rendering, Downloading };

// Loads scans, one after the other: downloads the file unless the cache has it, reads it, and shows its points.
// Progress and errors go to PointCloudUI.
class PointCloudReadManager : public engine::Component {
  RECORD(PointCloudReadManager);

 public:
  static constexpr int64_t LARGE_FILE_SIZE = 100 << 20;  // the user is asked before a larger download
  static inline engine::Ref<PointCloudReadManager> Instance;

  // A read was asked for: whether the cloud is new, its anchor, its scan and its sampling.
  engine::Event<bool, engine::SceneObject*, std::shared_ptr<CADFile>, uint32_t> Confirmed;
  engine::Event<bool> ReadingChanged;  // a file is being parsed; undo is off meanwhile

  // What the next StartRead reads ---------------------------------------------------------------------
  PROPERTY(std::filesystem::path, PTSPath)
  PROPERTY(std::shared_ptr<CADFile>, PTSFileContainer)
  PROPERTY(uint32_t, ReadOneLineInEveryX, 1)

 public:
  void SetFile(std::shared_ptr<CADFile> scan, uint32_t readOneInEvery);  // all three; the path is the cache's
  void SetOverrideQuestionOverride(bool mayAsk) { mayAskAboutSize_ = mayAsk; }

  // Queues a read and gives the cloud's anchor, which stays empty if the read fails or is cancelled: `onFailed` is then
  // called, in a later frame. Destroying the anchor cancels its read.
  engine::SceneObject* StartRead(bool isNew, std::function<void()> onFailed = nullptr);
  LoadState LoadingState() const { return state_; }  // Waiting once every read has ended, however it did
  bool HasClouds() const;
  void CancelDownload();  // of the read that is running
  void CancelAll();       // the reads that were asked for so far

 protected:
  void OnWake() override { Instance = this; }
  void OnUpdate() override;
  void OnDestroy() override;
  void OnQuit() override { CancelAll(); }

 private:
  struct Read {
    std::filesystem::path path;
    std::shared_ptr<CADFile> scan;
    uint32_t readOneInEvery = 1;
    engine::Ref<engine::SceneObject> anchor;
    std::function<void()> onFailed;
    bool isCancelled = false;

    bool IsWanted() const { return anchor && !isCancelled; }
  };

  engine::Routine RunReads();
  engine::Task<bool> Load(Read& read);
  engine::Task<bool> ConfirmLargeDownload(const Read& read);
  engine::Task<bool> DownloadPTSFile(const Read& read);
  engine::Task<bool> Parse(const Read& read, std::vector<engine::MeshData>& blocks);
  engine::Task<> Render(const Read& read, std::vector<engine::MeshData> blocks);
  void ShowReadProgress(uint32_t readOneInEvery) const;
  void OnError(const std::string& errorName, const std::string& errorMessage) const;

  engine::Ref<PointCloudManager> manager_;
  engine::Ref<PointCloudFileReader> fileReader_;
  engine::Ref<engine::SceneObject> componentsTransform_;  // the anchors' parent
  bool zIsUp_ = false;

  std::deque<Read> reads_;  // the first one is running
  engine::RoutineHandle running_;
  std::vector<engine::Ref<engine::SceneObject>> anchors_;
  bool hadClouds_ = false;  // in the last frame
  LoadState state_ = LoadState::Waiting;
  bool mayAskAboutSize_ = true;
};

}  // namespace brindlow
