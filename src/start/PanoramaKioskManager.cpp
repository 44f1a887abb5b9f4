/*
 * Looks for the kiosk file on waking and, if it opens, keeps its first line and turns on panoramic
 * kiosk mode.
 */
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
  // Editors may put a UTF-8 mark first, and Windows line ends leave a '\r' that getline keeps;
  // either would become part of the name.
  if (constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF"; panoramaKioskFile_.starts_with(kByteOrderMark))
    panoramaKioskFile_.erase(0, kByteOrderMark.size());
  if (panoramaKioskFile_.ends_with('\r')) panoramaKioskFile_.pop_back();
  ApplicationManager::Instance().SetIsInPanoramicKioskMode(true);
}

}  // namespace brindlow
