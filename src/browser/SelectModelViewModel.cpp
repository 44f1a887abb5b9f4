// A browser's life: waking, being shown and hidden, and its errors.
#include "browser/SelectModelViewModel.h"

#include "browser/overlays/LayoutSelectOutput.h"
#include "browser/overlays/SelectedModelOverlay.h"
#include "browser/SortButtonGroup.h"
#include "browser/tiles/ListingTile.h"
#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiText.h"
#include "input/player/FadeView.h"
#include "input/player/VQPlayerManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ProgressDisplays.h"
#include "web/IsPlatformEnabled.h"
#include "web/WebClientManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {

// A reference without Required() may be missing from a browser's scene, so test it before use.
COMPONENT(SelectModelViewModel, FIELD(selectModelMenuType_), FIELD(modelContainer_).Required(),
          FIELD(experienceContainer_), FIELD(selectedModelOverlay_), FIELD(layoutOutputSelectOverlay_),
          FIELD(displayModeList_), FIELD(sortButtons_).Required(), FIELD(backButton_), FIELD(pageUp_).Required(),
          FIELD(pageDown_).Required(), FIELD(refreshButton_).Required(), FIELD(cachedOnlyToggle_).Required(),
          FIELD(projectsToggle_).Required(), FIELD(commonToggle_), FIELD(filterToggle_).Required(),
          FIELD(componentToggle_), FIELD(layoutHeightOffsetToggle_), FIELD(cintooToggle_),
          FIELD(filterTextInputField_).Required(), FIELD(statusText_), FIELD(projectText_).Required(),
          FIELD(fullProjectText_).Required(), FIELD(pageText_).Required(), FIELD(projectPanel_).Required(),
          FIELD(emptyMessage_).Required(), FIELD(pagedListingProgressIndicator_).Required(), METHOD(Exit),
          METHOD(Close), METHOD(ChangeModelDisplayState), METHOD(LibrariesToggle), METHOD(LoadedToggle),
          METHOD(RecentToggle), METHOD(ScansToggle), METHOD(OtherToggle), METHOD(ManikinsToggle), METHOD(CintooToggle),
          METHOD(ProjectsToggle), METHOD(ComponentsToggle), METHOD(OnFilterToggleChanged), METHOD(ClearFilterText),
          METHOD(OnSortChanged), METHOD(PageNext), METHOD(PageBack), METHOD(LeaveFolder), METHOD(RefreshModelData))

namespace {

// Whoever had flown up would find the next model far below.
void ReturnUserToFloor() {
  constexpr float kAbout = 0.01f, kFadeInSeconds = 0.2f;
  VQPlayerManager* user = VQPlayerManager::Instance;
  if (!user) return;
  const float height = user->GetPosition(PlayerPositioningType::FeetPosition).y - VQPlayerManager::FLOOR_HEIGHT;
  // Feet within 0.01 of FLOOR_HEIGHT, above or below, count as standing on the floor, and the view
  // doesn't flash black for nothing.
  if (std::abs(height) < kAbout) return;
  // The view turns black at once, with a fade time of 0, so that the jump isn't seen. It clears
  // again over 0.2 seconds.
  FadeView({0, 0, 0, 1}, 0);
  user->ReturnToFloor();
  FadeView({0, 0, 0, 0}, kFadeInSeconds);
}

}  // namespace

void SelectModelViewModel::OnWake() {
  dataViewMode_ = selectModelMenuType_ == MenuType::Layout ? EDataViewMode::Libraries : EDataViewMode::CADFiles;
  modelButtonVMs_ = CollectTiles(modelContainer_);
  experienceButtonVMs_ = CollectTiles(experienceContainer_);
  if (selectedModelOverlay_) selectedModelOverlay_->Initialise(this);
  if (layoutOutputSelectOverlay_) layoutOutputSelectOverlay_->Initialise(this);
  ListingManager::Instance().CachedFilesChanged.Add(this, &SelectModelViewModel::OnCachedFilesChanged);
}

