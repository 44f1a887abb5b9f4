// benchmarks [beginning of a name …]: prints a line for each figure: name, value, unit, limit, and OVER
// when it is over that. Ends with 1 when one is, or was not reported.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <iostream>

#include "Bench.h"

namespace bench {
namespace {

struct Benchmark {
  std::vector<Figure> figures;
  void (*run)();
};

std::vector<Benchmark>& Benchmarks() {
  static std::vector<Benchmark> benchmarks;
  return benchmarks;
}

std::vector<std::string_view> wanted;
const Benchmark* running = nullptr;
std::vector<std::string> reported;
bool isOverLimit = false;
constexpr int kOverLimit = 3;  // exit code of a benchmark's process

bool IsWanted(const Figure& figure) {
  return wanted.empty() || std::any_of(wanted.begin(), wanted.end(),
                                       [&](std::string_view name) { return figure.name.starts_with(name); });
}

// The host gives a virtual machine its memory page by page when it is first touched, which can take fifty times
// as long as touching it again. What this leaves behind is what the benchmarks get.
void WarmMemory() {
  constexpr size_t kBytes = size_t{1} << 30, kHugePage = 2 << 20, kPage = 4096;
  auto* memory = static_cast<char*>(std::aligned_alloc(kHugePage, kBytes));
  madvise(memory, kBytes, MADV_HUGEPAGE);  // as the engine does
  for (size_t i = 0; i < kBytes; i += kPage) memory[i] = 1;
  Use(memory[kBytes / 2]);
  std::free(memory);
}

// Gives the exit code.
int Run(const Benchmark& benchmark) {
  running = &benchmark;
  std::cout.setstate(std::ios::failbit);  // the application's start-up header would stand among the figures
  try {
    benchmark.run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
  for (const Figure& figure : benchmark.figures) {
    if (!IsWanted(figure) || std::ranges::count(reported, figure.name)) continue;
    fmt::print(stderr, "{} was not reported\n", figure.name);
    return 1;
  }
  return isOverLimit ? kOverLimit : 0;
}

// A process of its own: no benchmark finds memory or caches as another left them.
bool RunApart(const Benchmark& benchmark) {
  std::fflush(stdout);
  const pid_t child = fork();
  if (child == 0) {
    const int code = Run(benchmark);
    std::fflush(stdout);
    _exit(code);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (child > 0 && status == 0) return true;
  if (WIFEXITED(status) && WEXITSTATUS(status) == kOverLimit) return false;
  const std::string end = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "failed";
  std::fprintf(stderr, "%s: %s\n", std::string(benchmark.figures.front().name).c_str(), end.c_str());
  return false;
}

}  // namespace

Registration::Registration(std::initializer_list<Figure> figures, void (*run)()) {
  Benchmarks().push_back({figures, run});
}

void Report(std::string_view name, double value) {
  for (const Figure& figure : running->figures) {
    if (figure.name != name || !IsWanted(figure)) continue;
    const std::string limit = figure.limit == kNoLimit ? "" : fmt::format("{:g}", figure.limit);
    const bool isOver = !(value <= figure.limit);  // also when it is no number
    fmt::print("{}\t{:.4g}\t{}\t{}{}\n", name, value, figure.unit, limit, isOver ? "\tOVER" : "");
    isOverLimit |= isOver;
    reported.emplace_back(name);
  }
}

}  // namespace bench

int main(int count, char** arguments) {
  using namespace bench;
  wanted.assign(arguments + 1, arguments + count);
  auto& benchmarks = Benchmarks();
  std::sort(benchmarks.begin(), benchmarks.end(),
            [](const Benchmark& a, const Benchmark& b) { return a.figures.front().name < b.figures.front().name; });
  WarmMemory();
  bool isWhole = true;
  for (const Benchmark& benchmark : benchmarks)
    if (std::any_of(benchmark.figures.begin(), benchmark.figures.end(), IsWanted)) isWhole &= RunApart(benchmark);
  return isWhole ? 0 : 1;
}
