#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

class BasePlacedComment;

// Around the marker of a placed comment, while labels are visible on hover: opens the label under the pointer, and
// closes it when the pointer has left both.
class PlacedCommentPopUpHandler : public engine::Component, public IGazeEnterExitHandler {
  RECORD(PlacedCommentPopUpHandler);

 public:
  static constexpr float TOTAL_POP_UP_TIME = 0.2f;  // seconds
  static constexpr float POP_UP_REMAIN_OPEN_TIME = 0.5f;

  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  std::string GetName() const override { return Owner().Name(); }
  bool IsHovered() const { return isHovered_; }
  bool IsOpen() const { return popUpActive_; }

 protected:
  void OnWake() override;
  void OnDisable() override { isHovered_ = popUpActive_ = false; }

 private:
  engine::Routine Open();
  engine::Routine Close();

  engine::Ref<BasePlacedComment> placedComment_;  // the one above it
  engine::RoutineHandle countdown_;
  bool isHovered_ = false;
  bool popUpActive_ = false;
};

}  // namespace brindlow
