// session-server: serves one session, and ends when everybody has left.
#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/core/World.h"
#include "engine/data/Text.h"
#include "engine/net/UdpTransport.h"
#include "Session.h"

namespace {

using namespace engine;
using brindlow::server::Session;

constexpr const char* kHelp = R"(session-server [OPTION]...

  --address ADDRESS  the IPv4 address to listen at (127.0.0.1)
  --port N           the UDP port; 0, the standard, takes a free one
  --wait N           end when nobody has come within N seconds (120)
  --linger N         end N seconds after the last user has left (0)
  --supervised       end when the standard input is closed
  --verbose          log every call
)";

// All that arrives within a frame leaves as one packet for each client.
constexpr double kFrameSeconds = 0.008;

// The defaults are repeated in kHelp, so change both together.
struct Options {
  std::string address = "127.0.0.1";
  int port = 0, waitSeconds = 120, lingerSeconds = 0;
  bool isSupervised = false, isVerbose = false;
};

// Written by the signal handler and read by Serve; this type is one that a handler may set without
// a data race in the same thread.
volatile std::sig_atomic_t isStopped = false;

// Text that is no number becomes -1 and fails the same check as a negative one. The limit is that
// of a port, but it holds for the seconds too: "--wait 70000" is refused.
int Number(const std::string& text) {
  const int number = ParseInt(text).value_or(-1);
  if (number < 0 || number > 65535) throw std::runtime_error(fmt::format("\"{}\" is no number from 0 to 65535.", text));
  return number;
}

Options Parse(const std::vector<std::string>& words) {
  Options options;
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& name = words[i];
    // Moves the loop's own index on to the value. With "--port 7000" at the start, i goes from 0
    // to 1, and the loop continues at 2.
    const auto value = [&] {
      if (++i == words.size()) throw std::runtime_error(fmt::format("{} needs a value.", name));
      return words[i];
    };
    if (name == "--address")
      options.address = value();
    else if (name == "--port")
      options.port = Number(value());
    else if (name == "--wait")
      options.waitSeconds = Number(value());
    else if (name == "--linger")
      options.lingerSeconds = Number(value());
    else if (name == "--supervised")
      options.isSupervised = true;
    else if (name == "--verbose")
      options.isVerbose = true;
    else
      throw std::runtime_error(fmt::format("Unknown option {}", name));
  }
  return options;
}

bool IsInputClosed() {
  pollfd input{.fd = STDIN_FILENO, .events = POLLIN};
  char ignored;
  // Polls without waiting and reads only when there is something to read, so the frame loop is not
  // held up. A byte that does arrive is thrown away; only the end of the input or an error counts
  // as closed.
  return poll(&input, 1, 0) > 0 && read(STDIN_FILENO, &ignored, 1) <= 0;
}

void Serve(World& world, const Session& session, const Options& options) {
  Stopwatch frame, empty;
  while (!isStopped && session.IsRunning() && !(options.isSupervised && IsInputClosed())) {
    // Sleeps for the rest of the frame: after 0.003 seconds of work, 0.005 remain. If the work
    // took longer, the time is negative and the sleep returns at once.
    std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds - frame.Seconds()));
    const double seconds = frame.Seconds();
    frame.Restart();
    world.RunFrame(seconds);
    // The clock runs only while nobody is here. By default the server waits 120 seconds for the
    // first user, but ends as soon as it finds the session empty after the last one has left.
    if (!session.IsEmpty())
      empty.Restart();
    else if (empty.Seconds() > (session.HasHadUsers() ? options.lingerSeconds : options.waitSeconds))
      break;
  }
}

void Run(const Options& options) {
  auto transport = UdpTransport::Listen(options.address, static_cast<uint16_t>(options.port));
  if (!transport) throw std::runtime_error(fmt::format("{}:{} is not free.", options.address, options.port));
  // Set before the line below is printed, so that a process which stops the server right after
  // reading it still gets an orderly end.
  for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { isStopped = true; });
  // The only line on the standard output: the process that started the server waits for it.
  fmt::print("listening on {}:{}\n", options.address, transport->Port());
  // Output to a pipe is buffered, and without this the waiting process might not see the line.
  std::fflush(stdout);

  World world;
  auto* session = world.Create("Session")->Add<Session>();
  session->Start(std::move(transport), options.isVerbose);
  Serve(world, *session, options);
  world.Quit();
}

}  // namespace

int main(int count, char** values) {
  const std::vector<std::string> words(values + 1, values + count);
  // Wins wherever it stands, even beside options that Parse would refuse.
  if (std::ranges::count(words, "--help")) return std::fputs(kHelp, stdout) < 0;
  try {
    Run(Parse(words));
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "session-server: {}\n", error.what());
    return 1;
  }
}
