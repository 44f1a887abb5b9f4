#pragma once

#include <map>

#include "engine/core/SceneObject.h"

namespace brindlow {

class UserNetworkBehaviour;

// The local user's pins. While the others see this user's pointer, the trigger sticks a pin into the model, or
// removes the user's own pin that the ray is on.
class PointerPlacementBehaviour : public engine::Component {
 public:
  static inline engine::Ref<PointerPlacementBehaviour> Instance;

  void Initialize(UserNetworkBehaviour& user);
  bool Active() const { return isActive_; }
  void SetActive(bool isActive);

  void CreatePointerPin(engine::SceneObject& hitObject, int index, engine::Vec3 position, engine::Vec3 normal);
  void DeletePointerPin(const engine::SceneObject* pin);  // nothing for another user's
  void ClearPointerPins();

 private:
  void PointerPinPlacement();
  void Remove(int index);

  engine::Ref<UserNetworkBehaviour> userNetworkBehaviour_;
  bool isActive_ = false;
  std::map<int, engine::Ref<engine::SceneObject>> pointerPinDictionary_;
  int nextPointerPinIndex_ = 0;
};

}  // namespace brindlow
