/*
 * Forwards requests from the interaction menu to whatever carries them out: ApplicationManager for
 * views, scale, orientation, materials and hiding, GestureManager for gestures. On waking it gives
 * the hub the menu's panels first, then gives three menu rows their actions; from then on control
 * runs from a row's handler through a bound action into one of the short methods here. The class
 * keeps no state of its own and looks both managers up at each call.
 */
#include "viewer/menu/MenuManager.h"

#include "engine/data/Fields.h"
#include "input/gestures/GestureManager.h"
#include "shell/ApplicationManager.h"
#include "shell/UnsavedWork.h"
#include "ui/IModelSelection.h"
#include "ui/panels/SinglePanelManager.h"
#include "viewer/menu/MenuRowMiscellaneous.h"
#include "viewer/menu/MenuRowNavigation.h"
#include "viewer/menu/MenuRowViews.h"

namespace brindlow {

COMPONENT(MenuManager, METHOD(ModelInfo), METHOD(ResetScale), METHOD(ResetOrientation), METHOD(ShowModelSelection),
          METHOD(ShowMaterialChange), METHOD(CommentsChange), METHOD(GestureZoom), METHOD(GestureMove),
          METHOD(GestureFollow), METHOD(GestureRevolve), METHOD(GestureRotate), METHOD(GestureEnd),
          METHOD(GestureZoomToggle), METHOD(GestureRevolveToggle), METHOD(GestureRotateToggle),
          METHOD(GestureFollowToggle), METHOD(ViewFront), METHOD(ViewBack), METHOD(ViewLeft), METHOD(ViewRight),
          METHOD(ViewTop), METHOD(ViewBottom), METHOD(ComponentHide), METHOD(ComponentHideEnd), METHOD(ComponentShow),
          METHOD(ComponentShowAll))

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

GestureManager& Gestures() {
  return *GestureManager::Instance;
}

}  // namespace

void MenuManager::OnWake() {
  // InteractionMenuManager must have set its Instance before this component wakes, because it is
  // dereferenced here at once.
  const InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  Hub().SetModelSelectionMenu(menu.SelectModelPanel());
  Hub().SetProgressIndicator(menu.ProgressIndicatorInterface());
  Hub().SetErrorDisplay(menu.ErrorDisplayInterface());
  Hub().SetExperienceUIManager(menu.SinglePanelManager());
  InstallRowActions();
}

// Each row sets its Instance in its own Initialise, so the rows must be initialised before this
// runs. A row that is still absent is skipped and not tried again here; its handlers then find
// these actions empty.
void MenuManager::InstallRowActions() {
  // Binds a method to this object and leaves its other parameters open: ResetScale becomes a call
  // without arguments, while GestureZoomToggle still takes its bool, so true from the row arrives
  // as GestureZoomToggle(true). The method's type is deduced, so adding an overload of one of them
  // would stop this from compiling.
  const auto action = [this](auto operation) { return std::bind_front(operation, this); };
  // Designated initialisers must keep the order in which Actions declares its members, so
  // resetOrientation stays last.
  if (MenuRowNavigation* row = MenuRowNavigation::Instance)
    row->SetActions({.resetScale = action(&MenuManager::ResetScale),
                     .zoom = action(&MenuManager::GestureZoomToggle),
                     .revolve = action(&MenuManager::GestureRevolveToggle),
                     .rotate = action(&MenuManager::GestureRotateToggle),
                     .follow = action(&MenuManager::GestureFollowToggle),
                     .resetOrientation = action(&MenuManager::ResetOrientation)});
  if (MenuRowViews* row = MenuRowViews::Instance)
    row->SetActions({.front = action(&MenuManager::ViewFront),
                     .back = action(&MenuManager::ViewBack),
                     .left = action(&MenuManager::ViewLeft),
                     .right = action(&MenuManager::ViewRight),
                     .top = action(&MenuManager::ViewTop),
                     .bottom = action(&MenuManager::ViewBottom)});
  if (MenuRowMiscellaneous* row = MenuRowMiscellaneous::Instance)
    row->SetVisualisationActions({.info = action(&MenuManager::ModelInfo),
                                  .chooseModel = action(&MenuManager::ShowModelSelection),
                                  .swapMaterial = action(&MenuManager::ShowMaterialChange)});
}

void MenuManager::OnDestroy() {
  Hub().SetExperienceUIManager(nullptr);
}

void MenuManager::ModelInfo() {
  Hub().SetShowMetaDataVisibility(true);
}

void MenuManager::ResetScale() {
  Hub().ResetScale();
}

void MenuManager::ResetOrientation() {
  Hub().ResetOrientation();
}

void MenuManager::ShowModelSelection() {
  // The hub is called from the continuation, so the model browser opens only if UnsavedWork runs
  // it. The lambda captures nothing and doesn't depend on this component still existing.
  UnsavedWork::Instance().Leave([] { Hub().ShowModelSelection(); });
}

void MenuManager::ShowMaterialChange(bool isOn) {
  Hub().OnChangeSwapMaterialMode(isOn);
}

void MenuManager::CommentsChange(bool isOn) {
  Hub().OnChangeCommentsPartSelectMode(isOn);
}

// InstallRowActions gives the rows the Toggle variants further down, which pass on and off through
// one call; a start like this one is paired with GestureEnd.
void MenuManager::GestureZoom() {
  Gestures().StartZoomGesture(nullptr);
}

void MenuManager::GestureMove() {
  Gestures().StartMoveGesture(nullptr);
}

void MenuManager::GestureFollow() {
  Gestures().StartFollowGesture(nullptr);
}

void MenuManager::GestureRevolve() {
  Gestures().StartRotateYGesture();
}

void MenuManager::GestureRotate() {
  Gestures().StartRotateGesture();
}

void MenuManager::GestureEnd() {
  Gestures().EndGesture(false);
}

void MenuManager::GestureZoomToggle(bool isOn) {
  Gestures().ToggleZoomGesture(isOn, nullptr);
}

void MenuManager::GestureRevolveToggle(bool isOn) {
  Gestures().ToggleRevolveGesture(isOn, nullptr);
}

void MenuManager::GestureRotateToggle(bool isOn) {
  Gestures().ToggleRotateGesture(isOn, nullptr);
}

void MenuManager::GestureFollowToggle(bool isOn) {
  Gestures().ToggleFollowGesture(isOn, nullptr);
}

void MenuManager::ViewFront() {
  Hub().SetView(ViewDirection::Front);
}

void MenuManager::ViewBack() {
  Hub().SetView(ViewDirection::Back);
}

void MenuManager::ViewLeft() {
  Hub().SetView(ViewDirection::Left);
}

void MenuManager::ViewRight() {
  Hub().SetView(ViewDirection::Right);
}

void MenuManager::ViewTop() {
  Hub().SetView(ViewDirection::Top);
}

void MenuManager::ViewBottom() {
  Hub().SetView(ViewDirection::Bottom);
}

// Passes true, and ComponentHideEnd passes false, so a control that uses one needs the other to
// leave the mode.
void MenuManager::ComponentHide() {
  Hub().SetIsSelectToHide(true);
}

void MenuManager::ComponentHideEnd() {
  Hub().SetIsSelectToHide(false);
}

void MenuManager::ComponentShow() {
  Hub().ComponentShow();
}

void MenuManager::ComponentShowAll() {
  Hub().ComponentShowAll();
}

}  // namespace brindlow
