#include "layout/editing/grab/GrabHighlight.h"

#include <unordered_map>

#include "engine/render/Material.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/tree/MeshNodeViewModel.h"

namespace brindlow {

namespace {

// The number of box highlights, by the component's key. Never destroyed, because highlights may exist until the program
// exits.
std::unordered_map<uint64_t, int>& BoxUsers() {
  static auto& users = *new std::unordered_map<uint64_t, int>;
  return users;
}

}  // namespace

GrabHighlight::GrabHighlight(ComponentInstance& component, const std::shared_ptr<engine::Material>& material,
                             Style style)
    : component_(&component), style_(component.MeshNodeVM() ? style : Style::Box) {
  if (style_ == Style::Box) {
    ++BoxUsers()[component_.Key()];
    component.ShowBoundingBox(material);
    return;
  }
  engine::Color colour = material->MainColor();
  colour.a = 1;
  outline_ = ScopedOutline(component.MeshNodeVM(), colour);
}

GrabHighlight::~GrabHighlight() {
  if (style_ != Style::Box || --BoxUsers()[component_.Key()] > 0) return;
  BoxUsers().erase(component_.Key());
  if (component_) component_->HideBoundingBox();
}

}  // namespace brindlow
