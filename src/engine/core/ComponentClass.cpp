/*
 * Keeps the registry of component classes and their names. A ComponentClass takes its index and
 * C++ name when it is constructed; Register can then replace that name with the one for scene
 * files and makes the class known to Find and All. The cast table at the end is indexed by the
 * same numbers.
 */
#include "engine/core/ComponentClass.h"

#include <cxxabi.h>

namespace engine {
namespace {

// Filled while the program's static objects are made, in any order.
struct Registry {
  std::map<std::string_view, const ComponentClass*> byName;
  std::vector<const ComponentClass*> all;
  uint32_t classes = 0;
};
// Made on first use, so it is there for whichever static object registers first, and never
// destroyed.
Registry& TheRegistry() {
  static auto& registry = *new Registry;
  return registry;
}

}  // namespace

std::string ClassName(const std::type_info& type) {
  int status = 0;
  char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string name = readable ? readable : type.name();
  std::free(readable);
  // "engine::Camera" gives "Camera". Without a colon, rfind gives npos, and npos + 1 is 0: the
  // whole name.
  return name.substr(name.rfind(':') + 1);
}

ComponentClass::ComponentClass(const Facts& facts)
    : ownName_(ClassName(facts.type)),
      name_(ownName_),
      calls_(facts.calls),
      index_(TheRegistry().classes++),
      order_(facts.order),
      size_(facts.size),
      construct_(facts.construct),
      required_(facts.required) {}

const ComponentClass* ComponentClass::Find(std::string_view name) {
  const auto& byName = TheRegistry().byName;
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

void ComponentClass::Register(std::string_view name, const ComponentClass& componentClass, const RecordClass* record) {
  Registry& registry = TheRegistry();
  const bool isNew = registry.byName.emplace(name, &componentClass).second;
  assert(isNew && "two component classes of one name");
  if (!isNew) return;
  auto& known = const_cast<ComponentClass&>(componentClass);
  known.name_ = name;
  known.record_ = record;
  // All fills the list again when next asked; spans it gave out before must not be used after
  // this.
  registry.all.clear();
}

std::span<const ComponentClass* const> ComponentClass::All() {
  Registry& registry = TheRegistry();
  if (registry.all.empty())
    for (const auto& [name, componentClass] : registry.byName) registry.all.push_back(componentClass);
  return registry.all;
}

void detail::CastOffsets::Learn(uint32_t index, ptrdiff_t offset) {
  if (index >= size) {
    // At least doubles, so that learning is seldom a copy: size 4 becomes 8 for index 4, but 21
    // for index 20.
    const uint32_t larger = std::max(index + 1, size * 2);
    auto* grown = new ptrdiff_t[larger];
    std::copy_n(offsets, size, grown);
    std::fill(grown + size, grown + larger, kUnknown);
    delete[] offsets;
    offsets = grown;
    size = larger;
  }
  offsets[index] = offset;
}

}  // namespace engine
