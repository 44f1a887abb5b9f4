/*
 * Gathers facts about the program, the machine, the graphics card and the network, and writes them
 * as labelled lines, followed by the whole environment and the proxy. Helpers ask the system for
 * single facts and fall back to a fixed word or a number where it has no answer. The command line,
 * the variables and the proxy address go through MaskedValue before they join the text, so any
 * further line that shows such input needs the same step.
 */
#include "shell/LogHeader.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <pwd.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <regex>
#include <thread>

#include <fmt/format.h>

#include "engine/data/DateTime.h"
#include "engine/data/Text.h"
#include "engine/devices/Devices.h"
#include "engine/render/Renderer.h"
#include "shell/ApplicationManager.h"
#include "shell/TrueOrFalse.h"

// Declared outside the namespace: inside it, this would name a different variable from the C
// library's.
extern char** environ;

namespace brindlow {

namespace {

// Found anywhere in a name and in either case. The short forms need an underscore before them and
// a word end after them, so DB_PWD matches, while PWD, the working directory, and LD_LIBRARY_PATH
// don't.
constexpr const char* kSecretName =
    "TOKEN|KEY|SECRET|PASS|CREDENTIAL|AUTH|COOKIE|PRIVATE|SIGNATURE|WEBHOOK|JWT|_(?:PWD?|PAT|DSN)\\b";
constexpr size_t kLongestValue = 4096;  // std::regex needs stack for each character

// "model name	: Some processor" of /proc/cpuinfo.
std::string ProcessorFact(std::string_view name) {
  // If the file can't be opened, the loop doesn't run and the result is "unknown". With several
  // processors the first one's line counts.
  std::ifstream facts("/proc/cpuinfo");
  for (std::string line; std::getline(facts, line);)
    if (line.starts_with(name)) return std::string(engine::Trim(line.substr(line.find(':') + 1)));
  return "unknown";
}

std::string UserName() {
  // Null when the user id has no entry in the user database, as can happen in containers; then the
  // number itself is shown, such as "1000".
  const passwd* user = getpwuid(getuid());
  return user ? user->pw_name : std::to_string(getuid());
}

std::string InstallMode() {
  std::error_code unknown;
  // With an error code given, a failed read yields an empty path instead of an exception, and the
  // answer is then "Folder".
  const std::string program = std::filesystem::read_symlink("/proc/self/exe", unknown).string();
  return program.starts_with("/usr/") || program.starts_with("/opt/") ? "System" : "Folder";
}

// Whether any network is up; not whether it leads anywhere.
std::string Reachability() {
  ifaddrs* addresses = nullptr;
  if (getifaddrs(&addresses) != 0) return "Unknown";
  // Frees the list on both returns below.
  const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(addresses, freeifaddrs);
  for (const ifaddrs* address = addresses; address; address = address->ifa_next) {
    const bool isRunning = (address->ifa_flags & IFF_UP) && (address->ifa_flags & IFF_RUNNING);
    // The loopback interface is up even on a machine without a network, so it doesn't count. An
    // interface without an address has a null ifa_addr.
    if (isRunning && !(address->ifa_flags & IFF_LOOPBACK) && address->ifa_addr) return "Reachable";
  }
  return "NotReachable";
}

// The proxy that the web client finds for the platform's address.
std::string ProxyLine(std::string_view platform) {
  const bool isSecure = !platform.starts_with("http:");
  for (const char* name : {"http_proxy", "https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY"}) {
    // For an https platform http_proxy is passed over; for an http one both spellings of
    // https_proxy are. The all_proxy names serve either, but come last, so a proxy for the scheme
    // wins. Variables that are set but empty are skipped.
    const bool isOfOtherScheme = engine::ToLower(name) == (isSecure ? "http_proxy" : "https_proxy");
    if (const char* address = std::getenv(name); address && *address && !isOfOtherScheme)
      return "Default Proxy Settings identified from environment variables, default proxy address is " +
             MaskedValue(name, address);
  }
  return "No Default Proxy Settings have been identified";
}

}  // namespace

std::string_view ApplicationVersion() {
  return BRINDLOW_VERSION;
}

std::string MaskedValue(std::string_view name, std::string_view value) {
  static const std::regex secret(kSecretName, std::regex::icase);
  // Greedy up to the last @ before a space, so a password that contains an @ is covered whole.
  static const std::regex userInformation("(://)[^ ]*@");
  static const std::regex bareUserInformation("^[^ /:]+:(?!//)[^ ]*@");  // proxies may be given without a scheme
  // In a query, a connection string or JSON. The rest of the text is masked too, as the end of a quoted value isn't
  // known.
  static const std::regex setting(std::string("((?:") + kSecretName + R"(|\bPWD|\bSIG\b)[\w-]*"? ?[=:])[\s\S]*)",
                                  std::regex::icase);
  if (std::regex_search(name.begin(), name.end(), secret) && !value.empty()) return "***";
  if (value.size() > kLongestValue) return fmt::format("({} characters)", value.size());
  std::string text = std::regex_replace(std::string(value), userInformation, "$1***@");
  text = std::regex_replace(text, bareUserInformation, "***@");
  return std::regex_replace(text, setting, "$1***");
}

