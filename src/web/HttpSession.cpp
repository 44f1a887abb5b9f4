/*
 * Sends HTTP requests through libcurl and returns the whole reply, or hands its body to the caller
 * piece by piece. Send resolves the address, borrows a handle from State, sets it up from the
 * request and blocks while the callbacks fill an Exchange. Handles go back to an idle list, so
 * several threads can send at once and share cookies through State. Redirects of plain reads are
 * left to libcurl; those of requests with content go through FollowRedirect, which calls Send
 * again. Failures of the transfer are thrown as HttpError, while an HTTP error status is an
 * ordinary reply.
 */
#include "web/HttpSession.h"

#include <array>
#include <mutex>
#include <shared_mutex>

#include <curl/curl.h>
#include <fmt/format.h>

#include "engine/core/Tasks.h"
#include "engine/data/Text.h"
#include "web/Escaping.h"
#include "web/RefusalText.h"

namespace brindlow {

namespace {

using UrlHandle = std::unique_ptr<CURLU, decltype(&curl_url_cleanup)>;

constexpr long kConnectSeconds = 30;
constexpr size_t kMostBodyBytes = size_t{1} << 30;  // of a reply that is kept in memory
constexpr size_t kMostUnwantedBytes = 64 << 10;

std::string UrlPart(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  if (curl_url_get(url, part, &text, 0) != CURLUE_OK) return "";
  std::string result = text;
  curl_free(text);
  return result;
}

// An absolute address in its plain form, or `address` resolved against `base`.
UrlHandle ParseAddress(const std::string& base, const std::string& address) {
  UrlHandle url(curl_url(), curl_url_cleanup);
  CURLUcode result = CURLUE_OK;
  if (!base.empty()) result = curl_url_set(url.get(), CURLUPART_URL, Escaping::Address(base).c_str(), 0);
  // Setting a second address on the same handle resolves it against the first: "c" on a base path
  // "/a/b" gives "/a/c", on "/a/b/" it gives "/a/b/c". An empty address keeps the base as it is;
  // with no base either, it is refused below.
  if (result == CURLUE_OK && !(address.empty() && !base.empty()))
    result = curl_url_set(url.get(), CURLUPART_URL, Escaping::Address(address).c_str(), 0);
  const std::string scheme = UrlPart(url.get(), CURLUPART_SCHEME);
  if (result != CURLUE_OK || (scheme != "http" && scheme != "https"))
    throw HttpError(HttpError::Kind::Invalid,
                    fmt::format("\"{}\" is no web address", address.empty() ? base : address));
  return url;
}

using Server = std::tuple<std::string, std::string, std::string>;

Server ServerOf(CURLU* url) {
  const std::string scheme = UrlPart(url, CURLUPART_SCHEME);
  std::string port = UrlPart(url, CURLUPART_PORT);
  // The default port is filled in so that https without a port equals https with 443. As the
  // scheme is part of the result, http and https on one host count as two servers.
  if (port.empty()) port = scheme == "https" ? "443" : "80";
  return {scheme, engine::ToLower(UrlPart(url, CURLUPART_HOST)), port};
}

Server ServerOf(const std::string& address) {
  return ServerOf(ParseAddress("", address).get());
}

HttpError::Kind KindOf(CURLcode code) {
  switch (code) {
    case CURLE_OPERATION_TIMEDOUT:
      return HttpError::Kind::TimedOut;
    case CURLE_ABORTED_BY_CALLBACK:
      return HttpError::Kind::Cancelled;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_ISSUER_ERROR:
      return HttpError::Kind::Certificate;
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_URL_MALFORMAT:
      return HttpError::Kind::Invalid;
    default:
      return HttpError::Kind::Network;
  }
}

// What one transfer needs while it runs.
struct Exchange {
  const HttpRequest& request;
  CURL* handle;
  const std::atomic<int>& breaks;  // of the session
  // Taken when the transfer starts; OnProgress stops it once the session's count differs, while
  // transfers begun later copy the new count and go on.
  const int breaksBefore = breaks;
  HttpReply reply = {};
  bool hasBegun = false;
  bool isWanted = true;
  bool isWebPage = false;
  bool isHeadWhole = false;
  size_t unwantedBytes = 0;
  std::exception_ptr failure = nullptr;  // thrown by the caller's functions

