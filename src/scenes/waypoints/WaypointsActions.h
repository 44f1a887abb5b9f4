// How waypoints travel in a session: after each change the presenter sends the whole list as XML, in pieces.
#pragma once

#include <string>

namespace brindlow {

// Applies what the presenter sent; implemented by WaypointsManager.
class IWaypointsActionHandler {
 public:
  virtual ~IWaypointsActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  virtual void RecieveWaypointsSavedNotification() = 0;
  virtual void RecieveWaypointsXMLString(const std::string& xml) = 0;  // whole, for a late joiner
  virtual void RecieveWaypointsXMLStringSegment(int total, int index, const std::string& piece) = 0;
};

// Sends to the others; implemented by the session's waypoints channel.
class IWaypointsActionListener {
 public:
  virtual ~IWaypointsActionListener() = default;

  virtual void SetActionHandler(IWaypointsActionHandler* handler) = 0;
  virtual void SetWaypointsXMLString(int total, int index, const std::string& piece) = 0;
  virtual void NotifySave() = 0;
};

}  // namespace brindlow
