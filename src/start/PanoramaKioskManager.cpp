#include "start/PanoramaKioskManager.h"

#include <fstream>

#include "engine/data/Fields.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(PanoramaKioskManager)

void PanoramaKioskManager::OnWake() {
  Instance = this;
  std::ifstream file(ApplicationManager::CommonXRFolderPath() / "Panorama.ksk");
  if (!file) return;
  std::getline(file, panoramaKioskFile_);
  if (panoramaKioskFile_.ends_with('\r')) panoramaKioskFile_.pop_back();
  ApplicationManager::Instance().SetIsInPanoramicKioskMode(true);
}

}  // namespace brindlow
