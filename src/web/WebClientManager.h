#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "engine/data/Guid.h"
#include "engine/data/Xml.h"
#include "engine/render/Image.h"
#include "web/Arrival.h"
#include "web/HttpSession.h"
#include "web/records/CADFile.h"
#include "web/records/Checklists.h"
#include "web/records/Guide.h"
#include "web/records/ItemData.h"
#include "web/records/PlatformRecords.h"
#include "web/records/ProjectFolder.h"
#include "web/RefusalText.h"
#include "web/Reply.h"
#include "web/SignInKeeper.h"

namespace brindlow {

class BaseListingPageQuery;
struct ListingPageResult;

using ProgressCallback = std::function<void(float)>;  // 0 to 1, called on the thread that does the work

// Of files that are still arriving. Those of a program that was killed stay behind.
inline constexpr const char* kPartFileEnding = ".part";

// The one client of the web platform: its address, the cookie session that sign-in makes, and every
// call that the platform answers. All members may be called on any thread. Calls ending in Async run
// on a worker; await them in a routine, or take their Result() on a worker. No network failure is
// thrown: it becomes the reply's error text and a line in the log.
class WebClientManager : public std::enable_shared_from_this<WebClientManager> {
 public:
  static constexpr double TIMEOUT = 30;  // seconds
  static constexpr std::string_view kCacheIdHeader = "X-Cache-ID";

  // The present client; none before the first Create. Hold on to it while a call runs.
  static std::shared_ptr<WebClientManager> Instance();
  // The present client if it has that address, else one to try it out with. Throws HttpError when it is no web address.
  static std::shared_ptr<WebClientManager> For(const std::string& webURL);
  // Makes it the present client, and signs the one before out. False, and nothing but a notification, when it is that
  // already.
  static bool Use(std::shared_ptr<WebClientManager> client);
  static bool Create(const std::string& webURL) { return Use(For(webURL)); }

  // Off while the user works offline and after a failed connection check: calls then fail at once.
  bool IsEnabled() const { return isEnabled_; }
  void SetEnabled(bool isEnabled);                 // off also signs out and ends the calls that are under way
  bool WasReached() const { return wasReached_; }  // a connection check has succeeded
  std::string WebURL() const { return session_.BaseAddress(); }
  std::string HostName() const { return session_.HostName(); }
  bool IsAnswering() const { return session_.IsAnswering(); }  // else there is no connection, as far as is known
  engine::Guid ServerID() const;  // names the local cache of this server's data; empty until the check
  bool IsSignedIn() const;        // no longer once the platform has refused to renew the sign-in
  // The e-mail address. Stays until the user signs out, also when the platform has ended the sign-in.
  std::string SignedInUserName() const;
  std::string UserName() const;  // what stands before its "@"
  void SignOut();                // without a call to the platform
  // How many requests were refused for want of a sign-in that could not be renewed.
  uint64_t SignInRefusals() const { return signIn_.Refusals(); }
  // IsSignedIn may have changed. Raised on the main thread.
  static inline engine::Event<> SignInChanged;

  // Connection and sign-in (WebClientManagerConnection.cpp) ----------------------------------------------------------
  // Each gives an error text, empty on success.
  static constexpr const char* kNotLocated =
      "Failed to locate a Ostrel service at the provided URL. Please validate the provided URL and try again.";
  // Also enables or disables the client by its outcome, unless it was cancelled. `findFault`, asked once the platform
  // has answered, may give an error too.
  engine::Job<std::string> CheckValidOstrelAsync(std::stop_token cancel = {},
                                                 std::function<std::string()> findFault = nullptr);
  engine::Job<std::string> SignInAsync(std::string name, std::string password);
  engine::Job<int> TestEndPoint(std::string endPoint, bool useOstrel, bool useHead);  // an HTTP status

