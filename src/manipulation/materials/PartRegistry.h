#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Renderable.h"

namespace brindlow {

// The parts that can be painted, with the materials they were loaded with. A part is a mesh directly below a mesh
// node; its key is the node's instance name followed by its own name.
class PartRegistry {
 public:
  struct Part {
    engine::Ref<engine::Renderable> renderer;
    engine::Renderable::Materials originals;  // by slot
    std::string key;
    uint64_t order = 0;            // of registration
    bool isChanged = false;        // painted since it was last reset
    std::optional<int> changedIn;  // the component under which that change is listed; -1 outside a layout

    bool HasOneMaterial() const;
  };
  using Parts = std::vector<std::shared_ptr<Part>>;

  // Large models are registered by Continue, a slice at a time. The look-ups see only what has been registered.
  void Add(engine::SceneObject& modelRoot) { waiting_.push_back(&modelRoot); }
  void Continue(const engine::TimeSlice& slice);
  void Finish();
  bool IsComplete() const { return waiting_.empty(); }
  void Remove(const engine::SceneObject& modelRoot);
  bool IsEmpty() const { return byObject_.empty() && waiting_.empty(); }

  std::shared_ptr<Part> Find(const engine::SceneObject& object) const;
  std::shared_ptr<Part> Find(const std::string& key) const;
  Parts PartsOf(const engine::SceneObject& node) const;       // directly below it
  Parts NearestParts(const engine::SceneObject& node) const;  // those, or without any, those of its child nodes
  Parts UsersOf(const engine::Material* original) const;
  Parts Changed() const;  // in the order of registration

  template <class Visit>
  void ForEach(Visit visit) const {
    for (const auto& [object, part] : byObject_)
      if (part->renderer) visit(*part);
  }

  static std::string KeyOf(const engine::SceneObject& part);  // empty when its parent is no mesh node

 private:
  void RegisterNext();
  void Register(engine::Renderable& renderer);

  std::vector<engine::Ref<engine::SceneObject>> waiting_;  // a stack: each with all below it
  std::unordered_map<uint64_t, std::shared_ptr<Part>> byObject_;
  std::unordered_map<std::string_view, std::shared_ptr<Part>> byKey_;  // the parts hold the texts
  std::unordered_map<const engine::Material*, Parts> byMaterial_;
  uint64_t nextOrder_ = 0;
};

}  // namespace brindlow
