#pragma once

#include "manipulation/sectioning/SectioningManager.h"
#include "manipulation/sectioning/SectioningViewModel.h"
#include "manipulation/sectioning/SectionUpdater.h"

namespace brindlow {

// Puts the plane or sphere that the sectioning panel names into the left hand, so that the right one is free to
// point, and keeps the model ready to be cut meanwhile.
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