  // Preferences, profiles and collaborative sessions (WebClientManagerSessions.cpp) ----------------------------------
  engine::Job<Reply<std::vector<Preference>>> GetPreferencesAsync();
  engine::Job<Reply<ServerSoftwareDataList>> GetServerSoftwareDataListAsync();
  engine::Job<Reply<AvatarInfo>> GetAvatarInfoAsync();
  engine::Job<Reply<std::vector<UserProfile>>> GetUserProfilesAsync();
  engine::Job<Reply<std::string>> GetUserProfilesChecksumAsync();
  engine::Job<Reply<std::vector<SessionData>>> GetRunningSessionsAsync();
  engine::Job<Reply<std::string>> GetRunningSessionsChecksumAsync();
  engine::Job<Reply<std::vector<SessionData>>> GetSavedSessionsAsync(bool commentedOnly);
  engine::Job<Reply<std::string>> GetSavedSessionsChecksumAsync(bool commentedOnly);
  // Gives the session's port on the collaboration server.
  engine::Job<Reply<int>> CreateSessionAsync(std::string userName, std::string sessionName, bool isAllUsers,
                                             std::vector<std::string> users);
  void NotifyConnectToSessionAsync(std::string id, std::string sessionName);
  engine::Job<std::string> CloseSessionAsync(std::string sessionName);
  engine::Job<std::string> SaveSessionAsync(std::string sessionName, engine::Guid modelId, std::string experienceName);

  // Listings (WebClientManagerListings.cpp) --------------------------------------------------------------------------
  engine::Job<ListingPageResult> DownloadSelectableDataPageAsync(std::shared_ptr<BaseListingPageQuery> query);
  engine::Job<Reply<std::shared_ptr<CADFile>>> GetCADFileAsync(engine::Guid modelID, bool includeThumbnail);
  engine::Job<Reply<std::vector<std::shared_ptr<Guide>>>> GetGuidesAsync();
  engine::Job<Reply<std::vector<LibraryComponentCategory>>> GetLibraryComponentCategoriesAsync();
  engine::Job<Reply<std::string>> GetModelDataChecksumAsync(bool useMinimalChecksum);
  // Whole listings into files. When one doesn't arrive, the file before it stays.
  engine::Job<Arrival> DownloadAllModelDataAsync(std::filesystem::path fileName, ProgressCallback progress);
  engine::Job<Arrival> DownloadProjectDataAsync(std::filesystem::path fileName, ProgressCallback progress);
  engine::Job<Arrival> DownloadGuidesAsync(std::filesystem::path fileName, ProgressCallback progress);
  engine::Job<Arrival> DownloadPanoramicDataAsync(std::filesystem::path fileName, ProgressCallback progress);
  engine::Job<Arrival> DownloadScanDataAsync(std::filesystem::path fileName, ProgressCallback progress);
  engine::Job<Arrival> DownloadDocumentDataAsync(std::filesystem::path fileName, ProgressCallback progress);

  // Comments, checklists, part data, the site's start content (WebClientManagerQueries.cpp) --------------------------
  // All comments of the session, or with a model's id those of that model.
  engine::Job<Reply<std::vector<SessionComment>>> GetCommentsAsync(std::string sessionName, engine::Guid modelId);
  engine::Job<Reply<SessionComment>> GetCommentAsync(std::string commentId);
  engine::Job<std::string> DeleteCommentAsync(engine::Guid commentID);
  engine::Job<Reply<std::vector<ChecklistIdentifier>>> GetAvailableChecklistsAsync();
  engine::Job<Reply<std::vector<ChecklistInstanceIdentifier>>> GetChecklistInstancesAsync(std::string sessionName);
  engine::Job<Reply<engine::Guid>> CheckoutNewTemplateInstanceAsync(engine::Guid templateID, std::string templateName,
                                                                    std::string templateDescription,
                                                                    std::string sessionName);
  engine::Job<std::string> DeleteTemplateInstanceAsync(engine::Guid templateInstanceID);
  engine::Job<Reply<ItemData>> RequestItemDataAsync(engine::Guid id, std::string itemName);
  void GetDefaultLayoutAsync();  // recorded with ApplicationManager::SetDefaultLayoutDetails when it arrives
  engine::Job<engine::Image> GetCompanyLogoAsync();  // empty when there is none

