#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "collaboration/sessions/scene/SessionExit.h"
#include "collaboration/sessions/scene/SessionLoading.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "shell/IProgressIndicator.h"
#include "shell/ISessionControl.h"

namespace engine {
class Material;
class SoundClip;
class SoundSource;
}  // namespace engine

namespace brindlow {

class CADFile;
class ErrorPanelViewModel;
class Experience;
class HideShowManager;
class ModelActions;
class ModelStage;
class MultiUserManagementPanel;
class NetworkClientMain;
class SelectModelViewModel;
enum class ExperienceType : int;

// Runs the scene "MultiUser": waits for the connection and this user's role, follows changes of that role with the
// menu and the tools, loads the shared model, and leads back to the lobby.
class MultiUserManager : public engine::Component, public ISessionControl {
  RECORD(MultiUserManager);

 public:
  using Requires = engine::Companions<engine::SoundSource, SessionLoading, SessionExit>;
  static inline engine::Ref<MultiUserManager> Instance;

  // Start and role (MultiUserManager.cpp) ---------------------------------------------------------------
  bool IsInitialising() const { return isInitialising_; }  // until the role is known; for good after a failure
  bool IsPresenter() const { return isPresenter_; }
  void ShowMultiUserHostMenu();
  void ShowMultiUserClientMenu();
  void ShowMenuOfRole(const char* reason);  // which is for the log
  void SetChannelsActive(bool areActive);
  void ShowErrorPanelMessage(const std::string& title, const std::string& message, bool canSaveSession,
                             std::function<void()> onClose);
  void RequestState() override;
  void RepeatLoad() override;

  bool IsTransmittingPointer() const { return isTransmittingPointer_; }
  void TransmitClientPointer(bool isShown) override;
  engine::Event<bool> TransmittingPointerAction;
  const std::shared_ptr<engine::Template>& GetPointerPin() const { return pointerPin_; }
  const std::shared_ptr<engine::Material>& GetPointerPinMaterial() const { return pointerPinMaterial_; }
  HideShowManager* GetComponentManager() const;

  // The presenter's choice of a model (MultiUserManagerModel.cpp) ----------------------------------------------------
  void ShowModelSelection();  // anybody but the presenter leaves the session instead, as all do without a connection
  // Has everybody load it. No experience: the model with its animations and PMI.
  void LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);
  void LoadStoredLayout();  // the same with the newest version of the layout that can't be had as the others had it
  void StartAuthoring();    // has everybody load the present model again, as a new layout

  // Loading what the server announces, see SessionLoading -------------------------------------------------
  void LoadModel(engine::Guid id, std::vector<engine::Guid> additiveExperiences);
  void LoadExperience(ExperienceType expType, engine::Guid expId, bool useLayoutHeightOffset);
  bool IsLoading() const;
  static bool IsLayoutType(ExperienceType type);

  // Saving and leaving, see SessionExit ---------------------------------------------------------------------
  void ExitSession() override;
  bool IsTakingOver() const override;
  bool IsLastPresenterHere() const override;
  bool IsLeaving() const;
  void ForceSaveSession() override;
  engine::Task<> AutoSaveCurrentSession() override;
  engine::Task<std::string> SaveSession() override;

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void BindBrowser();
  engine::Routine MonitorStart();
  engine::Task<> ShowConnecting();
  void FailSession(const std::string& title, const std::string& message);
  void ClientDisconnected();
  void PresenterStateChanged(bool isPresenter);
  void BecomePresenter();
  void BecomeFollower();
  engine::Routine ShowMenuWhenReady();
  std::function<void()> ExitAction();
  void FollowPresentersParts();

  engine::Routine AutoLoadOrSelect();
  engine::Routine RequestStoredLayout();
  engine::Routine LoadInPlaceOfShared(engine::Guid modelId, engine::Guid experienceId, std::function<void()> load);
  engine::Task<> RequestFileLoad(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience,
                                 engine::Guid modelId);
  void StopAll();

  engine::Ref<NetworkClientMain> client_;
  engine::Ref<ModelStage> stage_;
  engine::Ref<ModelActions> actions_;
  engine::Ref<MultiUserManagementPanel> multiUserManagementPanel_;
  std::shared_ptr<engine::SoundClip> presenterClip_, presenterChangedClip_;  // for gaining and losing the role
  std::shared_ptr<engine::Template> pointerPin_;
  std::shared_ptr<engine::Material> pointerPinMaterial_;

  engine::Ref<SelectModelViewModel> selectModelVM_;
  engine::Ref<IProgressIndicator> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  engine::RoutineHandle start_, request_;
  engine::Ref<SessionLoading> loading_;
  engine::Ref<SessionExit> exit_;
  bool isInitialising_ = true;
  bool firstPresenterChange_ = true;  // no presenter state has arrived yet
  bool isPresenter_ = false;
  bool isOwnChoice_ = false;  // this presenter has chosen what is shared
  bool isTransmittingPointer_ = false;
};

}  // namespace brindlow
