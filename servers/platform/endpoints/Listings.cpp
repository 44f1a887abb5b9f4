#include <nlohmann/json.hpp>

#include <charconv>
#include <fstream>

#include "../Text.h"
#include "../View.h"
#include "Endpoints.h"

namespace platform {
namespace {

constexpr std::string_view kLibrary = ":Lib_Component";

bool IsTrue(const std::string& text) {
  return EqualIgnoringCase(text, "true");
}

int Number(const Request& request, std::string_view name, int standard) {
  const std::string& text = request.query[name];
  if (text.empty()) return standard;
  int number = -1;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || number < 0) {
    throw Refusal{400, fmt::format("\"{}\" must be a number from 0 up.", name)};
  }
  return number;
}

// The value of a renderer recommendation; empty without one of that name.
std::string_view Property(const Record& record, std::string_view name) {
  for (const Record& recommendation : record.List("RendererRecommendations")) {
    if (recommendation["Name"] == name) return recommendation["Value"];
  }
  return {};
}

// The part of the name that "filter" asks for: {"Name":"…"}.
std::string FilteredName(const std::string& filter) {
  if (filter.empty()) return {};
  const auto json = nlohmann::json::parse(filter, nullptr, /*allow_exceptions=*/false);
  if (!json.is_object()) throw Refusal{400, "The filter can't be read."};
  const auto name = json.find("Name");
  return name != json.end() && name->is_string() ? name->get<std::string>() : std::string();
}

// The records of the page that the query asks for, and how many there are on all pages.
Records PageOf(Records records, const Request& request, const View& view, const char* folderField, size_t& total) {
  const bool hideCommon = IsTrue(request.query["hideCommon"]);
  const std::string folder = Guid(request.query["folderID"]);
  const std::string& without = request.query["excludeIfProp"];
  const std::string name = FilteredName(request.query["filter"]);
  const std::string& search = request.query["search"];
  std::erase_if(records, [&](const RecordPtr& shared) {
    const Record& record = *shared;
    return (hideCommon && view.IsCommon(record[folderField])) || (!folder.empty() && record[folderField] != folder) ||
           (!without.empty() && !Property(record, without).empty()) ||
           (!name.empty() && !ContainsIgnoringCase(record["Name"], name)) ||
           (!search.empty() && !ContainsIgnoringCase(record["Name"], search) &&
            !ContainsIgnoringCase(record["Description"], search));
  });
  total = records.size();

  // Texts whose byte order is the order wanted.
  const std::string& sort = request.query["sort"];
  std::vector<std::pair<std::string, RecordPtr>> sorted;
  for (RecordPtr& record : records) {
    std::string key;
    if (EqualIgnoringCase(sort, "Name")) key = SortKey((*record)["Name"]);
    if (EqualIgnoringCase(sort, "ModifiedDate")) key = (*record)["ModifiedDate"];
    if (EqualIgnoringCase(sort, "FileSize")) key = fmt::format("{:0>20}", (*record)["FileSize"]);
    sorted.emplace_back(std::move(key), std::move(record));
  }
  const bool descending = EqualIgnoringCase(request.query["order"], "desc");
  std::ranges::stable_sort(sorted, [descending](const auto& a, const auto& b) {
    return descending ? b.first < a.first : a.first < b.first;
  });

  const auto first = std::min<size_t>(static_cast<size_t>(Number(request, "offset", 0)), total);
  const auto count = std::min<size_t>(static_cast<size_t>(Number(request, "limit", INT_MAX)), total - first);
  Records page;
  for (size_t i = first; i < first + count; ++i) page.push_back(std::move(sorted[i].second));
  return page;
}

bool AsksForPage(const Request& request) {
  return request.query.Has("limit") || request.query.Has("offset");
}

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

Records ShownModels(const Platform& platform, const View& view) {
  Records models = platform.store.All(Kind::kModels);
  std::erase_if(models, [&](const RecordPtr& model) { return !view.Shows((*model)["FolderId"]); });
  return models;
}

enum Detail { kIdentityOnly, kWithExperiences, kWithImages };

// The models as listings show them: with their folders' names, thumbnails, experiences and outputs.
Records ModelRecords(const Platform& platform, const View& view, const Records& models, Detail detail) {
  std::unordered_multimap<std::string_view, const Record*> experiences, outputs;
  const auto allExperiences = platform.store.All(Kind::kExperiences);
  const auto allOutputs = platform.store.All(Kind::kOutputs);
  for (const RecordPtr& experience : allExperiences) experiences.emplace((*experience)["ModelId"], experience.get());
  for (const RecordPtr& output : allOutputs) outputs.emplace((*output)["ModelId"], output.get());
  const auto addFiles = [](Record& model, const char* list, const auto& files) {
    std::vector<Record>& added = model.lists[list];
    const auto [first, last] = files.equal_range(model["Id"]);
    for (auto file = first; file != last; ++file) {
      added.push_back(*file->second);
      added.back().Set("Size", (*file->second)["FileSize"]);
      added.back().Set("FolderId", model["FolderId"]);
    }
    std::ranges::sort(added, {}, [](const Record& file) { return std::pair(file["ModifiedDate"], file["Id"]); });
  };

  Records records;
  for (const RecordPtr& model : models) {
    Record record = *model;
    record.Set("Folder", view.FolderName(*model));
    record.values.erase("Image");
    if (detail == kWithImages) {
      const std::filesystem::path image = platform.store.Locate((*model)["Image"]);
      if (!image.empty()) record.Set("Image", Base64(ReadFile(image)));
    }
    if (detail != kIdentityOnly) {
      addFiles(record, "Experiences", experiences);
      addFiles(record, "Outputs", outputs);
    }
    records.push_back(std::make_shared<const Record>(std::move(record)));
  }
  return records;
}

std::shared_ptr<const std::string> WholeModelListing(Platform& platform, const Request& request, Detail detail) {
  const bool isSignedIn = request.user != nullptr;
  const std::string name = fmt::format("models {} {}", static_cast<int>(detail), isSignedIn);
  return platform.documents.Get(name, platform.store.Version(), [&] {
    const View view(platform.store, isSignedIn);
    return Listing("ArrayOfCADFile", kModel, ModelRecords(platform, view, ShownModels(platform, view), detail));
  });
}

Reply ModelPage(const Platform& platform, const Request& request, const View& view, Records models) {
  size_t total = 0;
  const Records page = PageOf(std::move(models), request, view, "FolderId", total);
  return Xml(Listing("ArrayOfCADFile", kModel, ModelRecords(platform, view, page, kWithImages), total));
}

// Guides, panoramas and files: whole, or the page that the query asks for.
Reply FolderListing(const Platform& platform, const Request& request, Kind kind, std::string_view root,
                    const RecordType& type) {
  const View view(platform.store, request.user != nullptr);
  const std::string& dataType = request.query["datatype"];
  Records records;
  for (const RecordPtr& shared : platform.store.All(kind)) {
    if (!view.Shows((*shared)["FolderId"])) continue;
    if (!dataType.empty() && !EqualIgnoringCase((*shared)["Type"], dataType)) continue;
    Record record = *shared;
    record.Set("Folder", view.FolderName(record));
    records.push_back(std::make_shared<const Record>(std::move(record)));
  }
  if (!AsksForPage(request)) return Xml(Listing(root, type, records));
  size_t total = 0;
  const Records page = PageOf(std::move(records), request, view, "FolderId", total);
  return Xml(Listing(root, type, page, total));
}

// Counts of the records in each folder, by the names that the folder listing has for them.
using Counts = std::map<std::string, std::map<std::string_view, int>>;

Counts CountContent(const Store& store) {
  Counts counts;
  std::map<std::string, std::string> folderOfModel;
  for (const RecordPtr& model : store.All(Kind::kModels)) {
    folderOfModel[(*model)["Id"]] = (*model)["FolderId"];
    ++counts[(*model)["FolderId"]]["Model"];
  }
  for (const RecordPtr& experience : store.All(Kind::kExperiences)) {
    ++counts[folderOfModel[(*experience)["ModelId"]]]["Experience"];
  }
  for (const RecordPtr& guide : store.All(Kind::kGuides)) ++counts[(*guide)["FolderId"]]["Guide"];
  for (const RecordPtr& panorama : store.All(Kind::kPanoramas)) ++counts[(*panorama)["FolderId"]]["Viewer360"];
  for (const RecordPtr& file : store.All(Kind::kFiles)) {
    ++counts[(*file)["FolderId"]][(*file)["Type"] == "ScanData" ? "ScanData" : "NonProc"];
  }
  for (const RecordPtr& folder : store.All(Kind::kFolders)) ++counts[(*folder)["ParentId"]]["Subfolder"];
  return counts;
}

Record CountRecord(const std::map<std::string_view, int>& counts) {
  Record record;
  for (const char* name :
       {"Model", "Experience", "Guide", "NonProc", "ScanData", "Viewer360", "QrCodeImageTarget", "Subfolder"}) {
    const auto count = counts.find(name);
    record.Set(name, std::to_string(count == counts.end() ? 0 : count->second));
  }
  return record;
}

}  // namespace

