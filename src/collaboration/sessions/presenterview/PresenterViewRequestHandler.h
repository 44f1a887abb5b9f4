#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A row in the presenter's list: somebody asks to see the view. It goes when it is answered.
class PresenterViewRequestHandler : public engine::Component {
  RECORD(PresenterViewRequestHandler);

 public:
  using Action = std::function<void()>;

  void SetPresenterViewRequestHandler(std::string requesterName, Action reject, Action accept);
  void RejectRequest() { Answer(rejectAction_); }
  void AcceptRequest() { Answer(acceptAction_); }

 private:
  void Answer(Action action);

  engine::Ref<engine::UiText> requesterName_;
  Action rejectAction_, acceptAction_;
};

}  // namespace brindlow
