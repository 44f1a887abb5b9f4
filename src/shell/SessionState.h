#pragma once

#include <array>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "shell/Property.h"

namespace brindlow {

enum class CommentsPermissions : int;

// Whether a collaborative session runs and what this user is in it, for features below the session's own code, which
// writes it. Main thread.
class SessionState {
 public:
  // Features whose state a late joiner replays, and for which others wait.
  enum class Replay { Layout, Undo, HideShow, SwapMaterial, SwapComponent, ProductStructure, Count };

  static SessionState& Instance();

  void Enter(std::string sessionName);  // not as its presenter yet
  void Leave();                         // forgets everything of the session
  bool IsInSession() const { return isInSession_; }
  const std::string& SessionName() const { return sessionName_; }

  bool IsPresenter() const { return isPresenter_; }
  bool IsFollower() const { return isInSession_ && !isPresenter_; }  // in a session that someone else presents
  void SetPresenter(bool isPresenter);
  // The presenter edits no more, but what has been begun still reaches the others: until the next SetPresenter.
  void FinishPresenting();
  bool IsSharing() const { return isSharing_; }
  engine::Event<bool> PresenterChanged;  // raised by each of the two, also with the same value
  engine::Event<CommentsPermissions> CommentsPermissionsChanged;

  bool IsReplaying(Replay feature) const { return replaying_[static_cast<size_t>(feature)]; }
  void SetReplaying(Replay feature, bool isReplaying) { replaying_[static_cast<size_t>(feature)] = isReplaying; }

  // The listener in a slot of ApplicationManager if this user IsSharing, else none:
  //   if (auto* listener = SessionState::Publish(hub.HideShowActionListener())) listener->ShowAll();
  template <class Listener>
  static Listener* Publish(const engine::Ref<Listener>& slot) {
    return Instance().IsSharing() ? slot.Get() : nullptr;
  }

  OBSERVED_PROPERTY(bool, IsLoading)  // the session is loading a model

 private:
  bool isInSession_ = false;
  bool isPresenter_ = false;
  bool isSharing_ = false;
  std::string sessionName_;
  std::array<bool, static_cast<size_t>(Replay::Count)> replaying_{};
};

}  // namespace brindlow