  // Exceptions can't pass through C code, so they are kept and rethrown after the transfer.
  template <class Call>
  size_t Guarded(size_t size, Call&& call) {
    // Returning fewer bytes than given makes libcurl stop with a write error; Send looks at the
    // kept exception first, so the caller gets it and not that error.
    try {
      return call() ? size : 0;
    } catch (...) {
      failure = std::current_exception();
      return 0;
    }
  }

  void Begin() {
    // Runs the caller's Begin at most once, however many pieces arrive. The length is -1 when the
    // server gave none.
    if (std::exchange(hasBegun, true) || !request.Begin) return;
    long status = 0;
    curl_off_t length = -1;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    isWanted = request.Begin(static_cast<int>(status), length);
  }

  bool Take(std::string_view piece) {
    Begin();
    // A short body is read to its end: it may tell the reason, and the connection can then serve the next request.
    if (!isWanted) {
      // Up to 64 KiB of an unwanted body are kept; beyond that, false ends the transfer, which
      // Send treats as given up and not as a failure.
      unwantedBytes += piece.size();
      if (unwantedBytes <= kMostUnwantedBytes) reply.Body += piece;
      return unwantedBytes <= kMostUnwantedBytes;
    }
    if (reply.Body.empty()) isWebPage |= IsWebPage(piece);
    if (request.Receive) return request.Receive(piece);
    // The sum is never formed, so it can't overflow; the body never exceeds the limit, so the
    // difference can't go below zero.
    if (piece.size() > kMostBodyBytes - reply.Body.size())
      throw HttpError(HttpError::Kind::Network, "The reply is too long");
    reply.Body += piece;
    return true;
  }

  void TakeHeader(std::string_view line) {
    line = engine::Trim(line);
    isHeadWhole |= line.empty();  // the blank line after it
    if (line.starts_with("HTTP/")) {
      isHeadWhole = false;
      reply.Headers.clear();  // of a redirect or an interim reply
      const std::vector<std::string_view> words = engine::Split(line, ' ');
      // The reason may hold blanks, so it runs from the third word to the end: "HTTP/1.1 404 Not
      // Found" gives "Not Found". HTTP/2 sends none, which leaves it empty.
      reply.Reason = words.size() > 2 ? line.substr(words[2].data() - line.data()) : "";
    }
    const size_t colon = line.find(':');
    if (colon != std::string_view::npos && !line.starts_with("HTTP/"))
      reply.Headers.emplace_back(line.substr(0, colon), engine::Trim(line.substr(colon + 1)));
  }
};

size_t OnBody(char* data, size_t, size_t size, void* exchange) {
  auto& self = *static_cast<Exchange*>(exchange);
  return self.Guarded(size, [&] { return self.Take({data, size}); });
}

size_t OnHeader(char* data, size_t, size_t size, void* exchange) {
  auto& self = *static_cast<Exchange*>(exchange);
  return self.Guarded(size, [&] {
    self.TakeHeader({data, size});
    return true;
  });
}

int OnProgress(void* exchange, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  const auto& self = *static_cast<Exchange*>(exchange);
  return self.request.Cancel.stop_requested() || self.breaks != self.breaksBefore || engine::AreJobsEnding();
}

using Headers = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;
using Form = std::unique_ptr<curl_mime, decltype(&curl_mime_free)>;

Headers MakeHeaders(const HttpRequest& request) {
  curl_slist* headers = curl_slist_append(nullptr, "Expect:");  // turns "100 Continue" off
  for (const auto& [name, value] : request.Headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
  if (!request.ContentType.empty())
    headers = curl_slist_append(headers, ("Content-Type: " + request.ContentType).c_str());
  return {headers, curl_slist_free_all};
}

Form MakeForm(CURL* curl, const std::vector<FormPart>& parts) {
  Form form(parts.empty() ? nullptr : curl_mime_init(curl), curl_mime_free);
  for (const FormPart& part : parts) {
    curl_mimepart* field = curl_mime_addpart(form.get());
    curl_mime_name(field, part.Name.c_str());
    if (part.LocalFile.empty())
      curl_mime_data(field, part.Value.data(), part.Value.size());
    else if (curl_mime_filedata(field, part.LocalFile.c_str()) != CURLE_OK)
      throw std::runtime_error(fmt::format("{} can't be read", part.LocalFile.string()));
    // Comes after curl_mime_filedata, which names the part after the local file; set earlier, this
    // name would be overwritten.
    if (!part.FileName.empty()) curl_mime_filename(field, part.FileName.c_str());
  }
  return form;
}

bool HasContent(const HttpRequest& request) {
  return request.Method != "GET" && request.Method != "HEAD";
}

void SetMethod(CURL* curl, const HttpRequest& request, curl_mime* form) {
  if (form) {
    curl_easy_setopt(curl, CURLOPT_MIMEPOST, form);
  } else if (HasContent(request)) {
    // The size is given because a body may hold zero bytes, at which libcurl would else stop. The
    // body isn't copied and must stay unchanged until the transfer ends.
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body.size()));
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.Body.c_str());
  }
  // libcurl sends a request again when an old connection ends without a reply. The server may have acted on the first
  // one by then, so what stores something goes out on a new connection.
  curl_easy_setopt(curl, CURLOPT_FRESH_CONNECT, HasContent(request) ? 1L : 0L);
  if (request.Method == "HEAD") curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
  // Only a method that libcurl would not use by itself: else redirects would keep it.
  if (HasContent(request) && request.Method != "POST")
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.Method.c_str());
  curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, HasContent(request) ? 0L : 1L);  // see FollowRedirect
  curl_easy_setopt(curl, CURLOPT_MAXREDIRS, static_cast<long>(request.RedirectsLeft));
  curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
}

