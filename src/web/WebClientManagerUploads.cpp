// Guides, media, comments, checklists and shared anchors.
#include "engine/data/DateTime.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "shell/TrueOrFalse.h"
#include "shell/VectorExtensions.h"
#include "web/Escaping.h"
#include "web/RefusalText.h"
#include "web/SessionIdentity.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Bytes;
using engine::Guid;
using engine::Job;

namespace {

// Copies the bytes into the part, so data need not outlive the call. Plain fields elsewhere leave
// the third member, the file name, empty.
FormPart File(const std::string& part, const Bytes& data, const std::string& fileName) {
  return {part, std::string(engine::AsText(data)), fileName};
}

// "Image_31May24-081530.png"
std::string StampedName(const std::string& kind, const std::string& ending) {
  // The stamp counts whole seconds, so two files of one kind made within the same second get the
  // same name.
  return kind + "_" + engine::DateText(engine::DateTime::Now(), "ddMMMyy-HHmmss") + ending;
}

// Shared by ExportNonProcMediaAsync and ExportImageAsync, which send the same parts and differ in
// how they read the answer.
HttpRequest MediaUpload(const Bytes& data, const std::string& dataType, const std::string& fileName) {
  HttpRequest request{.Method = "POST", .Address = "NonProc/Upload"};
  request.Parts = {{"UploadFolder", "Self", ""}, {"DataType", dataType, ""}, File("file", data, fileName)};
  return request;
}

// Leaves a field out instead of sending it empty. In UpdateCommentAsync this means that an empty
// text sends no CommentText at all.
void AddUnlessEmpty(HttpRequest& request, const std::string& name, const std::string& value) {
  if (!value.empty()) request.Parts.push_back({name, value, ""});
}

// Of what the platform has kept. It may answer with the empty id: then it kept nothing.
std::optional<Guid> StoredId(std::string_view text) {
  // Blanks or a line end around the id are cut off first. Text that is no id and the empty id both
  // give nullopt, so callers have one case to handle.
  const std::optional<Guid> id = Guid::Parse(engine::Trim(text));
  return id && !id->IsEmpty() ? id : std::nullopt;
}

// The reference points into identity, which has to outlive its use. As this throws when no session
// is running, callers use it inside a try block and turn the exception into their error text.
const std::string& LocalUser(const SessionIdentity& identity) {
  if (identity.UserName.empty()) throw std::runtime_error("no collaborative session is running");
  return identity.UserName;
}

}  // namespace

// There are three outcomes in one value: nullopt when working offline, the guide's own name on
// success, and otherwise an error text. A caller recognises success by comparing the text with
// guideName.
Job<std::optional<std::string>> WebClientManager::ExportGuideAsync(std::string guideId, Bytes data,
                                                                   std::string guideName, bool overwrite,
                                                                   std::string folderId, std::string layoutId) {
  // The bytes are moved into the job, as a guide may be large; the other arguments are copied.
  // Nothing in the job refers to the caller's variables.
  return Run([=, data = std::move(data)](WebClientManager& self) -> std::optional<std::string> {
    if (!self.isEnabled_) return std::nullopt;
    HttpRequest request{.Method = "POST", .Address = "Guides"};
    request.Parts = {{"Name", guideName, ""},  {"Id", guideId, ""},      {"Overwrite", TrueOrFalse(overwrite), ""},
                     {"Folder", folderId, ""}, {"Layout", layoutId, ""}, File("file", data, "guide.exp")};
    const Reply<HttpReply> reply = self.Store(request);
    if (!reply) return reply.Error;
    return reply.Result->Status == 200 ? guideName : RefusalText(*reply.Result);
  });
}

