#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace brindlow {

struct UnsavedItem {
  std::string name;          // "Layout"
  std::string details;       // which one, and since when; may be empty
  bool canOverwrite = true;  // neither of the two: it can only be given up, as without a platform
  bool canSaveAsNew = false;
};

// Asks what is to become of unsaved work before its user leaves it.
class IUnsavedWorkDialog {
 public:
  enum class Answer { Cancel, DoNotSave, SaveAsNew, Save };
  static inline engine::Ref<IUnsavedWorkDialog> Instance;
  virtual ~IUnsavedWorkDialog() = default;

  // `failure` says why the last attempt to save has failed; empty at first. Takes the place of an open question.
  virtual void Ask(const std::vector<UnsavedItem>& unsaved, const std::string& failure,
                   std::function<void(Answer)> onAnswer) = 0;
  virtual void Withdraw() = 0;  // closes the question without an answer
};

}  // namespace brindlow
