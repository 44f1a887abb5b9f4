/*
 * Reads the command line and then either changes one account or runs the platform's server. Parse
 * collects the words into Arguments without acting on them; Run builds the Platform from these,
 * applies the switches, starts the two call services and then serves until the server returns.
 * Errors are thrown as exceptions from wherever they arise, and main turns them into a message and
 * an exit code.
 */
#include <fmt/format.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <charconv>
#include <cstdio>
#include <iostream>

#include "../calls/SignallingService.h"
#include "../calls/StunService.h"
#include "Server.h"

namespace {

using namespace platform;

// What the command line asks for, before a Platform exists to apply it to. sessionPort stays text
// so that an empty one can mean "not given".
struct Arguments {
  Folders folders;
  ServerOptions server;
  std::string newAccount;
  std::string newToken;
  std::string sessionPort;
  std::string callPorts = "standard";
  std::vector<std::pair<std::string, std::string>> switches;
};

// An option that takes a value. The name is without its dashes, and take stores the value in the
// Arguments.
struct Option {
  const char* name;
  const char* value;
  const char* meaning;
  std::function<void(Arguments&, const std::string&)> take;
};

// The whole text must be a number from 0 to 65535: "80x" fails because reading stops before its
// end, "70000" because it's too large, and an empty text because there is no digit.
int Number(const std::string& text) {
  int number = -1;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size() || number < 0 || number > 65535) {
    throw std::runtime_error(fmt::format("\"{}\" is no port.", text));
  }
  return number;
}

// One table for both PrintHelp and Parse, so a new entry here is parsed and shown in the help. It
// must be the same object at each call, since Parse compares iterators from separate calls.
const std::vector<Option>& Options() {
  static const std::vector<Option> kOptions{
      {"data", "FOLDER", "the data to serve; never changed", [](auto& a, auto& v) { a.folders.data = v; }},
      {"state", "FOLDER", "where uploads and changes go", [](auto& a, auto& v) { a.folders.state = v; }},
      {"files", "FOLDER", "a further place of the data's files; may be repeated",
       [](auto& a, auto& v) { a.folders.files.emplace_back(v); }},
      {"port", "N", "the port; 0, the standard, takes a free one", [](auto& a, auto& v) { a.server.port = Number(v); }},
      {"address", "ADDRESS", "the address to listen at (127.0.0.1)", [](auto& a, auto& v) { a.server.address = v; }},
      {"certificate", "FILE", "answer over HTTPS with this certificate (PEM)",
       [](auto& a, auto& v) { a.server.certificate = v; }},
      {"key", "FILE", "the certificate's private key (PEM)", [](auto& a, auto& v) { a.server.key = v; }},
      {"session-port", "N", "the first port that the session server gives to sessions (12770)",
       [](auto& a, auto& v) { a.sessionPort = v; }},
      {"call-ports", "WHICH", "of signalling and STUN for the presenter's view: standard (12776, 3478), free or none",
       [](auto& a, auto& v) { a.callPorts = v; }},
      {"add-account", "EMAIL", "add an account or change its password, read from the standard input, and end",
       [](auto& a, auto& v) { a.newAccount = v; }},
      {"add-token", "EMAIL", "the same with the access token for a single sign-on",
       [](auto& a, auto& v) { a.newToken = v; }},
  };
  return kOptions;
}

void PrintHelp() {
  fmt::print("platform --data FOLDER --state FOLDER [OPTION VALUE]...\n\n");
  for (const Option& option : Options()) {
    // Name and value are joined first, so that the padding to 28 columns covers both and the
    // meanings line up.
    fmt::print("  --{:<28}{}\n", fmt::format("{} {}", option.name, option.value), option.meaning);
  }
  // Takes no value and so isn't in Options(); Parse handles it by itself too.
  fmt::print("  --{:<28}let this machine change the following at /_stand-in/switches\n\nFor trying out clients:\n",
             "switches");
  for (const Switches::Description& known : Switches::All()) {
    fmt::print("  --{:<28}{}\n", fmt::format("{} N", known.name), known.meaning);
  }
}

