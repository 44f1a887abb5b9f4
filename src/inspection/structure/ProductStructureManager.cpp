/*
 * Passes outlines between the local model and the other users of a session. Local edits go to the
 * listener, which exists only while the session is active; received edits become commands that
 * look up their node when they run. A command runs at once if nothing is waiting and the models
 * are ready, and otherwise joins the queue. Local edits are also given to the queue, to be
 * repeated after the edits that still wait there.
 */
#include "inspection/structure/ProductStructureManager.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "layoutmodel/LayoutState.h"
#include "model/tree/AssemblyDictionary.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "shell/StringExtensions.h"

namespace brindlow {

COMPONENT(ProductStructureManager)

namespace {

bool IsSwapStateLoaded() {
  return !SessionState::Instance().IsReplaying(SessionState::Replay::SwapComponent);
}

bool IsReadyNow() {
  // Outside a layout everything must be loaded. In a layout it is enough that the layout itself
  // has loaded and no component swap is being replayed.
  if (!ExperienceState::Instance().IsLayoutOpen()) return ApplicationManager::Instance().IsEverythingLoaded();
  return LayoutState::Instance().IsLoaded() && !LayoutState::Instance().IsLoading() && IsSwapStateLoaded();
}

// Stricter than IsReadyNow: commands that are already waiting wait until everything is loaded.
bool IsReadyForQueue() {
  return IsReadyNow() && IsSwapStateLoaded() && ApplicationManager::Instance().IsEverythingLoaded();
}

CADNode* FindNode(int instanceId, const std::string& path) {
  const AssemblyDictionary* assemblies = AssemblyDictionary::Instance;
  const CADAssembly* assembly = assemblies ? assemblies->GetAssembly(instanceId) : nullptr;
  if (!assembly) return nullptr;
  // GetNode doesn't find the top node of a single-part model, but that one can be outlined too.
  return path == "0" ? assembly->TopNode() : assembly->GetNode(path);
}

// The command keeps the id and path instead of the node, because the node may not exist yet, or no
// longer, when the command runs.
auto StateCommand(int instanceId, const std::string& path, bool isOn) {
  return [=] {
    if (CADNode* node = FindNode(instanceId, path)) node->SetOutlineEffectActive(isOn);
  };
}

auto ColourCommand(int instanceId, const std::string& path, engine::Color colour) {
  return [=] {
    if (CADNode* node = FindNode(instanceId, path)) node->SetOutlineEffectColor(colour, true);
  };
}

// The top node only serves to reach the assembly; its highlighted nodes are then switched off one
// by one.
auto WithdrawCommand(int instanceId) {
  return [=] {
    CADNode* top = FindNode(instanceId, "0");
    if (!top) return;
    for (CADNode* node : top->Assembly().Nodes())
      if (node->IsHighlighted()) node->SetOutlineEffectActive(false);
  };
}

}  // namespace

void ProductStructureManager::NetworkOutlineStateChange(CADNode& node, bool activeState) {
  if (!actionListener_) return;
  actionListener_->SetOutlineState(node.Assembly().InstanceId(), node.NodeRefString(), activeState);
  // An older remote edit of the same node may still be waiting. If it says "off" and the user has
  // just switched the outline on, repeating the local edit afterwards keeps it on, as the other
  // users see it.
  RepeatAfterWaiting(StateCommand(node.Assembly().InstanceId(), node.NodeRefString(), activeState));
  NetworkOutlineColourChange(node, node.GetOutlineEffectColor(false));
}

void ProductStructureManager::NetworkOutlineColourChange(const CADNode& node, engine::Color colour) {
  if (!actionListener_) return;
  const int instanceId = node.Assembly().InstanceId();
  actionListener_->SetOutlineColour(instanceId, node.NodeRefString(), colour);
  RepeatAfterWaiting(ColourCommand(instanceId, node.NodeRefString(), colour));
}

void ProductStructureManager::NetworkRemoveOutlineChanges(int instanceId) {
  if (!actionListener_) return;
  actionListener_->RemoveOutlineChanges(instanceId);
  RepeatAfterWaiting(WithdrawCommand(instanceId));
}

void ProductStructureManager::SetActiveState(bool isActive) {
  // Without a listener the Network methods return at once, which keeps local edits local outside a
  // session.
  if (!isActive)
    actionListener_ = nullptr;
  else if (!actionListener_)
    actionListener_ = ApplicationManager::Instance().ProductStructureActionListener();
  if (isActive) delayedProductStructureCommands_.CatchUp();
}

void ProductStructureManager::SetOutlineState(int instanceId, const std::string& path, bool visibility) {
  Receive(StateCommand(instanceId, path, visibility));
}

void ProductStructureManager::SetOutlineColour(int instanceId, const std::string& path,
                                               const std::string& colourProperties) {
  const engine::Vec3 rgb = StringExtensions::ToVector3(colourProperties);
  // Each channel is limited to the range from 0 to 1 and the colour is opaque: "0.2,0.4,1.5"
  // becomes 0.2, 0.4, 1 with an alpha of 1.
  Receive(ColourCommand(instanceId, path, {engine::Clamp01(rgb.x), engine::Clamp01(rgb.y), engine::Clamp01(rgb.z), 1}));
}

void ProductStructureManager::WithdrawOutlines(int instanceId) {
  Receive(WithdrawCommand(instanceId));
}

void ProductStructureManager::Receive(Command command) {
  // The queue must be empty as well, or a new edit would overtake earlier ones. An "off" that
  // arrives while its "on" still waits would otherwise run first and leave the outline on.
  if (delayedProductStructureCommands_.IsEmpty() && IsReadyNow()) return command();
  delayedProductStructureCommands_.Add(RemoteEditQueue::When(IsReadyForQueue, std::move(command)));
}

void ProductStructureManager::RepeatAfterWaiting(Command command) {
  delayedProductStructureCommands_.RepeatAfterWaiting(RemoteEditQueue::When(IsReadyForQueue, std::move(command)));
}

}  // namespace brindlow
