#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/lists/Pager.h"
#include "web/records/PlatformRecords.h"

namespace brindlow {

class ButtonBehaviour;
class SessionButtonViewModel;

// Running or saved sessions, page by page. A page is as long as there are rows below this object.
class SessionList : public engine::Component {
  RECORD(SessionList);

 public:
  engine::Event<SessionData> Selected;

  void ShowLoading();
  void Show(std::vector<SessionData> sessions);  // from the first page
  void PageBack();
  void PageNext();

 protected:
  void OnWake() override;

 private:
  void ShowPage();

  engine::Ref<ButtonBehaviour> pageBack_, pageNext_;
  engine::Ref<engine::SceneObject> loadingText_;

  std::vector<engine::Ref<SessionButtonViewModel>> rows_;
  std::vector<SessionData> sessions_;
  Pager pager_;
};

}  // namespace brindlow
