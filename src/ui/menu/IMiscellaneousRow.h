#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"

namespace brindlow {

class InteractionMenuRow;

// The menu row that shows in every mode, as the features below the viewer know it.
class IMiscellaneousRow {
 public:
  static inline engine::Ref<IMiscellaneousRow> Instance;
  virtual ~IMiscellaneousRow() = default;

  engine::Event<bool> PointerValueChanged;  // the user shows or hides their pointer in a session

  virtual InteractionMenuRow& Row() = 0;  // to add cells to
  virtual void SetPanelsToggleState(bool isOn) = 0;
  virtual void SetPointerState(bool isOn) = 0;
  virtual void ResetMicState() = 0;  // applies the microphone toggle again, after something else used the microphone
  virtual void SetPointCloudScalingAvailability(bool isAvailable) = 0;
  // Adds the pointer toggle to a group of toggles that exclude each other, and takes it out again.
  virtual void EstablishActionGroupLinking(const std::string& key) = 0;
  virtual void DisbandActionGroupLinking(const std::string& key) = 0;
};

}  // namespace brindlow
