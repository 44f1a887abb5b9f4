// The little that the shell asks of features built on top of it. Each feature's manager implements
// its interface and sets `Instance` when it wakes; until then the shell goes without.
#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

class IInteractionMenu {
 public:
  static inline engine::Ref<IInteractionMenu> Instance;
  virtual ~IInteractionMenu() = default;
  virtual void SetInteractionMenuMode(InteractionMenuMode mode) = 0;
  virtual void SetInteractionMenuActiveState(bool isActive) = 0;
};

// Shows one experience panel at a time and remembers the one before.
class ISinglePanelManager {
 public:
  virtual ~ISinglePanelManager() = default;
  virtual void AddPanel(engine::SceneObject* panel) = 0;
  virtual void ShowPanel(engine::SceneObject* panel) = 0;
  virtual void HidePanel(engine::SceneObject* panel) = 0;
  virtual void RemovePanel(engine::SceneObject* panel) = 0;
};

class IControllerHints {
 public:
  static inline engine::Ref<IControllerHints> Instance;
  virtual ~IControllerHints() = default;
  virtual void SetControllerTooltipsEnabled(bool isEnabled) = 0;
};

class IPointerSmoothing {
 public:
  static inline engine::Ref<IPointerSmoothing> Instance;
  virtual ~IPointerSmoothing() = default;
  virtual void SetPointerSmoothingSetting(int level) = 0;
};

class IPlayerRig {
 public:
  static inline engine::Ref<IPlayerRig> Instance;
  virtual ~IPlayerRig() = default;
  virtual engine::SceneObject* CurrentVRPlayer() const = 0;
};

class IAnimationManager {
 public:
  static inline engine::Ref<IAnimationManager> Instance;
  virtual ~IAnimationManager() = default;
  virtual void SetAnimationAvailable(bool isAvailable) = 0;
};

class IPmiPanel {
 public:
  static inline engine::Ref<IPmiPanel> Instance;
  virtual ~IPmiPanel() = default;
  virtual void SetPMIAvailable(bool isAvailable) = 0;
};

class IMetaDataPanel {
 public:
  static inline engine::Ref<IMetaDataPanel> Instance;
  virtual ~IMetaDataPanel() = default;
  virtual void ClearMetaData() = 0;
  virtual void MinimisePanel() = 0;  // until the user opens it again
};

// Told when the user goes back to the start screen: to let go of what belongs to the visit.
class IVisitTool {
 public:
  virtual ~IVisitTool() = default;
  virtual void EndVisit() = 0;
};

// The loaded main model.
class IMainModel {
 public:
  static inline engine::Ref<IMainModel> Instance;
  virtual ~IMainModel() = default;
  virtual engine::Guid Id() const = 0;  // empty when none is loaded
  virtual std::string Name() const = 0;
  virtual engine::SceneObject* Root() const = 0;
};

}  // namespace brindlow
