// The little that panels ask of features built on top of them. Each sets its `Instance` when it wakes;
// until then the panels go without.
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"

namespace brindlow {

// There while a layout is open.
class ILayoutScene {
 public:
  static inline engine::Ref<ILayoutScene> Instance;
  virtual ~ILayoutScene() = default;
};

// There while a guide runs.
class IGuideGrab {
 public:
  static inline engine::Ref<IGuideGrab> Instance;
  virtual ~IGuideGrab() = default;
  virtual bool IsGrabbing() const = 0;  // whether a hand holds one of the guide's objects
};

// The user's choice of picture quality.
class IGraphicsSettings {
 public:
  static inline engine::Ref<IGraphicsSettings> Instance;
  virtual ~IGraphicsSettings() = default;
  engine::Event<> OnSmallMeshScreenPercentageChanged;
  virtual float CurrentInUseSmallMeshScreenPercentage() const = 0;  // 0..1, of the picture's height
};

// The chooser of documents.
class IPDFSelector {
 public:
  static inline engine::Ref<IPDFSelector> Instance;
  virtual ~IPDFSelector() = default;
  virtual void Refresh() = 0;
};

}  // namespace brindlow
