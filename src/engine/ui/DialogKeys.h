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
// the first of its buttons that `escapeButtons` names. When it opens, typing elsewhere ends, and the text stays.
class DialogKeys : public Component {
  RECORD(DialogKeys);

 public:
  // The dialog that was opened last, of those in view that can be answered.
  static DialogKeys* Topmost();
  void Press(engine::Key key);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool IsInView() const;
  bool IsAnswerable() const;
  Button* ButtonFor(engine::Key key) const;

  Ref<SceneObject> buttons_;
  std::vector<std::string> escapeButtons_{"Cancel", "No", "Close"};
};

}  // namespace engine