Reply ListModels(Platform& platform, const Request& request) {
  if (!AsksForPage(request)) return Xml(WholeModelListing(platform, request, kWithImages));
  const View view(platform.store, request.user != nullptr);
  return ModelPage(platform, request, view, ShownModels(platform, view));
}

Reply GetModelChecksum(Platform& platform, const Request& request) {
  const Detail detail = IsTrue(request.query["includeexp"]) ? kWithExperiences : kIdentityOnly;
  return Text(Digest(*WholeModelListing(platform, request, detail)));
}

Reply ListModelsOrChecksum(Platform& platform, const Request& request) {
  return IsTrue(request.query["crc_only"]) ? GetModelChecksum(platform, request) : ListModels(platform, request);
}

Reply GetModel(Platform& platform, const Request& request) {
  const View view(platform.store, request.user != nullptr);
  const RecordPtr model = platform.store.Find(Kind::kModels, Guid(request.values[0]));
  if (!model || !view.Shows((*model)["FolderId"])) throw Refusal{404, "There is no such model."};
  const Detail detail = IsTrue(request.query["image"]) ? kWithImages : kWithExperiences;
  return Xml(Listing("ArrayOfCADFile", kModel, ModelRecords(platform, view, {model}, detail)));
}

Reply ListCategories(Platform& platform, const Request& request) {
  const View view(platform.store, request.user != nullptr);
  std::map<std::string_view, int> modelsOf;
  const Records models = ShownModels(platform, view);
  for (const RecordPtr& model : models) {
    const std::string_view library = Property(*model, kLibrary);
    const bool isHidden = IsTrue(request.query["HideCommon"]) && view.IsCommon((*model)["FolderId"]);
    if (!library.empty() && !isHidden) ++modelsOf[library];
  }
  Records categories;
  for (const auto& [library, count] : modelsOf) {
    Record category;
    category.Set("Name", std::string(library));
    if (IsTrue(request.query["ContentCounts"])) category.lists["ContentCounts"] = {CountRecord({{"Model", count}})};
    categories.push_back(std::make_shared<const Record>(std::move(category)));
  }
  return Xml(Listing("ArrayOfLibraryComponentCategory", kCategory, categories));
}

