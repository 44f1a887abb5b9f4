#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class InteractionMenuSelectable;
class InteractionMenuToggle;
class QuickSelectableHandler;
class ShowOnHoverBehaviour;

// The texts of a menu cell in a design review. An empty one changes nothing.
struct UIReplacementStruct {
  RECORD(UIReplacementStruct);
  engine::Ref<brindlow::InteractionMenuSelectable> InteractionMenuSelectable;
  std::string TooltipName, TooltipDescription, SelectableName;
};

// Labels the layout's menu for a design review or a factory layout, and sets up the manipulation box for it.
class InteractionMenuDesignReviewManager : public engine::Component {
  RECORD(InteractionMenuDesignReviewManager);

 protected:
  void OnStart() override;

 private:
  void SetUpDesignReview();
  void SetUpFactoryLayout();
  engine::Routine ShowBoxWhenLoaded();

  engine::Ref<QuickSelectableHandler> menuRowLayoutManageQuickSelectable_;
  std::vector<UIReplacementStruct> replacementStructs_;
  engine::Ref<engine::UiText> checklistTitle_;
  engine::Ref<InteractionMenuToggle> manipulationBoxToggle_;
  engine::Ref<ShowOnHoverBehaviour> manipulationBoxHoverBehaviour_;
};

}  // namespace brindlow
