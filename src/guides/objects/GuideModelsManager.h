#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "model/ILoadManager.h"
#include "model/MaterialOverride.h"

namespace engine {
class MeshRenderer;
}

namespace brindlow {

class AnimatedModel;
class CADFile;
class GuideDataManager;
class GuidesObject;

// Turns the models of a guide into guide objects, one after the other through the layout's load queue, and keeps the
// list of all guide objects in the scene.
class GuideModelsManager : public engine::Component {
  RECORD(GuideModelsManager);

 public:
  using Objects = std::vector<engine::Ref<GuidesObject>>;
  static constexpr int kNewInstance = -1;  // as an instance index: one that the guide's data doesn't hold yet
  static inline engine::Ref<GuideModelsManager> Instance;

  // For the author's media panel.
  bool LoadsInCADPosition = false;
  engine::Event<const std::string&> LoadStarted;  // with the model's name
  engine::Event<> LoadEnded;

  // All models, then the point clouds. A missing model is named and skipped. Any other failure is shown, and closing
  // that message leaves the guide; StartingModelsLoaded then stays false.
  engine::Routine LoadGuideModels();
  bool StartingModelsLoaded() const { return startingModelsLoaded_; }
  // Both show a failure and give false. Once the guide has opened, closing that message leaves it open.
  engine::Task<bool> LoadModel(int modelIndex, int instanceIndex, bool asComponent);
  engine::Task<bool> LoadAnimatedModel(int modelIndex, int animatedModelIndex);
  engine::Routine LoadPointCloudFromData(int pointCloudIndex);
  bool ModelLoaded() const { return openLoads_ == 0; }  // nothing is on its way
  void UnloadAllModels();

  void IncreaseModelCount() { ++modelCount_; }

  const Objects& LoadedObjects() const { return loadedObjects_; }
  void AddToLoadedObjects(GuidesObject& object);
  void ObjectDeleted(GuidesObject& object);
  Objects VisibleAnimationModels;  // kept by the animated models themselves
  void AnimationModelDeleted(AnimatedModel& model);

  // Switches the meshes and colliders of a model or part. While the user wants to see hidden objects, a hidden one
  // stays on, in the hidden-object material.
  void ShowModel(const engine::SceneObject& model, bool isShown);
  void ShowMesh(engine::MeshRenderer& mesh, bool isShown);

  void HideInteractionMenu(bool hide);
  GuideDataManager& DataManager() const;

  // No caller yet.
  int ModelCount() const { return modelCount_; }  // the last instance id that was given out

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  enum class Kind { Component, Assembly, AnimatedModel };
  struct Request;
  class OpenLoad;

  engine::Task<bool> LoadAllInstances(int modelIndex);
  engine::Task<bool> Load(Kind kind, int modelIndex, int instanceIndex);
  void Submit(const std::shared_ptr<Request>& request);
  engine::Routine ReportMissingModel(int modelIndex);
  engine::Routine ReportMissing(std::string kind, std::string name, engine::Guid id);  // until the user has read it
  void ReportFailure(const std::string& reason) const;
  void ComponentLoaded(const Request& request);
  engine::Routine AssemblyLoaded(const Request& request);
  void AnimatedModelLoaded(const Request& request);
  engine::SceneObject& Wrap(const Request& request) const;
  void AddModel(GuidesObject& model);
  engine::Routine OnPointCloudLoadConfirmed(bool isNew, engine::Ref<engine::SceneObject> anchor,
                                            std::shared_ptr<CADFile> file, uint32_t readOneLineInEvery);

  engine::Ref<engine::SceneObject> modelHolder_;

  Objects loadedObjects_;
  std::vector<engine::Ref<engine::SceneObject>> pointClouds_;  // their anchors
  std::shared_ptr<Request> request_;
  std::unique_ptr<MaterialOverride> hiddenLook_;  // one for all, because nodes lie within each other
  engine::Vec3 oldMenuPos_{0};
  int modelCount_ = 1000;
  int openLoads_ = 0;
  int unloads_ = 0;  // a load ends early when this has changed since it began
  bool isMenuHidden_ = false;
  bool startingModelsLoaded_ = false;
};

}  // namespace brindlow
