/*
 * Maps account, session, avatar and upload records to their stored fields and interprets the texts
 * that some of them carry. Avatar choices come as one comma-separated text: ValueOf picks an
 * entry, and the getters turn it into enumeration values, with a default for what they can't read.
 * DecodedHtml replaces character entities, which SessionData applies to its name and creator.
 */
#include "web/records/PlatformRecords.h"

#include <charconv>

#include <fmt/format.h>
#include <unicode/utf8.h>

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "shell/ColorExtensions.h"
#include "shell/ListExtensions.h"

namespace brindlow {

FIELDS(Preference, FIELD(Name), FIELD(Value))
FIELDS(UserProfile, FIELD(Id), FIELD(Email))
FIELDS(OidcProvider, FIELD(Name), FIELD(Description), FIELD(DiscoveryEndpoint), FIELD(ClientId), FIELD(Scope),
       FIELD(Resource))
FIELDS(ServerSoftwareDataElement, FIELD(Name), FIELD(Description), FIELD(BuildDate), FIELD(Version))
FIELDS(ServerSoftwareDataList, FIELD(List).Flat("Software"))
FIELDS(AvatarInfo, FIELD(Avatar), FIELD(Colour))
FIELDS(SessionData, FIELD(name).Attr(), FIELD(creator).Attr(), FIELD(port).Attr().Lenient(), FIELD(startTime).Attr(),
       FIELD(lastCreator).Attr(), FIELD(lastStartTime).Attr(), FIELD(lastEndTime).Attr(), FIELD(arrayOfInvitee).Attr(),
       FIELD(isRunning).Attr(), FIELD(commentCount).Attr(), FIELD(canDownloadComments).Attr(),
       FIELD(savedModelName).Attr(), FIELD(savedModelId).Attr(), FIELD(savedExperienceName).Attr(),
       FIELD(savedExperienceData).Attr())
FIELDS(SessionComment, FIELD(Id), FIELD(Author), FIELD(AuthorEmail), FIELD(SessionName), FIELD(ModelId), FIELD(Type),
       FIELD(Text), FIELD(CreatedDate), FIELD(FileSize), FIELD(UserPosition), FIELD(UserRotation), FIELD(ModelPosition),
       FIELD(DisplayOffset), FIELD(ComponentInstanceId), FIELD(ExperienceName), FIELD(ExperienceData),
       FIELD(PlacementType))
FIELDS(SaveExperienceFileResponse, FIELD(id), FIELD(name), FIELD(size), FIELD(info), FIELD(error))
FIELDS(SaveExperienceResponse, FIELD(experienceName), FIELD(files), FIELD(error))
FIELDS(UploadNonProcMediaResponseFile, FIELD(name), FIELD(size), FIELD(fileId), FIELD(error))
FIELDS(UploadNonProcMediaResponse, FIELD(files))

namespace {

// The value by its name or number; the enumeration's first one for anything else.
template <class Enum>
Enum EnumOr(std::string_view text) {
  if (const std::optional<Enum> value = engine::ParseEnum<Enum>(text)) return *value;
  const std::optional<int> number = engine::ParseInt(text);
  // A number counts only if an enumerator has it, so an unknown one is never cast into the
  // enumeration.
  for (const engine::EnumValue& known : engine::detail::kEnumValues<Enum>)
    if (number && known.value == *number) return static_cast<Enum>(known.value);
  return Enum();
}

// "65" or "x41" as UTF-8; empty when it is no character.
std::string NumberedCharacter(std::string_view number) {
  const int base = number.starts_with('x') || number.starts_with('X') ? 16 : 10;
  // from_chars takes no prefix for base 16, so the x has to go: "x41" is read as 41, which is 65,
  // the letter A.
  if (base == 16) number.remove_prefix(1);
  uint32_t code = 0;
  const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), code, base);
  // Rejects empty or overflowing numbers, leftovers as in "65a", and codes that are no characters,
  // such as surrogates. It must stay ahead of U8_APPEND_UNSAFE, which checks nothing.
  if (error != std::errc() || end != number.data() + number.size() || !U_IS_UNICODE_CHAR(code)) return "";
  char bytes[U8_MAX_LENGTH];
  int32_t length = 0;
  U8_APPEND_UNSAFE(bytes, length, code);
  // The macro has advanced `length` by the bytes it wrote: 1 for code 65, 3 for 0x20AC.
  return {bytes, static_cast<size_t>(length)};
}

}  // namespace