Arguments Parse(const std::vector<std::string>& words) {
  Arguments arguments;
  for (size_t i = 0; i < words.size(); ++i) {
    // A word without dashes becomes an empty name, which no entry of Options() has, so it's
    // reported as unknown instead of being skipped.
    const std::string name = words[i].starts_with("--") ? words[i].substr(2) : "";
    if (name == "switches") {
      arguments.server.hasSwitches = true;
      continue;
    }
    const auto option = std::ranges::find_if(Options(), [&](const Option& known) { return known.name == name; });
    const bool isSwitch = std::ranges::any_of(Switches::All(), [&](const auto& known) { return known.name == name; });
    if (option == Options().end() && !isSwitch) throw std::runtime_error(fmt::format("Unknown option {}", words[i]));
    // Steps on to the value, which is taken as it stands even if it begins with dashes. For
    // "--port 80" this moves from "--port" to "80", and the loop then goes on behind it.
    if (++i == words.size()) throw std::runtime_error(fmt::format("--{} needs a value.", name));
    if (isSwitch) {
      // Whether the value is a number shows later, when Run hands it to the platform's switches.
      arguments.switches.emplace_back(name, words[i]);
    } else {
      option->take(arguments, words[i]);
    }
  }
  // These checks wait until all words are read, because the options may come in any order.
  if (arguments.folders.data.empty() || arguments.folders.state.empty()) {
    throw std::runtime_error("--data and --state are needed.");
  }
  // True when just one of the two is given.
  if (arguments.server.certificate.empty() != arguments.server.key.empty()) {
    throw std::runtime_error("--certificate and --key belong together.");
  }
  if (arguments.callPorts != "standard" && arguments.callPorts != "free" && arguments.callPorts != "none") {
    throw std::runtime_error("--call-ports must be standard, free or none.");
  }
  return arguments;
}

// The secret is the first line of the standard input. It thus stays out of the arguments, which a
// process list can show.
void SetSecret(Platform& platform, const std::string& email, const char* field) {
  std::string secret;
  std::getline(std::cin, secret);
  if (secret.empty()) throw std::runtime_error("The standard input must hold the secret.");
  platform.accounts.SetSecret(email, field, secret);
}

// A port other than the standard one is announced to clients by a preference.
template <class Service>
std::unique_ptr<Service> StartCallService(Platform& platform, const Arguments& arguments, const char* preference) {
  if (arguments.callPorts == "none") return nullptr;
  const int wanted = arguments.callPorts == "free" ? 0 : Service::kStandardPort;
  auto service = std::make_unique<Service>(arguments.server.address, wanted);
  // A call service that can't listen gives a warning and no exception, so the rest of the platform
  // still starts.
  if (service->Port() == 0) {
    spdlog::warn("The presenter's view can't be served at {}", arguments.server.address);
  } else if (service->Port() != Service::kStandardPort) {
    platform.switches.SetPreference(preference, std::to_string(service->Port()));
  }
  return service;
}

void Run(const Arguments& arguments) {
  Platform platform(arguments.folders);
  // Either account option ends the run here, before a port is taken.
  if (!arguments.newAccount.empty()) return SetSecret(platform, arguments.newAccount, "Password");
  if (!arguments.newToken.empty()) return SetSecret(platform, arguments.newToken, "AccessToken");
  platform.sessionAddress = arguments.server.address;
  if (!arguments.sessionPort.empty()) platform.firstSessionPort = Number(arguments.sessionPort);
  for (const auto& [name, value] : arguments.switches) {
    // Parse has let through known names alone, so a refusal is put down to the value.
    if (!platform.switches.Set(name, value)) throw std::runtime_error(fmt::format("--{} needs a number.", name));
  }
  Server server(platform, arguments.server);
  // Both services start before the address is printed, so their preferences are set by the time a
  // client learns where to connect. The variables keep them running until Run returns; they then
  // go before the server and the platform.
  const auto signalling =
      StartCallService<calls::SignallingService>(platform, arguments, "PresenterViewSignallingPort");
  const auto stun = StartCallService<calls::StunService>(platform, arguments, "PresenterViewStunPort");
  fmt::print("listening on {}\n", server.Bind());
  // Output to a pipe is held back in a buffer, and the server runs on, so without this a program
  // waiting for the address would not get it.
  std::fflush(stdout);
  server.Run();
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> words(values + 1, values + count);
  if (words.empty() || words.front() == "--help") {
    PrintHelp();
    // Help that was asked for is a success; a call without arguments gets the same text but fails
    // with 2.
    return words.empty() ? 2 : 0;
  }
  // The standard output is for the address alone.
  spdlog::set_default_logger(spdlog::stderr_color_mt("platform"));
  try {
    Run(Parse(words));
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "platform: {}\n", error.what());
    return 1;
  }
}
