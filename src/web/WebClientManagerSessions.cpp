// Preferences, server software, profiles and collaborative sessions.
#include "engine/data/DateTime.h"
#include "engine/data/Text.h"
#include "shell/ApplicationManager.h"
#include "web/Escaping.h"
#include "web/RefusalText.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Job;

namespace {

constexpr int kConflict = 409;
constexpr const char* kNotInvited =
    "The session is running, and you haven't been invited to it.\n"
    "Ask somebody in it to invite you, or create one with another name.";

// "2024-05-31T08:15:30.1234567+02:00", ten years from now.
std::string SessionEnd() {
  // The clock is read once, so the date parts and the offset belong to the same instant.
  const engine::DateTime now = engine::DateTime::Now();
  const engine::DateTime::Parts at = now.Split();
  const int offset = now.OffsetMinutes();
  // Ten years after a leap year is never a leap year, so 29 February has no counterpart there:
  // 2024-02-29 becomes 2034-02-28.
  const int day = at.month == 2 && at.day == 29 ? 28 : at.day;
  // The sign is written apart and both halves of the offset are taken from its absolute value. An
  // offset of -210 minutes gives "-03:30"; without std::abs each half would bring a minus of its
  // own.
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}{:02}:{:02}", at.year + 10, at.month, day, at.hour,
                     at.minute, at.second, at.ticks, offset < 0 ? '-' : '+', std::abs(offset) / 60,
                     std::abs(offset) % 60);
}

}  // namespace

Job<Reply<std::vector<Preference>>> WebClientManager::GetPreferencesAsync() {
  return Run([](WebClientManager& self) {
    return self.GetXML<std::vector<Preference>>(
        fmt::format("/ClientApp/{}/Preferences", ApplicationManager::Instance().Machine()));
  });
}

Job<Reply<ServerSoftwareDataList>> WebClientManager::GetServerSoftwareDataListAsync() {
  return Run([](WebClientManager& self) { return self.GetXML<ServerSoftwareDataList>("/ClientApp/ServerSoftware"); });
}

Job<Reply<AvatarInfo>> WebClientManager::GetAvatarInfoAsync() {
  return Run([](WebClientManager& self) {
    return self.GetXML<AvatarInfo>("MultiUserSessions/avatar?email=" + Escaping::Name(self.SignedInUserName()));
  });
}

Job<Reply<std::vector<UserProfile>>> WebClientManager::GetUserProfilesAsync() {
  return Run([](WebClientManager& self) { return self.GetXML<std::vector<UserProfile>>("/UserData/UserProfiles"); });
}

// Asks for the same listing as GetUserProfilesAsync, but the answer is one text and is not read as
// XML.
Job<Reply<std::string>> WebClientManager::GetUserProfilesChecksumAsync() {
  return Run([](WebClientManager& self) { return self.GetText("UserData/UserProfiles?crc_only=true"); });
}

Job<Reply<std::vector<SessionData>>> WebClientManager::GetRunningSessionsAsync() {
  return Run(
      [](WebClientManager& self) { return self.GetXML<std::vector<SessionData>>("MultiUserSessions/GetRunning"); });
}

Job<Reply<std::string>> WebClientManager::GetRunningSessionsChecksumAsync() {
  return Run([](WebClientManager& self) { return self.GetText("MultiUserSessions/GetRunning?crc_only=true"); });
}

// The platform takes these two flags the other way round than their names say.
Job<Reply<std::vector<SessionData>>> WebClientManager::GetSavedSessionsAsync(bool commentedOnly) {
  return Run([=](WebClientManager& self) {
    // With commentedOnly false the address ends in "getinfo=true&withcommentsonly=true"; with true
    // it ends after "getinfo=true".
    const std::string flag = commentedOnly ? "" : "&withcommentsonly=true";
    auto reply = self.GetXML<std::vector<SessionData>>("MultiUserSessions/GetPrevious?getinfo=true" + flag);
    // Result may be read only after this test. A failed reply skips the decoding and goes to the
    // caller as it came, with its error.
    if (reply)
      for (SessionData& session : *reply.Result) session.DecodeStringContent();
    return reply;
  });
}

Job<Reply<std::string>> WebClientManager::GetSavedSessionsChecksumAsync(bool commentedOnly) {
  return Run([=](WebClientManager& self) {
    // The flag stands first in the query here, so it carries its "&" at the end. As in
    // GetSavedSessionsAsync, it is commentedOnly false that adds a flag, and the two methods have
    // to be changed together if a checksum is to stand for its listing.
    const std::string flag = commentedOnly ? "" : "all=true&";
    return self.GetText("MultiUserSessions/GetPrevious?" + flag + "getinfo=true&crc_only=true");
  });
}