std::string MaskedCommandLine(std::string_view commandLine) {
  // Covers the form with a space, "--api-token abc", which MaskedValue leaves alone because it
  // looks for = or : after the name.
  static const std::regex option(std::string("(-[\\w-]*(?:") + kSecretName + ")[\\w-]*[= ])[^ ]+", std::regex::icase);
  // The empty name matches no secret, so only the text is examined. An overlong command line has
  // become its character count before the option pattern sees it.
  return std::regex_replace(MaskedValue("", commandLine), option, "$1***");
}

std::string LogHeader(std::string_view commandLine, std::string_view platform, bool ignoresProxy) {
  const std::string rule(60, '-');
  // Zeroed, so that a failing call leaves empty texts here and 0 in the memory size below.
  utsname system{};
  uname(&system);
  // The word struct is needed, since a function of the same name hides the type.
  struct sysinfo memory {};
  sysinfo(&memory);
  engine::Renderer* renderer = engine::Renderer::Get();
  // The header may be written without a renderer; the card is then asked for without one.
  const auto card = renderer ? renderer->Context().GraphicsCard() : engine::GraphicsContext::Card();
  const std::string headset = engine::Devices::Exists() ? engine::Devices::Get().Current().HeadsetName() : "none";

  std::string text = rule + "\n";
  const auto add = [&](std::string_view label, const auto& value) { text += fmt::format("{}{}\n", label, value); };
  add("Kelvane Solutions VR Application Version ", ApplicationVersion());
  text += '\n';
  add("Started on:    ", engine::DateText(engine::DateTime::Now(), engine::DateStyle::LongDateTime));
  add("Company Name:  ", "Brindlow");
  add("Install Mode:  ", InstallMode());
  add("Internet:      ", Reachability());
  add("Product Name:  ", ApplicationManager::XR_PRODUCT_GROUP_NAME);
  add("Platform:      ", system.sysname);
  add("Vantor Version: ", ApplicationVersion());  // the engine is a part of the program
  add("Version:       ", ApplicationVersion());
  add("Command Line:  ", MaskedCommandLine(commandLine));
  add("User Name:     ", UserName());
  text += '\n';
  add("Device Name:   ", system.nodename);
  add("Device Model:  ", system.machine);
  add("Device Type:   ", "Desktop");
  add("Device Culture:", engine::CultureName());
  text += '\n';
  // The multiplication binds tighter than the shift: total units times unit size gives bytes, and
  // 20 bits fewer gives megabytes, so 17179869184 bytes show as 16384Mb.
  add("System Memory: ", fmt::format("{}Mb", memory.totalram * memory.mem_unit >> 20));
  add("OS Name:       ", fmt::format("{} {}", system.sysname, system.release));
  add("OS Family:     ", system.sysname);
  add("CPU Type:      ", ProcessorFact("model name"));
  // Counts logical processors, and is 0 when the library can't tell.
  add("CPU Count:     ", std::thread::hardware_concurrency());
  add("CPU Speed:     ", ProcessorFact("cpu MHz") + "MHz");
  add("GPU Name:      ", card.name);
  add("GPU Vendor:    ", card.vendor);
  add("GPU Type:      ", "OpenGL");
  add("GPU Memory:    ", fmt::format("{}Mb", card.memoryMegabytes));
  add("GPU Shader:    ", card.version);
  add("VR Device:     ", headset);
  add("VR Model:      ", headset);
  text += rule + "\n\nEnvironment Variables:\n";
  for (char** entry = environ; *entry; ++entry) {
    const std::string_view variable = *entry;
    const std::string_view name = variable.substr(0, variable.find('='));
    // For "LANG=C" the name has 4 characters and the value starts at 5. An entry without = is all
    // name; the minimum then keeps substr at the end, where it gives an empty value instead of
    // throwing.
    text +=
        fmt::format("{} = {}\n", name, MaskedValue(name, variable.substr(std::min(name.size() + 1, variable.size()))));
  }
  text += fmt::format("\n{}\n\nProxy Settings:\n{}\n\nCommand Line Argument \"-ignoreProxy\" = {}\n\n{}\n\n", rule,
                      ProxyLine(platform), TrueOrFalse(ignoresProxy), rule);
  return text;
}

}  // namespace brindlow
