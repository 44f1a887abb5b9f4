/*
 * Keeps track of what the author has highlighted, as an object and, where there is one, a CAD
 * node, and makes it readable to the other areas of the author menu. ShapeArea asks the static
 * Instance for the displayed object each time it needs it, and DeleteActionPanel calls
 * Refresh(true) after the author has confirmed a choice. The same class answers to guide steps
 * through IStepMonitor and to the handheld menu through IHandheldMenuPanel, so its state can be
 * driven from all these sides.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "engine/ui/Theme.h"
#include "guides/author/menu/IHandheldMenuPanel.h"
#include "guides/model/IStepMonitor.h"

namespace engine {
class InputField;
class Sprite;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class AuthorMenu;
class AuthorMenuTabbedPanelManager;
class CADNode;
class DeleteActionPanel;
class GhostArea;
class GroupsPanel;
class GuideAssembly;
class GuidesObject;
class GuidesTransformConstraintsPanel;
class HandheldMenuPanelButton;
class IAuthorPanelElement;
class IOutlinable;
class KeyboardViewModel;
class ShapeArea;
class SpriteSwapToggle;

// The panel of the author menu that shows and outlines the highlighted object, and tells its controls and tabs of it.
class AuthorMenuInfoPanel : public engine::Component, public IStepMonitor, public IHandheldMenuPanel {
  RECORD(AuthorMenuInfoPanel);

 public:
  // ShapeArea goes through this to find the displayed shape, so it must refer to a living panel
  // for as long as a shape area is in use.
  static inline engine::Ref<AuthorMenuInfoPanel> Instance;

  // A member of a group stands for its group, a ghost for its part. While another panel is open, this one stays hidden.
  void ShowInfoForGuidesObject(GuidesObject& guidesObject, bool forceRefresh);
  void ShowInfoForNode(GuideAssembly& assembly, engine::SceneObject& nodeTransform);
  void Refresh(bool forceClear);
  void SetNoObjectHighlightedPanelActive();
  void ObjectDeleted(GuidesObject& guidesObject);

  // May be null. ShapeArea casts the result to GuideShape and takes null to mean that no shape is
  // displayed.
  GuidesObject* CurrentlyDisplayedObject() const { return displayedObject_; }  // for a part not detached, its assembly
  CADNode* CurrentlyDisplayedNode() const { return displayedNode_; }
  GuideAssembly* CurrentlyDisplayedAssembly() const;

  void OnAssembledStateChange(bool isAssembled);
  void OnManipulationStateChange(GuidesObject* guidesObject, bool isOn);
  void RebuildLayout();

  // Outlines ------------------------------------------------------------------------------------------
  void OutlineObject(IOutlinable& outlinable, bool asGroup);
  void DisableOutlineOnObject(IOutlinable& outlinable);
  void ClearOutlineEffects();

  // Renaming ------------------------------------------------------------------------------------------
  void UpdateName(const std::string& newName);
  void OnNameTextClicked();
  void OnNameInputKeyboardClosed(KeyboardViewModel* keyboardVM);

  // Inside this class the getter's name hides the class of the same name, so the types here and in
  // the fields below need the brindlow:: prefix.
  brindlow::DeleteActionPanel* DeleteActionPanel() const { return deleteActionPanel_; }
  brindlow::GhostArea* GhostArea() const { return ghostArea_; }
  brindlow::ShapeArea* ShapeArea() const { return shapeArea_; }
  brindlow::GroupsPanel* GroupsPanel() const { return groupsPanel_; }
  // Only the tone is stored. The color is looked up in the theme on each call, so there is no copy
  // that must be kept in step with it.
  engine::Color ManipulationVisualsColor() const { return engine::Theme::Get().Color(manipulationTone_); }

  // Answers from the panel's own flag, not from the active state of its scene object, so the flag
  // must be kept right whenever the panel is shown or hidden.
  bool IsActive() const override { return isActive_; }
  brindlow::AuthorMenu* AuthorMenu() const override { return authorMenu_; }
  brindlow::HandheldMenuPanelButton* HandheldMenuPanelButton() const override { return menuButton_; }
  void SetPanelActiveState(bool active) override;

  // Loading a step needs no work here. The panel acts on the unloading alone.
  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid stepId) override;

  // No caller yet.
  void SetDeleteMenuActiveState(bool active);
  // Hands out the member itself, not a copy, so a loop over it must not cause outlines to be added
  // or removed.
  const std::vector<engine::Ref<IOutlinable>>& CurrentlyActiveOutlines() const { return activeOutlines_; }

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void EndTyping();
  void Display(GuidesObject& guidesObject, CADNode* cadNode);
  void NewObjectSelected(GuidesObject& guidesObject, CADNode* cadNode);
  void ShowAreas();
  void ShowState();
  void ShowThumbnail(std::shared_ptr<engine::Sprite> sprite);
  // Takes the Ref by value, so the routine has its own handle on the node and displayedNode_ can
  // move on to another one meanwhile.
  engine::Routine FetchNodeThumbnail(engine::Ref<CADNode> node);
  void OutlineDisplayed();
  void OnObjectChanged(GuidesObject& guidesObject);
  void OnStructureNodeSelected(CADNode& node);

  engine::Ref<AuthorMenuTabbedPanelManager> tabManager_;
  engine::Ref<brindlow::DeleteActionPanel> deleteActionPanel_;
  engine::Ref<GuidesTransformConstraintsPanel> constraintsPanel_;
  engine::Ref<brindlow::GhostArea> ghostArea_;
  engine::Ref<brindlow::ShapeArea> shapeArea_;
  engine::Ref<brindlow::GroupsPanel> groupsPanel_;
  engine::Ref<brindlow::AuthorMenu> authorMenu_;
  engine::Ref<brindlow::HandheldMenuPanelButton> menuButton_;
  engine::Ref<engine::SceneObject> noObjectArea_, objectArea_, manipulationVisuals_;
  engine::Ref<engine::InputField> nameField_;
  engine::Ref<engine::UiText> typeText_, assembledText_;
  engine::Ref<engine::UiImage> thumbnailImage_, manipulationImage_;
  std::shared_ptr<engine::Sprite> noThumbnailSprite_;
  engine::Ref<engine::Toggle> manipulationToggle_, assembledToggle_, hideSceneryToggle_, selectionToggle_;
  engine::Ref<SpriteSwapToggle> visibilityToggle_;
  engine::Tone manipulationTone_ = engine::Tone::Warning;

  std::vector<engine::Ref<IAuthorPanelElement>> elements_;
  // Read these two together: for a part that is not detached the object is its assembly, and only
  // the node tells which part is meant.
  engine::Ref<GuidesObject> displayedObject_;
  engine::Ref<CADNode> displayedNode_;
  std::vector<engine::Ref<IOutlinable>> activeOutlines_;
  engine::Ref<GuidesObject> manipulatedObject_;  // has no outline meanwhile
  bool isActive_ = false;
};

}  // namespace brindlow
