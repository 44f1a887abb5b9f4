#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"

namespace engine {
class Camera;
class Texture;
}  // namespace engine

namespace brindlow {

// Makes thumbnails of single parts for lists and panels: without the part's rotation, seen from above right, with
// hidden meshes shown.
class NodePhotographer : public engine::Component {
  RECORD(NodePhotographer);

 public:
  static inline engine::Ref<NodePhotographer> Instance;

  // Of a part only what lies on the layer "CADModel" is shown, of a guide's node group everything. Requests are
  // served in order, one in a frame. None when the object is gone by then or has nothing to show.
  engine::Task<std::shared_ptr<engine::Texture>> GetThumbnail(engine::Ref<engine::SceneObject> object,
                                                              bool guidesGroup);

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Texture> GenerateThumbnailForObject(engine::SceneObject& object, bool guidesGroup);
  void Frame(const engine::Bounds& box);

  engine::Ref<engine::Camera> photoCam_;
  int pictureSize_ = 256;
  engine::Semaphore turns_{1};
};

}  // namespace brindlow
