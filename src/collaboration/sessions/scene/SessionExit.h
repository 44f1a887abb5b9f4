#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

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

  void SetCanSave(bool canSave) { canSave_ = canSave; }  // leaving may offer to save, if the platform hasn't got it
  void ForceSave() { mustSave_ = true; }                 // leaving offers to save in any case
  engine::Task<> AutoSave();  // without a question, the layout first if that is to be saved too
  // The same without the layout. Gives an error text, empty on success. After a failure, every way out asks.
  engine::Task<std::string> Save();

 private:
  engine::Routine AskToLeave();
  void LeaveNow();
  engine::Routine Exit();
  engine::Task<> OfferToSave();
  engine::Task<> AutoSaveSession();
  engine::Task<> AwaitShutdown();
  void RegisterUnsavedWork();
  static engine::Routine SaveIfProgramEnds(engine::Ref<SessionExit> session);

  engine::Ref<NetworkClientMain> client_;
  engine::Ref<ModelStage> stage_;
  engine::Ref<IProgressIndicator> progressPanelVM_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  bool isLeaving_ = false;
  bool canSave_ = true;
  bool isStored_ = false;    // by this program, since the user came
  bool mustSave_ = false;    // a layout was saved since
  bool isSaveOwed_ = false;  // something was stored that is found only through the session, which could not be saved
};

}  // namespace brindlow