Job<Reply<Guid>> WebClientManager::ExportNonProcMediaAsync(Bytes data, std::string mediaType) {
  // The name is made at the call, so its stamp tells when the export was asked for and not when
  // the job got its turn.
  const std::string fileName =
      mediaType == "PathAnalysisVideo" ? StampedName("PathAnalysisVideo", ".mp4") : StampedName("Image", ".png");
  return Run([=, data = std::move(data)](WebClientManager& self) -> Reply<Guid> {
    if (!self.isEnabled_) return {{}, kWorkingOffline};
    const Reply<HttpReply> reply = self.Store(MediaUpload(data, mediaType, fileName));
    if (!reply) return {{}, reply.Error};
    if (reply.Result->Status != 200) return {{}, RefusalText(*reply.Result)};
    // An empty body is answered here with a text of its own; further down it would only show up as
    // a JSON error.
    if (reply.Result->Body.empty()) return {{}, "No content available"};
    try {
      const auto response = engine::ReadJson<UploadNonProcMediaResponse>(reply.Result->Body);
      // Guards files[0] below. The exception ends in the same handler as unreadable JSON.
      if (response.files.empty()) throw std::runtime_error("the platform names no stored file");
      // One file was sent, so the first entry is the one that counts. An unreadable or empty id
      // leaves the result empty, and the error is whatever text the platform put beside the file.
      return {StoredId(response.files[0].fileId), response.files[0].error};
    } catch (const std::exception& error) {
      return {{}, self.ErrorHandler(&*reply.Result, error)};
    }
  });
}

// Returns a status together with a text. Status 503 also stands for working offline and for a
// request without an answer, so a caller has a status to go by in those cases too. The text is
// empty for 200.
Job<WebClientManager::StatusReply> WebClientManager::ExportImageAsync(Bytes data, std::string imageType) {
  // Only the file name depends on the kind, as in "360Image_31May24-081530.png". The platform gets
  // imageType unchanged as the DataType.
  const std::string fileName = StampedName(imageType == "360ViewerImage" ? "360Image" : "Image", ".png");
  return Run([=, data = std::move(data)](WebClientManager& self) -> StatusReply {
    if (!self.isEnabled_) return {503, kWorkingOffline};
    const Reply<HttpReply> reply = self.Store(MediaUpload(data, imageType, fileName));
    if (!reply) return {503, reply.Error};
    return {reply.Result->Status, reply.Result->Status == 200 ? "" : RefusalText(*reply.Result)};
  });
}

Job<Reply<Guid>> WebClientManager::UploadCommentAsync(CommentData comment, std::filesystem::path fileName,
                                                      bool shouldOverwrite) {
  // The session's identity is copied at the call. The job therefore works for the session that was
  // current then, even if it has ended or changed by the time the job runs.
  return Run(
      [=, comment = std::move(comment), identity = SessionIdentity::Get()](WebClientManager& self) -> Reply<Guid> {
        if (!self.isEnabled_) return {{}, kWorkingOffline};
        HttpRequest request{.Method = "POST", .Address = "MultiUserSessions/Comment"};
        try {
          // Asked for even when overwriting, where the name itself isn't used: without a running
          // session the upload ends here, before anything is sent.
          const std::string& user = LocalUser(identity);
          request.Parts = {{"SessionName", comment.sessionName, ""},
                           {"ModelId", comment.modelId.ToText(), ""},
                           {"ModelRotation", "0,0,0", ""},
                           {"DisplayOffset", comment.displayOffset.empty() ? "0,0,0" : comment.displayOffset, ""}};
          // Overwriting needs the id of the stored comment. A new comment is sent without one, and
          // its id comes back in the answer.
          if (shouldOverwrite) {
            request.Parts.push_back({"Id", comment.commentId.ToText(), ""});
            request.Parts.push_back({"Overwrite", "True", ""});
          }
          // An overwritten comment keeps its author, whoever is changing it; a new one belongs to
          // the local user.
          request.Parts.push_back({"Author", shouldOverwrite ? comment.author : user, ""});
          AddUnlessEmpty(request, "ComponentInstanceId", comment.componentInstance);
          AddUnlessEmpty(request, "CommentType", comment.type);
          AddUnlessEmpty(request, "CommentText", comment.text);
          AddUnlessEmpty(request, "UserPosition", comment.userPosition);
          AddUnlessEmpty(request, "UserRotation", comment.userRotation);
          AddUnlessEmpty(request, "ModelPosition", comment.modelPosition);
          AddUnlessEmpty(request, "ExperienceName", comment.experienceName);
          AddUnlessEmpty(request, "PlacementType", comment.PlacementType);
          // Data in memory wins over a file on disk, and with neither the comment is sent without
          // an attachment. In memory, type "Photo" and extension "png" give "Photo.png"; a file on
          // disk is handed over by its path, not read here.
          if (!comment.data.empty())
            request.Parts.push_back(File("file", comment.data, comment.type + "." + comment.fileExtension));
          else if (!fileName.empty())
            request.Parts.push_back({.Name = "document", .FileName = fileName.filename(), .LocalFile = fileName});
        } catch (const std::exception& error) {
          // No request has been sent yet, so there is no reply to hand to the handler.
          return {{}, self.ErrorHandler(nullptr, error)};
        }
        const Reply<HttpReply> reply = self.Store(request);
        if (!reply) return {{}, reply.Error};
        if (reply.Result->Status != 200) return {{}, RefusalText(*reply.Result)};
        // The body holds the id. If StoredId finds none, the result is empty while the error is
        // empty too, so a caller has to test the result and not just the error.
        return {StoredId(reply.Result->Body), ""};
      });
}