Reply ListCategoryModels(Platform& platform, const Request& request) {
  const View view(platform.store, request.user != nullptr);
  Records models = ShownModels(platform, view);
  std::erase_if(models, [&](const RecordPtr& model) { return Property(*model, kLibrary) != request.values[0]; });
  return ModelPage(platform, request, view, std::move(models));
}

Reply ListExperiences(Platform& platform, const Request& request) {
  const View view(platform.store, request.user != nullptr);
  std::unordered_map<std::string_view, const Record*> models;
  const Records shown = ShownModels(platform, view);
  for (const RecordPtr& model : shown) models[(*model)["Id"]] = model.get();
  Records experiences;
  for (const RecordPtr& shared : platform.store.All(Kind::kExperiences)) {
    const auto model = models.find((*shared)["ModelId"]);
    if (model == models.end()) continue;
    Record experience = *shared;
    experience.Set("ModelName", (*model->second)["Name"]);
    experience.Set("ModelFolder", view.FolderName(*model->second));
    experience.SetIfGiven("ModelFolderId", (*model->second)["FolderId"]);
    experiences.push_back(std::make_shared<const Record>(std::move(experience)));
  }
  size_t total = 0;
  const Records page = PageOf(std::move(experiences), request, view, "ModelFolderId", total);
  return Xml(Listing("ArrayOfExperience", kListedExperience, page, total));
}

Reply ListGuides(Platform& platform, const Request& request) {
  return FolderListing(platform, request, Kind::kGuides, "ArrayOfGuide", kGuide);
}

Reply ListPanoramas(Platform& platform, const Request& request) {
  return FolderListing(platform, request, Kind::kPanoramas, "ArrayOf360ViewerFiles", kPanorama);
}

Reply ListFiles(Platform& platform, const Request& request) {
  return FolderListing(platform, request, Kind::kFiles, "ArrayOfNonProcFile", kFile);
}

Reply ListFolders(Platform& platform, const Request& request) {
  const View view(platform.store, request.user != nullptr);
  const Counts counts = CountContent(platform.store);
  Records folders;
  for (const RecordPtr& shared : view.Folders()) {
    Record folder = *shared;
    if (folder["ParentId"].empty()) folder.Set("ParentId", std::string(kNoId));
    if (IsTrue(request.query["contentcounts"])) {
      const auto count = counts.find((*shared)["Id"]);
      folder.lists["ContentCounts"] = {CountRecord(count == counts.end() ? Counts::mapped_type() : count->second)};
    }
    folders.push_back(std::make_shared<const Record>(std::move(folder)));
  }
  if (platform.switches.Values().oldFolders != 0) return Xml(Listing("Table", kFolderName, folders));
  return Xml(Listing("ArrayOfFolder", kFolder, folders));
}

}  // namespace platform
