#pragma once

#include <filesystem>
#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class CADFile;

// Makes sure that a panorama's package is in the cache, then has PanoramicManager open it.
class PanoramicDownloadManager : public engine::Component {
  RECORD(PanoramicDownloadManager);
  static inline engine::Ref<PanoramicDownloadManager> Instance;

  // `container` is the record that stands for the panorama: see CADFileFromPanoramic.
  void ForceStart(std::filesystem::path packagePath, std::shared_ptr<CADFile> container);

 protected:
  void OnWake() override { Instance = this; }

 private:
  engine::Routine OpenPanoramicPackageFile(std::filesystem::path packagePath, std::shared_ptr<CADFile> container);
};

}  // namespace brindlow
