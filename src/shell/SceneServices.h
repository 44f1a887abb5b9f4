// Small components for any scene.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class Material;
class Scene;
}  // namespace engine

namespace brindlow {

// Keeps its object when scenes are loaded.
class KeepLoadedBehaviour : public engine::Component {
  RECORD(KeepLoadedBehaviour);

 public:
  void Unload();  // destroys the object
  bool RemoveOnReload() const { return removeOnReload_; }
  void SetRemoveOnReload(bool isRemoved) { removeOnReload_ = isRemoved; }  // before the component starts

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void OnSceneLoaded(engine::Scene* scene);
  bool removeOnReload_ = true;  // gone when the scene that made it is loaded again
  std::string creationScene_;
};

// Turns its object about its up axis, 10 degrees a second.
class Rotate : public engine::Component {
  RECORD(Rotate);

 protected:
  void OnUpdate() override;
};

// Removes objects unless an environment variable is set.
class EnvVarBehaviour : public engine::Component {
  RECORD(EnvVarBehaviour);

 protected:
  void OnWake() override;

 private:
  std::string environmentVariable_;
  std::vector<engine::Ref<engine::SceneObject>> objects_;
};

// Logs when its object is switched on or off.
class DebugState : public engine::Component {
  RECORD(DebugState);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// Looks of one rendering quality.
struct QualityLevel {
  RECORD(QualityLevel);
  std::string Name;
  std::shared_ptr<engine::Material> opaque, transparent, points;
  bool castShadows = true;
  bool receiveShadows = true;
  float renderScale = 1;
};

// The quality in use; level 0 is the highest.
class QualityManager : public engine::Component {
  RECORD(QualityManager);

 public:
  static inline engine::Ref<QualityManager> Instance;
  int Level() const { return level_; }
  void SetQuality(int level);  // throws std::out_of_range, and keeps the level, for one that isn't there
  const QualityLevel& Current() const { return levels_.at(static_cast<size_t>(level_)); }
  const std::shared_ptr<engine::Material>& HighQualityTransparentMaterial() const { return levels_.at(0).transparent; }

 protected:
  void OnWake() override { Instance = this; }

 private:
  std::vector<QualityLevel> levels_;
  int level_ = 0;
};

// Chooses between a scene's good lights and plain ambient light by the quality in use.
class LightingManager : public engine::Component {
  RECORD(LightingManager);

 protected:
  void OnStart() override;

 private:
  engine::Ref<engine::SceneObject> highQualityLights_;
  engine::Color ambientColour_;
  int qualityLevel_ = 0;  // the lowest quality that still gets the good lights
};

}  // namespace brindlow
