#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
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

// Runs the scene "MultiUser": waits for the connection and this user's role, follows changes of that role with the
// menu and the tools, and leads back to the lobby. Closing any error leaves the session, unless it was shown with
// another close action.
class MultiUserManager : public engine::Component, public ISessionControl {
  RECORD(MultiUserManager);

 public:
  using Requires = engine::Companions<engine::SoundSource>;
  static inline engine::Ref<MultiUserManager> Instance;

  // Start and role (MultiUserManager.cpp) ---------------------------------------------------------------
  bool IsInitialising() const { return isInitialising_; }  // until the role is known; for good after a failure
  bool IsPresenter() const { return isPresenter_; }
  void ShowMultiUserHostMenu();
  void ShowMultiUserClientMenu();
  void ShowErrorPanelMessage(const std::string& title, const std::string& message, bool canSaveSession,
                             std::function<void()> onClose);
  void RequestState() override;

  bool IsTransmittingPointer() const { return isTransmittingPointer_; }
  void TransmitClientPointer(bool isShown) override;
  engine::Event<bool> TransmittingPointerAction;
  const std::shared_ptr<engine::Template>& GetPointerPin() const { return pointerPin_; }
  const std::shared_ptr<engine::Material>& GetPointerPinMaterial() const { return pointerPinMaterial_; }
  HideShowManager* GetComponentManager() const;

  // The model (SessionModel.cpp) --------------------------------------------------------------------------
  bool IsLoading() const;
  void ShowModelSelection();  // anybody but the presenter leaves the session instead
  void LoadModel(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);

  // Saving and leaving (SessionExit.cpp) --------------------------------------------------------------------
  void ExitSession() override;
  void ForceSaveSession() override { forceSaveSession_ = true; }
  engine::Task<> AutoSaveCurrentSession() override;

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
  void SetChannelsActive(bool areActive);
  engine::Routine ShowMenuWhenReady();
  std::function<void()> ExitAction();

  engine::Routine AutoLoadOrSelect();

  engine::Routine ExitWhenDisconnected();
  engine::Task<> SaveSession();
  engine::Task<> AutoSaveSession();
  engine::Task<> AwaitShutdown();
  bool IsErrorShowing() const;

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
  engine::RoutineHandle start_, firstModel_;
  bool isInitialising_ = true;
  bool firstPresenterChange_ = true;  // no presenter state has arrived yet
  bool isPresenter_ = false;
  bool isExiting_ = false;
  bool canSaveSession_ = true;     // leaving may offer to save
  bool forceSaveSession_ = false;  // and does so although the platform has the session already
  bool isLayoutExperience_ = false;
  bool isTransmittingPointer_ = false;
};

}  // namespace brindlow
