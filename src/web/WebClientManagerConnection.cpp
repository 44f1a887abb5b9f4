// Connection check and sign-in.
#include <regex>

#include "engine/core/Log.h"
#include "shell/ApplicationManager.h"
#include "shell/MainThreadInvoker.h"
#include "web/Escaping.h"
#include "web/RefusalText.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Job;
using engine::Log;

namespace {

bool IsStartingUp(const std::string& body) {
  return body.find("Setting up") != std::string::npos || body.find("starting up") != std::string::npos;
}

// As a whole word, which excludes "unsuccessful".
bool SaysSuccessful(const std::string& body) {
  static const std::regex word("\\bsuccessful\\b");
  return std::regex_search(body, word);
}

}  // namespace

std::string WebClientManager::CheckValidOstrel(const std::stop_token& cancel) {
  HttpReply reply;
  try {  // not by Exchange: this may switch the client on again
    reply = signIn_.Send(
        {.Method = "POST", .ContentType = "text/plain; charset=utf-8", .Cancel = cancel, .MayEndAsGet = true});
  } catch (const HttpError& error) {
    const std::string text = ErrorHandler(nullptr, error);
    return error.GetKind() == HttpError::Kind::Certificate ? text : kNotLocated;
  } catch (const std::exception& error) {
    return ErrorHandler(nullptr, error);
  }
  if (reply.Status != 200 || reply.Body.empty()) return RefusalText(reply);
  if (IsStartingUp(reply.Body))
    return fmt::format(
        "A network error was detected while attempting to connect to the {} Web Service:\n"
        "The remote server returned an error: ({}) StartupInProgress.",
        ApplicationManager::XR_PRODUCT_GROUP_NAME, HttpStatusName(503));
  // The log-in page of a network answers every address.
  if (IsWebPage(reply.Body) && !reply.Header(kCacheIdHeader)) return RefusalText(reply);
  try {
    TryReadCacheIDFromResponse(reply);
  } catch (const std::exception& error) {
    return ErrorHandler(&reply, error);
  }
  return "";
}

Job<std::string> WebClientManager::CheckValidOstrelAsync(std::stop_token cancel,
                                                         std::function<std::string()> findFault) {
  return Run(
      [number = ++latestCheck_, cancel = std::move(cancel), findFault = std::move(findFault)](WebClientManager& self) {
        std::string error = self.CheckValidOstrel(cancel);
        if (error.empty()) self.wasReached_ = true;
        if (error.empty() && findFault) error = findFault();
        // An abandoned check may answer after a newer one.
        if (number == self.latestCheck_ && !cancel.stop_requested()) self.isEnabled_ = error.empty();
        return error;
      });
}

std::string WebClientManager::SignIn(SignInRequest request) {
  const auto isAccepted = request.IsAccepted;
  try {
    const HttpReply reply = signIn_.SignIn(std::move(request));
    if (!isAccepted(reply)) {
      Log::Info("[WebServer] Failed to sign in [{}]", reply.StatusName());
      return "Failed to sign in: " + RefusalText(reply, "The platform does not accept this user name and password.");
    }
  } catch (const std::exception& error) {
    return ErrorHandler(nullptr, error);
  }
  MainThreadInvoker::Invoke([] { SignInChanged(); });
  ApplicationManager::Instance().NotifyOstrelConnectionChanged();
  return "";
}

Job<std::string> WebClientManager::SignInAsync(std::string name, std::string password) {
  return Run([name = std::move(name), password = std::move(password)](WebClientManager& self) -> std::string {
    if (!self.isEnabled_) return kWorkingOffline;
    const HttpRequest request{.Method = "POST",
                              .Address = "SignIn",
                              .Body = "Email=" + Escaping::Uri(name) + "&Password=" + Escaping::Data(password),
                              .ContentType = kFormContentType,
                              .MayEndAsGet = true};
    const auto isAccepted = [](const HttpReply& reply) { return reply.Status == 200 && SaysSuccessful(reply.Body); };
    return self.SignIn({request, name, isAccepted});
  });
}

Job<std::string> WebClientManager::SignInOIDCAsync(std::string idToken, std::string accessToken, std::string userName) {
  return Run([idToken = std::move(idToken), accessToken = std::move(accessToken),
              userName = std::move(userName)](WebClientManager& self) {
    const HttpRequest request{.Method = "POST",
                              .Address = "OidcSignIn",
                              .Headers = {{"Authorization", "Bearer " + accessToken}},
                              .Body = "id_token=" + Escaping::Uri(idToken),
                              .ContentType = "application/x-www-form-urlencoded",
                              .MayEndAsGet = true};
    const auto isAccepted = [](const HttpReply& reply) { return reply.Status == 200; };
    return self.SignIn({request, userName, isAccepted});
  });
}

Job<Reply<std::vector<OidcProvider>>> WebClientManager::GetOIDCProvidersAsync() {
  return Run([](WebClientManager& self) { return self.GetXML<std::vector<OidcProvider>>("/ClientApp/OidcProviders"); });
}

Job<int> WebClientManager::TestEndPoint(std::string endPoint, bool useOstrel, bool useHead) {
  return Run([=](WebClientManager& self) {
    if (!self.isEnabled_) return 404;
    int status = 303;  // the result when there is no reply
    try {
      status = self.session_.Send({.Method = useHead ? "HEAD" : "GET", .Address = endPoint, .IsAbsolute = !useOstrel})
                   .Status;
    } catch (const std::exception& error) {
      self.ErrorHandler(nullptr, error);
    }
    Log::Info("[WebServer] EndPoint({}) = {}", endPoint, HttpStatusName(status));
    return status;
  });
}

Job<bool> WebClientManager::MakeDirectCallAsync(std::string url) {
  return Run([=](WebClientManager& self) {
    try {
      return self.session_.Send({.Address = url, .IsAbsolute = true}).Status == 200;
    } catch (const std::exception& error) {
      self.ErrorHandler(nullptr, error);
      return false;
    }
  });
}

}  // namespace brindlow
