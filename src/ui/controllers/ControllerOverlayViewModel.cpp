/*
 * Shows one overlay set out of a list and fades its regions between an enabled and a greyed-out
 * colour. SetOverlayDataSet picks the set and resets the regions; the state setters then go
 * through SetState, which starts a fade routine for the region, and Fade paints it frame by frame.
 * The set is kept as an index into overlayData_, with -1 for none. A running fade reads the active
 * set in each step, so fades have to be stopped in the same call that clears it.
 */
#include "ui/controllers/ControllerOverlayViewModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/ui/UiImage.h"
#include "input/controllers/ControllerTransformRig.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "ui/menu/OverlayMenuManager.h"

using namespace engine;

namespace brindlow {

FIELDS(OverlayData, FIELD(overlayName), FIELD(split), FIELD(upperFull), FIELD(lower), FIELD(grip), FIELD(gripOn))
COMPONENT(ControllerOverlayViewModel, FIELD(controllerType_), FIELD(fullRenderer_).Required(),
          FIELD(upperRenderer_).Required(), FIELD(lowerRenderer_).Required(), FIELD(leftGripRenderer_).Required(),
          FIELD(rightGripRenderer_).Required(), FIELD(divider_), FIELD(enabledColour_), FIELD(disabledColour_),
          FIELD(changeSpeed_), FIELD(overlayData_))

namespace {

// A null icon switches the image's object off, which is how ShowSet hides the half or whole pad
// that a set does not use.
void ShowIcon(UiImage& image, const std::shared_ptr<Sprite>& icon) {
  image.SetSprite(icon);
  image.Owner().SetActive(icon != nullptr);
}

}  // namespace

void ControllerOverlayViewModel::OnWake() {
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &ControllerOverlayViewModel::OnOverlayMenuActiveStateChanged);
  // No set is active at first, so the overlay hides itself here until SetOverlayDataSet picks one.
  SetVisible(ActiveSet() != nullptr);
}

// The thumbstick's place differs from model to model.
void ControllerOverlayViewModel::OnBeforeRender() {
  const KelvaneControllerHandler* controller = Controller();
  const ControllerTransformRig* rig = controller ? controller->ControllerTransformRig() : nullptr;
  if (rig && rig->DirectionalInputPosition()) Owner().SetPosition(rig->DirectionalInputPosition()->Position());
}

KelvaneControllerHandler* ControllerOverlayViewModel::Controller() const {
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  if (!controllers) return nullptr;
  return controllerType_ == ControllerType::Pointer ? controllers->RightController() : controllers->LeftController();
}

bool ControllerOverlayViewModel::ControllerModelEnabled() const {
  return Controller() && Controller()->ControllerEnabled();
}

const std::string& ControllerOverlayViewModel::ActiveOverlay() const {
  // Static, because the method returns a reference and needs a string that outlives the call when
  // no set is active.
  static const std::string none;
  return ActiveSet() ? ActiveSet()->overlayName : none;
}

void ControllerOverlayViewModel::SetOverlayDataSet(const std::string& overlayName, bool isActive, bool forceSwap) {
  // Another set holds the overlay. A release under a different name ends here too, without a
  // warning, so a tool cannot take away a set that it does not hold.
  if (ActiveSet() && ActiveOverlay() != overlayName && !forceSwap) {
    if (isActive) Log::Warning("Ignoring overlay change (active={}, ignored={})", ActiveOverlay(), overlayName);
    return;
  }
  const auto found = std::ranges::find(overlayData_, overlayName, &OverlayData::overlayName);
  // A release and an unknown name both give -1. With sets A and B, asking for B gives 1.
  const int index = isActive && found != overlayData_.end() ? static_cast<int>(found - overlayData_.begin()) : -1;
  // Asking for the active set again, as some tools do in every frame, must not grey out the pad.
  const bool staysLit = std::exchange(activeSet_, index) == index && touchpad_.isEnabled;
  // Must come before the repainting below: a fade left running would paint over the new colours,
  // and would find no set to read after a release.
  StopFades();
  upper_.isEnabled = lower_.isEnabled = touchpad_.isEnabled = grip_.isEnabled = false;
  if (!ActiveSet()) return SetVisible(false);
  ShowSet(*ActiveSet());
  // ShowSet has just greyed the pad. It was enabled before, so `to` still holds the enabled
  // colour.
  if (staysLit) Paint(Region::Touchpad, touchpad_.to);
  // With the controller model off, the visibility stays as it was, and SetOverlayVisibilityState
  // can show the set later.
  if (ControllerModelEnabled()) SetVisible(true);
}

void ControllerOverlayViewModel::ShowSet(const OverlayData& set) {
  // upperFull has two uses: in a split set it is the icon of the upper half, beside `lower`, and
  // otherwise it fills the whole pad and both halves are off.
  const bool isSplit = set.split == TouchpadSplit::Horizontal;
  ShowIcon(*fullRenderer_, isSplit ? nullptr : set.upperFull);
  ShowIcon(*upperRenderer_, isSplit ? set.upperFull : nullptr);
  ShowIcon(*lowerRenderer_, isSplit ? set.lower : nullptr);
  if (divider_) divider_->SetActive(isSplit);
  leftGripRenderer_->SetSprite(set.grip);
  rightGripRenderer_->SetSprite(set.grip);
  SetGripShown(set.gripOn != GripOn::Never);
  Paint(Region::Upper, disabledColour_);
  Paint(Region::Lower, disabledColour_);
  // A grip that follows a half starts greyed out like that half, and Fade colours it from then on.
  Paint(Region::Grip, set.gripOn == GripOn::Always ? enabledColour_ : disabledColour_);
}

