#include "../Text.h"
#include "Endpoints.h"

namespace platform {
namespace {

// The fields of the upload form that a comment keeps as they come, and their names in the record.
constexpr std::pair<const char*, const char*> kFormFields[] = {
    {"SessionName", "SessionName"},
    {"ModelId", "ModelId"},
    {"DisplayOffset", "DisplayOffset"},
    {"Author", "Author"},
    {"ComponentInstanceId", "ComponentInstanceId"},
    {"CommentType", "Type"},
    {"CommentText", "Text"},
    {"UserPosition", "UserPosition"},
    {"UserRotation", "UserRotation"},
    {"ModelPosition", "ModelPosition"},
    {"ExperienceName", "ExperienceName"},
    {"PlacementType", "PlacementType"},
};

RecordPtr FindComment(const Platform& platform, const Request& request, std::string_view id) {
  const RecordPtr comment = platform.store.Find(Kind::kComments, Guid(id));
  if (!comment) throw Refusal{404, "There is no such comment."};
  RequireInvitation(platform, request, (*comment)["SessionName"]);
  return comment;
}

void TakeForm(Record& comment, const Values& form) {
  for (const auto& [part, field] : kFormFields) comment.SetIfGiven(field, form[part]);
}

Reply CommentListing(const Records& comments) {
  Records encoded;
  for (const RecordPtr& shared : comments) {
    Record comment = *shared;
    comment.SetIfGiven("Text", HtmlEncoded(comment["Text"]));
    encoded.push_back(std::make_shared<const Record>(std::move(comment)));
  }
  return Xml(Listing("ArrayOfSessionComment", kComment, encoded));
}

}  // namespace

Reply ListComments(Platform& platform, const Request& request) {
  RequireInvitation(platform, request, request.values[0]);
  Records comments = platform.store.All(Kind::kComments);
  std::erase_if(comments, [&](const RecordPtr& comment) {
    return (*comment)["SessionName"] != request.values[0] ||
           (request.values.size() > 1 && (*comment)["ModelId"] != Guid(request.values[1]));
  });
  return CommentListing(comments);
}

Reply GetComment(Platform& platform, const Request& request) {
  const RecordPtr comment = platform.store.Find(Kind::kComments, Guid(request.values[0]));
  if (comment) RequireInvitation(platform, request, (*comment)["SessionName"]);
  return CommentListing(comment ? Records{comment} : Records());
}

Reply DownloadComment(Platform& platform, const Request& request) {
  const std::filesystem::path file = platform.store.FileOf(*FindComment(platform, request, request.values[0]));
  if (file.empty()) throw Refusal{404, "The comment has no file."};
  return File(file);
}

Reply UploadComment(Platform& platform, const Request& request) {
  if (request.form["Type"] == "Checklist") return UploadChecklist(platform, request);
  if (request.form["SessionName"].empty()) throw Refusal{400, "The comment names no session."};
  RequireInvitation(platform, request, request.form["SessionName"]);
  Record comment;
  if (EqualIgnoringCase(request.form["Overwrite"], "True")) {
    comment = *FindComment(platform, request, request.form["Id"]);
  } else {
    comment.Set("Id", NewGuid());
    comment.Set("AuthorEmail", (*request.user)["Email"]);
    comment.Set("CreatedDate", Now());
  }
  TakeForm(comment, request.form);
  if (request.file) {
    comment.Set("FileName", request.file->name);
    platform.store.TakeFile(comment, request.file->path);
  }
  const std::string id = comment["Id"];
  platform.store.Put(Kind::kComments, std::move(comment));
  return Text(id);
}

Reply ChangeComment(Platform& platform, const Request& request) {
  Record comment = *FindComment(platform, request, request.values[0]);
  if (comment["SessionName"] != request.form["SessionName"]) throw Refusal{404, "The session has no such comment."};
  comment.SetIfGiven("DisplayOffset", request.form["DisplayOffset"]);
  comment.SetIfGiven("Text", request.form["CommentText"]);
  platform.store.Put(Kind::kComments, std::move(comment));
  return Text("Comment changed");
}

Reply DeleteComments(Platform& platform, const Request& request) {
  for (const std::string& id : request.form.All("Id")) FindComment(platform, request, id);
  for (const std::string& id : request.form.All("Id")) platform.store.Remove(Kind::kComments, Guid(id));
  return Text("Comments deleted");
}

}  // namespace platform
