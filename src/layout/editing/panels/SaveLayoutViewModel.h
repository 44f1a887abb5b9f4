#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

class ButtonBehaviour;

// A plain prompt to save, for callers that wait for its ChoiceResult.
class SaveLayoutViewModel : public engine::Component {
  RECORD(SaveLayoutViewModel);

 public:
  enum class ChoiceType { None, Yes, No, Cancel };

  ChoiceType ChoiceResult() const { return choiceResult_; }  // None until a button is pressed
  void Show(bool hasYes);
  void Yes() { Choose(ChoiceType::Yes); }
  void No() { Choose(ChoiceType::No); }
  void Cancel() { Choose(ChoiceType::Cancel); }

 private:
  void Choose(ChoiceType choice);

  engine::Ref<ButtonBehaviour> yesButton_;
  ChoiceType choiceResult_ = ChoiceType::None;
};

}  // namespace brindlow
