#include "protocol/AvatarData.h"

#include "engine/core/Log.h"
#include "protocol/LogText.h"

namespace brindlow {
namespace {

void NoteMissingName(const AvatarData& avatar) {
  if (avatar.userName.IsAbsent()) engine::Log::Info("[NETLINK] Null string for AvatarData");
}

}  // namespace

std::string AvatarData::ToString() const {
  return LogLine("{} [{}, {}, {}, {}, {}, {}]", userName, isMale, colour, body, headwear, eyewear, devicePlatform);
}

void AvatarData::Write(engine::NetworkWriter& writer) const {
  NoteMissingName(*this);
  writer.WriteAll(userName.Value(), isMale, colour, body, headwear, eyewear, devicePlatform);
}

void AvatarData::Read(engine::NetworkReader& reader) {
  NoteMissingName(*this);
  userName = reader.Read<std::string>();
  reader.ReadAll(isMale, colour, body, headwear, eyewear, devicePlatform);
}

}  // namespace brindlow
