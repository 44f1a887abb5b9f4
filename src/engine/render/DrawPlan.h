#pragma once

#include <cstdint>
#include <vector>

#include "engine/render/gl/Device.h"
#include "engine/render/RenderScene.h"

namespace engine {

// The indirect draw commands of one picture, written to the graphics card's memory.
class DrawPlan {
 public:
  // Commands of one group, drawn by one call.
  struct Run {
    const DrawGroup* group;
    uint32_t firstCommand;
    uint32_t commandCount;
  };

  void Build(std::vector<DrawGroup>& groups, const ViewVolume& view, gpu::Device& device);
  void BuildShadows(std::vector<DrawGroup>& groups, const ViewVolume& view, gpu::Device& device);

  const std::vector<Run>& Opaque() const { return opaque_; }
  const std::vector<Run>& SeeThrough() const { return seeThrough_; }
  const gpu::Stream& Commands() const { return commands_; }
  const gpu::Stream& Instances() const { return instances_; }

 private:
  struct Visible {
    uint32_t distance;  // its bits grow with it
    uint32_t group;
    uint32_t index;
  };
  void Start(std::vector<DrawGroup>& groups, gpu::Device& device);
  void Add(const Draw& draw);
  void AddGroup(const DrawGroup& group, size_t visibleCount, std::vector<Run>& runs);
  size_t AddSorted(std::vector<DrawGroup>& groups, size_t first, const ViewVolume& view);
  void SortByDistance();

  std::vector<uint32_t> order_;  // of the groups, by render order
  std::vector<uint32_t> visible_;
  std::vector<Visible> sorted_, scratch_;
  std::vector<Run> opaque_, seeThrough_;
  gpu::Stream commands_, instances_;
  gpu::DrawCommand* nextCommand_ = nullptr;
  uint32_t* nextInstance_ = nullptr;
  gpu::DrawCommand current_{};
  uint32_t commandCount_ = 0;
  uint32_t instanceCount_ = 0;
};

}  // namespace engine
