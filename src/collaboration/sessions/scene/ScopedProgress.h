#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "shell/IProgressIndicator.h"

namespace brindlow {

// Shows a progress without a cancel button, and closes it however its routine ends.
class ScopedProgress {
 public:
  ScopedProgress(engine::Ref<IProgressIndicator> panel, const std::string& message) : panel_(panel) {
    if (panel_) panel_->ShowProgress(message, nullptr, true);
  }
  ScopedProgress(const ScopedProgress&) = delete;
  ~ScopedProgress() {
    if (panel_) panel_->SetProgress(1);
  }

 private:
  engine::Ref<IProgressIndicator> panel_;
};

}  // namespace brindlow
