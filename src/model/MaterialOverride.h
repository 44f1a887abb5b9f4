#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <unordered_set>

#include "engine/core/Ref.h"
#include "engine/render/Renderable.h"

namespace brindlow {

// Shows renderers with other materials for as long as it lives. Overrides stack: each replaces what those before it
// show, and they may end in any order. When the last one ends, the renderer has its own materials back.
class MaterialOverride {
 public:
  // Later stages are applied on top of earlier ones, whichever began first.
  enum class Stage { Look, SeeThrough, Section };
  using MaterialPtr = std::shared_ptr<engine::Material>;
  using Replace = std::function<MaterialPtr(const MaterialPtr&)>;  // never called with none

  MaterialOverride(Stage stage, Replace replace) : stage_(stage), replace_(std::move(replace)) {}
  MaterialOverride(Stage stage, MaterialPtr material);  // in place of every material
  MaterialOverride(const MaterialOverride&) = delete;
  ~MaterialOverride() { Clear(); }

  void Apply(engine::Renderable& renderer);  // harmless a second time
  void Remove(engine::Renderable& renderer);
  void Clear();

  // What the renderer has below all overrides. A lasting change, such as paint, goes through these.
  static const engine::Renderable::Materials& OwnMaterials(const engine::Renderable& renderer);
  static void SetOwnMaterials(engine::Renderable& renderer, engine::Renderable::Materials materials);

 private:
  struct Stack;
  static std::unordered_map<uint64_t, Stack>& Stacks();  // by the renderer's key
  void RemoveFromStack(uint64_t key);

  Stage stage_;
  Replace replace_;
  std::unordered_set<uint64_t> renderers_;  // their keys
};

}  // namespace brindlow
