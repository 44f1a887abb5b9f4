#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns the program into a viewer of a single panorama, as for a stand at an exhibition, where the common folder
// holds a file "Panorama.ksk".
class PanoramaKioskManager : public engine::Component {
  RECORD(PanoramaKioskManager);

 public:
  static constexpr int kOrder = -100;  // before the boot files are read
  static inline engine::Ref<PanoramaKioskManager> Instance;

  // The package to show, as its first line names it.
  const std::string& PanoramaKioskFile() const { return panoramaKioskFile_; }

 protected:
  void OnWake() override;

 private:
  std::string panoramaKioskFile_;
};

}  // namespace brindlow
