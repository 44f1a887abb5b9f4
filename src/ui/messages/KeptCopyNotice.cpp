#include "ui/messages/KeptCopyNotice.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "shell/DisplayText.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

COMPONENT(KeptCopyNotice, FIELD(panel_).Required())

void KeptCopyNotice::OnWake() {
  FileCacheManager::KeptCopyUsed.Add(this, &KeptCopyNotice::Tell);
}

void KeptCopyNotice::EndVisit() {
  if (panel_->Owner().IsActive()) panel_->Close();
}

void KeptCopyNotice::Tell(std::string name, engine::DateTime date) {
  constexpr size_t kMostNamed = 4;
  if (!panel_->Owner().IsActive()) copies_.clear();
  std::string copy = fmt::format("\n{}, {}", name, DateTimeExtensions::ToDateTimeText(date.ToLocal()));
  if (std::ranges::find(copies_, copy) != copies_.end()) return;
  copies_.push_back(std::move(copy));

  std::string text = "The platform did not send the newest state. You see what this computer has kept:";
  for (size_t i = 0; i < std::min(copies_.size(), kMostNamed); ++i) text += copies_[i];
  if (copies_.size() > kMostNamed) text += fmt::format("\nand {} more", copies_.size() - kMostNamed);
  panel_->ShowMessage("Kept copy", text);
}

}  // namespace brindlow
