#pragma once

#include <memory>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"

namespace brindlow {

// The two extra passes of one outline, on the renderers at and below an object. Outlines are added and removed in the
// order of the requests, so the latest is drawn on top. Small ones change within the call, large ones over several
// frames, even after their OutlineExt is destroyed. Main thread.
class OutlinePasses : public std::enable_shared_from_this<OutlinePasses> {
 public:
  OutlinePasses(engine::SceneObject& root, std::shared_ptr<engine::Material> mask,
                std::shared_ptr<engine::Material> fill)
      : root_(&root), mask_(std::move(mask)), fill_(std::move(fill)) {}

  static bool AppliesTo(const engine::SceneObject& object);  // by its layer
  static bool IsAnySwitching();

  engine::Material& Mask() const { return *mask_; }
  engine::Material& Fill() const { return *fill_; }
  void SetShown(bool isShown);
  void FindRenderersAgain();

 private:
  static engine::Routine WorkOffQueue();
  void Enqueue();
  engine::Task<> TakeOff();
  engine::Task<> PutOn();

  engine::Ref<engine::SceneObject> root_;
  std::shared_ptr<engine::Material> mask_, fill_;
  std::vector<engine::Ref<engine::Renderable>> renderers_;  // those that have the passes
  bool isShown_ = false;
};

}  // namespace brindlow
