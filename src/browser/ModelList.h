#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "ui/IModelSelection.h"

namespace brindlow {

// Lists the platform's models, for as long as there is no model browser.
class ModelList : public engine::Component, public IModelSelection {
  RECORD(ModelList);

 public:
  void Show() override;
  void SelectedModelLoaded(const std::shared_ptr<CADFile>&) override {}
  bool UseLayoutHeightOffset() const override { return false; }
  void RefreshModelData() override {}
  void RefreshView(bool) override {}
  void Exit() { ExitScene(); }

 protected:
  void OnEnable() override { StartRoutine(FillList()); }

 private:
  engine::Routine FillList();

  engine::Ref<engine::SceneObject> rows_;
  std::shared_ptr<engine::Template> row_;
};

}  // namespace brindlow