  // Stored files (WebClientManagerDownloads.cpp) ---------------------------------------------------------------------
  // `cacheDataCallback` runs after every transfer, also a failed one.
  using Done = std::function<void()>;
  engine::Job<Arrival> DownloadCADModelAsync(engine::Guid id, std::filesystem::path fileName, Done cacheDataCallback,
                                             ProgressCallback progress);
  engine::Job<Arrival> DownloadScanModelAsync(engine::Guid id, std::filesystem::path fileName, Done cacheDataCallback,
                                              ProgressCallback progress);
  engine::Job<Arrival> DownloadPanoramaPackageAsync(engine::Guid id, std::filesystem::path fileName,
                                                    Done cacheDataCallback, ProgressCallback progress);
  engine::Job<Arrival> DownloadDocumentFileAsync(engine::Guid id, std::filesystem::path fileName,
                                                 ProgressCallback progress);
  engine::Job<Arrival> DownloadNonProcMediaAsync(engine::Guid id, std::filesystem::path fileName,
                                                 ProgressCallback progress);
  engine::Job<Arrival> DownloadExperienceAsync(engine::Guid modelId, std::string name, std::filesystem::path fileName,
                                               Done cacheDataCallback, ProgressCallback progress);
  engine::Job<Arrival> DownloadExperienceAsync(engine::Guid id, std::filesystem::path fileName, Done cacheDataCallback,
                                               ProgressCallback progress);
  engine::Job<Arrival> DownloadOutputAsync(engine::Guid outputID, std::filesystem::path fileName,
                                           Done cacheDataCallback, ProgressCallback progress);
  engine::Job<Arrival> DownloadGuideAsync(engine::Guid id, std::filesystem::path fileName, Done cacheDataCallback,
                                          ProgressCallback progress);
  engine::Job<Arrival> DownloadCommentAsync(engine::Guid commentId, std::filesystem::path fileName,
                                            ProgressCallback progress);
  engine::Job<Arrival> DownloadTemplateOriginalFileAsync(engine::Guid templateID, std::filesystem::path fileName,
                                                         ProgressCallback progress);
  engine::Job<Arrival> DownloadTemplateInstanceFileAsync(engine::Guid templateInstanceID,
                                                         std::filesystem::path fileName, ProgressCallback progress);
  struct AnchorReply {
    int Status;
    engine::Bytes Anchor;  // empty unless it arrived whole
  };
  engine::Job<AnchorReply> DownloadWorldAnchorAsync(std::string name, ProgressCallback progress);

  // Experiences (WebClientManagerExperiences.cpp) --------------------------------------------------------------------
  // None when the client is off. A response whose `error` is set is a failed save.
  using SaveReply = std::optional<SaveExperienceResponse>;
  engine::Job<SaveReply> ExportFactoryLayoutAsync(engine::Guid modelId, engine::Bytes data, bool shouldOverwrite,
                                                  std::string nameOverride, engine::Guid idOverride);
  engine::Job<SaveReply> ExportDesignReviewAsync(engine::Guid modelId, engine::Bytes data, bool shouldOverwrite,
                                                 std::string nameOverride, engine::Guid idOverride);
  engine::Job<SaveReply> ExportWaypointExperienceAsync(engine::Guid modelId, engine::Bytes data, bool overwrite);
  engine::Job<SaveReply> ExportConfigurationExperienceAsync(engine::Guid modelId, engine::Bytes data);

  // Guides, media, comments, checklists, anchors (WebClientManagerUploads.cpp) ---------------------------------------
  // The guide's name on success, else an error text, which may be empty; none when the client is off.
  engine::Job<std::optional<std::string>> ExportGuideAsync(std::string guideId, engine::Bytes data,
                                                           std::string guideName, bool overwrite, std::string folderId,
                                                           std::string layoutId);
  engine::Job<Reply<engine::Guid>> ExportNonProcMediaAsync(engine::Bytes data, std::string mediaType);
  struct StatusReply {
    int Status;
    std::string Text;
  };
  engine::Job<StatusReply> ExportImageAsync(engine::Bytes data, std::string imageType);
  // `fileName` is a local file to attach, or empty; it is left out when the comment brings its own data.
  engine::Job<Reply<engine::Guid>> UploadCommentAsync(CommentData comment, std::filesystem::path fileName,
                                                      bool shouldOverwrite);
  engine::Job<std::string> UpdateCommentAsync(engine::Guid commentID, std::optional<engine::Vec3> newDisplayOffset,
                                              std::string newCommentText);
  engine::Job<std::string> UploadChecklistAsync(ChecklistUpload checklist, engine::Guid templateInstanceID,
                                                bool isAdhoc);
  engine::Job<StatusReply> UploadWorldAnchorAsync(std::string name, engine::Bytes anchor);

