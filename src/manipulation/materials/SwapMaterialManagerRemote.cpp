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
  // Comes before isPresenter_ is set, and Listener() gives none while the queue applies its edits,
  // so they aren't published a second time.
  if (isActive) delayedCommands_.CatchUp();
  isPresenter_ = isActive;
}

ISwapMaterialActionListener* SwapMaterialManager::Listener() const {
  const bool isSharing = isPresenter_ || SessionState::Instance().IsSharing();
  return isSharing && !delayedCommands_.IsApplying() ? actionListener_.Get() : nullptr;
}

bool SwapMaterialManager::IsReadyForRemoteEdits() const {
  const LayoutState& layout = LayoutState::Instance();
  // The layout's state counts only while a layout is open; a model shown without one needn't wait
  // for it.
  if (ExperienceState::Instance().IsLayoutOpen() && (!layout.IsLoaded() || layout.IsLoading())) return false;
  // The registry must also have parts: before the first model there is nothing an edit could
  // paint.
  return !SessionState::Instance().IsReplaying(SessionState::Replay::SwapComponent) && !registry_.IsEmpty() &&
         registry_.IsComplete();
}

RemoteEditQueue::Edit SwapMaterialManager::WhenReady(std::function<void()> edit) const {
  return RemoteEditQueue::When([this] { return IsReadyForRemoteEdits(); }, std::move(edit));
}

void SwapMaterialManager::ApplyOrQueue(const std::string& partKey, std::function<void()> edit) {
  // Runs at once only if nothing waits. Otherwise a reset that could run now would overtake an
  // older change, which would then paint the part again.
  if (delayedCommands_.IsEmpty() && IsReadyForRemoteEdits() && registry_.Find(partKey)) return edit();
  delayedCommands_.Add(WhenReady(std::move(edit)));  // if the part is still unknown then, the edit does nothing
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
  // Edits still waiting are older than this reset and would paint again after it.
  // ResetAllMaterials clears them only where there is a listener.
  ResetAllMaterials();
  delayedCommands_.Clear();
}

void SwapMaterialManager::WithdrawPaint(int instanceId) {
  const RemoteEditQueue::Edit withdraw = WhenReady([=, this] { RemovePaint(instanceId); });
  // Joins a queue that isn't empty without being tried, to keep the order; on an empty one it is
  // tried first and added only if it couldn't run yet.
  if (!delayedCommands_.IsEmpty() || !withdraw()) delayedCommands_.Add(withdraw);
}

void SwapMaterialManager::RemovePaint(int instanceId) {
  // The colon ends the number: "1:" matches the keys of instance 1 but not those of instance 12.
  const std::string prefix = fmt::format("{}:", instanceId);
  for (const auto& part : registry_.Changed())
    if (part->key.starts_with(prefix)) SetPaint(*part, nullptr);
}

// The index has no meaning here. The edit is still queued, so that the late-join state counts as applied only once the
// model is loaded.
void SwapMaterialManager::ChangeConfiguration(int) {
  if (!IsReadyForRemoteEdits()) delayedCommands_.Add(WhenReady([] {}));
}

void SwapMaterialManager::MaterialConfigurationSelected(int index) {
  if (ISwapMaterialActionListener* listener = Listener()) listener->ChangeConfiguration(index);
}

}  // namespace brindlow
