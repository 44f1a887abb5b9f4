// tour NAME | FILE.script | - [options of the program]: plays a tour against the whole program and a fresh stand-in
// platform. See docs/driver.md.
#include "../support/Tour.h"

namespace fs = std::filesystem;

namespace {

// Keeps what finds programs, libraries and the graphics driver, and what steers sanitizers: no proxy, no display.
void DropOwnEnvironment() {
  constexpr std::string_view kKept[] = {"PATH=", "HOME=",  "TMPDIR=",  "LANG=", "XDG_CACHE_HOME=", "LD_",
                                        "MESA_", "LIBGL_", "GALLIUM_", "LP_",   "__EGL_",          "GST_",
                                        "ASAN_", "LSAN_",  "TSAN_",    "UBSAN_"};
  std::vector<std::string> dropped;
  for (char** variable = environ; *variable; ++variable) {
    const std::string_view text = *variable;
    if (std::ranges::none_of(kKept, [&](std::string_view kept) { return text.starts_with(kept); }))
      dropped.emplace_back(text.substr(0, text.find('=')));
  }
  for (const std::string& name : dropped) unsetenv(name.c_str());
}

// Session names end in the date. In a time zone where it is noon, the date stays the same for the whole tour.
void ChooseTimeZoneAtNoon() {
  const int hour = fmt::gmtime(std::time(nullptr)).tm_hour;
  setenv("TZ", fmt::format("NOON{:+}", hour - 12).c_str(), 1);  // the hours behind UTC
  tzset();
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    fmt::print(stderr, "tour NAME | FILE.script | - [options of the program]\n");
    return 2;
  }
  try {
    DropOwnEnvironment();
    ChooseTimeZoneAtNoon();
    const fs::path given = arguments[1], file = fs::absolute(given);
    fs::current_path(fs::read_symlink("/proc/self/exe").parent_path() / PROJECT_FROM_PROGRAM);
    const fs::path named = fs::absolute("assets/tours") / (given.string() + ".script");
    const fs::path script = given == "-" ? given : given.has_extension() ? file : named;
    const bool hasPassed = Tour(script, {arguments + 2, arguments + count}).Run();
    if (hasPassed) fmt::print("tour: \"{}\" passed\n", given.string());
    return hasPassed ? 0 : 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "tour: {}\n", error.what());
    return 1;
  }
}
