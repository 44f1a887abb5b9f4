#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {

class Button;

// Lets Enter and Escape answer a dialog, as long as its middle is in view. Enter presses its accented button; Escape
// the first of its buttons that `escapeButtons` names. When a question opens, typing elsewhere ends, and the text
// stays. Enter doesn't answer it then: the key may have been meant for the text.
class DialogKeys : public Component {
  RECORD(DialogKeys);

 public:
  // The dialog that was opened last, of those in view that can be answered.
  static DialogKeys* Topmost();
  bool IsAnswerable() const;
  bool TakesEnter() const { return ButtonFor(Key::Enter) != nullptr; }
  void Press(engine::Key key);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool IsInView() const;
  bool IsQuestion() const;
  Button* ButtonFor(engine::Key key) const;

  Ref<SceneObject> buttons_;
  std::vector<std::string> escapeButtons_{"Cancel", "No", "Close"};
  bool hasEndedTyping_ = false;  // since it opened
};

}  // namespace engine
