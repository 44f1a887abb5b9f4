#include "web/AskToSignIn.h"

#include <future>

#include "engine/core/Tasks.h"
#include "shell/RunningSave.h"
#include "web/ISignInPrompt.h"
#include "web/WebClientManager.h"

namespace brindlow {

bool AskToSignIn(const WebClientManager& client, const std::string& reason) {
  constexpr std::chrono::milliseconds kLookTime{100};
  if (engine::IsMainThread()) return false;  // it would wait for itself
  auto promise = std::make_shared<std::promise<bool>>();
  std::future<bool> answer = promise->get_future();
  engine::OnMainThread([promise = std::move(promise), client = &client, reason] {
    if (ISignInPrompt::Instance && client == WebClientManager::Instance().get())
      ISignInPrompt::Instance->Ask(reason, [promise](bool isSignedIn) { promise->set_value(isSignedIn); });
  });
  const RunningSave::Question question;
  while (answer.wait_for(kLookTime) != std::future_status::ready)
    if (engine::AreJobsEnding() || !RunningSave::MayAsk()) return false;
  try {
    return answer.get();
  } catch (const std::future_error&) {  // the question is gone, and nobody has answered
    return false;
  }
}

bool AskToSignInAgain() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  const bool hasEnded = client && !client->SignedInUserName().empty() && !client->IsSignedIn();
  return hasEnded && AskToSignIn(*client, "Your sign-in is no longer valid.");
}

}  // namespace brindlow
