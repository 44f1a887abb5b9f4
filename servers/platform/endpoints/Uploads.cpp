/*
 * Takes in uploaded experiences, guides and other files. Each handler checks the request, picks or
 * makes the record the upload goes to, fills it in, and passes it with the file to Keep, the one
 * place that writes to the store. Experiences answer with JSON even when refused, while the other
 * two let a Refusal pass to the caller.
 */
#include <nlohmann/json.hpp>

#include "../Text.h"
#include "Endpoints.h"

namespace platform {
namespace {

// An empty file counts as missing. The reference points into the request and is valid only as long
// as that is.
const UploadedFile& FileOf(const Request& request) {
  if (!request.file || std::filesystem::file_size(request.file->path) == 0) throw Refusal{400, "The file is missing."};
  return *request.file;
}

// Where an upload goes: over the record it names, or into a new one with the id it brings, unless that is taken.
Record Target(const Platform& platform, Kind kind, const Request& request) {
  const std::string id = Guid(request.form["Id"]);
  const RecordPtr existing = platform.store.Find(kind, id);
  // Returns the whole stored record, so values the upload doesn't set survive the overwriting.
  if (existing && EqualIgnoringCase(request.form["Overwrite"], "True")) return *existing;
  Record record;
  // For example, a free id is taken over as it is, but one that is in use, sent without Overwrite,
  // gets a new id and leaves the existing record alone.
  record.Set("Id", id.empty() || existing ? NewGuid() : id);
  return record;
}

// An upload that names no id means the experience of that name and type, unless it asks for another one beside it.
// Swap configurations all come under one name, and each is a new one.
Record TargetExperience(const Platform& platform, const Request& request, const std::string& model) {
  if (request.form["Type"] == "SwapConfiguration") return Target(platform, Kind::kExperiences, request);
  // Only an explicit "False" asks for a second experience beside the first; a request without
  // Overwrite replaces the one with the same model, name and type.
  if (Guid(request.form["Id"]).empty() && !EqualIgnoringCase(request.form["Overwrite"], "False")) {
    for (const RecordPtr& experience : platform.store.All(Kind::kExperiences)) {
      if ((*experience)["ModelId"] == model && (*experience)["Name"] == request.form["Name"] &&
          (*experience)["Type"] == request.form["Type"]) {
        return *experience;
      }
    }
  }
  return Target(platform, Kind::kExperiences, request);
}

// Changes the caller's record too: UploadExperience reads FileSize from it afterwards, and
// UploadFile finds the stored file by it. The new date is derived from the record's previous one,
// so that must still be in place.
void Keep(Platform& platform, Kind kind, Record& record, const UploadedFile& file) {
  record.Set("ModifiedDate", NowAfter(record["ModifiedDate"]));
  platform.store.TakeFile(record, file.path);
  platform.store.Put(kind, record);
}

// All checks come before Keep, so a refused upload stores nothing.
Record TakeExperience(Platform& platform, const Request& request) {
  const std::string model = Guid(request.form["Models"]);
  if (!platform.store.Find(Kind::kModels, model)) throw Refusal{404, "The experience's model doesn't exist."};
  if (request.form["Name"].empty()) throw Refusal{400, "The experience needs a name."};
  const UploadedFile& file = FileOf(request);
  Record experience = TargetExperience(platform, request, model);
  experience.Set("ModelId", model);
  experience.Set("Name", request.form["Name"]);
  experience.Set("Type", request.form["Type"]);
  // The stored file is named after the experience, not the upload: "Intro" becomes "Intro.exp".
  experience.Set("File", request.form["Name"] + ".exp");
  Keep(platform, Kind::kExperiences, experience, file);
  return experience;
}

Reply JsonReply(const nlohmann::json& json, int status = 200) {
  Reply reply = Text(json.dump());
  reply.type = "application/json; charset=utf-8";
  reply.status = status;
  return reply;
}

}  // namespace

Reply UploadExperience(Platform& platform, const Request& request) {
  const std::string& name = request.form["Name"];
  try {
    const Record experience = TakeExperience(platform, request);
    // The file is known to be there, since TakeExperience refuses a request without one.
    const nlohmann::json file = {{"id", experience["Id"]},
                                 {"name", request.file->name},
                                 {"size", experience["FileSize"]},
                                 {"info", ""},
                                 {"error", ""}};
    return JsonReply({{"experienceName", name}, {"files", nlohmann::json::array({file})}, {"error", ""}});
  } catch (const Refusal& refusal) {
    // The refusal keeps its status, and its text goes into the outer error beside an empty list of
    // files. Other exceptions are not caught here.
    return JsonReply({{"experienceName", name}, {"files", nlohmann::json::array()}, {"error", refusal.text}},
                     refusal.status);
  }
}

Reply UploadGuide(Platform& platform, const Request& request) {
  if (request.form["Name"].empty()) throw Refusal{400, "The guide needs a name."};
  const UploadedFile& file = FileOf(request);
  // An unknown or absent layout is no error: the guide is saved without setting the layout's
  // values.
  const RecordPtr layout = platform.store.Find(Kind::kExperiences, Guid(request.form["Layout"]));
  const RecordPtr model = layout ? platform.store.Find(Kind::kModels, (*layout)["ModelId"]) : nullptr;
  Record guide = Target(platform, Kind::kGuides, request);
  guide.Set("Name", request.form["Name"]);
  guide.SetIfGiven("FolderId", Guid(request.form["Folder"]));
  if (layout) {
    guide.Set("ProductionLayoutId", (*layout)["Id"]);
    guide.Set("ProductionLayoutModelId", (*layout)["ModelId"]);
    guide.Set("ProductionLayoutName", (*layout)["Name"]);
    guide.Set("ProductionLayoutDesc", (*layout)["Description"]);
  }
  // The layout's model gives the folder only as a last resort, after the one in the request and
  // the one an overwritten guide already has.
  if (model && guide["FolderId"].empty()) guide.SetIfGiven("FolderId", (*model)["FolderId"]);
  Keep(platform, Kind::kGuides, guide, file);
  return Text("Guide saved");
}

Reply UploadFile(Platform& platform, const Request& request) {
  const UploadedFile& file = FileOf(request);
  Record record;
  // Every upload becomes a new record, even if the name is known.
  record.Set("Id", NewGuid());
  record.Set("Name", file.name);
  record.Set("Type", request.form["DataType"]);
  const std::string& folder = request.form["UploadFolder"];
  // "Self", in any case, stands for a folder named after the user's e-mail address.
  record.Set("Folder", EqualIgnoringCase(folder, "Self") ? (*request.user)["Email"] : folder);
  Keep(platform, Kind::kFiles, record, file);
  const nlohmann::json reply = {{"name", file.name},
                                {"size", std::filesystem::file_size(platform.store.FileOf(record))},
                                {"fileId", record["Id"]},
                                {"error", ""}};
  return JsonReply({{"files", nlohmann::json::array({reply})}});
}

}  // namespace platform
