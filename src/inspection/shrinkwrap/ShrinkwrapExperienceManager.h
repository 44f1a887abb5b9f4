#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

class ShrinkwrapViewModel;

// Runs the scene "ExperienceShrinkwrap": fetches the current experience's package and serves the menu's toggle.
class ShrinkwrapExperienceManager : public engine::Component {
  RECORD(ShrinkwrapExperienceManager);

  void UpdateShrinkwrapMode(bool isOn);  // each call flips the inner parts, whatever the flag
  bool Exit();                           // back to the model browser

 protected:
  void OnStart() override;

 private:
  engine::Routine Load();
  void Fail(const std::string& error);

  engine::Ref<ShrinkwrapViewModel> shrinkwrapVM_;
};

}  // namespace brindlow