  // No caller yet.
  engine::Job<std::string> SignInOIDCAsync(std::string idToken, std::string accessToken, std::string userName);
  engine::Job<Reply<std::vector<OidcProvider>>> GetOIDCProvidersAsync();
  engine::Job<bool> MakeDirectCallAsync(std::string url);
  engine::Job<std::string> UploadMaterialConfigurationAsync(engine::Guid modelId, engine::Bytes zipBytes);

 private:
  explicit WebClientManager(const std::string& webURL);

  std::string CheckValidOstrel(const std::stop_token& cancel);
  // What every call is built on. They block.
  HttpReply Exchange(const HttpRequest& request);  // throws HttpError, at once while the client is off
  template <class T>
  Reply<T> GetXML(const std::string& requestUri, engine::XmlRead how = {}, double timeoutSeconds = TIMEOUT);
  Reply<std::string> GetText(const std::string& url);
  Reply<HttpReply> Send(const HttpRequest& request);  // whatever the status
  // For what the user wants done there. When that takes a sign-in, it asks for one, waits for it and goes on: so never
  // wait for such a call on the main thread.
  Reply<HttpReply> Store(const HttpRequest& request);
  Reply<HttpReply> PostText(const std::string& uri, const std::string& contentText);  // by Store
  std::string SignIn(SignInRequest request);
  void OnSignInEnded(const HttpReply& refusal);
  // Until the whole file has arrived nothing stands under its name. Progress runs from 0 to 1 on this thread, and ends
  // with 1 also after a failure.
  Arrival DownloadToFile(const std::string& requestUri, const std::filesystem::path& fileName,
                         const ProgressCallback& progress, double timeoutSeconds = TIMEOUT);
  engine::Job<Arrival> Download(std::string requestUri, std::filesystem::path fileName, ProgressCallback progress,
                                Done done = nullptr, double timeoutSeconds = TIMEOUT);
  engine::Job<std::string> DeleteById(std::string path, engine::Guid id);
  SaveReply ExportExperienceFile(const std::string& expType, const std::string& fileName, engine::Guid modelId,
                                 const engine::Bytes& data, std::optional<bool> shouldOverwrite,
                                 const std::string& nameOverride, std::optional<engine::Guid> idOverride);
  std::string ErrorHandler(const HttpReply* response, const std::exception& error) const;  // logs it; gives the text
  void TryReadCacheIDFromResponse(const HttpReply& response);

  // Runs a member on a worker, with the client kept alive.
  template <class Call>
  auto Run(Call call) {
    return engine::StartJob([self = shared_from_this(), call = std::move(call)]() mutable { return call(*self); });
  }

  HttpSession session_;
  SignInKeeper signIn_{session_, [this](const HttpReply& refusal) { OnSignInEnded(refusal); }};
  std::atomic<bool> isEnabled_ = true, wasReached_ = false;
  std::atomic<uint64_t> latestCheck_ = 0;  // only its outcome counts
  mutable std::mutex mutex_;
  engine::Guid serverID_;  // with the mutex
};

template <class T>
Reply<T> WebClientManager::GetXML(const std::string& requestUri, engine::XmlRead how, double timeoutSeconds) {
  HttpReply reply;
  try {
    reply = Exchange({.Address = requestUri, .TimeoutSeconds = timeoutSeconds});
    if (reply.Status == 200) return {engine::ReadXml<T>(std::string_view(reply.Body), how), ""};
  } catch (const std::exception& error) {
    return {{}, ErrorHandler(reply.Status ? &reply : nullptr, error)};
  }
  return {{}, RefusalText(reply)};
}

}  // namespace brindlow
