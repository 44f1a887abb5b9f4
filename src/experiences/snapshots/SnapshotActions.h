// How the presenter's way through a snapshot sequence travels in a session. Stage 0 is the home view.
#pragma once

namespace brindlow {

// Follows the presenter; implemented by SnapshotSequenceViewModel.
class ISnapshotActionHandler {
 public:
  virtual ~ISnapshotActionHandler() = default;
  virtual void SetActiveState(bool isActive, bool isError) = 0;  // whether this user drives the sequence
  virtual void HandleActionHome() = 0;
  virtual void HandleActionShowStage(int stage) = 0;
  virtual void HandleActionAnnotations(bool isOn) = 0;
  virtual void HandleActionShowAll(bool isOn) = 0;
  virtual void HandleActionHideAll(bool isOn) = 0;
};

// Tells the other users: ApplicationManager::SnapshotActionListener, none outside a session.
class ISnapshotActionListener {
 public:
  virtual ~ISnapshotActionListener() = default;
  virtual void SetActionHandler(ISnapshotActionHandler* handler) = 0;
  virtual void Home() = 0;
  virtual void Next(int stage) = 0;  // the stage that was reached
  virtual void Back(int stage) = 0;
  virtual void ShowStage(int stage) = 0;
  virtual void Annotations(bool isOn) = 0;
  virtual void ShowAll(bool isOn) = 0;
  virtual void HideAll(bool isOn) = 0;
};

}  // namespace brindlow
