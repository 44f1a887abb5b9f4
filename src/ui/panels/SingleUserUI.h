#pragma once

#include "engine/data/Record.h"
#include "ui/CanvasFade.h"

namespace brindlow {

// A floating menu that fades in before the user, keeps turning to them, and leads back to the model browser.
// In no scene yet.
class SingleUserUI : public engine::Component {
  RECORD(SingleUserUI);

 public:
  using Requires = engine::Companions<CanvasFade>;

  bool IsShowing() const { return isShowing_; }
  void Toggle();
  void ChooseModel();  // asks first, where the open experience wants that
  void CloseUI();      // for good, and shows the model browser

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void SetShowing(bool isShowing);
  engine::Quat FacingUser() const;

  float menuOffset_ = 0.3f;  // metres in front of the camera
  bool isMenuAvailable_ = true;
  bool isShowing_ = false;
};

}  // namespace brindlow
