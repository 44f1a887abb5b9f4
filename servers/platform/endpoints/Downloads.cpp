#include <spdlog/spdlog.h>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <fstream>
#include <sstream>

#include "../Text.h"
#include "../View.h"
#include "Endpoints.h"

namespace platform {
namespace {

RecordPtr FindShown(const Platform& platform, const Request& request, Kind kind, std::string_view id) {
  const RecordPtr record = platform.store.Find(kind, Guid(id));
  if (!record) throw Refusal{404, "There is no such file."};
  const RecordPtr model = platform.store.Find(Kind::kModels, (*record)["ModelId"]);
  const std::string& folder = model ? (*model)["FolderId"] : (*record)["FolderId"];
  if (!View(platform.store, request.user != nullptr).Shows(folder)) throw Refusal{401, "Please sign in first."};
  return record;
}

Reply Download(const Platform& platform, const Request& request, Kind kind) {
  return File(platform.store.FileOf(*FindShown(platform, request, kind, request.values[0])));
}

}  // namespace

Reply DownloadModel(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kModels);
}

Reply DownloadOutput(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kOutputs);
}

Reply DownloadGuide(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kGuides);
}

Reply DownloadPanorama(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kPanoramas);
}

Reply DownloadFile(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kFiles);
}

Reply DownloadExperience(Platform& platform, const Request& request) {
  return Download(platform, request, Kind::kExperiences);
}

Reply DownloadNamedExperience(Platform& platform, const Request& request) {
  const std::string model = Guid(request.values[0]);
  const std::string& name = request.values[1];
  RecordPtr newest;
  for (const RecordPtr& experience : platform.store.All(Kind::kExperiences)) {
    if ((*experience)["ModelId"] != model || ((*experience)["Name"] != name && (*experience)["File"] != name)) continue;
    if (!newest || (*newest)["ModifiedDate"] < (*experience)["ModifiedDate"]) newest = experience;
  }
  if (!newest) throw Refusal{404, "There is no such experience."};
  return File(platform.store.FileOf(*FindShown(platform, request, Kind::kExperiences, (*newest)["Id"])));
}

// A model's "PartData" names a JSON file: {"part": {"category": {"item": "value"}}}; the part "*" stands for all
// others.
Reply GetPartData(Platform& platform, const Request& request) {
  const RecordPtr model = FindShown(platform, request, Kind::kModels, request.values[0]);
  const std::string& part = request.values[1];
  const std::string& name = (*model)["PartData"];
  std::ifstream file(platform.store.Locate(name));
  const auto parts = nlohmann::json::parse(file, nullptr, /*allow_exceptions=*/false, /*ignore_comments=*/true);
  if (!name.empty() && !parts.is_object()) spdlog::warn("The part data \"{}\" is missing or can't be read.", name);
  if (!parts.is_object() || !(parts.contains(part) || parts.contains("*"))) {
    throw Refusal{404, "There is no data about this part."};
  }

  pugi::xml_document document;
  pugi::xml_node data = document.append_child("Data");
  data.append_attribute("name") = part.c_str();
  for (const auto& [categoryName, items] : parts[parts.contains(part) ? part : "*"].items()) {
    pugi::xml_node category = data.append_child("Category");
    category.append_attribute("name") = categoryName.c_str();
    for (const auto& [itemName, value] : items.items()) {
      pugi::xml_node item = category.append_child("Item");
      item.append_attribute("name") = itemName.c_str();
      item.text() = (value.is_string() ? value.get<std::string>() : value.dump()).c_str();
    }
  }
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  return Xml(std::move(text).str());
}

}  // namespace platform
