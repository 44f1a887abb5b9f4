#include "inspection/structure/ProductStructureManager.h"

#include "engine/data/Fields.h"
#include "layoutmodel/LayoutState.h"
#include "model/tree/AssemblyDictionary.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "shell/StringExtensions.h"

namespace brindlow {

COMPONENT(ProductStructureManager)

namespace {

constexpr double kRetrySeconds = 0.5;

bool IsSwapStateLoaded() {
  return !SessionState::Instance().IsReplaying(SessionState::Replay::SwapComponent);
}

bool IsReadyNow() {
  if (!ExperienceState::Instance().IsLayoutOpen()) return ApplicationManager::Instance().IsEverythingLoaded();
  return LayoutState::Instance().IsLoaded() && !LayoutState::Instance().IsLoading() && IsSwapStateLoaded();
}

// Stricter than IsReadyNow: commands that had to wait go on waiting until all of it is there.
bool IsReadyForQueue() {
  return IsReadyNow() && IsSwapStateLoaded() && ApplicationManager::Instance().IsEverythingLoaded();
}

}  // namespace

void ProductStructureManager::NetworkOutlineStateChange(CADNode& node, bool activeState) {
  if (!actionListener_) return;
  actionListener_->SetOutlineState(node.Assembly().InstanceId(), node.NodeRefString(), activeState);
  if (HasWaitingCommands()) SetOutlineState(node.Assembly().InstanceId(), node.NodeRefString(), activeState);
  NetworkOutlineColourChange(node, node.GetOutlineEffectColor(false));
}

void ProductStructureManager::NetworkOutlineColourChange(const CADNode& node, engine::Color colour) {
  if (!actionListener_) return;
  const int instanceId = node.Assembly().InstanceId();
  actionListener_->SetOutlineColour(instanceId, node.NodeRefString(), colour);
  if (HasWaitingCommands())
    Receive({instanceId, node.NodeRefString(), [colour](CADNode& own) { own.SetOutlineEffectColor(colour, true); }});
}

void ProductStructureManager::NetworkRemoveOutlineChanges(int instanceId) {
  if (!actionListener_) return;
  actionListener_->RemoveOutlineChanges(instanceId);
  if (HasWaitingCommands()) WithdrawOutlines(instanceId);
}

void ProductStructureManager::SetActiveState(bool isActive) {
  if (!isActive)
    actionListener_ = nullptr;
  else if (!actionListener_)
    actionListener_ = ApplicationManager::Instance().ProductStructureActionListener();
  // What the last presenter did must not come after this user's own edits.
  if (isActive && IsReadyForQueue())
    for (const Command& command : std::exchange(delayedProductStructureCommands_, {})) Perform(command);
}

void ProductStructureManager::SetOutlineState(int instanceId, const std::string& path, bool visibility) {
  Receive({instanceId, path, [visibility](CADNode& node) { node.SetOutlineEffectActive(visibility); }});
}

void ProductStructureManager::SetOutlineColour(int instanceId, const std::string& path,
                                               const std::string& colourProperties) {
  const engine::Vec3 rgb = StringExtensions::ToVector3(colourProperties);
  Receive({instanceId, path, [rgb](CADNode& node) { node.SetOutlineEffectColor({rgb.x, rgb.y, rgb.z, 1}, true); }});
}

void ProductStructureManager::WithdrawOutlines(int instanceId) {
  Receive({instanceId, "0", [](CADNode& top) {
             for (CADNode* node : top.Assembly().Nodes())
               if (node->IsHighlighted()) node->SetOutlineEffectActive(false);
           }});
}

void ProductStructureManager::Perform(const Command& command) {
  const AssemblyDictionary* assemblies = AssemblyDictionary::Instance;
  const CADAssembly* assembly = assemblies ? assemblies->GetAssembly(command.instanceId) : nullptr;
  if (!assembly) return;
  // GetNode doesn't find the top of a model of one part, which can be outlined all the same.
  if (CADNode* node = command.path == "0" ? assembly->TopNode() : assembly->GetNode(command.path)) command.edit(*node);
}

void ProductStructureManager::Receive(Command command) {
  if (delayedProductStructureCommands_.empty() && IsReadyNow()) return Perform(command);
  delayedProductStructureCommands_.push_back(std::move(command));
  if (!processing_.IsRunning()) processing_ = StartRoutine(ProcessRequests());
}

engine::Routine ProductStructureManager::ProcessRequests() {
  while (!delayedProductStructureCommands_.empty()) {
    if (!IsReadyForQueue()) {  // also between two commands: another component may have begun to load
      co_await engine::Seconds(kRetrySeconds);
      continue;
    }
    const Command command = std::move(delayedProductStructureCommands_.front());
    delayedProductStructureCommands_.pop_front();
    Perform(command);
    co_await engine::NextFrame();
  }
}

}  // namespace brindlow
