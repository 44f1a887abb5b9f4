#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "web/HttpSession.h"

namespace brindlow {

// The request that signs a user in, with the password or token in it. Kept in memory for this run only: it is neither
// stored nor logged.
struct SignInRequest {
  HttpRequest Request;
  std::string UserName;
  bool (*IsAccepted)(const HttpReply& reply) = nullptr;
};

// Who is signed in to the web platform, which may end that at any time. Requests that it then refuses are sent once
// more after a new sign-in. All members may be called on any thread.
class SignInKeeper {
 public:
  static constexpr int kUnauthorized = 401;

  // `onEnded` is called when the platform has ended the sign-in for good, on the thread that noticed it, with its
  // refusal.
  using Ended = std::function<void(const HttpReply& refusal)>;
  SignInKeeper(HttpSession& session, Ended onEnded) : session_(session), onEnded_(std::move(onEnded)) {}

  HttpReply SignIn(SignInRequest request);  // throws HttpError
  void SignOut();                           // without a call to the platform

  bool IsSignedIn() const;
  std::string UserName() const;  // also after the platform has ended the sign-in; empty once signed out

  // As HttpSession::Send. Only a request that was refused for want of a valid sign-in is repeated: the platform has not
  // acted on it.
  HttpReply Send(const HttpRequest& request);
  // How many requests were refused for want of a valid sign-in that could not be renewed.
  uint64_t Refusals() const { return refusals_; }

 private:
  using Clock = std::chrono::steady_clock;
  enum class Renewal { Done, Refused, NotNow, SignedOut };
  uint64_t Number() const;
  bool Renew(uint64_t refused, HttpReply& refusal);
  HttpReply SendAgain(const SignInRequest& request);
  Renewal TakeAnswer(uint64_t refused, const SignInRequest& request, const HttpReply& answer);

  HttpSession& session_;
  const Ended onEnded_;
  std::mutex turn_;                     // held while somebody signs in
  std::atomic<uint64_t> failures_ = 0;  // to sign in again, without an answer
  std::atomic<uint64_t> refusals_ = 0;
  mutable std::mutex mutex_;                   // for those below
  std::shared_ptr<const SignInRequest> kept_;  // none unless signed in
  std::string userName_;
  uint64_t number_ = 0;  // changes with each sign-in and its end
  Clock::time_point mayRenewFrom_;
};

}  // namespace brindlow
