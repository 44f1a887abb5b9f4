#pragma once

#include <memory>

namespace engine {
class Texture;
}

namespace brindlow {

// What a guide keeps about a node of a product structure while it uses it.
class IGuideNode {
 public:
  virtual ~IGuideNode() = default;
  virtual void SetThumbnail(std::shared_ptr<engine::Texture> thumbnail) = 0;
};

}  // namespace brindlow