// Goes through the text once and doesn't look at its own output again, so "&amp;lt;" becomes
// "&lt;" and not "<".
std::string DecodedHtml(std::string_view text) {
  constexpr std::pair<std::string_view, std::string_view> kNamed[] = {
      {"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", "\u00a0"}};
  std::string result;
  while (!text.empty()) {
    const size_t start = text.find('&');
    // Without a further '&', `start` is npos and this takes all the rest.
    result += text.substr(0, start);
    if (start == text.npos) break;
    text.remove_prefix(start);
    const size_t end = text.find(';');
    // For "&lt;" the semicolon is at 3, which gives "lt". With no semicolon the entity is empty
    // and the '&' stays.
    const std::string_view entity = end == text.npos ? "" : text.substr(1, end - 1);
    std::string decoded;
    for (const auto& [name, character] : kNamed)
      if (entity == name) decoded = character;
    if (entity.starts_with('#')) decoded = NumberedCharacter(entity.substr(1));
    if (decoded.empty()) {
      // Only the '&' is passed over, so an entity further on is still found: in "&x &lt;" the
      // first try sees "x &lt", and the result is "&x <".
      result += '&';
      text.remove_prefix(1);
    } else {
      result += decoded;
      // `end` counts from the '&', so this drops the entity with its semicolon.
      text.remove_prefix(end + 1);
    }
  }
  return result;
}

std::vector<std::string> OidcProvider::GetScopes() const {
  // Scope takes precedence. Without it a resource "api" gives the single scope "api/.default", and
  // with neither the list is empty.
  if (Scope.empty()) return Resource.empty() ? std::vector<std::string>() : std::vector{Resource + "/.default"};
  const std::vector<std::string_view> scopes = engine::Split(Scope, ' ');
  return {scopes.begin(), scopes.end()};
}

std::string AvatarInfo::ValueOf(std::string_view key) const {
  const std::vector<std::string_view> entries = engine::Split(Avatar, ',');
  return StringArrayExtensions::ValueForKey(std::vector<std::string>(entries.begin(), entries.end()), key);
}

engine::Color AvatarInfo::AvatarColour() const {
  // A colour that can't be read becomes fully transparent black.
  return ColorExtensions::FromHtml(Colour).value_or(engine::Color{0, 0, 0, 0});
}
AvatarGender AvatarInfo::Gender() const {
  return EnumOr<AvatarGender>(ValueOf("Gender"));
}
AvatarHeadwear AvatarInfo::Headwear() const {
  return EnumOr<AvatarHeadwear>(ValueOf("Headwear"));
}

AvatarBody AvatarInfo::Body() const {
  const int head = engine::ParseBool(ValueOf("Head")).value_or(false) ? 1 : 0;
  const int torso = engine::ParseBool(ValueOf("Body")).value_or(false) ? 2 : 0;
  // The two flags are combined as bits: head alone is 1, torso alone 2, both 3. A missing or
  // unreadable entry counts as false.
  return static_cast<AvatarBody>(head | torso);
}

AvatarEyewear AvatarInfo::Eyewear() const {
  const std::string value = ValueOf("Eyewear");
  // Unlike EnumOr this accepts names only, so a number gives None.
  for (const engine::EnumValue& known : engine::detail::kEnumValues<AvatarEyewear>)
    if (engine::EqualIgnoringCase(known.name, value)) return static_cast<AvatarEyewear>(known.value);
  return AvatarEyewear::None;
}

void SessionData::DecodeStringContent() {
  // Decoding is not repeatable: a second call would turn a name that now reads "&lt;" into "<".
  // Call it once for each record read.
  name = DecodedHtml(name);
  creator = DecodedHtml(creator);
}

std::string CommentData::ToString() const {
  return fmt::format(
      "session={}, author={}, comment={}, model={}, component={}, type={}, ext={}, text={}, data={}, user={}/{}, "
      "model={}, exp={}, placement={}",
      sessionName, author, commentId.ToText(), modelId.ToText(), componentInstance, type, fileExtension, text,
      data.size(), userPosition, userRotation, modelPosition, experienceName, PlacementType);
}

}  // namespace brindlow
