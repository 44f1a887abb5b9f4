#pragma once

#include <functional>
#include <memory>

#include "engine/core/SceneObject.h"

namespace engine {
class Material;
class Renderable;
}  // namespace engine

namespace brindlow {

class ComponentInstance;

// On a component while it belongs to a group. Owns its indicator, a box in the group's colour.
class GroupedComponent : public engine::Component {
 public:
  engine::Ref<brindlow::ComponentInstance> ComponentInstance;

  int GroupedIndex() const { return groupedIndex_; }
  void SetGroupedIndex(int index) { groupedIndex_ = index; }
  bool IsGroupedComponentVisible() const { return groupedComponentVisible_; }  // false while it is swapped out
  void SetGroupedComponentVisibility(bool isVisible) { groupedComponentVisible_ = isVisible; }
  void SetOnDestroyAction(std::function<void(GroupedComponent&)> action) { onDestroyAction_ = std::move(action); }

  void SetGroupingIndicator(engine::SceneObject* indicator);
  void SetGroupingIndicatorVisibility(bool isVisible);  // only while the member itself is visible
  bool IsGroupingIndicatorVisible() const;
  void SetDimensions(engine::Vec3 size);
  void SetRendererMaterial(std::shared_ptr<engine::Material> material);
  engine::Color GetCurrentMaterialColour() const;

 protected:
  void OnDestroy() override;

 private:
  int groupedIndex_ = -1;
  bool groupedComponentVisible_ = true;
  engine::Ref<engine::SceneObject> groupingIndicator_;
  engine::Ref<engine::Renderable> meshRenderer_;
  std::function<void(GroupedComponent&)> onDestroyAction_;
};

}  // namespace brindlow
