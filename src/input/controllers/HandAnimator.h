#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Bends the fingers of a hand's model between three poses: "Open", "Point" and "Grab". A finger is a chain
// of objects, each the first child of the one before, that bend about their x axes.
class HandAnimator : public engine::Component {
  RECORD(HandAnimator);

 public:
  void SetBool(std::string_view pose, bool isOn);
  bool GetBool(std::string_view pose) const { return pose == pose_; }

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  float WantedBend(size_t finger) const;
  void Bend();

  std::vector<engine::Ref<engine::SceneObject>> fingers_;  // thumb, index finger and the others
  std::vector<float> bends_;                               // degrees at each joint
  std::string_view pose_ = "Open";
  bool isMoving_ = false;
};

}  // namespace brindlow