// An upload or a streamed download has no total time limit: it fails only when no data moves for a while.
void SetTimeLimits(CURL* curl, const HttpRequest& request) {
  curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
  if (request.Receive || !request.Parts.empty()) {
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    // At least 1, as libcurl takes 0 for no limit: 0.5 seconds become 1, and 20 stay 20. Slower
    // than one byte a second for that long ends the transfer as timed out.
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, static_cast<long>(std::max(1.0, request.TimeoutSeconds)));
  } else {
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, static_cast<long>(request.TimeoutSeconds * 1000));
  }
}

void SetReceivers(CURL* curl, Exchange& exchange) {
  curl_easy_setopt(curl, CURLOPT_BUFFERSIZE, 256L * 1024);
  // An empty string asks for every compression that libcurl can undo. A streamed reply asks for
  // none, so its pieces are the bytes as sent and fit the length that Begin was given.
  curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, exchange.request.Receive ? nullptr : "");
  curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, OnBody);
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, &exchange);
  curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, OnHeader);
  curl_easy_setopt(curl, CURLOPT_HEADERDATA, &exchange);
  curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, OnProgress);
  curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &exchange);
  // Progress calls are off by default; without this line OnProgress never runs and a transfer
  // can't be stopped from outside.
  curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
}

}  // namespace

// Cookies, name look-ups and TLS sessions are shared by all handles; each handle keeps its connection
// open for the next request that gets it.
struct HttpSession::State {
  CURLSH* share = curl_share_init();
  // One for each kind of shared data. The kind of access is ignored, so readers of the same data
  // wait for each other too.
  std::array<std::mutex, CURL_LOCK_DATA_LAST> locks;
  std::mutex idleMutex;
  std::vector<CURL*> idle;
  bool useNoProxy = false;

  State() {
    curl_share_setopt(share, CURLSHOPT_USERDATA, this);
    curl_share_setopt(
        share, CURLSHOPT_LOCKFUNC, +[](CURL*, curl_lock_data data, curl_lock_access, void* state) {
          static_cast<State*>(state)->locks[data].lock();
        });
    curl_share_setopt(
        share, CURLSHOPT_UNLOCKFUNC,
        +[](CURL*, curl_lock_data data, void* state) { static_cast<State*>(state)->locks[data].unlock(); });
    for (curl_lock_data data : {CURL_LOCK_DATA_COOKIE, CURL_LOCK_DATA_DNS, CURL_LOCK_DATA_SSL_SESSION})
      curl_share_setopt(share, CURLSHOPT_SHARE, data);
  }
  ~State() {
    // Handles go first, since libcurl won't free a share that one still uses. Borrowed ones must
    // be back by then, because giving them back needs this object.
    for (CURL* handle : idle) curl_easy_cleanup(handle);
    curl_share_cleanup(share);
  }

