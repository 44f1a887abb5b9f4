#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "inspection/structure/ProductStructureActions.h"
#include "shell/RemoteEditQueue.h"

namespace brindlow {

class CADNode;

// Shares outlines in a session. Edits that arrive while models are loading wait, and are then applied in their order,
// one a frame.
class ProductStructureManager : public engine::Component, public IProductStructureActionHandler {
  RECORD(ProductStructureManager);

 public:
  static inline engine::Ref<ProductStructureManager> Instance;

  // These do nothing outside a session.
  void NetworkOutlineStateChange(CADNode& node, bool activeState);  // followed by its colour
  void NetworkOutlineColourChange(const CADNode& node, engine::Color colour);
  void NetworkRemoveOutlineChanges(int instanceId);  // of a model that has left the layout

  void SetActiveState(bool isActive) override;
  void WithdrawOutlines(int instanceId) override;
  void ProcessedLateJoinState() override {}  // replayed edits wait like any others
  void SetOutlineState(int instanceId, const std::string& path, bool visibility) override;
  void SetOutlineColour(int instanceId, const std::string& path, const std::string& colourProperties) override;

 protected:
  void OnWake() override { Instance = this; }

 private:
  using Command = std::function<void()>;  // does nothing when its node is unknown
  void Receive(Command command);
  void RepeatAfterWaiting(Command command);

  engine::Ref<IProductStructureActionListener> actionListener_;
  RemoteEditQueue delayedProductStructureCommands_{RemoteEditQueue::kNoLimit, RemoteEditQueue::Time::Game,
                                                   RemoteEditQueue::Pace::OneAFrame};
};

}  // namespace brindlow
