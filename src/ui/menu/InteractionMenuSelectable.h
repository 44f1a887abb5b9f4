#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PointerEvent.h"
#include "ui/menu/ColorPalette.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuRow;

// A cell of a menu row: an icon, a label and a tooltip. The base of the menu's buttons and toggles.
class InteractionMenuSelectable : public engine::Component,
                                  public engine::IPointerEnterHandler,
                                  public engine::IPointerExitHandler,
                                  public engine::IPointerClickHandler {
  RECORD(InteractionMenuSelectable);

 public:
  using Requires = engine::Companions<engine::RectTransform, engine::CanvasGroup>;

  void Initialise();  // once: when it wakes or when a row lists it

  InteractionMenuRow* LinkedMenuRow() const;
  void SetLinkedRow(InteractionMenuRow* row);
  void RemoveSelectable();  // from its row, and destroys it
  // Added by code: the row leaves it alone when it shows or hides all its cells.
  bool IsExternallyManaged() const { return isExternallyManaged_; }
  void SetIsExternallyManaged(bool isManaged) { isExternallyManaged_ = isManaged; }
  bool IsQuickSelectable() const { return isQuickSelectable_; }  // using it makes it the row's quick action

  const std::shared_ptr<engine::Sprite>& SelectableSprite() const { return iconSprite_; }
  void SetIconSprite(std::shared_ptr<engine::Sprite> sprite);
  const std::string& SelectableName() const { return name_; }  // as the quick slot shows it
  engine::UiImage* SecondaryIconImage() const;
  engine::RectTransform* SelectableRect() const { return Owner().Get<engine::RectTransform>(); }

  void SetHasTooltip(bool hasTooltip) { hasTooltip_ = hasTooltip; }
  const std::string& TooltipName() const { return tooltipName_; }
  const std::string& TooltipDescription() const { return tooltipDescription_; }
  // An empty text leaves the present one.
  void SetTextElements(const std::string& tooltipName, const std::string& tooltipDescription = {},
                       const std::string& selectableName = {});

  bool IsInteractable() const { return Owner().Get<engine::CanvasGroup>()->IsInteractable(); }
  virtual void SetInteractable(bool isInteractable);
  void SetSelectableActiveState(bool isActive);  // a hidden cell stops being the quick action
  virtual void SetColors(const ColorPalette& palette);
  void SetRectSize(engine::Vec2 size);

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;

  // No caller yet.
  bool UseNegativeColorForSecondary() const { return useNegativeColorForSecondary_; }
  bool HasTooltip() const { return hasTooltip_; }

 protected:
  void OnWake() override { Initialise(); }
  virtual void OnInitialise() {}
  engine::UiText* NameText() const;

 private:
  bool isQuickSelectable_ = false;
  engine::Ref<engine::UiImage> selectableIconImage_, secondaryIconImage_, backgroundImage_;
  engine::Ref<engine::UiText> selectableNameText_;
  bool ignoreIconColorChanges_ = false;
  bool useNegativeColorForSecondary_ = false;
  bool hasTooltip_ = false;
  std::string tooltipName_, tooltipDescription_;
  std::shared_ptr<engine::Sprite> iconSprite_;
  std::string name_;
  engine::Ref<InteractionMenuRow> linkedRow_;
  bool isExternallyManaged_ = false;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
