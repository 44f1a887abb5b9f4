#pragma once

#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"

namespace engine {

class Canvas;
class UiText;

// The help texts of the desktop view: a line with the most important keys, a card with all keys, which F1 opens, and
// the reason why no headset is in use.
class DesktopHelp : public Component {
 public:
  static DesktopHelp& Make();
  static DesktopHelp* Current();  // none without one

  // Shown at the top for a while when it changes, and with the card.
  void SetHeadsetStatus(const std::string& status);
  // While something is held, the line tells the keys that move it.
  void SetHolding(bool isHolding);
  bool CloseCard() { return std::exchange(isCardOpen_, false); }  // whether it was open

 protected:
  void OnWake() override;
  void OnLateUpdate() override;

 private:
  Canvas& MakeBoard(const char* name);
  UiText& MakeLine(const char* name);
  void MakeCard();

  Ref<UiText> keys_, status_;
  Ref<Canvas> card_;
  bool isCardOpen_ = false;
  double statusUntil_ = 0;
  std::optional<double> holdingSince_;
};

}  // namespace engine
