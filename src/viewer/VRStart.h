#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/InteractionMenuMode.h"

namespace brindlow {

class CADFile;
class Experience;
class ModelActions;
class ModelStage;
class WorldSceneViewModel;

// Runs the scene for working alone: shows the model browser, opens what is chosen there with its experience, and
// leads back to the browser and to the start screen.
class VRStart : public engine::Component {
  RECORD(VRStart);

 public:
  enum class ViewType {
    GetModels,
    SelectModel,
    LoadModel,
    ErrorView,
    Visualization,
    Snapshots,
    Layout,
    FactoryLayout,
    DesignReview,
    PanoramicImages,
  };

  static inline engine::Ref<VRStart> Instance;

  ViewType View() const { return view_; }
  bool IsLoading() const { return load_.IsRunning(); }
  bool IsLoadingGuide() const;

  // Takes the place of the model that is shown, and of one that is being loaded. No experience: the model alone.
  void LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);
  void ShowModelSelection();
  void ExitViewer();  // fades out, and goes to the start screen

  void SetHideShow(bool isAvailable);  // see ModelActions

  // No caller yet.
  WorldSceneViewModel* WorldSceneVM() const { return worldSceneVM_; }
  void InitialPositioning();

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  engine::Routine MonitorStart();
  engine::Task<> ShowSurroundingsLoading();
  void InstallMenuSlots();
  void StopLoad();
  void ClearStage();
  void Fail(const std::string& title, const std::string& message);
  bool IsLayoutView() const;

  engine::Routine MonitorModelLoad(std::shared_ptr<CADFile> file);
  engine::Task<> OpenModel(std::shared_ptr<CADFile> file);
  engine::Task<> StartVisualisation(std::shared_ptr<CADFile> file);
  engine::Task<> StartLayout(std::shared_ptr<CADFile> file);
  engine::Task<> StartPanorama(std::shared_ptr<CADFile> file);
  engine::Task<> StartExperience(std::string scene, InteractionMenuMode menuMode);
  engine::Routine LoadHomeScene();

  engine::Ref<ModelStage> stage_;
  engine::Ref<ModelActions> actions_;
  engine::Ref<WorldSceneViewModel> worldSceneVM_;
  ViewType view_ = ViewType::SelectModel;
  engine::RoutineHandle load_, leaving_;
};
ENUM_NAMES(VRStart::ViewType, GetModels, SelectModel, LoadModel, ErrorView, Visualization, Snapshots, Layout,
           FactoryLayout, DesignReview, PanoramicImages)

}  // namespace brindlow
