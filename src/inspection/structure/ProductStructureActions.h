// How outlines travel in a session. A node is named by its assembly's instance id and its reference, "0,2,5".
#pragma once

#include <string>

#include "engine/math/Types.h"

namespace brindlow {

// Applies the presenter's edits; implemented by ProductStructureManager.
class IProductStructureActionHandler {
 public:
  virtual ~IProductStructureActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  virtual void ProcessedLateJoinState() = 0;
  virtual void SetOutlineState(int instanceId, const std::string& path, bool visibility) = 0;
  // `colourProperties`: red, green and blue, "0.2,0.4,0.6".
  virtual void SetOutlineColour(int instanceId, const std::string& path, const std::string& colourProperties) = 0;
  // Removes the outlines of a component that was deleted. If an undo restored it, edits that were waiting may have been
  // applied to it.
  virtual void WithdrawOutlines(int instanceId) = 0;
};

// Sends local edits to the other users: ApplicationManager::ProductStructureActionListener, none outside a session.
class IProductStructureActionListener {
 public:
  virtual ~IProductStructureActionListener() = default;

  virtual void SetActionHandler(IProductStructureActionHandler* handler) = 0;
  virtual void SetOutlineState(int instanceId, const std::string& path, bool visibility) = 0;
  virtual void SetOutlineColour(int instanceId, const std::string& path, engine::Color colour) = 0;
  virtual void RemoveOutlineChanges(int instanceId) = 0;
};

}  // namespace brindlow
