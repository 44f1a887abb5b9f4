#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// A marker at the end of the pointer ray, while that is on a part with comments and their panel is open. The marker is
// its first child.
class CommentIndicatorViewModel : public engine::Component {
  RECORD(CommentIndicatorViewModel);

 public:
  void Show() { indicator_->SetActive(true); }
  void Hide();

 protected:
  void OnWake() override;
  void OnLateUpdate() override;

 private:
  engine::Ref<engine::SceneObject> indicator_;
};

}  // namespace brindlow
