// How rulers travel in a session. A point on a part is named by the part's instance path and given in its coordinates,
// divided by the model's unit scale; one without a name is in the world. If all points are zero, the ruler is removed.
#pragma once

#include <string>
#include <vector>

#include "protocol/StringVector3Struct.h"

namespace brindlow {

// Applies the presenter's rulers; implemented by MeasurementBehaviour.
class IMeasurementActionHandler {
 public:
  virtual ~IMeasurementActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  virtual void MeasurementPointToPoint(int instanceId, const std::vector<StringVector3Struct>& positionStructs) = 0;
  virtual void MeasurementOffset(int instanceId, const std::vector<StringVector3Struct>& positionStructs) = 0;
  virtual void MeasurementPointToFloor(int instanceId, const StringVector3Struct& positionStruct) = 0;
  virtual void MeasurementPosition(int instanceId, const StringVector3Struct& positionStruct) = 0;
};

// Sends local rulers to the other users: ApplicationManager::MeasurementActionListener, none outside a session.
class IMeasurementActionListener {
 public:
  virtual ~IMeasurementActionListener() = default;

  virtual void SetActionHandler(IMeasurementActionHandler* handler) = 0;
  virtual void MeasurementPointToPoint(int instanceId, const std::string& meshA, engine::Vec3 pointA,
                                       const std::string& meshB, engine::Vec3 pointB) = 0;
  virtual void MeasurementOffset(int instanceId, const std::string& meshA, engine::Vec3 pointA,
                                 const std::string& meshB, engine::Vec3 pointB) = 0;
  virtual void MeasurementPointToFloor(int instanceId, const std::string& mesh, engine::Vec3 point) = 0;
  virtual void MeasurementPosition(int instanceId, const std::string& mesh, engine::Vec3 point) = 0;
};

}  // namespace brindlow
