#pragma once

#include <memory>
#include <string>

namespace engine {
class Sprite;
}

namespace brindlow {

class CachedFile;

// What a list shows of a cached file.
struct CachedFileDisplay {
  std::string Name;
  std::string Details;  // its kind, and what it belongs to
  std::shared_ptr<engine::Sprite> Picture;
  bool CanBeDeleted = true;
  std::string Id;                                 // tells files of one name apart
  std::shared_ptr<engine::Sprite> LinkedPicture;  // of the model that an experience belongs to

  static CachedFileDisplay Of(const CachedFile& file);  // main thread
};

}  // namespace brindlow