// Takes only direct children, and links each tile to this browser. A missing container gives an
// empty list, so the callers needn't test for it.
SelectModelViewModel::Tiles SelectModelViewModel::CollectTiles(const engine::SceneObject* container) {
  Tiles tiles;
  if (!container) return tiles;
  for (ListingTile* tile : SceneObjectExtensions::GetComponentsInDirectChildren<ListingTile>(container)) {
    tile->SetLinkedSelectModelViewModel(this);
    tiles.emplace_back(tile);
  }
  return tiles;
}

void SelectModelViewModel::OnStart() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (KeyboardViewModel* keyboard = hub.KeyboardVM())
    keyboard->KeyboardClosed.Add(this, &SelectModelViewModel::OnKeyboardClosed);
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->MenuModeChanged.Add(this, &SelectModelViewModel::OnMenuModeChanged);
  WebClientManager::SignInChanged.Add(this, &SelectModelViewModel::ShowSignInState);
  // Started through the engine and not as this component's own routine, so that it doesn't depend
  // on the browser staying enabled.
  if (hub.IsInPanoramicKioskMode() && currentViewType_ != ModelsViewType::Panoramic)
    engine::StartRoutine(LaunchPanoramaInKioskMode());
}

void SelectModelViewModel::OnEnable() {
  // Going back needs both an action from SetCloseAction and a base model that is already loaded.
  if (backButton_) backButton_->Owner().SetActive(closeAction_ && ApplicationManager::Instance().CurrentBaseCADFile());
  // Without the platform the main browser hides the button, while the others keep it on show but
  // disabled.
  refreshButton_->Owner().SetActive(IsPlatformEnabled() || selectModelMenuType_ != MenuType::Main);
  refreshButton_->SetInteractable(IsPlatformEnabled());
  // The view may have stopped being offered while the browser was hidden, for example Guides once
  // a session has begun. This comes before the stored choices are applied, and
  // SetListingManagerState lists again with the final ones.
  if (!DisplayModeList::IsOffered(currentViewType_)) ChangeModelDisplayState(ModelsViewType::Models);
  ApplyStoredChoices();
  // Must follow ApplyStoredChoices, since it switches the cached-only toggle off again in views
  // that can't show it, and must precede the listing, which reads the toggles.
  ShowControlsOfView();
  SetListingManagerState();
}

// The toggles are set quietly because their handlers would relist, and a layout's would store the
// value again, before the other controls are ready.
void SelectModelViewModel::ApplyStoredChoices() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (selectModelMenuType_ == MenuType::Layout) {
    if (componentToggle_) componentToggle_->SetOnQuietly(hub.IsLayoutsLoadAsComponentOnByDefault());
    projectsToggle_->SetOnQuietly(hub.IsLayoutsGroupByProjectOnByDefault());
  } else {
    cachedOnlyToggle_->SetOnQuietly(hub.IsShowingCachedFilesOnly());
    projectsToggle_->SetOnQuietly(hub.IsGroupedByProject());
  }
  ShowSignInState();
}

void SelectModelViewModel::ShowSignInState() {
  UpdateWebStatus();
  if (!commonToggle_) return;
  // Without a sign-in the toggle is on and hidden. OnDisable skips a hidden toggle, so this forced
  // value doesn't overwrite the stored choice, which returns at the next sign-in.
  commonToggle_->SetOnQuietly(!IsSignedIn() || ApplicationManager::Instance().IsShowingCommonFiles());
  commonToggle_->Owner().SetActive(IsSignedIn());
}