// Posts a form and reads the new session's port from the answer. Every other outcome leaves the
// result empty and puts a text for the user in the error, so a caller tells success by the result
// being there.
Job<Reply<int>> WebClientManager::CreateSessionAsync(std::string userName, std::string sessionName, bool isAllUsers,
                                                     std::vector<std::string> users) {
  return Run([=](WebClientManager& self) -> Reply<int> {
    if (!self.isEnabled_) return {{}, kWorkingOffline};
    // ValidTo holds colons and, east of Greenwich, a "+", which a form body would turn into a
    // space. It therefore has to be escaped like the names.
    std::string form = "name=" + Escaping::Data(sessionName) + "&creator=" + Escaping::Data(userName) +
                       "&ValidTo=" + Escaping::Uri(SessionEnd());
    // InviteAll takes the place of the list: users is ignored when isAllUsers is set. With
    // isAllUsers off and an empty list, the form names no invitee.
    if (isAllUsers) {
      form += "&InviteAll=true";
    } else {
      // The field is repeated for each user, as in "&InviteeUserId=a&InviteeUserId=b".
      for (const std::string& user : users) form += "&InviteeUserId=" + Escaping::Uri(user);
    }
    const Reply<HttpReply> reply = self.PostText("MultiUserSessions/Start", form);
    // No result means that no answer came. A refusal by the platform does have a result, and its
    // status is looked at below.
    if (!reply) return {{}, reply.Error};
    // Has to come before the general check for 200, which would otherwise answer a conflict with
    // the common refusal text.
    if (reply.Result->Status == kConflict)  // it would be listed for those who may join it
      return {{}, kNotInvited};
    if (reply.Result->Status != 200) return {{}, "The session could not be created.\n" + RefusalText(*reply.Result)};
    // The body of a successful answer is the port as text. One that can't be read as a number
    // counts as a failure, so no made-up port reaches the caller.
    const std::optional<int> port = engine::ParseInt(reply.Result->Body);
    if (!port) return {{}, "The session could not be created."};
    return {*port, ""};
  });
}

void WebClientManager::NotifyConnectToSessionAsync(std::string id, std::string sessionName) {
  // Tested before a job is started, so nothing is queued while working offline.
  if (!isEnabled_) return;
  // Neither the job nor the result of Send is kept: the caller isn't told whether the notice
  // arrived.
  Run([=](WebClientManager& self) {
    self.Send({.Method = "POST",
               .Address = "MultiUserSessions/UserConnection",
               .Body = "MachineId=" + Escaping::Data(id) + "&SessionName=" + Escaping::Data(sessionName),
               .ContentType = kFormContentType});
  });
}

// The text returned is empty on success. Otherwise it says why the session was not closed: working
// offline, no answer, or the platform's refusal.
Job<std::string> WebClientManager::CloseSessionAsync(std::string sessionName) {
  return Run([=](WebClientManager& self) -> std::string {
    if (!self.isEnabled_) return kWorkingOffline;
    const Reply<HttpReply> reply = self.PostText("MultiUserSessions/Stop", "name=" + Escaping::Data(sessionName));
    if (!reply) return reply.Error;
    if (reply.Result->Status == 200) return "";
    return RefusalText(*reply.Result);
  });
}

// Follows the convention of CloseSessionAsync: an empty text means that the session was saved.
Job<std::string> WebClientManager::SaveSessionAsync(std::string sessionName, engine::Guid modelId,
                                                    std::string experienceName) {
  return Run([=](WebClientManager& self) -> std::string {
    if (!self.isEnabled_) return kWorkingOffline;
    std::string form = "SessionName=" + Escaping::Data(sessionName) + "&ModelId=" + modelId.ToText();
    // The field is left out altogether when there is no experience, so the platform doesn't
    // receive an empty name.
    if (!experienceName.empty()) form += "&ExperienceName=" + Escaping::FormValue(experienceName);
    const Reply<HttpReply> reply = self.PostText("MultiUserSessions/Save", form);
    if (!reply) return reply.Error;
    if (reply.Result->Status == 200) return "";
    return RefusalText(*reply.Result);
  });
}

}  // namespace brindlow
