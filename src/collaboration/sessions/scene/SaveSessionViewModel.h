#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Asks whether the session that is being left shall be saved. Show it, then wait for HasAnswer.
class SaveSessionViewModel : public engine::Component {
  RECORD(SaveSessionViewModel);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void Show();
  bool HasAnswer() const { return hasAnswer_; }
  bool IsSaved() const { return isSaved_; }  // the answer was yes

  void SaveSession() { Answer(true); }
  void DontSaveSession() { Answer(false); }

 private:
  void Answer(bool isSaved);

  bool hasAnswer_ = false;
  bool isSaved_ = false;
};

}  // namespace brindlow