void SelectModelViewModel::OnDisable() {
  CancelPageRequest();
  if (selectedModelOverlay_) selectedModelOverlay_->Hide();
  // A layout's browser stores its choices in ProjectsToggle and ComponentsToggle, as soon as they
  // are made.
  if (selectModelMenuType_ != MenuType::Main) return;
  // A hidden toggle is not the user's choice.
  ApplicationManager& hub = ApplicationManager::Instance();
  // Needs no test for visibility, because ShowControlsOfView never hides this toggle in the main
  // browser.
  hub.SetIsGroupedByProject(projectsToggle_->IsOn());
  if (commonToggle_ && commonToggle_->Owner().IsActive()) hub.SetIsShowingCommonFiles(commonToggle_->IsOn());
  if (cachedOnlyToggle_->Owner().IsActive()) hub.SetIsShowingCachedFilesOnly(cachedOnlyToggle_->IsOn());
}

void SelectModelViewModel::Show() {
  if (selectModelMenuType_ == MenuType::Main) {
    ReturnUserToFloor();
    if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
      menu->SetInteractionMenuMode(InteractionMenuMode::SelectModel);
  }
  SceneObjectExtensions::EnsureActive(&Owner());
  // If the browser was active already, OnEnable doesn't run, so the status and the listing are
  // brought up to date here too.
  UpdateWebStatus();
  SetListingManagerState();
}

void SelectModelViewModel::Exit() {
  const bool wasSingleUserView = IsSingleUserView(currentViewType_);
  Owner().SetActive(false);  // the filter field closes its keyboard
  // Guides and panoramas aren't kept for the next opening, but Experiences is.
  if (wasSingleUserView) ChangeModelDisplayState(ModelsViewType::Models);
  ExitScene();
}

void SelectModelViewModel::Close() {
  const std::function<void()> action = closeAction_;  // a copy: the action may replace itself
  if (action) action();
}

void SelectModelViewModel::SetListingManagerState() {
  ListingManager& listings = ListingManager::Instance();
  listings.FollowFileCache();
  // FilterOptions reads filterString_, so the text has to be taken over before the options are
  // built.
  filterString_ = filterTextInputField_->Text();
  // If neither the mode call nor the refresh flag reports a change, the page number stays, and
  // hiding and showing the browser keeps the user's place.
  if (listings.ChangeDisplayMode(selectModelMenuType_, dataViewMode_, FilterOptions()) || listings.RefreshRequired())
    pager_.SetPage(0);
  // The listing is shared between browsers. From here on its results and errors come to this one,
  // until another browser sets its own actions.
  listings.RefreshCompleteAction.Set(this, [this] { Relist(); });
  listings.OnRefreshErrorAction.Set(this, std::bind_front(&SelectModelViewModel::RefreshDataError, this));
  Relist();
}

void SelectModelViewModel::OnMenuModeChanged(InteractionMenuMode mode) {
  if (mode == InteractionMenuMode::NoInteraction) ListingManager::Instance().ResetListingManagerState();
}

void SelectModelViewModel::UpdateWebStatus() {
  if (!statusText_) return;
  statusText_->SetText(IsSignedIn() ? "SIGNED IN" : IsPlatformEnabled() ? "CONNECTED" : "OFF-LINE");
  statusText_->SetTone(IsPlatformEnabled() ? engine::Tone::Good : engine::Tone::Warning);
}

void SelectModelViewModel::ShowError(const std::string& title, const std::string& message) {
  if (IErrorDisplay* display = ApplicationManager::Instance().ErrorDisplay()) display->ShowError(title, message);
}

void SelectModelViewModel::RefreshDataError(const std::string& title, const std::string& message) {
  Relist();  // what was fetched before
  ShowError(title, message);
}

void SelectModelViewModel::SetCintooAddComponentToggleVisibilityState(bool isActive) {
  // The caller's wish alone isn't enough: the preference must allow Cintoo as well.
  if (cintooToggle_) cintooToggle_->Owner().SetActive(isActive && PreferenceManager::Instance().CintooSupportEnabled());
}

CircularProgressDisplay& SelectModelViewModel::PagedModeProgressIndicator() const {
  return *pagedListingProgressIndicator_;
}

}  // namespace brindlow
