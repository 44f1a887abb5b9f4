// The little that the product structure asks of features built on top of it. Those with an `Instance`
// set it when they wake; until then it goes without.
#pragma once

#include <memory>

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace engine {
class Texture;
}

namespace brindlow {

class CADAssembly;

// Keeps the record of parts that were hidden.
class IHideShow {
 public:
  static inline engine::Ref<IHideShow> Instance;
  virtual ~IHideShow() = default;
  virtual void RemoveFromHiddenStructsIfPresent(engine::SceneObject* part) = 0;
};

class IProductStructurePanel {
 public:
  static inline engine::Ref<IProductStructurePanel> Instance;
  virtual ~IProductStructurePanel() = default;
  virtual void AddModelButton(CADAssembly& assembly) = 0;
  virtual void RemoveModelButton(CADAssembly& assembly) = 0;
  virtual void ClearPanel(bool forceClearModels) = 0;
};

// The row of that panel which shows a part: 0 off, 1 some, 2 on.
class IProductStructureRow {
 public:
  virtual ~IProductStructureRow() = default;
  virtual void SetToggleVisuals(int state) = 0;
};

// On the top object of a model that a layout placed.
class ILayoutModelInstance {
 public:
  virtual ~ILayoutModelInstance() = default;
  virtual int InstanceId() const = 0;
  virtual bool IsScenery() const = 0;  // the layout's fixed surroundings rather than a component
};

class IPartPhotographer {
 public:
  static inline engine::Ref<IPartPhotographer> Instance;
  virtual ~IPartPhotographer() = default;
  virtual engine::Task<std::shared_ptr<engine::Texture>> GetThumbnail(engine::Ref<engine::SceneObject> part) = 0;
};

}  // namespace brindlow
