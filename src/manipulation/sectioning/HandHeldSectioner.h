#pragma once

#include "manipulation/sectioning/SectioningManager.h"
#include "manipulation/sectioning/SectioningViewModel.h"
#include "manipulation/sectioning/SectionUpdater.h"

namespace brindlow {

// Puts the section plane or sphere that is selected on the panel into the left hand, which leaves the right hand free
// to point. Keeps sectioning on for the model meanwhile.
class HandHeldSectioner : public engine::Component {
  RECORD(HandHeldSectioner);

 public:
  void SetMode(SectionMode mode);

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  engine::Ref<SectioningManager> sectioningManager_;
  engine::Ref<SectionUpdater> plane_, sphere_;  // below this component's object, which follows the hand
  SectionMode mode_ = SectionMode::None;
};

}  // namespace brindlow
