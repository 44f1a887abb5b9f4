// Edited experiences, saved as packages of a model.
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "shell/Diagnostics.h"
#include "shell/TrueOrFalse.h"
#include "web/RefusalText.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Bytes;
using engine::Guid;
using engine::Job;

namespace {

// Empty when everything was saved.
std::string FirstFileError(const SaveExperienceResponse& response) {
  for (const SaveExperienceFileResponse& file : response.files)
    if (!file.error.empty()) return file.error;
  return "";
}

// The platform may refuse a package in the form in which it answers a stored one.
std::string ReasonOf(const HttpReply& refusal) {
  try {
    const auto response = engine::ReadJson<SaveExperienceResponse>(refusal.Body);
    if (!response.error.empty()) return response.error;
  } catch (const std::exception&) {  // plain text
  }
  return RefusalText(refusal);
}

}  // namespace

WebClientManager::SaveReply WebClientManager::ExportExperienceFile(
    const std::string& expType, const std::string& fileName, Guid modelId, const Bytes& data,
    std::optional<bool> shouldOverwrite, const std::string& nameOverride, std::optional<Guid> idOverride) {
  if (!isEnabled_) return std::nullopt;
  HttpRequest request{.Method = "POST", .Address = "Experiences"};
  request.Parts = {{"Name", nameOverride, ""}, {"Type", expType, ""}, {"Models", modelId.ToText(), ""}};
  if (shouldOverwrite) request.Parts.push_back({"Overwrite", TrueOrFalse(*shouldOverwrite), ""});
  if (idOverride) request.Parts.push_back({"Id", idOverride->ToText(), ""});
  request.Parts.push_back({"file", std::string(engine::AsText(data)), fileName});

  const std::string failed = "Error: " + expType + " Save Failed\n";
  const Reply<HttpReply> reply = Store(request);
  if (!reply) return SaveExperienceResponse{.error = failed + reply.Error};
  VerboseDebug::Log("[WebServer] Export {}:[{}] {}", expType, reply.Result->StatusName(), reply.Result->Body);
  if (reply.Result->Status != 200) {
    engine::Log::Error("[WebServer] Refused: {}  Response [{}]", reply.Result->Address, reply.Result->StatusName());
    return SaveExperienceResponse{.error = failed + ReasonOf(*reply.Result)};
  }
  try {
    auto response = engine::ReadJson<SaveExperienceResponse>(reply.Result->Body);
    response.experienceName = nameOverride;
    if (response.error.empty()) response.error = FirstFileError(response);
    return response;
  } catch (const std::exception& error) {
    // A page of a proxy or a sign-in form may answer 200 too: nothing was saved then.
    return SaveExperienceResponse{.error = failed + ErrorHandler(&*reply.Result, error)};
  }
}

Job<WebClientManager::SaveReply> WebClientManager::ExportFactoryLayoutAsync(Guid modelId, Bytes data,
                                                                            bool shouldOverwrite,
                                                                            std::string nameOverride, Guid idOverride) {
  return Run([=, data = std::move(data)](WebClientManager& self) {
    return self.ExportExperienceFile("FactoryLayout", "layout.exp", modelId, data, shouldOverwrite, nameOverride,
                                     idOverride);
  });
}

Job<WebClientManager::SaveReply> WebClientManager::ExportDesignReviewAsync(Guid modelId, Bytes data,
                                                                           bool shouldOverwrite,
                                                                           std::string nameOverride, Guid idOverride) {
  return Run([=, data = std::move(data)](WebClientManager& self) {
    return self.ExportExperienceFile("DesignReview", "designreview.exp", modelId, data, shouldOverwrite, nameOverride,
                                     idOverride);
  });
}

Job<WebClientManager::SaveReply> WebClientManager::ExportWaypointExperienceAsync(Guid modelId, Bytes data,
                                                                                 bool overwrite) {
  return Run([=, data = std::move(data)](WebClientManager& self) {
    return self.ExportExperienceFile("Waypoints", "waypoints.exp", modelId, data, overwrite, "Waypoints", std::nullopt);
  });
}

Job<WebClientManager::SaveReply> WebClientManager::ExportConfigurationExperienceAsync(Guid modelId, Bytes data) {
  return Run([=, data = std::move(data)](WebClientManager& self) {
    return self.ExportExperienceFile("SwapConfiguration", "configuration.exp", modelId, data, std::nullopt,
                                     "SwapConfiguration", std::nullopt);
  });
}

Job<std::string> WebClientManager::UploadMaterialConfigurationAsync(Guid modelId, Bytes zipBytes) {
  return Run([=, zipBytes = std::move(zipBytes)](WebClientManager& self) -> std::string {
    HttpRequest request{.Method = "POST", .Address = "Experiences"};
    request.Parts = {{"Name", "MaterialConfiguration", ""},
                     {"Type", "MaterialConfiguration", ""},
                     {"Models", modelId.ToText(), ""},
                     {"Overwrite", "False", ""}};
    if (!zipBytes.empty())
      request.Parts.push_back({"file", std::string(engine::AsText(zipBytes)), "MaterialConfiguration.exp"});
    const Reply<HttpReply> reply = self.Store(request);
    if (!reply) return reply.Error;
    return reply.Result->Status == 200 ? "" : RefusalText(*reply.Result);
  });
}

}  // namespace brindlow
