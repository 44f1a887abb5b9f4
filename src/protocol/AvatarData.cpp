#include "protocol/AvatarData.h"

#include "engine/core/Log.h"
#include "protocol/CutText.h"
#include "protocol/LogText.h"

namespace brindlow {
namespace {

// Enough for the lobby's 40 characters in any script. Every user lays the name out, and every newcomer is sent it.
constexpr size_t kMaxNameBytes = 160;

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
  userName = CutText(reader.Read<std::string>(), kMaxNameBytes);
  reader.ReadAll(isMale, colour, body, headwear, eyewear, devicePlatform);
}

}  // namespace brindlow