// Sends only what is to change, with the author and session name from the identity copied at the
// call. An empty text returned means success.
Job<std::string> WebClientManager::UpdateCommentAsync(Guid commentID, std::optional<engine::Vec3> newDisplayOffset,
                                                      std::string newCommentText) {
  return Run([=, identity = SessionIdentity::Get()](WebClientManager& self) -> std::string {
    if (!self.isEnabled_) return kWorkingOffline;
    HttpRequest request{.Method = "PUT", .Address = "MultiUserSessions/Comment/" + commentID.ToText()};
    try {
      request.Parts = {{"Author", LocalUser(identity), ""}, {"SessionName", identity.SessionName, ""}};
    } catch (const std::exception& error) {
      return self.ErrorHandler(nullptr, error);
    }
    // An absent offset leaves the field out. A zero offset is a value like others and is sent.
    if (newDisplayOffset)
      request.Parts.push_back({"DisplayOffset", VectorExtensions::ToFullString(*newDisplayOffset), ""});
    AddUnlessEmpty(request, "CommentText", newCommentText);
    const Reply<HttpReply> reply = self.Store(request);
    if (!reply) return reply.Error;
    return reply.Result->Status == 200 ? "" : RefusalText(*reply.Result);
  });
}

// The author is the manager's user name and not that of the session identity, so unlike the
// comment methods this one doesn't go through LocalUser and its exception.
Job<std::string> WebClientManager::UploadChecklistAsync(ChecklistUpload checklist, Guid templateInstanceID,
                                                        bool isAdhoc) {
  return Run([=, checklist = std::move(checklist)](WebClientManager& self) -> std::string {
    HttpRequest request{.Method = "POST",
                        .Address = isAdhoc ? "/MultiUserSessions/UploadAdhocChecklist" : "/MultiUserSessions/Comment"};
    request.Parts = {{"SessionName", Escaping::Data(checklist.SessionName), ""},  // the platform expects it escaped
                     {"ModelId", checklist.ModelId.ToText(), ""},
                     {"Author", self.UserName(), ""},
                     {"Type", "Checklist", ""},
                     {"UserPosition", checklist.UserPosition, ""},
                     {"UserRotation", checklist.UserRotation, ""},
                     {"ModelPosition", checklist.ModelPosition, ""},
                     {"ModelRotation", "0,0,0", ""}};
    // An ad hoc checklist has its own address and comes from no template, so templateInstanceID is
    // ignored for it.
    if (!isAdhoc) request.Parts.push_back({"TemplateInstanceId", templateInstanceID.ToText(), ""});
    AddUnlessEmpty(request, "ExperienceName", checklist.ExperienceName);
    if (!checklist.ZipData.empty()) request.Parts.push_back(File("file", checklist.ZipData, "Checklist.zip"));
    const Reply<HttpReply> reply = self.Store(request);
    if (!reply) return reply.Error;
    return reply.Result->Status == 200 ? "" : RefusalText(*reply.Result);
  });
}

// The anchor's name is part of the address and is escaped for that; the file name is the same for
// every anchor. Status 503 is used as in ExportImageAsync.
Job<WebClientManager::StatusReply> WebClientManager::UploadWorldAnchorAsync(std::string name, Bytes anchor) {
  return Run([=, anchor = std::move(anchor)](WebClientManager& self) -> StatusReply {
    if (!self.isEnabled_) return {503, kWorkingOffline};
    HttpRequest request{.Method = "POST", .Address = "MultiUserSessions/Anchor/" + Escaping::Name(name)};
    request.Parts = {{"WorldAnchor", "Self", ""}, File("file", anchor, "sharedanchor.dat")};
    const Reply<HttpReply> reply = self.Store(request);
    if (!reply) return {503, reply.Error};
    return {reply.Result->Status, reply.Result->Status == 200 ? "" : RefusalText(*reply.Result)};
  });
}

}  // namespace brindlow
