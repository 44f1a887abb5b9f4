#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"

namespace brindlow {

class ErrorPanelViewModel;
class IProgressIndicator;
class ModelStage;
class NetworkClientMain;

// Saves a session on the web platform, and leads from it back to the lobby.
class SessionExit : public engine::Component {
 public:
  engine::Event<> Leaving;  // what is under way for the session ends

  void Initialise(NetworkClientMain& client, ModelStage& stage);
  void Leave();  // once, and after the question about unsaved work
  bool IsLeaving() const { return isLeaving_; }

  bool CanSave() const { return canSave_; }  // leaving may offer to save
  void SetCanSave(bool canSave) { canSave_ = canSave; }
  void ForceSave() { mustSave_ = true; }  // and does so although the platform has the session already
  engine::Task<> AutoSave();              // without a question, the layout first if that is to be saved too

 private:
  void LeaveNow();
  engine::Routine ExitWhenDisconnected();
  engine::Task<> OfferToSave();
  engine::Task<> AutoSaveSession();
  engine::Task<> AwaitShutdown();

  engine::Ref<NetworkClientMain> client_;
  engine::Ref<ModelStage> stage_;
  engine::Ref<IProgressIndicator> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  bool isLeaving_ = false;
  bool canSave_ = true;
  bool mustSave_ = false;
};

}  // namespace brindlow
