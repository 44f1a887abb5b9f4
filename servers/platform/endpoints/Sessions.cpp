/*
 * Answers the requests that list, start, stop and save sessions, and those that load and store
 * anchors. A session is a record in the platform's store, found by its name, while the server
 * behind it is started and stopped through the platform's sessionServers. Handlers change a copy
 * of a record and put it back as the last step, so a Refusal thrown on the way leaves the stored
 * one as it was. Whether a user may see or touch a session is decided by IsInvited, which the
 * lists use as a filter and the other session handlers through RequireInvitation.
 */
#include <set>

#include "../Text.h"
#include "Endpoints.h"

namespace platform {
namespace {

bool IsRunning(const Record& session) {
  return session["isRunning"] == "True";
}

bool IsSaved(const Record& session) {
  return session["isSaved"] == "True";
}

RecordPtr FindSession(const Platform& platform, const std::string& name) {
  const RecordPtr session = platform.store.Find(Kind::kSessions, "name", name);
  if (!session) throw Refusal{404, "There is no such session."};
  return session;
}

// A session that invites certain people shows only to them and to the one who started it.
bool IsInvited(const Record& user, const Record& session) {
  // An empty list means that everybody is invited. The creator is checked apart from the list,
  // since StartSession may store a list of invited users without the creator's id.
  const std::string& invited = session["arrayOfInvitee"];
  return invited.empty() || session["CreatorId"] == user["Id"] || invited.find(user["Id"]) != invited.npos;
}

// Starts the session's server on a port that neither another session nor another program has. Ports are used in
// rotation: an outdated entry in a user's lobby must not lead into a newer session, to which that user may not be
// invited.
int StartServer(Platform& platform, const std::string& name) {
  constexpr int kDiscardPort = 9, kPortCount = 100;
  // No server is started here, yet the caller still records the session as running, on this port.
  if (platform.switches.Values().silentSessions != 0) return kDiscardPort;
  std::set<std::string> taken;
  // Only running sessions hold a port; the one stored with an ended session may be given out
  // again.
  for (const RecordPtr& session : platform.store.All(Kind::kSessions)) {
    if (IsRunning(*session)) taken.insert((*session)["port"]);
  }
  for (int attempt = 0; attempt < kPortCount; ++attempt) {
    // The offset moves on before the port is tried, so a port that fails is not the first choice
    // of the next call either. After offset 99 comes 0, and 100 attempts therefore try each port
    // once.
    const int port = platform.firstSessionPort + platform.nextSessionPortOffset;
    platform.nextSessionPortOffset = (platform.nextSessionPortOffset + 1) % kPortCount;
    if (taken.contains(std::to_string(port))) continue;
    // A port may be free among the sessions and still be in use by another program; then Start
    // fails and the next port gets its turn.
    if (platform.sessionServers.Start(name, platform.sessionAddress, port)) return port;
  }
  throw Refusal{503, "No port is free for another session."};
}

// Works on its own copy, so the two added values reach the reply but not the store. Comments
// belong to a session by its name, not its id, and each call goes through all comments.
Record WithComments(const Platform& platform, Record session) {
  int count = 0;
  for (const RecordPtr& comment : platform.store.All(Kind::kComments)) {
    count += (*comment)["SessionName"] == session["name"] ? 1 : 0;
  }
  session.Set("commentCount", std::to_string(count));
  session.Set("canDownloadComments", count > 0 ? "True" : "False");
  return session;
}

// What the session showed, which may be an output of a model; none for a session without a model.
RecordPtr FindSavedModel(const Store& store, const std::string& id) {
  // An empty id is a valid answer, but an id that is found neither among the models nor among the
  // outputs is refused.
  if (id.empty()) return nullptr;
  if (RecordPtr model = store.Find(Kind::kModels, id)) return model;
  if (RecordPtr output = store.Find(Kind::kOutputs, id)) return output;
  throw Refusal{404, "There is no such model."};
}

}  // namespace

// Lets an unknown name pass, so callers that need the session must look it up themselves, as
// StopSession does with FindSession.
void RequireInvitation(const Platform& platform, const Request& request, const std::string& sessionName) {
  const RecordPtr session = platform.store.Find(Kind::kSessions, "name", sessionName);
  if (session && !IsInvited(*request.user, *session)) throw Refusal{403, "You are not invited to this session."};
}

Reply ListRunningSessions(Platform& platform, const Request& request) {
  Records running;
  for (const RecordPtr& session : platform.store.All(Kind::kSessions)) {
    if (!IsRunning(*session) || !IsInvited(*request.user, *session)) continue;
    running.push_back(std::make_shared<const Record>(WithComments(platform, *session)));
  }
  return ListingOrChecksum(request, Listing("ArrayOfSessionData", kSession, running));
}

Reply ListPreviousSessions(Platform& platform, const Request& request) {
  // Asking for commented sessions outranks the other filter: they are listed whether saved or not.
  // Without either parameter only saved sessions are listed, and "all=true" lists every one the
  // user is invited to.
  const bool withCommentsOnly = EqualIgnoringCase(request.query["withcommentsonly"], "true");
  const bool savedOnly = !withCommentsOnly && !EqualIgnoringCase(request.query["all"], "true");
  Records sessions;
  for (const RecordPtr& shared : platform.store.All(Kind::kSessions)) {
    if (!IsInvited(*request.user, *shared) || (savedOnly && !IsSaved(*shared))) continue;
    Record session = WithComments(platform, *shared);
    if (withCommentsOnly && session["commentCount"] == "0") continue;
    // Encoded only after WithComments has run, which compares the plain name with the one in the
    // comments.
    session.Set("name", HtmlEncoded(session["name"]));
    session.Set("creator", HtmlEncoded(session["creator"]));
    sessions.push_back(std::make_shared<const Record>(std::move(session)));
  }
  // Newest start first; sessions with equal times keep the order of the store.
  std::ranges::stable_sort(sessions, std::greater(),
                           [](const RecordPtr& session) { return (*session)["lastStartTime"]; });
  return ListingOrChecksum(request, Listing("ArrayOfSessionData", kSession, sessions));
}

Reply StartSession(Platform& platform, const Request& request) {
  const std::string& name = request.form["name"];
  if (Trimmed(name).empty()) throw Refusal{400, "The session needs a name."};
  const RecordPtr earlier = platform.store.Find(Kind::kSessions, "name", name);
  if (earlier && IsRunning(*earlier)) throw Refusal{409, "The session is running."};

  Record session;
  // The name of an ended session is free again unless the session was saved or has comments.
  if (earlier && (IsSaved(*earlier) || WithComments(platform, *earlier)["commentCount"] != "0")) {
    // Resuming keeps the id, creator, invitations and first start time, so it is open only to
    // those who were invited before.
    RequireInvitation(platform, request, name);
    session = *earlier;
  } else {
    // An ended session without comments that was never saved gives its name and id to the new one,
    // but none of its other values.
    session.Set("Id", earlier ? (*earlier)["Id"] : NewGuid());
    session.Set("name", name);
    session.Set("creator", request.form["creator"]);
    session.Set("CreatorId", (*request.user)["Id"]);
    session.Set("arrayOfInvitee", (*request.user)["Id"]);  // nobody else, unless invited below
    session.Set("startTime", Now());
  }
  // Comes before the store is touched: if no port is free, the earlier record stays unchanged.
  const int port = StartServer(platform, session["name"]);
  session.Set("port", std::to_string(port));
  session.Set("isRunning", "True");
  session.Set("lastCreator", request.form["creator"]);
  session.Set("lastStartTime", Now());
  session.values.erase("lastEndTime");
  const std::vector<std::string> invited = request.form.All("InviteeUserId");
  // Named invitees win over InviteAll, because they are set after the list is erased. With
  // neither, a new session stays with its creator and a resumed one keeps its earlier list.
  if (EqualIgnoringCase(request.form["InviteAll"], "true")) session.values.erase("arrayOfInvitee");
  if (!invited.empty()) session.Set("arrayOfInvitee", Lower(fmt::format("{}", fmt::join(invited, ","))));
  platform.store.Put(Kind::kSessions, std::move(session));
  return Text(std::to_string(port));
}

// Accepted and ignored: no reply of this stand-in depends on who is connected.
Reply NoteConnection(Platform&, const Request&) {
  return Text("Noted");
}

Reply StopSession(Platform& platform, const Request& request) {
  // Any invited user may stop a session, not just its creator.
  RequireInvitation(platform, request, request.form["name"]);
  const RecordPtr session = FindSession(platform, request.form["name"]);
  if (!IsRunning(*session)) throw Refusal{409, "The session is not running."};
  platform.sessionServers.Stop((*session)["name"]);
  platform.EndSession((*session)["name"]);
  return Text("Session closed");
}

Reply SaveSession(Platform& platform, const Request& request) {
  RequireInvitation(platform, request, request.form["SessionName"]);
  Record session = *FindSession(platform, request.form["SessionName"]);
  // Looked up before anything is set, so an unknown model id refuses the whole save. Without a
  // model the two model values become empty, replacing those of an earlier save.
  const RecordPtr model = FindSavedModel(platform.store, Guid(request.form["ModelId"]));
  session.Set("isSaved", "True");
  session.Set("savedModelId", model ? (*model)["Id"] : "");
  session.Set("savedModelName", model ? (*model)["Name"] : "");
  session.Set("savedExperienceName", request.form["ExperienceName"]);
  platform.store.Put(Kind::kSessions, std::move(session));
  return Text("Session saved");
}

Reply DownloadAnchor(Platform& platform, const Request& request) {
  const RecordPtr anchor = platform.store.Find(Kind::kAnchors, "Name", request.values[0]);
  if (!anchor) throw Refusal{404, "There is no such anchor."};
  return File(platform.store.FileOf(*anchor));
}

Reply UploadAnchor(Platform& platform, const Request& request) {
  if (!request.file) throw Refusal{400, "The anchor is missing."};
  const RecordPtr earlier = platform.store.Find(Kind::kAnchors, "Name", request.values[0]);
  Record anchor;
  // An anchor uploaded again under the same name keeps its id.
  anchor.Set("Id", earlier ? (*earlier)["Id"] : NewGuid());
  anchor.Set("Name", request.values[0]);
  platform.store.TakeFile(anchor, request.file->path);
  platform.store.Put(Kind::kAnchors, std::move(anchor));
  return Text("Anchor saved");
}

}  // namespace platform
