#pragma once

#include <vector>

#include "engine/math/Types.h"

namespace brindlow {

// How the presenter's manipulation box travels in a session.
//
// A box is named by `index` and `grouped`: a component's instance id, a group's index, or -1 for the whole model.
// A pose message has the box root's world position and Euler angles; a full one also the box's size, and its local
// position and Euler angles below the root.

// Shows the presenter's box; implemented by ManipulationManager.
class IManipulationActionHandler {
 public:
  virtual ~IManipulationActionHandler() = default;
  virtual void SetActiveState(bool isActive) = 0;
  virtual void NetworkedClearManipulationBox() = 0;
  virtual void NetworkedEncapsulateModels(int index, bool grouped) = 0;
  virtual void NetworkedPositionSectioningPlane(int planeIndex, engine::Vec3 position) = 0;  // below 0: hides them
  virtual void NetworkedManipulationBoxTransform(const std::vector<engine::Vec3>& transformVectors) = 0;
};

// Sends the box to the other users: ApplicationManager::ManipulationActionListener, none outside a session.
class IManipulationActionListener {
 public:
  virtual ~IManipulationActionListener() = default;
  virtual void SetActionHandler(IManipulationActionHandler* handler) = 0;
  virtual void ClearManipulationBox() = 0;
  virtual void EncapsulateModels(int index, bool grouped) = 0;
  virtual void PositionSectioningPlane(int planeIndex, engine::Vec3 position) = 0;
  virtual void UpdateManipulationBoxTransform(const std::vector<engine::Vec3>& vectors) = 0;
};

}  // namespace brindlow
