/*
 * Gathers the stale copies that FileCacheManager reports and lists them in one message panel. Tell
 * adds a copy and Withdraw removes it by name once the newest has arrived; both rebuild the text
 * through Show. Closing the panel doesn't empty copies_, so both check first whether it is active.
 */
#include "ui/messages/KeptCopyNotice.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "shell/DisplayText.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/MessagePanelViewModel.h"

namespace brindlow {

COMPONENT(KeptCopyNotice, FIELD(panel_).Required())

void KeptCopyNotice::OnWake() {
  FileCacheManager::KeptCopyUsed.Add(this, &KeptCopyNotice::Tell);
  FileCacheManager::NewestArrived.Add(this, &KeptCopyNotice::Withdraw);
}

// What is opened next, or left, takes its lists and files along.
void KeptCopyNotice::OnStart() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->MenuModeChanged.Add(this, [this](InteractionMenuMode) { EndVisit(); });
}

void KeptCopyNotice::EndVisit() {
  if (panel_->Owner().IsActive()) panel_->Close();
}

void KeptCopyNotice::Tell(StaleCopy copy) {
  if (copy.Name.empty()) return;
  // The list of a closed panel is over. If it were kept, a copy told before would count as a
  // duplicate and not be shown again.
  if (!panel_->Owner().IsActive()) copies_.clear();
  if (std::ranges::find(copies_, copy.Name, &StaleCopy::Name) != copies_.end()) return;
  copies_.push_back(std::move(copy));
  Show();
}

void KeptCopyNotice::Withdraw(std::string name) {
  if (!panel_->Owner().IsActive() ||
      std::erase_if(copies_, [&](const StaleCopy& copy) { return copy.Name == name; }) == 0)
    return;
  copies_.empty() ? panel_->Close() : Show();
}

// Needs at least one copy, as it reads the last: Withdraw closes the panel instead when none is
// left.
void KeptCopyNotice::Show() {
  constexpr size_t kMostNamed = 4;
  const std::string& error = copies_.back().StorageError;
  std::string text = error.empty() ? "The platform did not send the newest state." : error;
  text += " You see what this computer has kept:";
  for (size_t i = 0; i < std::min(copies_.size(), kMostNamed); ++i)
    text += fmt::format("\n{}, {}", copies_[i].Name, DateTimeExtensions::ToDateTimeText(copies_[i].Date.ToLocal()));
  // With 6 copies the first 4 are named and the text ends with "and 2 more".
  if (copies_.size() > kMostNamed) text += fmt::format("\nand {} more", copies_.size() - kMostNamed);
  panel_->ShowMessage("Kept copy", text);
}

}  // namespace brindlow