// Each grip icon's parent is its background plate.
void ControllerOverlayViewModel::SetGripShown(bool isShown) {
  // Needs an active set, which both callers have made sure of. A set without a grip icon keeps the
  // plates hidden whatever isShown says.
  for (UiImage* icon : {leftGripRenderer_.Get(), rightGripRenderer_.Get()})
    icon->Owner().Parent()->SetActive(isShown && ActiveSet()->grip);
}

void ControllerOverlayViewModel::SetUpperState(bool isEnabled) {
  SetState(Region::Upper, isEnabled);
}

void ControllerOverlayViewModel::SetLowerState(bool isEnabled) {
  // A set without a lower icon ignores the call, so IsLowerEnabled stays false for it.
  if (ActiveSet() && ActiveSet()->lower) SetState(Region::Lower, isEnabled);
}

void ControllerOverlayViewModel::SetTouchpadState(bool isEnabled) {
  SetState(Region::Touchpad, isEnabled);
}

void ControllerOverlayViewModel::SetGripState(bool isEnabled) {
  // Enabling shows the grip even in a set whose gripOn is Never. Disabling hides that one again at
  // once, without waiting for its fade.
  if (SetState(Region::Grip, isEnabled)) SetGripShown(isEnabled || ActiveSet()->gripOn != GripOn::Never);
}

// Returns whether the state has changed.
bool ControllerOverlayViewModel::SetState(Region region, bool isEnabled) {
  Channel& channel = ChannelOf(region);
  // Callers may repeat the same state in every frame: only a change gets past this line, so a fade
  // is not started over.
  if (!ActiveSet() || channel.isEnabled == isEnabled) return false;
  channel.isEnabled = isEnabled;
  channel.from = ColourOf(region);
  channel.to = isEnabled ? enabledColour_ : disabledColour_;
  // A running routine reads the channel anew in each step, so it takes up the new colours without
  // a restart, and no channel has two routines.
  if (channel.fade.IsRunning()) {
    channel.progress = 1 - channel.progress;
  } else {
    channel.progress = 0;
    channel.fade = engine::StartRoutine(Fade(region));  // also while it is hidden, to be right when it shows again
  }
  return true;
}

Routine ControllerOverlayViewModel::Fade(Region region) {
  Channel& channel = ChannelOf(region);
  while (true) {
    // With the default speed of 2, a frame of 0.1 s adds 0.2, and a whole fade takes half a
    // second.
    channel.progress += Clock::Step() * changeSpeed_;
    const Color colour = Lerp(channel.from, channel.to, channel.progress);
    Paint(region, colour);
    const GripOn gripOn = ActiveSet()->gripOn;
    // The grip is painted along with its half and not through grip_, whose isEnabled therefore
    // says nothing about a grip that follows.
    if ((region == Region::Upper && gripOn == GripOn::WithUpper) ||
        (region == Region::Lower && gripOn == GripOn::WithLower))
      Paint(Region::Grip, colour);
    // Checked after painting, so that the last step is shown as well.
    if (channel.progress >= 1) co_return;
    co_await NextFrame();
  }
}

ControllerOverlayViewModel::Channel& ControllerOverlayViewModel::ChannelOf(Region region) {
  if (region == Region::Upper) return upper_;
  if (region == Region::Lower) return lower_;
  return region == Region::Touchpad ? touchpad_ : grip_;
}

// One image answers for each pair, since Paint gives both the same colour; the touchpad is thus
// read from the upper image.
Color ControllerOverlayViewModel::ColourOf(Region region) const {
  if (region == Region::Lower) return lowerRenderer_->Color();
  return region == Region::Grip ? leftGripRenderer_->Color() : upperRenderer_->Color();
}

// The upper half and the whole pad share their colour.
void ControllerOverlayViewModel::Paint(Region region, const Color& colour) {
  if (region == Region::Lower) return lowerRenderer_->SetColor(colour);
  (region == Region::Grip ? leftGripRenderer_ : upperRenderer_)->SetColor(colour);
  (region == Region::Grip ? rightGripRenderer_ : fullRenderer_)->SetColor(colour);
}

void ControllerOverlayViewModel::StopFades() {
  for (Channel* channel : {&upper_, &lower_, &touchpad_, &grip_}) channel->fade.Stop();
}

void ControllerOverlayViewModel::Disable() {
  SetEnabled(false);
  StopFades();
  upper_.isEnabled = lower_.isEnabled = touchpad_.isEnabled = grip_.isEnabled = false;  // so that they fade in again
  // The touchpad is not in the list because painting the upper region colours the whole pad too.
  // The set stays active, but Enable repaints nothing: the state setters have to be called again.
  for (Region region : {Region::Upper, Region::Lower, Region::Grip}) Paint(region, disabledColour_);
}

void ControllerOverlayViewModel::SetOverlayVisibilityState(bool isVisible) {
  SetVisible(isVisible && ActiveSet());
}

void ControllerOverlayViewModel::SetVisible(bool isVisible) {
  // The wish is stored apart from the two reasons to hide, so that it survives them. If a set is
  // wanted while the menu is open, the object is off; when the menu closes, the handler passes
  // isWanted_ back in and the object comes on, unless it is concealed.
  isWanted_ = isVisible;
  Owner().SetActive(isWanted_ && !isOverlayMenuOpen_ && !isConcealed_);
}

void ControllerOverlayViewModel::SetConcealed(bool isConcealed) {
  isConcealed_ = isConcealed;
  SetVisible(isWanted_);
}

void ControllerOverlayViewModel::OnOverlayMenuActiveStateChanged(bool isOpen) {
  isOverlayMenuOpen_ = isOpen;
  SetVisible(isWanted_);
}

}  // namespace brindlow
