// Stored files of every kind.
#include "engine/core/Log.h"
#include "web/Escaping.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Guid;
using engine::Job;
using Path = std::filesystem::path;

Job<Arrival> WebClientManager::DownloadCADModelAsync(Guid id, Path fileName, Done cacheDataCallback,
                                                     ProgressCallback progress) {
  return Download("binarymodels/" + id.ToText(), std::move(fileName), std::move(progress),
                  std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadScanModelAsync(Guid id, Path fileName, Done cacheDataCallback,
                                                      ProgressCallback progress) {
  return Download("NonProc/" + id.ToText(), std::move(fileName), std::move(progress), std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadPanoramaPackageAsync(Guid id, Path fileName, Done cacheDataCallback,
                                                            ProgressCallback progress) {
  return Download("360Viewer/" + id.ToText(), std::move(fileName), std::move(progress), std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadDocumentFileAsync(Guid id, Path fileName, ProgressCallback progress) {
  return Download("NonProc/" + id.ToText(), std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadNonProcMediaAsync(Guid id, Path fileName, ProgressCallback progress) {
  return Download("NonProc/" + id.ToText(), std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadExperienceAsync(Guid modelId, std::string name, Path fileName,
                                                       Done cacheDataCallback, ProgressCallback progress) {
  return Download("Experiences/" + modelId.ToText() + "/" + Escaping::Name(name), std::move(fileName),
                  std::move(progress), std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadExperienceAsync(Guid id, Path fileName, Done cacheDataCallback,
                                                       ProgressCallback progress) {
  return Download("Experiences/" + id.ToText(), std::move(fileName), std::move(progress), std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadOutputAsync(Guid outputID, Path fileName, Done cacheDataCallback,
                                                   ProgressCallback progress) {
  return Download("Output/" + outputID.ToText(), std::move(fileName), std::move(progress),
                  std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadGuideAsync(Guid id, Path fileName, Done cacheDataCallback,
                                                  ProgressCallback progress) {
  return Download("Guides/" + id.ToText(), std::move(fileName), std::move(progress), std::move(cacheDataCallback));
}

Job<Arrival> WebClientManager::DownloadCommentAsync(Guid commentId, Path fileName, ProgressCallback progress) {
  return Download("MultiUserSessions/Comment/" + commentId.ToText(), std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadTemplateOriginalFileAsync(Guid templateID, Path fileName,
                                                                 ProgressCallback progress) {
  return Download("MultiUserSessions/Templates/" + templateID.ToText(), std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadTemplateInstanceFileAsync(Guid templateInstanceID, Path fileName,
                                                                 ProgressCallback progress) {
  return Download("MultiUserSessions/TemplateInstances/" + templateInstanceID.ToText(), std::move(fileName),
                  std::move(progress));
}

Job<WebClientManager::AnchorReply> WebClientManager::DownloadWorldAnchorAsync(std::string name,
                                                                              ProgressCallback progress) {
  return Run([=](WebClientManager& self) {
    AnchorReply result{503, {}};
    int64_t length = -1;
    const auto report = [&](float value) {
      if (progress) progress(value);
    };
    HttpRequest request{.Address = "MultiUserSessions/Anchor/" + Escaping::Name(name)};
    request.Begin = [&](int status, int64_t announced) {
      result.Status = status;
      length = announced;
      if (status != 200 || length < 1) {
        engine::Log::Warning("Failed to download file: {}", HttpStatusName(status));
        return false;
      }
      report(0);
      return true;
    };
    request.Receive = [&](std::string_view piece) {
      result.Anchor.insert(result.Anchor.end(), piece.begin(), piece.end());
      report(static_cast<float>(result.Anchor.size()) / static_cast<float>(length));
      return true;
    };
    try {
      self.Exchange(request);
    } catch (const std::exception& error) {
      self.ErrorHandler(nullptr, error);
    }
    if (static_cast<int64_t>(result.Anchor.size()) != length) result.Anchor.clear();
    report(1);
    return result;
  });
}

}  // namespace brindlow
