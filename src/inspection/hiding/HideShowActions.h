// How hiding and showing parts travels in a session. Parts are named by their instance path.
#pragma once

#include <string>

namespace brindlow {

// Applies the presenter's edits; implemented by HideShowManager.
class IHideShowActionHandler {
 public:
  virtual ~IHideShowActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  virtual void SetInstanceVisibility(int instanceId, bool visibility, const std::string& instanceName) = 0;
  virtual void ShowAllInstances() = 0;
};

// Sends local edits to the other users: ApplicationManager::HideShowActionListener, none outside a session.
class IHideShowActionListener {
 public:
  virtual ~IHideShowActionListener() = default;

  virtual void SetActionHandler(IHideShowActionHandler* handler) = 0;
  virtual void SetInstanceVisibility(int instanceId, bool visibility, const std::string& instanceName) = 0;
  virtual void ShowAllInstances() = 0;
};

}  // namespace brindlow
