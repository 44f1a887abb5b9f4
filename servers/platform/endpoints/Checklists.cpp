#include <zip.h>
#include <pugixml.hpp>

#include "../Text.h"
#include "Endpoints.h"

// A template is checked out as an instance; each save of the instance is a comment of the type "Checklist" that names
// it.
namespace platform {
namespace {

constexpr const char* kChecklist = "Checklist";

// The name that the user gave the checklist; empty when the package holds none.
std::string NameInPackage(const std::filesystem::path& package) {
  const std::unique_ptr<zip_t, decltype(&zip_discard)> archive(zip_open(package.c_str(), ZIP_RDONLY, nullptr),
                                                               zip_discard);
  if (!archive) return {};
  const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(zip_fopen(archive.get(), "Checklist.xml", 0),
                                                                 zip_fclose);
  if (!entry) return {};
  std::string xml(1 << 20, '\0');  // the name stands at its beginning
  const zip_int64_t size = zip_fread(entry.get(), xml.data(), xml.size());
  pugi::xml_document document;
  document.load_buffer(xml.data(), static_cast<size_t>(std::max<zip_int64_t>(size, 0)));
  return document.document_element().child_value("Name");
}

std::vector<RecordPtr> VersionsOf(const Platform& platform, const std::string& instance) {
  Records versions = platform.store.All(Kind::kComments);
  std::erase_if(versions, [&](const RecordPtr& comment) { return (*comment)["TemplateInstanceId"] != instance; });
  return versions;
}

void AddVersion(Platform& platform, const Request& request, const std::string& instance, const std::string& name) {
  Record version;
  version.Set("Id", NewGuid());
  version.Set("Name", name);
  version.Set("Type", kChecklist);
  version.Set("TemplateInstanceId", instance);
  version.Set("SessionName", Unescaped(request.form["SessionName"]));
  version.Set("AuthorEmail", (*request.user)["Email"]);
  version.Set("CreatedDate", Now());
  for (const char* field : {"ModelId", "Author", "UserPosition", "UserRotation", "ModelPosition", "ExperienceName"}) {
    version.SetIfGiven(field, request.form[field]);
  }
  platform.store.TakeFile(version, request.file->path);
  platform.store.Put(Kind::kComments, std::move(version));
}

Reply SaveVersion(Platform& platform, const Request& request, Record instance) {
  if (!request.file) throw Refusal{400, "The checklist is missing."};
  RequireInvitation(platform, request, Unescaped(request.form["SessionName"]));
  instance.SetIfGiven("Name", NameInPackage(request.file->path));
  instance.Set("ModifiedDate", NowAfter(instance["ModifiedDate"]));
  const std::string id = instance["Id"];
  const std::string name = instance["Name"];
  platform.store.Put(Kind::kTemplateInstances, std::move(instance));
  AddVersion(platform, request, id, name);
  return Text("Checklist saved");
}

RecordPtr FindInstance(const Platform& platform, const Request& request, std::string_view id) {
  const RecordPtr instance = platform.store.Find(Kind::kTemplateInstances, Guid(id));
  if (!instance) throw Refusal{404, "There is no such checklist."};
  RequireInvitation(platform, request, (*instance)["SessionName"]);
  return instance;
}

}  // namespace

Reply ListTemplates(Platform& platform, const Request& request) {
  const std::string& type = request.query["DataType"];
  Records templates;
  for (const RecordPtr& shared : platform.store.All(Kind::kTemplates)) {
    if (!type.empty() && !EqualIgnoringCase((*shared)["Type"], type)) continue;
    Record record = *shared;
    record.Set("Name", HtmlEncoded(record["Name"]));
    record.Set("Description", HtmlEncoded(record["Description"]));
    templates.push_back(std::make_shared<const Record>(std::move(record)));
  }
  return Xml(Listing("ArrayOfTemplateFile", kTemplate, templates));
}

Reply DownloadTemplate(Platform& platform, const Request& request) {
  const RecordPtr found = platform.store.Find(Kind::kTemplates, Guid(request.values[0]));
  if (!found) throw Refusal{404, "There is no such checklist template."};
  return File(platform.store.FileOf(*found));
}

Reply ListTemplateInstances(Platform& platform, const Request& request) {
  RequireInvitation(platform, request, request.query["SessionName"]);
  const bool withFileOnly = EqualIgnoringCase(request.query["HasFile"], "True");
  Records instances;
  for (const RecordPtr& shared : platform.store.All(Kind::kTemplateInstances)) {
    Record instance = *shared;
    if (instance["SessionName"] != request.query["SessionName"]) continue;
    for (const RecordPtr& version : VersionsOf(platform, instance["Id"])) {
      instance.lists["Comments"].push_back(*version);
      instance.lists["Comments"].back().Set("Size", (*version)["FileSize"]);
    }
    if (withFileOnly && instance.List("Comments").empty()) continue;
    instance.Set("Name", HtmlEncoded(instance["Name"]));
    instances.push_back(std::make_shared<const Record>(std::move(instance)));
  }
  return Xml(Listing("ArrayOfTemplateInstance", kTemplateInstance, instances));
}

Reply DownloadTemplateInstance(Platform& platform, const Request& request) {
  const RecordPtr instance = FindInstance(platform, request, request.values[0]);
  const Records versions = VersionsOf(platform, (*instance)["Id"]);
  if (versions.empty()) throw Refusal{404, "The checklist has not been saved yet."};
  return File(platform.store.FileOf(*versions.back()));
}

Reply NewTemplateInstance(Platform& platform, const Request& request) {
  const RecordPtr origin = platform.store.Find(Kind::kTemplates, Guid(request.values[0]));
  if (!origin) throw Refusal{404, "There is no such checklist template."};
  RequireInvitation(platform, request, request.form["SessionName"]);
  Record instance;
  const std::string id = NewGuid();
  instance.Set("Id", id);
  instance.Set("Name", request.form["Name"]);
  instance.Set("Description", request.form["Description"]);
  instance.Set("SessionName", request.form["SessionName"]);
  instance.Set("Type", (*origin)["Type"]);
  instance.Set("TemplateId", (*origin)["Id"]);
  instance.Set("TemplateName", (*origin)["Name"]);
  instance.Set("ModifiedDate", Now());
  platform.store.Put(Kind::kTemplateInstances, std::move(instance));
  return Text(id);
}

Reply DeleteTemplateInstances(Platform& platform, const Request& request) {
  for (const std::string& id : request.form.All("Id")) FindInstance(platform, request, id);
  for (const std::string& text : request.form.All("Id")) {
    const std::string id = Guid(text);
    for (const RecordPtr& version : VersionsOf(platform, id)) {
      platform.store.Remove(Kind::kComments, (*version)["Id"]);
    }
    platform.store.Remove(Kind::kTemplateInstances, id);
  }
  return Text("Checklists deleted");
}

Reply UploadChecklist(Platform& platform, const Request& request) {
  return SaveVersion(platform, request, *FindInstance(platform, request, request.form["TemplateInstanceId"]));
}

Reply UploadAdhocChecklist(Platform& platform, const Request& request) {
  Record instance;
  instance.Set("Id", NewGuid());
  instance.Set("Name", "Ad-Hoc Checklist");
  instance.Set("SessionName", Unescaped(request.form["SessionName"]));
  instance.Set("Type", kChecklist);
  instance.Set("TemplateId", "Adhoc");
  instance.Set("TemplateName", "Ad-Hoc Checklist");
  return SaveVersion(platform, request, std::move(instance));
}

}  // namespace platform
