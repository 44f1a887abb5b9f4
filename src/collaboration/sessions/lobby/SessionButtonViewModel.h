#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ButtonBehaviour;

// A row of the lobby's running or saved sessions.
class SessionButtonViewModel : public engine::Component {
  RECORD(SessionButtonViewModel);

 public:
  engine::Callback<SessionData> OnSelected;

  ButtonBehaviour* Button() const;
  void Show(const SessionData& session);
  void Hide();  // the row keeps its place, empty
  void Selected() { OnSelected(sessionData_); }

 private:
  void Fill(const std::string& name, const std::string& creator);

  engine::Ref<engine::UiText> sessionName_, createdBy_;
  SessionData sessionData_;
};

}  // namespace brindlow
