#pragma once

#include <random>
#include <vector>

// Random choices that follow from a seed.
class Dice {
 public:
  explicit Dice(unsigned seed) : random_(seed) {}

  int Below(size_t limit) { return static_cast<int>(random_() % limit); }
  bool OneIn(size_t cases) { return Below(cases) == 0; }
  float Between(float low, float high) { return std::uniform_real_distribution(low, high)(random_); }

  template <class T>
  T OneOf(const std::vector<T>& list) {  // T() of an empty list
    return list.empty() ? T() : list[Below(list.size())];
  }

  // Each entry is as likely as its `weight` says.
  template <class T, size_t Count>
  const T& ByWeight(const T (&table)[Count]) {
    int total = 0;
    for (const T& entry : table) total += entry.weight;
    const T* entry = table;
    for (int lot = Below(total); lot >= entry->weight; ++entry) lot -= entry->weight;
    return *entry;
  }

 private:
  std::mt19937 random_;
};
