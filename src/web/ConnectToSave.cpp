/*
 * Brings a client online and signed in before a save, blocking the calling worker until that is
 * settled. ConnectToSave first lets GoOnline switch the client on, then asks for a sign-in if one
 * is still missing. FaultOfPlatform compares the client with the server that the kept files belong
 * to, and both calls use it to refuse the wrong one.
 */
#include "web/ConnectToSave.h"

#include <mutex>

#include <fmt/format.h>

#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/AskToSignIn.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

namespace {

std::mutex turn;  // held while somebody connects

// What was opened offline is stored by its id: on another platform it would take the place of something else.
std::string FaultOfPlatform(const WebClientManager& client) {
  const auto files = Managers::Get<FileCacheManager>();
  const std::shared_ptr<ServerCacheHandler> kept = files ? files->CurrentServerCache() : nullptr;
  if (!kept || !client.WasReached()) return "";
  const engine::Guid id = client.ServerID();
  // An id decides when the client has one; without it the host name must be among the aliases of
  // the kept server.
  if (id.IsEmpty() ? kept->ServerCacheHasAlias(client.HostName()) : kept->ServerID() == id) return "";
  return fmt::format(
      "What is open here comes from \"{0}\", and you would save it to \"{1}\". Please choose \"{0}\" under \"Web "
      "service\" on the start screen, and open it from there.",
      kept->ServerName(), client.HostName());
}

}  // namespace

std::string GoOnline(WebClientManager& client) {
  const std::lock_guard lock(turn);
  // Whoever waited for the lock finds the client on already and neither checks nor notifies again.
  if (client.IsEnabled()) return "";
  const std::string error = client.CheckValidOstrelAsync({}, [&] { return FaultOfPlatform(client); }).Result();
  if (error.empty()) ApplicationManager::Instance().NotifyOstrelConnectionChanged();
  return error == WebClientManager::kNotLocated ? "The web service can't be reached. Please check the network." : error;
}

std::optional<std::string> ConnectToSave() {
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (!client) return "Nothing was saved, as no web service is chosen.";
  std::string reason = GoOnline(*client);
  if (reason.empty() && client->IsSignedIn()) return std::nullopt;
  // Signing in can't cure a wrong platform, so its fault is returned before the user is asked.
  if (const std::string fault = FaultOfPlatform(*client); !client->IsEnabled() && !fault.empty()) return fault;
  if (reason.empty())
    reason = client->SignedInUserName().empty() ? "Saving needs a sign-in." : "Your sign-in is no longer valid.";
  switch (AskToSignIn(*client, reason)) {
    case SignInAnswer::SignedIn:
      return std::nullopt;
    case SignInAnswer::NotNow:
      return "";
    case SignInAnswer::None:
      break;
  }
  return "Nothing was saved. " + reason;
}

}  // namespace brindlow
