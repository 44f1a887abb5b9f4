#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"

namespace engine {

class Canvas;

// The line at the lower edge of the desktop view that tells the keys. F1 hides it and brings it back.
class DesktopHelp : public Component {
 public:
  static DesktopHelp& Make();
  static DesktopHelp* Current();  // none without one
  void SetAspect(float widthByHeight) { aspect_ = widthByHeight; }

 protected:
  void OnWake() override;
  void OnLateUpdate() override;

 private:
  Ref<Canvas> canvas_;
  float aspect_ = 16.0f / 9;
  bool isWanted_ = true;
};

}  // namespace engine
