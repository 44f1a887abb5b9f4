#include "web/SignInKeeper.h"

#include "engine/core/Log.h"

namespace brindlow {

namespace {

// A platform that refuses a request right after a new sign-in refuses it for another reason. For so long no other
// refusal leads to a new sign-in.
constexpr std::chrono::minutes kPauseAfterVainSignIn{1};

}  // namespace

HttpReply SignInKeeper::SignIn(SignInRequest request) {
  const std::lock_guard turn(turn_);
  HttpReply reply = session_.Send(request.Request);
  if (!request.IsAccepted(reply)) return reply;
  const std::lock_guard lock(mutex_);
  userName_ = request.UserName;
  kept_ = std::make_shared<const SignInRequest>(std::move(request));
  mayRenewFrom_ = {};
  ++number_;
  return reply;
}

void SignInKeeper::SignOut() {
  const std::lock_guard lock(mutex_);
  kept_.reset();
  userName_.clear();
  ++number_;
  session_.ExpireCookies();
}

bool SignInKeeper::IsSignedIn() const {
  const std::lock_guard lock(mutex_);
  return kept_ && session_.HasCookies();
}

std::string SignInKeeper::UserName() const {
  const std::lock_guard lock(mutex_);
  return userName_;
}

uint64_t SignInKeeper::Number() const {
  const std::lock_guard lock(mutex_);
  return number_;
}

HttpReply SignInKeeper::Send(const HttpRequest& request) {
  const uint64_t number = Number();
  HttpReply reply = session_.Send(request);
  if (reply.Status != kUnauthorized) return reply;
  if (!Renew(number, reply)) {
    refusals_ += reply.Status == kUnauthorized;
    return reply;
  }
  reply = session_.Send(request);
  if (reply.Status == kUnauthorized) {
    const std::lock_guard lock(mutex_);
    mayRenewFrom_ = Clock::now() + kPauseAfterVainSignIn;
  }
  return reply;
}

// Whether a request that was sent under the sign-in `refused` is worth another try. If not, `refusal` tells why.
bool SignInKeeper::Renew(uint64_t refused, HttpReply& refusal) {
  const uint64_t failures = failures_;
  const std::lock_guard turn(turn_);
  std::shared_ptr<const SignInRequest> request;
  {
    const std::lock_guard lock(mutex_);
    if (number_ != refused) return kept_ != nullptr;  // another request has seen to it meanwhile
    if (!kept_ || failures_ != failures || Clock::now() < mayRenewFrom_) return false;
    request = kept_;
  }
  engine::Log::Info("[WebServer] The platform has ended the sign-in. Signing in again.");
  HttpReply answer = SendAgain(*request);
  const Renewal renewal = TakeAnswer(refused, *request, answer);
  if (renewal == Renewal::NotNow) refusal = std::move(answer);
  if (renewal == Renewal::Refused) onEnded_(refusal);
  return renewal == Renewal::Done;
}

// Those who wait for their turn meanwhile don't wait for as long again, each after the other.
HttpReply SignInKeeper::SendAgain(const SignInRequest& request) {
  try {
    return session_.Send(request.Request);
  } catch (const std::exception&) {
    ++failures_;
    throw;
  }
}

SignInKeeper::Renewal SignInKeeper::TakeAnswer(uint64_t refused, const SignInRequest& request,
                                               const HttpReply& answer) {
  constexpr int kServerFailure = 500;
  const std::lock_guard lock(mutex_);
  if (number_ != refused) {  // the user has signed out meanwhile
    session_.ExpireCookies();
    return Renewal::SignedOut;
  }
  if (request.IsAccepted(answer)) {
    ++number_;
    return Renewal::Done;
  }
  if (answer.Status >= kServerFailure) {  // the next refused request tries again
    ++failures_;
    return Renewal::NotNow;
  }
  engine::Log::Warning("[WebServer] The platform no longer accepts the sign-in [{}]", answer.StatusName());
  kept_.reset();
  ++number_;
  session_.ExpireCookies();
  return Renewal::Refused;
}

}  // namespace brindlow
