/*
 * Swaps and signs out the present web client, sends its requests and downloads files. Requests
 * here go through Exchange, which refuses while the client is off, sends by way of the sign-in
 * keeper and throws on failure. Send turns what it throws into an error text, Store repeats a Send
 * after asking the user to sign in, and DownloadToFile streams the body into an ArrivingFile.
 * instanceMutex guards only the pointer to the present client and mutex_ the server's id, so
 * neither is held during a request.
 */
#include "web/WebClientManager.h"

#include <fcntl.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "shell/ApplicationManager.h"
#include "shell/Diagnostics.h"
#include "shell/MainThreadInvoker.h"
#include "shell/StringExtensions.h"
#include "web/AskToSignIn.h"
#include "web/ISignInPrompt.h"
#include "web/RefusalText.h"

namespace brindlow {

using engine::Job;
using engine::Log;

namespace {

constexpr int64_t kSmallFileSize = 163840;  // downloads below it report no steps between 0 and 1

std::mutex instanceMutex;
std::shared_ptr<WebClientManager> instance;

// A file that is written beside its place and takes it only when it is whole.
class ArrivingFile {
 public:
  // The fresh GUID keeps two downloads of the same file from writing into each other. The same
  // folder keeps both names on one file system, which rename needs.
  explicit ArrivingFile(const std::filesystem::path& file)
      : file_(file), aside_(file.parent_path() / (engine::Guid::New().ToText() + kPartFileEnding)) {}
  ~ArrivingFile() {
    // Without a descriptor Open was never reached or failed, so there is nothing to close or
    // remove.
    if (descriptor_ < 0) return;
    close(descriptor_);
    std::error_code ignored;
    if (!isKept_) std::filesystem::remove(aside_, ignored);
  }
  void Open() {
    descriptor_ = open(aside_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    Check(descriptor_ >= 0);
  }
  void Write(std::string_view piece) {
    while (!piece.empty()) {
      // write may take only part of the piece, so the loop goes on with the rest; a signal that
      // interrupts it is no failure.
      const ssize_t written = write(descriptor_, piece.data(), piece.size());
      if (written < 0 && errno == EINTR) continue;
      Check(written > 0);
      piece.remove_prefix(static_cast<size_t>(written));
      size_ += written;
    }
    // The disk works while the rest arrives, which leaves little for Keep to wait for.
    if (size_ - startedToStore_ < kStoreEvery) return;
    // Only starts the writing and doesn't wait for it, so Keep still needs its fdatasync. With
    // pieces of 1 MiB it is called after the 16th, the 32nd and so on, each time for the 16 MiB
    // that came since.
    sync_file_range(descriptor_, startedToStore_, size_ - startedToStore_, SYNC_FILE_RANGE_WRITE);
    startedToStore_ = size_;
  }
  // On the disk before the rename: else a power cut could leave an empty file under the name of a whole one.
  void Keep() {
    Check(fdatasync(descriptor_) == 0);
    // Replaces a file of that name in one step: readers see either the old file or the whole new
    // one.
    std::filesystem::rename(aside_, file_);
    isKept_ = true;
  }

 private:
  static constexpr off_t kStoreEvery = 16 << 20;
  void Check(bool hasWorked) const {
    // Taken first, since building the message may change errno.
    const int reason = errno;
    if (!hasWorked) throw std::system_error(reason, std::generic_category(), file_.string() + " can't be written");
  }
  std::filesystem::path file_, aside_;
  int descriptor_ = -1;
  off_t size_ = 0, startedToStore_ = 0;
  bool isKept_ = false;
};

std::string_view LogTextOf(HttpError::Kind kind) {
  switch (kind) {
    case HttpError::Kind::TimedOut:
      return "Timed out";
    case HttpError::Kind::Invalid:
      return "Invalid URI or Parameters";
    default:
      return "Network issue";
  }
}

}  // namespace

WebClientManager::WebClientManager(const std::string& webURL)
    : session_(webURL, ApplicationManager::Instance().UseNullProxy()) {}

std::shared_ptr<WebClientManager> WebClientManager::Instance() {
  std::lock_guard lock(instanceMutex);
  return instance;
}

std::shared_ptr<WebClientManager> WebClientManager::For(const std::string& webURL) {
  std::shared_ptr<WebClientManager> present = Instance();
  if (present && present->session_.HasBaseAddress(webURL)) return present;
  // Only For hands out new clients, and such a client is not the present one until Use gets it.
  // The constructor is private, which rules out std::make_shared.
  return std::shared_ptr<WebClientManager>(new WebClientManager(webURL));
}

bool WebClientManager::Use(std::shared_ptr<WebClientManager> client) {
  const std::shared_ptr<WebClientManager> present = Instance();
  const bool isNew = client != present;
  if (isNew) {
    // Done before instanceMutex is taken: SignOut notifies others, and a handler that called
    // Instance under the lock would wait for it forever.
    if (present && present->IsSignedIn()) present->SignOut();
    static std::once_flag signsOut;  // when the program ends
    std::call_once(signsOut, [] {
      ApplicationManager::Instance().Exiting.Add(nullptr, [] {
        // Looked up only at the exit, so that the single registration also serves clients that Use
        // installs later.
        const std::shared_ptr<WebClientManager> last = Instance();
        if (last && last->IsSignedIn()) last->SignOut();
      });
    });
    std::lock_guard lock(instanceMutex);
    instance = std::move(client);
  }
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
  return isNew;
}

void WebClientManager::SetEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  if (isEnabled) return;
  // The flag is cleared before this, so a call that begins from now on fails in Exchange, and
  // BreakOff deals with those already under way.
  session_.BreakOff();
  if (IsSignedIn()) SignOut();
}

engine::Guid WebClientManager::ServerID() const {
  std::lock_guard lock(mutex_);
  return serverID_;
}

bool WebClientManager::IsSignedIn() const {
  return signIn_.IsSignedIn();
}

std::string WebClientManager::SignedInUserName() const {
  return signIn_.UserName();
}

std::string WebClientManager::UserName() const {
  return StringExtensions::EmailName(SignedInUserName());
}

void WebClientManager::SignOut() {
  signIn_.SignOut();
  // The sign-out may come from a worker, but SignInChanged is promised on the main thread.
  MainThreadInvoker::Invoke([] { SignInChanged(); });
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
}

void WebClientManager::OnSignInEnded(const HttpReply& refusal) {
  // The text is made here because the refusal is only a reference, which may be gone when the main
  // thread gets to this. The captured client stays alive until then, and one that has been
  // replaced meanwhile no longer asks the user to sign in.
  MainThreadInvoker::Invoke([client = shared_from_this(), reason = RefusalText(refusal)] {
    SignInChanged();
    if (ISignInPrompt::Instance && client == Instance()) ISignInPrompt::Instance->Ask(client, reason, nullptr);
  });
}

HttpReply WebClientManager::Exchange(const HttpRequest& request) {
  if (!isEnabled_) throw HttpError(HttpError::Kind::Offline, "Working offline");
  HttpReply reply = signIn_.Send(request);
  // Not of the platform, whatever it says. What was sent has not arrived there.
  if (reply.Status == 200 && IsWebPage(reply.Body)) throw engine::DataError("A web page came in place of the reply");
  return reply;
}

Reply<std::string> WebClientManager::GetText(const std::string& url) {
  Reply<HttpReply> reply = Send({.Address = url});
  if (!reply) return {{}, reply.Error};
  if (reply.Result->Status != 200) return {{}, RefusalText(*reply.Result)};
  return {std::move(reply.Result->Body), ""};
}

Reply<HttpReply> WebClientManager::Send(const HttpRequest& request) {
  try {
    return {Exchange(request), ""};
  } catch (const std::exception& error) {
    return {{}, ErrorHandler(nullptr, error)};
  }
}

Reply<HttpReply> WebClientManager::Store(const HttpRequest& request) {
  while (true) {
    // Read before sending, to tell two kinds of 401 apart. The keeper raises the count when it
    // could not renew the sign-in, and then asking the user can help. A 401 that follows a
    // successful renewal doesn't raise it and has another reason, so it is returned instead of
    // asking again and again.
    const uint64_t refusals = signIn_.Refusals();
    Reply<HttpReply> reply = Send(request);
    const bool needsSignIn =
        reply && reply.Result->Status == SignInKeeper::kUnauthorized && signIn_.Refusals() != refusals;
    if (!needsSignIn || AskToSignIn(*this, RefusalText(*reply.Result)) != SignInAnswer::SignedIn) return reply;
  }
}

Reply<HttpReply> WebClientManager::PostText(const std::string& uri, const std::string& contentText) {
  return Store({.Method = "POST", .Address = uri, .Body = contentText, .ContentType = kFormContentType});
}

Arrival WebClientManager::DownloadToFile(const std::string& requestUri, const std::filesystem::path& fileName,
                                         const ProgressCallback& progress, double timeoutSeconds) {
  ArrivingFile file(fileName);
  int64_t length = -1, received = 0;
  const auto report = [&](float value) {
    if (progress) progress(value);
  };

  HttpRequest request{.Address = requestUri, .TimeoutSeconds = timeoutSeconds};
  request.Begin = [&](int status, int64_t announced) {
    length = announced;
    // An announced length below 1 is refused like a bad status, since without it nobody could tell
    // a whole file from a broken-off one. Setting length back to -1 keeps isWhole false below. The
    // file is opened only after this check, so a refusal leaves no part file.
    if (status != 200 || length < 1) {
      Log::Warning("[WebServer] Failed to download file: {}", HttpStatusName(status));
      length = -1;
      return false;
    }
    report(0);
    file.Open();
    return true;
  };
  request.Receive = [&](std::string_view piece) {
    // Looks at the first piece only, and before Write, so that nothing of a web page reaches the
    // disk.
    if (received == 0 && IsWebPage(piece)) throw engine::DataError("A web page came in place of the file");
    file.Write(piece);
    received += static_cast<int64_t>(piece.size());
    // With 327680 bytes announced and 81920 received this reports 0.25; a file of 163839 bytes
    // goes straight from 0 to 1.
    if (length >= kSmallFileSize) report(static_cast<float>(received) / static_cast<float>(length));
    return true;
  };

  Arrival arrival;
  try {
    const HttpReply reply = Exchange(request);
    const bool isWhole = length >= 1 && received == length;
    // Runs inside the try block: a failed flush or rename also throws a std::system_error and so
    // ends as NotStored.
    if (isWhole) file.Keep();
    const bool isEmpty = reply.Status == 200 && reply.Body.empty();
    if (isWhole)
      arrival.HasArrived = true;
    else
      arrival.Failure = isEmpty ? "The web service has sent an empty file." : RefusalText(reply);
  } catch (const std::system_error& error) {
    ErrorHandler(nullptr, error);
    arrival = Arrival::NotStored(error.code());
  } catch (const std::exception& error) {
    arrival.Failure = ErrorHandler(nullptr, error);
  }
  report(1);
  return arrival;
}

Job<Arrival> WebClientManager::Download(std::string requestUri, std::filesystem::path fileName,
                                        ProgressCallback progress, Done done, double timeoutSeconds) {
  // Captures copies, because the job may run after the caller's arguments are gone. DownloadToFile
  // returns network and disk failures as an Arrival instead of throwing them, which is why `done`
  // is reached after those as well.
  return Run([=](WebClientManager& self) {
    Arrival arrival = self.DownloadToFile(requestUri, fileName, progress, timeoutSeconds);
    if (done) done();
    return arrival;
  });
}

// `response` may be null when no reply came; the log line then has blanks in its place. The text
// for the user is returned even when nothing is logged.
std::string WebClientManager::ErrorHandler(const HttpReply* response, const std::exception& error) const {
  const auto* failure = dynamic_cast<const HttpError*>(&error);
  // What never went out or was broken off on purpose is no fault.
  const bool isOnPurpose =
      failure && (failure->GetKind() == HttpError::Kind::Offline || failure->GetKind() == HttpError::Kind::Cancelled);
  if (!isOnPurpose && !engine::AreJobsEnding())
    Log::Error("[WebServer] {}: [{}] {}  Response [{}]: {}", failure ? LogTextOf(failure->GetKind()) : "Exception",
               response ? response->Method : "", response ? response->Address : "",
               response ? response->StatusName() : "", ExceptionExtensions::AllMessages(error));
  return RefusalText(error);
}

void WebClientManager::TryReadCacheIDFromResponse(const HttpReply& response) {
  const std::optional<std::string> text = response.Header(kCacheIdHeader);
  std::lock_guard lock(mutex_);
  // The first id stays for the life of this client. Later headers are not even parsed, so a
  // malformed one throws only while no id is known.
  if (!text || !serverID_.IsEmpty()) return;
  const std::optional<engine::Guid> id = engine::Guid::Parse(*text);
  if (!id) throw std::runtime_error("The server's X-Cache-ID is no GUID");
  serverID_ = *id;
}

}  // namespace brindlow
