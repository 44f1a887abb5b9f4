/*
 * Connects the network channels to the features that carry out their actions. LinkManager has to
 * be called first, since InitializeControllers looks up each channel in the linked manager and
 * gives it the feature's current instance as handler.
 */
#include "collaboration/sessions/client/ClientNetworkedBehaviour.h"

#include "experiences/animation/AnimationManager.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/measuring/MeasurementBehaviour.h"
#include "inspection/structure/ProductStructureManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "protocol/NetworkedActionManager.h"

namespace brindlow {

namespace {

// The manager must already hold a controller for the type. The cast is to a reference, so a
// controller that lacks the listener interface throws std::bad_cast instead of giving null.
template <class Listener>
Listener& ChannelOf(const NetworkedActionManager& manager, NetworkedActionType type) {
  return dynamic_cast<Listener&>(*manager.GetController(type));
}

}  // namespace

void ClientNetworkedBehaviour::LinkManager(NetworkedActionManager& manager) {
  manager_ = &manager;
}

void ClientNetworkedBehaviour::InitializeControllers() {
  using enum NetworkedActionType;
  // Each Instance is read at this moment, so a feature that sets its own later is not bound by
  // this call.
  ChannelOf<IMeasurementActionListener>(*manager_, Measurement).SetActionHandler(MeasurementBehaviour::Instance);
  ChannelOf<IHideShowActionListener>(*manager_, HideShow).SetActionHandler(HideShowManager::Instance);
  ChannelOf<IAnimationActionListener>(*manager_, Animation).SetActionHandler(AnimationManager::Instance);
  ChannelOf<IManipulationActionListener>(*manager_, Manipulation).SetActionHandler(ManipulationManager::Instance);
  ChannelOf<ISwapMaterialActionListener>(*manager_, SwapMaterial).SetActionHandler(SwapMaterialManager::Instance);
  ChannelOf<IUndoActionListener>(*manager_, Undo).SetActionHandler(&UndoManager::Instance());
  ChannelOf<IProductStructureActionListener>(*manager_, ProductStructure)
      .SetActionHandler(ProductStructureManager::Instance);
}

}  // namespace brindlow
