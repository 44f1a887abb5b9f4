#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "media/capture/ImageCaptureManager.h"

namespace brindlow {

class MessagePanelViewModel;

// Takes a 360° picture at the user's place, without pointer, menu and hands, and uploads it to the platform. It goes
// on while its object is inactive: it may stand in the menu that it hides.
class PanoramicCapture : public engine::Component {
  RECORD(PanoramicCapture);

 public:
  void Capture360Image();
  static void SetVisualElementsActiveState(bool isActive);
  void Upload360Picture(ImageCaptureManager::Picture picture);

 private:
  engine::Routine Capture();
  engine::Routine Upload(ImageCaptureManager::Picture picture);

  engine::Ref<MessagePanelViewModel> informationPanel_;  // errors go to the application's error display
};

}  // namespace brindlow
