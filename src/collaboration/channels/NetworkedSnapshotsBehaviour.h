#pragma once

#include <map>
#include <optional>

#include "experiences/snapshots/SnapshotActions.h"
#include "protocol/ActionIds.h"
#include "protocol/BaseNetworkedBehaviour.h"

namespace brindlow {

// Carries the presenter's way through a snapshot sequence. It has no state: a late joiner follows from the next step.
// Who is still loading the sequence is shown afterwards where the presenter is.
class NetworkedSnapshotsBehaviour : public BaseNetworkedBehaviour, public ISnapshotActionListener {
 public:
  void SetActionHandler(ISnapshotActionHandler* handler) override;
  void Home() override { ShowStage(0); }
  void Next(int stage) override { ShowStage(stage); }
  void Back(int stage) override { ShowStage(stage); }
  void ShowStage(int stage) override;
  void Annotations(bool isOn) override { SendToggle(SnapshotAction::ToggleAnnotations, isOn); }
  void ShowAll(bool isOn) override { SendToggle(SnapshotAction::ToggleShowAll, isOn); }
  void HideAll(bool isOn) override { SendToggle(SnapshotAction::ToggleHideAll, isOn); }

  void ClearState() override;  // a model is being loaded: forgets where the presenter was in the one before
  void SetActiveState(bool isActive) override;
  void PerformBoolAction(int modelRef, int actionId, bool isOn) override;
  void PerformIntAction(int modelRef, int actionId, int stage) override;

 protected:
  void OnWake() override;

 private:
  void SendToggle(SnapshotAction action, bool isOn) const;
  void Show(int stage);
  void Switch(SnapshotAction toggle, bool isOn);

  engine::Ref<ISnapshotActionHandler> actionHandler_;
  // What the presenter did last while there was no handler.
  std::optional<int> missedStage_;
  std::map<SnapshotAction, bool> missedToggles_;
  bool isActive_ = true;
};

}  // namespace brindlow
