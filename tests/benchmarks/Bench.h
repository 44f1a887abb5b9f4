#pragma once

#include <initializer_list>
#include <limits>
#include <string_view>

#include "engine/core/Clock.h"

// A benchmark measures one or more figures, declared where they are measured:
//
//   FIGURES(Sorting, {"sort.names", "ms", 20}) {            // name, unit, limit
//     Report("sort.names", BestOf(5, [&] { Sort(names); }));  // prepare outside of what is timed
//   }
//
// ./bench runs those whose figures' names begin as asked for, each in a process of its own.
namespace bench {

constexpr double kNoLimit = std::numeric_limits<double>::infinity();

struct Figure {
  std::string_view name;
  std::string_view unit;
  double limit = kNoLimit;
};

struct Registration {
  Registration(std::initializer_list<Figure> figures, void (*run)());
};

void Report(std::string_view name, double value);

// The shortest of several runs, in milliseconds.
template <class Work>
double BestOf(int times, Work&& work) {
  double best = std::numeric_limits<double>::max();
  for (int i = 0; i < times; ++i) {
    const engine::Stopwatch watch;
    work();
    const double taken = watch.Milliseconds();
    if (taken < best) best = taken;
  }
  return best;
}

// Keeps the compiler from dropping a result that nobody uses.
template <class T>
void Use(const T& value) {
  asm volatile("" : : "r,m"(value) : "memory");
}

}  // namespace bench

#define FIGURES(benchmark, ...)                                                             \
  static void Run##benchmark();                                                             \
  static const bench::Registration benchmark##Registration({__VA_ARGS__}, &Run##benchmark); \
  static void Run##benchmark()
