/*
 * Answers the home page, the connection check, the list of sign-in providers and two ways to sign
 * in. Both ways ask the platform's accounts for a session, refuse with 401 if it comes back empty,
 * and otherwise hand it to the client as the reply's cookie.
 */
#include "../Text.h"
#include "Endpoints.h"

namespace platform {

Reply ShowHome(Platform&, const Request&) {
  return Text("The web platform is running.");
}

Reply CheckConnection(Platform& platform, const Request&) {
  return Text(platform.switches.AnswersStarting() ? "The platform is starting up. Please wait." : "Ready");
}

Reply SignIn(Platform& platform, const Request& request) {
  // Only the address is trimmed; spaces around a password count.
  const std::string session = platform.accounts.SignIn(Trimmed(request.form["Email"]), request.form["Password"]);
  if (session.empty()) throw Refusal{401, "The e-mail address or the password is wrong."};
  Reply reply = Text("Sign in successful");
  reply.cookie = session;
  return reply;
}

Reply SignInWithToken(Platform& platform, const Request& request) {
  const std::string session = platform.accounts.SignInWithToken(request.bearer);
  if (session.empty()) throw Refusal{401, "The access token is not accepted."};
  Reply reply = Text("Sign in successful");
  reply.cookie = session;
  return reply;
}

Reply ListSignInProviders(Platform& platform, const Request&) {
  return Xml(Listing("ArrayOfOidcProvider", kOidcProvider, platform.store.All(Kind::kOidcProviders)));
}

}  // namespace platform
