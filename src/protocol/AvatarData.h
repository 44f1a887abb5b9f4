#pragma once

#include <string>

#include "engine/net/NetworkReader.h"
#include "engine/net/NetworkWriter.h"

namespace brindlow {

enum class AvatarBody : int;  // these three: web/records/PlatformRecords.h
enum class AvatarHeadwear : int;
enum class AvatarEyewear : int;
enum class DevicePlatform : int;  // input/player/DevicePlatform.h

// A user's name and look, as the others in a session see them.
struct AvatarData {
  engine::Nullable<std::string> userName = std::nullopt;  // travels as empty when absent
  bool isMale = false;
  engine::Color colour{0, 0, 0, 0};
  AvatarBody body{};
  AvatarHeadwear headwear{};
  AvatarEyewear eyewear{};
  DevicePlatform devicePlatform{};

  std::string ToString() const;
  void Write(engine::NetworkWriter& writer) const;
  void Read(engine::NetworkReader& reader);
  friend bool operator==(const AvatarData&, const AvatarData&) = default;
};

}  // namespace brindlow
