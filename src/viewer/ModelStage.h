#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Scenes.h"
#include "model/ILoadManager.h"

namespace brindlow {

class CADModelViewModel;
class Experience;

// The steps that put a model and its experience into the scene and take them out again, the same for working alone
// and for a session. Stopping the routine that awaits a step cancels that step.
class ModelStage : public engine::Component {
  RECORD(ModelStage);

 public:
  engine::Event<> Clearing;  // raised before the model is removed

  engine::SceneObject& ModelContainer() const { return *modelContainer_; }
  CADModelViewModel& ModelView() const { return *modelVM_; }

  // Takes out the experience, the model, and what the features hold of it.
  void Clear();
  // Gestures are off meanwhile. The result reports a failure, which leaves nothing in the scene.
  engine::Task<LoadManagerResult> Load(std::shared_ptr<CADFile> file);
  // Sets the loaded model upright, and centres it on the container unless the origin is fixed. It stays unseen.
  void Arrange();
  engine::Task<> Reveal();  // takes a frame of its own, because this and the neighbouring steps each visit all parts
  void ResetMaterialSwaps(const CADFile& file);
  engine::Task<> StartRoomTransition();  // in transition mode only
  // Hands the animations and the PMI among the experiences to their features.
  void StartAdditiveExperiences(const std::shared_ptr<CADFile>& file,
                                std::span<const std::shared_ptr<Experience>> experiences);

  // Loads the scene beside the others; false when it can't be read.
  engine::Task<bool> OpenExperienceScene(std::string name);
  bool IsExperienceSceneOpen(std::string_view name) const;
  void CloseExperienceScenes();

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  struct ExperienceScene {
    std::string name;
    engine::SceneLoad load;
  };
  void RemoveModel();
  engine::Routine ActivateRoomsOnEntering();

  engine::Ref<engine::SceneObject> modelContainer_;
  engine::Ref<CADModelViewModel> modelVM_;
  std::vector<ExperienceScene> experienceScenes_;
  engine::RoutineHandle entering_;
};

}  // namespace brindlow
