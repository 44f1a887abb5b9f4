#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Remembers the model that a collaborative session shows, and the scale it was loaded with.
// In no scene yet.
class CADViewModel : public engine::Component {
  RECORD(CADViewModel);

 public:
  // With `useParent` the object's parent is what the operations below change.
  void SetActiveModel(engine::SceneObject& model, bool useParent);
  void InitialiseTransform();  // unturned, at scale 1
  void ResetTransform();       // unturned, at the remembered scale
  void SetScale(float scale);

 private:
  void Reset(float scale);

  engine::Ref<engine::SceneObject> activeModel_;
  float scale_ = 1;
};

}  // namespace brindlow
