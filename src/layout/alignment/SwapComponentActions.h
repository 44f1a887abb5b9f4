// How component swaps travel in a session. An alternative has an instance id of its own, a negative one.
#pragma once

#include <string>

#include "engine/data/Guid.h"

namespace brindlow {

// Applies the presenter's swaps; implemented by SwapComponentManager.
class ISwapComponentActionHandler {
 public:
  virtual ~ISwapComponentActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  // Without `alternativeModelActive` the alternative is loaded, but not shown.
  virtual void LoadAlternativeModel(int instanceID, int alternativeIndex, engine::Guid alternativeGUID,
                                    bool alternativeModelActive) = 0;
  virtual void ResetToOriginal(int instanceID) = 0;
  virtual void ProcessedLateJoinState() = 0;
  virtual void ReceiveConfigurationXMLStringSegment(int totalSegments, int segmentIndex,
                                                    const std::string& configurationSegment) = 0;
};

// Sends swaps to the other users: ApplicationManager::SwapComponentActionListener, none outside a session.
class ISwapComponentActionListener {
 public:
  virtual ~ISwapComponentActionListener() = default;

  virtual void SetActionHandler(ISwapComponentActionHandler* handler) = 0;
  virtual void LoadAlternativeModel(int instanceID, int alternativeIndex, const std::string& alternativeGUID) = 0;
  virtual void ResetToOriginal(int instanceID) = 0;
  virtual void RemoveModel(int instanceID) = 0;
  virtual void SetConfigurationXMLString(int totalSegments, int segmentIndex,
                                         const std::string& configurationXMLString) = 0;
};

}  // namespace brindlow
