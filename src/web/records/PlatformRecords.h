// Small replies of the web platform, as records. Fields are named as in the XML or JSON.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

struct Preference {
  RECORD(Preference);
  std::string Name, Value;
};

struct UserProfile {
  RECORD(UserProfile);
  engine::Guid Id;
  std::string Email;
};

// A provider of OpenID Connect sign-in.
struct OidcProvider {
  RECORD(OidcProvider);
  std::string Name, Description, DiscoveryEndpoint, ClientId, Scope, Resource;
  std::string authorization, endSession;  // found out at sign-in

  // No caller yet.
  std::vector<std::string> GetScopes() const;
};

struct ServerSoftwareDataElement {
  RECORD(ServerSoftwareDataElement, "Software");
  std::string Name, Description, BuildDate, Version;
};

struct ServerSoftwareDataList {
  RECORD(ServerSoftwareDataList, "ArrayOfSoftware");
  std::vector<ServerSoftwareDataElement> List;
};

enum class AvatarGender { Neutral, Male, Female };
enum class AvatarBody { None, Head, Torso, HeadAndTorso };
enum class AvatarEyewear { None, Glasses, HMD };
enum class AvatarHeadwear { None, Hair, Cap, CapWithHair };
ENUM_NAMES(AvatarGender, Neutral, Male, Female)
ENUM_NAMES(AvatarEyewear, None, Glasses, HMD)
ENUM_NAMES(AvatarHeadwear, None, Hair, Cap, CapWithHair)

// How a user looks to others in a session.
struct AvatarInfo {
  RECORD(AvatarInfo);
  std::string Avatar;  // "Gender=Male,Head=true,…"
  std::string Colour;  // as in HTML

  engine::Color AvatarColour() const;  // all zero when it can't be read
  AvatarGender Gender() const;
  AvatarBody Body() const;
  AvatarEyewear Eyewear() const;
  AvatarHeadwear Headwear() const;

 private:
  std::string ValueOf(std::string_view key) const;
};

// A collaborative session, running or saved.
struct SessionData {
  RECORD(SessionData);
  std::string name, creator;
  int port = 0;
  std::string startTime, lastCreator, lastStartTime, lastEndTime, arrayOfInvitee, isRunning, commentCount,
      canDownloadComments, savedModelName, savedModelId, savedExperienceName, savedExperienceData;

  void DecodeStringContent();  // the platform sends name and creator with HTML entities
};

struct SessionComment {
  RECORD(SessionComment);
  engine::Guid Id;
  std::string Author, AuthorEmail, SessionName;
  engine::Guid ModelId;
  std::string Type, Text;
  engine::DateTime CreatedDate;
  int64_t FileSize = 0;
  std::string UserPosition, UserRotation, ModelPosition, DisplayOffset;  // texts of VectorExtensions
  std::string ComponentInstanceId, ExperienceName, ExperienceData, PlacementType;
};

// A comment on its way to the platform.
struct CommentData {
  std::string sessionName, author;
  engine::Guid commentId, modelId;
  std::string componentInstance, type, fileExtension, text;
  std::vector<uint8_t> data;  // of an attached file
  std::string userPosition, userRotation, modelPosition, displayOffset, experienceName, PlacementType;

  std::string ToString() const;
};

// Replies to uploads, in JSON.
struct SaveExperienceFileResponse {
  RECORD(SaveExperienceFileResponse);
  std::string id, name, size, info, error;
};

struct SaveExperienceResponse {
  RECORD(SaveExperienceResponse);
  std::string experienceName;
  std::vector<SaveExperienceFileResponse> files;
  std::string error;  // set when the save failed

  // Not from the reply. The date that the platform gives the copy that was saved. If that can't be learnt, the date of
  // the copy that it replaced, or none for a new one: the next save then recognises it.
  engine::DateTime storedDate;
  bool isDateMissing = false;  // the platform could not be asked for it
  // Somebody has saved a newer copy than the one that was to be replaced: nothing was sent.
  std::optional<engine::DateTime> newerCopy;
  bool wasDeclined = false;  // the user did not sign in: nothing was sent
};

struct UploadNonProcMediaResponseFile {
  RECORD(UploadNonProcMediaResponseFile);
  std::string name;
  int size = 0;
  std::string fileId, error;
};

struct UploadNonProcMediaResponse {
  RECORD(UploadNonProcMediaResponse);
  std::vector<UploadNonProcMediaResponseFile> files;
};

// Texts that the platform sends with HTML entities, "A &amp; B".
std::string DecodedHtml(std::string_view text);

}  // namespace brindlow
