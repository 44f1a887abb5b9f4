#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

class ButtonBehaviour;

// A plain prompt to save, for callers that wait for its ChoiceResult.
// In no scene yet.
class SaveLayoutViewModel : public engine::Component {
  RECORD(SaveLayoutViewModel);

 public:
  enum class ChoiceType { None, Yes, No, Cancel };

  void Show(bool hasYes);
  void Yes() { Choose(ChoiceType::Yes); }
  void No() { Choose(ChoiceType::No); }
  void Cancel() { Choose(ChoiceType::Cancel); }

  // No caller yet.
  ChoiceType ChoiceResult() const { return choiceResult_; }  // None until a button is pressed

 private:
  void Choose(ChoiceType choice);

  engine::Ref<ButtonBehaviour> yesButton_;
  ChoiceType choiceResult_ = ChoiceType::None;
};

}  // namespace brindlow
