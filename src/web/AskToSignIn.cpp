/*
 * Lets a worker put a sign-in question to the user on the main thread and wait for the answer.
 * SignInWatch asks only when the client's count of refusals has changed since the last look.
 */
#include "web/AskToSignIn.h"

#include <future>

#include "engine/core/Tasks.h"
#include "shell/RunningSave.h"
#include "web/ISignInPrompt.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

uint64_t Refusals() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  return client ? client->SignInRefusals() : 0;
}

}  // namespace

SignInAnswer AskToSignIn(WebClientManager& client, const std::string& reason) {
  constexpr std::chrono::milliseconds kLookTime{100};
  if (engine::IsMainThread()) return SignInAnswer::None;  // it would wait for itself
  auto promise = std::make_shared<std::promise<bool>>();
  std::future<bool> answer = promise->get_future();
  // The promise is moved, not copied: if nobody can ask, the task drops the last owner, and the
  // wait ends with the exception caught below.
  engine::OnMainThread([promise = std::move(promise), client = client.shared_from_this(), reason] {
    if (ISignInPrompt::Instance && client == WebClientManager::Instance())
      ISignInPrompt::Instance->Ask(client, reason, [promise](bool isSignedIn) { promise->set_value(isSignedIn); });
  });
  const RunningSave::Question question;
  while (answer.wait_for(kLookTime) != std::future_status::ready)
    if (engine::AreJobsEnding() || !RunningSave::MayAsk()) return SignInAnswer::None;
  try {
    return answer.get() ? SignInAnswer::SignedIn : SignInAnswer::NotNow;
  } catch (const std::future_error&) {  // the question is gone, and nobody has answered
    return SignInAnswer::None;
  }
}

SignInWatch::SignInWatch() : refusals_(Refusals()) {}

bool SignInWatch::AskAgain() {
  const uint64_t now = Refusals();
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  // The new count is stored even if no question follows, so one refusal isn't asked about twice.
  return std::exchange(refusals_, now) != now && client &&
         AskToSignIn(*client, "Your sign-in is no longer valid.") == SignInAnswer::SignedIn;
}

}  // namespace brindlow
