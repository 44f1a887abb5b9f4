#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/Layout.h"

namespace brindlow {

// Keeps a grid at two columns that fill its container.
// In no scene yet.
class GridLayoutFitFixer : public engine::Component {
  RECORD(GridLayoutFitFixer);

 public:
  using Requires = engine::Companions<engine::GridLayout>;
  void UpdateModelButtonGridLayout();

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  engine::Routine UpdateLater();
  engine::Ref<engine::GridLayout> gridLayout_;
  engine::Ref<engine::RectTransform> modelButtonContainer_;
  int activeChildCount_ = 0;
};

}  // namespace brindlow
