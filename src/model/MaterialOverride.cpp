/*
 * Keeps one stack per renderer key, holding the renderer's own materials and the overrides on it.
 * Apply and Remove change the stack and then recompute what is shown from the own materials, so no
 * override has to undo its own effect.
 */
#include "model/MaterialOverride.h"

namespace brindlow {

using engine::Renderable;

struct MaterialOverride::Stack {
  engine::Ref<Renderable> renderer;
  Renderable::Materials own;
  std::vector<const MaterialOverride*> overrides;  // by stage

  void Show() const {
    // The renderer may be gone while overrides on its key still end; the stack is then only
    // emptied.
    if (!renderer) return;
    Renderable::Materials shown = own;
    for (const MaterialOverride* layer : overrides)
      for (MaterialPtr& material : shown)
        if (material) material = layer->replace_(material);
    renderer->SetSharedMaterials(std::move(shown));
  }
};

std::unordered_map<uint64_t, MaterialOverride::Stack>& MaterialOverride::Stacks() {
  static auto& stacks = *new std::unordered_map<uint64_t, Stack>;  // overrides may end as late as the program
  return stacks;
}

MaterialOverride::MaterialOverride(Stage stage, MaterialPtr material)
    : MaterialOverride(stage, [material](const MaterialPtr&) { return material; }) {}

void MaterialOverride::Apply(Renderable& renderer) {
  if (!renderers_.insert(renderer.Key()).second) return;
  Stack& stack = Stacks()[renderer.Key()];
  // The own materials must be read before the first override shows, or an overridden look would be
  // kept as the own one.
  if (stack.overrides.empty()) stack = {&renderer, renderer.SharedMaterials()};
  // Strictly later, so equal stages keep the order of Apply: SeeThrough goes between Look and
  // Section, a second Look after the first.
  const auto isLater = [this](const MaterialOverride* other) { return other->stage_ > stage_; };
  stack.overrides.insert(std::find_if(stack.overrides.begin(), stack.overrides.end(), isLater), this);
  stack.Show();
}

void MaterialOverride::Remove(Renderable& renderer) {
  if (renderers_.erase(renderer.Key())) RemoveFromStack(renderer.Key());
}

void MaterialOverride::Clear() {
  for (const uint64_t key : std::exchange(renderers_, {})) RemoveFromStack(key);
}

void MaterialOverride::RemoveFromStack(uint64_t key) {
  const auto found = Stacks().find(key);
  Stack& stack = found->second;
  std::erase(stack.overrides, this);
  stack.Show();
  // Dropping the entry makes the next Apply read the own materials afresh.
  if (stack.overrides.empty()) Stacks().erase(found);
}

const Renderable::Materials& MaterialOverride::OwnMaterials(const Renderable& renderer) {
  const auto found = Stacks().find(renderer.Key());
  return found == Stacks().end() ? renderer.SharedMaterials() : found->second.own;
}

void MaterialOverride::SetOwnMaterials(Renderable& renderer, Renderable::Materials materials) {
  const auto found = Stacks().find(renderer.Key());
  if (found == Stacks().end()) return renderer.SetSharedMaterials(std::move(materials));
  found->second.own = std::move(materials);
  found->second.Show();
}

}  // namespace brindlow
