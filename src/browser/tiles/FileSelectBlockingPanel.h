#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Lies over a tile, row or button, says why it can't be chosen, and keeps clicks from reaching it.
class FileSelectBlockingPanel : public engine::Component,
                                public engine::IPointerDownHandler,
                                public engine::IPointerClickHandler {
  RECORD(FileSelectBlockingPanel);

 public:
  void SetPanelActiveState(bool isActive, const std::string& message);
  bool IsShown() const;
  // Shown with this message exactly when the platform can't be reached and the file is not in the cache.
  void BlockIfUnavailable(bool isCached, const std::string& message);
  // Shown exactly when the open layout has this model or output as scenery already.
  void BlockIfLoadedAsScenery(engine::Guid id);

  void OnPointerDown(const engine::PointerEvent&) override {}
  void OnPointerClick(const engine::PointerEvent&) override {}

 private:
  engine::Ref<engine::UiText> messageText_;
};

}  // namespace brindlow
