/*
 * Turns a refused request or an exception into a sentence for the user. A reply's own words come
 * first, then the text for a 401, then one made from the status. Exceptions are told apart by
 * type, and those of neither known type keep their own message. IsGatewayFailure keeps a proxy's
 * words from passing for the platform's.
 */
#include "web/RefusalText.h"

#include <fmt/format.h>

#include "engine/data/DataError.h"
#include "engine/data/Text.h"

namespace brindlow {

namespace {

constexpr const char* kOtherReply =
    "Something else answered in place of the web service. Perhaps this network wants you to log in first.";
// A longer reason phrase gives way to the name of the status.
constexpr size_t kLongestReason = 60;

// "BadGateway" as "Bad Gateway".
std::string InWords(const std::string& statusName) {
  std::string words;
  for (const char letter : statusName) {
    // A space goes only between a small letter and a capital, so a run of capitals stays together:
    // "URITooLong" becomes "URIToo Long".
    if (!words.empty() && letter >= 'A' && letter <= 'Z' && words.back() >= 'a') words += ' ';
    words += letter;
  }
  return words;
}

std::string StatusText(const HttpReply& reply) {
  constexpr int kFirstServerFailure = 500, kNetworkLogIn = 511;
  // A status below 400 is no refusal, and 511 asks for a log-in to the network, so neither is put
  // down to the web service.
  if (reply.Status < 400 || reply.Status == kNetworkLogIn) return kOtherReply;
  const bool hasReason = !reply.Reason.empty() && reply.Reason.size() <= kLongestReason;
  // A 502 without a reason gives: The web service answered "Bad Gateway". Please try again later.
  // A 404 gets no such advice, as waiting is unlikely to help.
  return fmt::format("The web service answered \"{}\".{}", hasReason ? reply.Reason : InWords(reply.StatusName()),
                     reply.Status >= kFirstServerFailure ? " Please try again later." : "");
}

std::string TextOf(HttpError::Kind kind) {
  switch (kind) {
    case HttpError::Kind::Offline:
      return kWorkingOffline;
    case HttpError::Kind::Cancelled:
      return "The request was cancelled.";
    case HttpError::Kind::TimedOut:
      return "The web service did not answer in time. Please check the network and try again.";
    case HttpError::Kind::Invalid:
      return "This is not the address of a web service.";
    case HttpError::Kind::Certificate:
      return "The web service could not prove its identity. Perhaps this network wants you to log in first, or this "
             "computer's date is wrong.";
    case HttpError::Kind::Network:
      // Shares the text below, which also serves a value outside the enumeration.
      break;
  }
  return "The web service can't be reached. Please check the network and try again.";
}

}  // namespace

bool IsGatewayFailure(int status) {
  return status == 502 || status == 504 || status == 511;
}

bool IsWebPage(std::string_view text) {
  constexpr std::string_view kStarts[] = {"<!doctype html", "<html"};
  // The start is enough to tell, so a long body isn't searched.
  text = engine::Trim(text.substr(0, 100));
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
  for (const std::string_view start : kStarts)
    if (engine::EqualIgnoringCase(text.substr(0, start.size()), start)) return true;
  return false;
}

std::string RefusalText(const HttpReply& reply, std::string_view unauthorized) {
  constexpr size_t kLongest = 500;
  const std::string_view text = engine::Trim(reply.Body);
  // A leading '<' or '{' suggests markup or JSON, which isn't meant for people.
  const bool isInWords = !text.empty() && text.size() <= kLongest && text.front() != '<' && text.front() != '{';
  // "No access" with a 403 is shown as it is. With a 502 the same words are passed over and the
  // status is told.
  if (isInWords && !IsGatewayFailure(reply.Status)) return std::string(text);
  if (reply.Status == 401) return std::string(unauthorized);
  return StatusText(reply);
}

std::string RefusalText(const std::exception& failure) {
  if (const auto* error = dynamic_cast<const HttpError*>(&failure)) return TextOf(error->GetKind());
  // The reply came but its data could not be read, which is taken as a sign that something else
  // sent it.
  if (dynamic_cast<const engine::DataError*>(&failure)) return kOtherReply;
  return failure.what();  // of this program's own, such as a file that can't be read
}

}  // namespace brindlow
