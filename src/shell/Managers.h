#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace brindlow {

// Services without a fixed owner, found by the type they were added under. Filled on the main thread
// at the start; afterwards any thread may look.
class Managers {
 public:
  template <class T>
  static void Add(std::shared_ptr<T> globalSingleton) {
    Entries()[typeid(T)] = std::move(globalSingleton);
  }
  template <class T>
  static std::shared_ptr<T> Get() {
    const auto found = Entries().find(typeid(T));
    return found == Entries().end() ? nullptr : std::static_pointer_cast<T>(found->second);
  }
  template <class T>
  static bool Has() {
    return Entries().contains(typeid(T));
  }
  // Only while this very object is registered under T.
  template <class T>
  static void Remove(const std::shared_ptr<T>& globalSingleton) {
    if (Get<T>() == globalSingleton) Entries().erase(typeid(T));
  }

 private:
  static std::unordered_map<std::type_index, std::shared_ptr<void>>& Entries();
};

}  // namespace brindlow
