#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Template;
}

namespace brindlow {

class IMeshNodeLookup;
struct SnapshotAnnotation;

// Keeps the labels that stand in the main model. One for a scene.
class AnnotationManager : public engine::Component {
  RECORD(AnnotationManager);
  static inline engine::Ref<AnnotationManager> Instance;

  // Adds a label for each annotation that has an anchor position.
  void Create(const IMeshNodeLookup& lookup, std::span<const SnapshotAnnotation> annotations);
  void Clear();

 protected:
  void OnWake() override;
  void OnDestroy() override { Clear(); }

 private:
  std::shared_ptr<engine::Template> labelTemplate_;
  std::vector<engine::Ref<engine::SceneObject>> annotations_;
};

}  // namespace brindlow
