// The presenter's paint. What arrives before the model, the layout or its component swaps waits, in order.
#include "layoutmodel/LayoutState.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "model/MaterialOverride.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"

namespace brindlow {

void SwapMaterialManager::SetActiveState(bool isActive) {
  if (!actionListener_) actionListener_ = ApplicationManager::Instance().SwapMaterialActionListener();
  if (isActive && !isPresenter_) delayedCommands_.RetryNow();  // before this user's own paint, and unpublished
  isPresenter_ = isActive;
}

bool SwapMaterialManager::IsReadyForRemoteEdits() const {
  const LayoutState& layout = LayoutState::Instance();
  if (ExperienceState::Instance().IsLayoutOpen() && (!layout.IsLoaded() || layout.IsLoading())) return false;
  return !SessionState::Instance().IsReplaying(SessionState::Replay::SwapComponent) && !registry_.IsEmpty() &&
         registry_.IsComplete();
}

void SwapMaterialManager::ApplyOrQueue(const std::string& partKey, std::function<void()> edit) {
  if (delayedCommands_.IsEmpty() && IsReadyForRemoteEdits() && registry_.Find(partKey)) return edit();
  delayedCommands_.Add([this, edit = std::move(edit)] {
    if (!IsReadyForRemoteEdits()) return false;
    edit();  // does nothing to a part that is unknown even now
    return true;
  });
}

void SwapMaterialManager::ChangeMaterial(const std::string& pathName, MaterialSelectionMode mode,
                                         const std::string& materialProperties) {
  ApplyOrQueue(pathName, [=, this] {
    SelectComponent(pathName, mode);
    SwapMaterial(InterpretMaterial(materialProperties));
  });
}

void SwapMaterialManager::ResetMaterial(const std::string& pathName, MaterialSelectionMode mode) {
  ApplyOrQueue(pathName, [=, this] {
    SelectComponent(pathName, mode);
    ResetMaterial();
  });
}

void SwapMaterialManager::ResetMaterials() {
  ResetAllMaterials();
  delayedCommands_.Clear();
}

void SwapMaterialManager::WithdrawPaint(int instanceId) {
  const auto withdraw = [this, prefix = fmt::format("{}:", instanceId)] {
    if (!IsReadyForRemoteEdits()) return false;
    for (const auto& part : registry_.Changed()) {
      if (!part->key.starts_with(prefix)) continue;
      MaterialOverride::SetOwnMaterials(*part->renderer, part->originals);
      part->isChanged = false;
      part->changedIn.reset();
    }
    return true;
  };
  if (!delayedCommands_.IsEmpty() || !withdraw()) delayedCommands_.Add(withdraw);
}

// The index selects nothing. The late-join state counts as applied only once the model is there, though.
void SwapMaterialManager::ChangeConfiguration(int) {
  if (!IsReadyForRemoteEdits()) delayedCommands_.Add([this] { return IsReadyForRemoteEdits(); });
}

void SwapMaterialManager::MaterialConfigurationSelected(int index) {
  if (ISwapMaterialActionListener* listener = Listener()) listener->ChangeConfiguration(index);
}

}  // namespace brindlow