  using Handle = std::unique_ptr<CURL, std::function<void(CURL*)>>;
  Handle Borrow() {
    CURL* handle = nullptr;
    {
      std::lock_guard lock(idleMutex);
      if (!idle.empty()) {
        handle = idle.back();
        idle.pop_back();
      }
    }
    if (!handle) handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_SHARE, share);
    curl_easy_setopt(handle, CURLOPT_COOKIEFILE, "");  // switches cookies on
    // Returns the handle to the list instead of freeing it. The reset drops the options, with
    // their pointers into the request that is over, but keeps the open connection.
    return Handle(handle, [this](CURL* used) {
      curl_easy_reset(used);
      std::lock_guard lock(idleMutex);
      idle.push_back(used);
    });
  }
};

HttpSession::HttpSession(const std::string& baseAddress, bool useNoProxy) : baseAddress_(baseAddress) {
  // Static, so it runs once for the process, however many sessions are made and on whichever
  // threads. A failure sticks: every later session throws too.
  static const CURLcode initialised = curl_global_init(CURL_GLOBAL_ALL);
  if (initialised != CURLE_OK) throw std::runtime_error("The network library could not start");
  // Called only for its exception: a bad base address fails here and not at the first request.
  ParseAddress("", baseAddress);
  state_ = std::make_unique<State>();
  state_->useNoProxy = useNoProxy;
}

HttpSession::~HttpSession() = default;

std::string HttpSession::HostName() const {
  const std::string host = UrlPart(ParseAddress("", baseAddress_).get(), CURLUPART_HOST);
  // An IPv6 host stands in brackets, which are cut off: of seven characters the middle five
  // remain.
  return host.starts_with('[') ? host.substr(1, host.size() - 2) : host;
}

bool HttpSession::HasBaseAddress(const std::string& address) const {
  // Compares the parsed parts, so the case of the host, a default port that is written out and a
  // missing slash after the host make no difference. Throws if the address can't be parsed.
  const auto normal = [](const std::string& text) {
    const UrlHandle url = ParseAddress("", text);
    return std::tuple(ServerOf(url.get()), UrlPart(url.get(), CURLUPART_PATH), UrlPart(url.get(), CURLUPART_QUERY));
  };
  return normal(address) == normal(baseAddress_);
}

bool HttpSession::HasCookies() const {
  const State::Handle handle = state_->Borrow();
  curl_slist* cookies = nullptr;
  curl_easy_getinfo(handle.get(), CURLINFO_COOKIELIST, &cookies);
  const bool hasAny = cookies != nullptr;
  curl_slist_free_all(cookies);
  return hasAny;
}

void HttpSession::ExpireCookies() {
  const State::Handle handle = state_->Borrow();
  curl_easy_setopt(handle.get(), CURLOPT_COOKIELIST, "ALL");
}

HttpReply HttpSession::Send(const HttpRequest& request) {
  const UrlHandle url = ParseAddress(request.IsAbsolute ? "" : baseAddress_, request.Address);
  const State::Handle handle = state_->Borrow();
  CURL* curl = handle.get();
  Exchange exchange{request, curl, breaks_};
  std::array<char, CURL_ERROR_SIZE> message{};
  const Headers headers = MakeHeaders(request);
  const Form form = MakeForm(curl, request.Parts);

  // The handle keeps plain pointers to the address, the headers, the form and the message buffer,
  // so all of them are locals that last until the transfer ends.
  curl_easy_setopt(curl, CURLOPT_CURLU, url.get());
  curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, message.data());
  curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers.get());
  if (state_->useNoProxy) curl_easy_setopt(curl, CURLOPT_PROXY, "");
  SetMethod(curl, request, form.get());
  SetTimeLimits(curl, request);
  SetReceivers(curl, exchange);

  const CURLcode result = curl_easy_perform(curl);
  long status = 0;
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  const bool isOfNetwork =
      IsGatewayFailure(static_cast<int>(status)) || (request.Method == "GET" && exchange.isWebPage);
  // Set before anything is thrown, so a failed transfer counts as well. Absolute addresses may
  // lead elsewhere and say nothing about the platform, and a cancelled transfer leaves the last
  // finding as it was.
  if (!request.IsAbsolute && result != CURLE_ABORTED_BY_CALLBACK) isAnswering_ = status != 0 && !isOfNetwork;
  if (exchange.failure) std::rethrow_exception(exchange.failure);
  // Take has cut off a long body that Begin did not want; the reply is still returned, with its
  // status and the part of the body that was kept.
  const bool isGivenUp = result == CURLE_WRITE_ERROR && !exchange.isWanted;
  if (result != CURLE_OK && !isGivenUp)
    throw HttpError(KindOf(result), message[0] ? message.data() : curl_easy_strerror(result));
  // To libcurl that would be a reply without a body.
  if (!exchange.isHeadWhole) throw HttpError(HttpError::Kind::Network, "The reply has ended within its head");
  exchange.Begin();  // for a reply without a body

  const char* address = "";
  const char* next = nullptr;
  curl_easy_getinfo(curl, CURLINFO_EFFECTIVE_URL, &address);
  curl_easy_getinfo(curl, CURLINFO_REDIRECT_URL, &next);
  exchange.reply.Status = static_cast<int>(status);
  exchange.reply.Method = request.Method;
  exchange.reply.Address = address;
  // This handle is still held, so the next request runs on another one; cookies of this reply go
  // along through the share.
  if (HasContent(request) && next) return FollowRedirect(request, exchange.reply, next);
  return std::move(exchange.reply);
}

