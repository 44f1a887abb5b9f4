#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <stop_token>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace brindlow {

// A request that got no whole reply, by what went wrong.
class HttpError : public std::runtime_error {
 public:
  enum class Kind {
    Offline,    // nothing was sent
    Cancelled,  // by the caller, by BreakOff, or by the program's end
    TimedOut,
    Invalid,      // no web address
    Certificate,  // the server could not prove who it is
    Network
  };
  HttpError(Kind kind, const std::string& message) : std::runtime_error(message), kind_(kind) {}
  Kind GetKind() const { return kind_; }

 private:
  Kind kind_;
};

// One part of a multipart/form-data body.
struct FormPart {
  std::string Name;
  std::string Value;                     // or the file's bytes
  std::string FileName;                  // empty for a plain value
  std::filesystem::path LocalFile = {};  // sent from the disk in place of Value
};

inline constexpr const char* kFormContentType = "application/x-www-form-urlencoded; charset=utf-8";

struct HttpRequest {
  std::string Method = "GET";
  std::string Address;  // relative to the session's base address, unless IsAbsolute is set
  bool IsAbsolute = false;
  std::vector<std::pair<std::string, std::string>> Headers;
  std::string Body;
  std::string ContentType;      // of the body
  std::vector<FormPart> Parts;  // sent instead of the body when there are any
  double TimeoutSeconds = 30;   // for the whole exchange; with Parts or Receive, for the longest time without any data
  std::stop_token Cancel;
  int RedirectsLeft = 10;
  // Whether 301, 302 and 303 may turn a POST or PUT into a GET of another page. If not, that redirect is the reply:
  // the page's 200 would say nothing about what was sent.
  bool MayEndAsGet = false;

  // Given each piece of a 200 reply as it arrives, in place of HttpReply::Body. False ends the transfer.
  std::function<bool(std::string_view)> Receive;
  // Called once before the first piece, with the announced length or -1. False: the body is not wanted, and only a
  // short one is still read, into HttpReply::Body.
  std::function<bool(int status, int64_t length)> Begin;
};

struct HttpReply {
  int Status = 0;
  std::string Reason;  // the server's reason phrase, "Not Found"
  std::string Body;
  std::string Method, Address;  // as sent in the end
  std::vector<std::pair<std::string, std::string>> Headers;

  // By name, whatever its letter case; none when absent.
  std::optional<std::string> Header(std::string_view name) const;
  // "NotFound": the status's name without blanks, or its number.
  std::string StatusName() const;
};

std::string HttpStatusName(int status);

// Requests that share cookies and open connections. Every call blocks its thread; any number of
// threads may call at once. Certificates are checked, and redirects carry no credentials elsewhere.
class HttpSession {
 public:
  // Throws HttpError for an address that is not an absolute one with http or https.
  HttpSession(const std::string& baseAddress, bool useNoProxy);
  ~HttpSession();
  HttpSession(const HttpSession&) = delete;
  HttpSession& operator=(const HttpSession&) = delete;

  const std::string& BaseAddress() const { return baseAddress_; }
  std::string HostName() const;                           // an IPv6 address without its brackets
  bool HasBaseAddress(const std::string& address) const;  // compared as addresses, not as texts

  HttpReply Send(const HttpRequest& request);  // throws HttpError
  // Ends the requests that are under way, within a second.
  void BreakOff() { ++breaks_; }
  // Whether the server gave any reply to the last request. Without one there is no connection.
  bool IsAnswering() const { return isAnswering_; }

  bool HasCookies() const;
  void ExpireCookies();

 private:
  struct State;
  HttpReply FollowRedirect(const HttpRequest& request, const HttpReply& reply, const std::string& address);
  std::string baseAddress_;
  std::unique_ptr<State> state_;
  std::atomic<bool> isAnswering_ = true;
  std::atomic<int> breaks_ = 0;
};

}  // namespace brindlow
