/*
 * Loads a SoundClip by its path below the assets folder, turning the fault text of SoundData::Load
 * into a DataError.
 */
#include "engine/sound/SoundClip.h"

#include "engine/data/DataError.h"
#include "engine/scene/Assets.h"

namespace engine {

ASSET(SoundClip, [](const std::string& name) {
  std::string fault;
  SoundData data = SoundData::Load(Assets::Folder() / name, &fault);
  if (!fault.empty()) throw DataError(fault);
  return std::make_shared<SoundClip>(std::move(data));
});

}  // namespace engine