// What was sent may be a password: it goes on to another address of the same server only, and only
// where the reply asks for the same request again. Otherwise the address is read without it.
HttpReply HttpSession::FollowRedirect(const HttpRequest& request, const HttpReply& reply, const std::string& address) {
  if (request.RedirectsLeft == 0) throw HttpError(HttpError::Kind::Network, "Too many redirects");
  HttpRequest next = request;
  next.Address = address;
  // The count goes down with each step, so a ring of redirects ends with the error above.
  --next.RedirectsLeft;
  const bool isSameRequest = reply.Status == 307 || reply.Status == 308;
  // A sign-in sent by https and passed on to http on the same host is refused here, since the
  // scheme differs.
  if (isSameRequest && ServerOf(address) != ServerOf(reply.Address))
    throw HttpError(HttpError::Kind::Network, "The server passed the request on to another server");
  if (!isSameRequest) {
    // For example a 303 after a POST: the caller gets the reply itself or, if it allows that, the
    // page it points to, read without the headers and body.
    if (!request.MayEndAsGet) return reply;
    next.Method = "GET";
    next.Headers.clear();
    next.Body.clear();
    next.ContentType.clear();
    next.Parts.clear();
  }
  return Send(next);
}

std::optional<std::string> HttpReply::Header(std::string_view name) const {
  for (const auto& [key, value] : Headers)
    if (engine::EqualIgnoringCase(key, name)) return value;
  return std::nullopt;
}

std::string HttpReply::StatusName() const {
  return HttpStatusName(Status);
}

std::string HttpStatusName(int status) {
  static const std::unordered_map<int, std::string_view> kNames = {
      {100, "Continue"},
      {101, "SwitchingProtocols"},
      {200, "OK"},
      {201, "Created"},
      {202, "Accepted"},
      {204, "NoContent"},
      {206, "PartialContent"},
      {300, "MultipleChoices"},
      {301, "MovedPermanently"},
      {302, "Found"},
      {303, "SeeOther"},
      {304, "NotModified"},
      {307, "TemporaryRedirect"},
      {308, "PermanentRedirect"},
      {400, "BadRequest"},
      {401, "Unauthorized"},
      {402, "PaymentRequired"},
      {403, "Forbidden"},
      {404, "NotFound"},
      {405, "MethodNotAllowed"},
      {406, "NotAcceptable"},
      {407, "ProxyAuthenticationRequired"},
      {408, "RequestTimeout"},
      {409, "Conflict"},
      {410, "Gone"},
      {411, "LengthRequired"},
      {412, "PreconditionFailed"},
      {413, "RequestEntityTooLarge"},
      {414, "RequestUriTooLong"},
      {415, "UnsupportedMediaType"},
      {416, "RequestedRangeNotSatisfiable"},
      {417, "ExpectationFailed"},
      {429, "TooManyRequests"},
      {500, "InternalServerError"},
      {501, "NotImplemented"},
      {502, "BadGateway"},
      {503, "ServiceUnavailable"},
      {504, "GatewayTimeout"},
      {505, "HttpVersionNotSupported"},
  };
  const auto found = kNames.find(status);
  // A status that isn't listed gives its number, so 418 becomes "418".
  return found == kNames.end() ? std::to_string(status) : std::string(found->second);
}

}  // namespace brindlow
