/*
 * Turns what OpenXR reports about two controllers or bare hands into ControllerState. The
 * constructor makes one action for each Input and suggests bindings for the profiles whose
 * extensions are switched on; Attach then ties that action set to a session and makes the pose
 * spaces, and Detach drops them. Within a session Sync has to come before Read, since the state
 * calls answer with what the last sync saw. UpdateNames notes which profile each hand holds, from
 * which Read takes the kind of thumb input and Name the label.
 */
#include "engine/devices/openxr/Controllers.h"

#include "engine/core/Log.h"

namespace engine::openxr {

// How one kind of controller names its inputs, below /user/hand/left and right.
struct Controllers::Profile {
  const char* path;
  const char* name;       // what people and the controller models call it
  const char* extension;  // none: every run-time knows it
  // Lacks the poses and the vibration, which Suggest adds because their paths are the same for all
  // profiles.
  std::vector<Binding> bindings;
  ThumbInput thumbInput = ThumbInput::Stick;
  bool isBareHand = false;  // no haptics
};

// The table is built on the first call and lives until the program ends, so the pointers into it
// that held_ keeps stay good. An input that a profile leaves out gets no suggestion there; an
// action with nothing bound is inactive and reads as false or 0.
const std::vector<Controllers::Profile>& Controllers::Profiles() {
  // Each binding gives the input, then its path on the left and on the right controller.
  constexpr Binding kTrigger{Trigger, "input/trigger/value", "input/trigger/value"};
  constexpr Binding kSqueezeValue{Squeeze, "input/squeeze/value", "input/squeeze/value"};
  // A click under a float action: the run-time turns it into 0 or 1, so ReadNumber serves both
  // kinds of squeeze.
  constexpr Binding kSqueezeClick{Squeeze, "input/squeeze/click", "input/squeeze/click"};
  constexpr Binding kStick{Thumbstick, "input/thumbstick", "input/thumbstick"};
  constexpr Binding kStickClick{ThumbstickClick, "input/thumbstick/click", "input/thumbstick/click"};
  constexpr Binding kStickTouch{ThumbstickTouch, "input/thumbstick/touch", "input/thumbstick/touch"};
  constexpr Binding kMenuButton{Menu, "input/menu/click", "input/menu/click"};
  // The sides differ here: X and Y sit on the left controller, A and B on the right one.
  constexpr Binding kMenuOnYAndB{Menu, "input/y/click", "input/b/click"};
  constexpr Binding kRotateOnXAndA{Rotate, "input/x/click", "input/a/click"};
  static const std::vector<Profile> kProfiles = {
      {"/interaction_profiles/oculus/touch_controller",
       "Oculus Touch Controller OpenXR",
       nullptr,
       {kTrigger, kSqueezeValue, kStick, kStickClick, kStickTouch, kMenuOnYAndB, kRotateOnXAndA}},
      {"/interaction_profiles/valve/index_controller",
       "Index Controller OpenXR",
       nullptr,
       {kTrigger,
        kSqueezeValue,
        kStick,
        kStickClick,
        kStickTouch,
        {Menu, "input/b/click", "input/b/click"},
        {Rotate, "input/a/click", "input/a/click"}}},
      {"/interaction_profiles/htc/vive_controller",
       "HTC Vive Controller OpenXR",
       nullptr,
       {kTrigger,
        kSqueezeClick,
        {Thumbstick, "input/trackpad", "input/trackpad"},
        {ThumbstickClick, "input/trackpad/click", "input/trackpad/click"},
        {ThumbstickTouch, "input/trackpad/touch", "input/trackpad/touch"},
        kMenuButton},
       ThumbInput::Trackpad},
      {"/interaction_profiles/microsoft/motion_controller",
       "Windows MR Controller OpenXR",
       nullptr,
       {kTrigger,
        kSqueezeClick,
        kStick,
        kStickClick,
        kMenuButton,
        {Rotate, "input/trackpad/click", "input/trackpad/click"}}},
      {"/interaction_profiles/hp/mixed_reality_controller",
       "HP Reverb G2 Windows MR Controller OpenXR",
       XR_EXT_HP_MIXED_REALITY_CONTROLLER_EXTENSION_NAME,
       {kTrigger, kSqueezeValue, kStick, kStickClick, kMenuOnYAndB, kRotateOnXAndA}},
      {"/interaction_profiles/htc/vive_cosmos_controller",
       "HTC Vive Cosmos Controller OpenXR",
       XR_HTC_VIVE_COSMOS_CONTROLLER_INTERACTION_EXTENSION_NAME,
       {kTrigger, kSqueezeClick, kStick, kStickClick, kStickTouch, kMenuOnYAndB, kRotateOnXAndA}},
      {"/interaction_profiles/htc/vive_focus3_controller",
       "HTC Vive Focus3 Controller OpenXR",
       "XR_HTC_vive_focus3_controller_interaction",
       {kTrigger, kSqueezeClick, kStick, kStickClick, kStickTouch, kMenuOnYAndB, kRotateOnXAndA}},
      {"/interaction_profiles/ext/hand_interaction_ext",
       "Hand Interaction OpenXR",
       "XR_EXT_hand_interaction",
       {{Trigger, "input/pinch_ext/value", "input/pinch_ext/value"},
        {Squeeze, "input/grasp_ext/value", "input/grasp_ext/value"}},
       ThumbInput::None,
       true},
      {"/interaction_profiles/microsoft/hand_interaction",
       "Hand Interaction OpenXR",
       XR_MSFT_HAND_INTERACTION_EXTENSION_NAME,
       {{Trigger, "input/select/value", "input/select/value"}, kSqueezeValue},
       ThumbInput::None,
       true},
      {"/interaction_profiles/khr/simple_controller",
       "Simple Controller OpenXR",
       nullptr,
       {{Trigger, "input/select/click", "input/select/click"}, kMenuButton},
       ThumbInput::None},
  };
  return kProfiles;
}

// Static because the names are needed to create the instance, which a Controllers in turn needs.
// They are only wishes: Instance.cpp drops those that the run-time doesn't offer.
std::vector<std::string> Controllers::WantedExtensions() {
  std::vector<std::string> names;
  for (const Profile& profile : Profiles())
    if (profile.extension) names.push_back(profile.extension);
  return names;
}

// All actions and suggestions have to be made here, before Attach, as OpenXR refuses both once the
// set is attached to a session. If the set itself can't be made, the rest is skipped.
Controllers::Controllers(Instance& instance) : instance_(instance) {
  struct Made {
    const char* name;
    const char* label;
    XrActionType type;
  };
  // The rows follow the order of Input, since one index serves this table and actions_. Squeeze,
  // for instance, is 3 and so becomes the float action "grip". A new Input needs its row at the
  // same place and a higher kInputCount, and the type here must suit the method that reads it.
  static constexpr Made kActions[kInputCount] = {
      {"grip_pose", "Hand", XR_ACTION_TYPE_POSE_INPUT},
      {"aim_pose", "Pointer", XR_ACTION_TYPE_POSE_INPUT},
      {"trigger", "Trigger", XR_ACTION_TYPE_FLOAT_INPUT},
      {"grip", "Grip", XR_ACTION_TYPE_FLOAT_INPUT},
      {"thumbstick", "Thumbstick", XR_ACTION_TYPE_VECTOR2F_INPUT},
      {"thumbstick_click", "Thumbstick click", XR_ACTION_TYPE_BOOLEAN_INPUT},
      {"thumbstick_touch", "Thumbstick touch", XR_ACTION_TYPE_BOOLEAN_INPUT},
      {"menu", "Menu", XR_ACTION_TYPE_BOOLEAN_INPUT},
      {"rotate", "Rotate", XR_ACTION_TYPE_BOOLEAN_INPUT},
      {"vibration", "Vibration", XR_ACTION_TYPE_VIBRATION_OUTPUT},
  };
  // Left comes first, as the other methods use the number of a Hand as the index. The paths must
  // be there before the actions are made, which take them as subaction paths.
  hands_[0] = PathOf("/user/hand/left");
  hands_[1] = PathOf("/user/hand/right");

  XrActionSetCreateInfo setInfo{.type = XR_TYPE_ACTION_SET_CREATE_INFO};
  SetText(setInfo.actionSetName, "controllers");
  SetText(setInfo.localizedActionSetName, "Controllers");
  if (!instance_.Check(xrCreateActionSet(instance.Handle(), &setInfo, &set_), "xrCreateActionSet")) return;
  for (int i = 0; i < kInputCount; i++) {
    XrActionCreateInfo info{.type = XR_TYPE_ACTION_CREATE_INFO};
    SetText(info.actionName, kActions[i].name);
    SetText(info.localizedActionName, kActions[i].label);
    info.actionType = kActions[i].type;
    // One action serves both hands; with the two subaction paths declared, each hand can be asked
    // for on its own.
    info.countSubactionPaths = 2;
    info.subactionPaths = hands_;
    instance_.Check(xrCreateAction(set_, &info, &actions_[i]), "xrCreateAction");
  }
  const std::vector<std::string>& extensions = instance.Extensions();
  for (const Profile& profile : Profiles()) {
    // The list holds what was switched on, not all that was offered. The paths of a profile whose
    // extension is off are unknown to the run-time, and suggesting them would fail.
    bool isKnown =
        !profile.extension || std::find(extensions.begin(), extensions.end(), profile.extension) != extensions.end();
    if (isKnown) Suggest(profile);
  }
}

// The actions are children of the set and go with it.
Controllers::~Controllers() {
  if (set_ != XR_NULL_HANDLE) xrDestroyActionSet(set_);
}

// Writes out the full paths for both hands and hands them over in one call, because a second
// suggestion for the same profile would replace the first. The Touch controller has 7 bindings of
// its own and 3 added here, which makes 20 suggestions.
void Controllers::Suggest(const Profile& profile) {
  std::vector<Binding> bindings = profile.bindings;
  bindings.push_back({GripPose, "input/grip/pose", "input/grip/pose"});
  bindings.push_back({AimPose, "input/aim/pose", "input/aim/pose"});
  // One path that the profile doesn't have makes the run-time refuse the whole suggestion, so bare
  // hands must go without this one.
  if (!profile.isBareHand) bindings.push_back({Haptic, "output/haptic", "output/haptic"});

  std::vector<XrActionSuggestedBinding> suggested;
  for (const Binding& binding : bindings) {
    // Menu on the Touch controller becomes /user/hand/left/input/y/click and, below,
    // /user/hand/right/input/b/click.
    suggested.push_back({actions_[binding.input], PathOf(std::string("/user/hand/left/") + binding.left)});
    suggested.push_back({actions_[binding.input], PathOf(std::string("/user/hand/right/") + binding.right)});
  }
  XrInteractionProfileSuggestedBinding info{.type = XR_TYPE_INTERACTION_PROFILE_SUGGESTED_BINDING};
  info.interactionProfile = PathOf(profile.path);
  info.countSuggestedBindings = static_cast<uint32_t>(suggested.size());
  info.suggestedBindings = suggested.data();
  // The profile's name stands in for the call's, so that the log tells which controller was
  // refused. The other profiles are still suggested.
  instance_.Check(xrSuggestInteractionProfileBindings(instance_.Handle(), &info), profile.name);
}

// Within one instance the same text gives the same number, which lets UpdateNames compare paths
// directly.
XrPath Controllers::PathOf(const std::string& text) const {
  XrPath path = XR_NULL_PATH;
  instance_.Check(xrStringToPath(instance_.Handle(), text.c_str(), &path), "xrStringToPath");
  return path;
}

// OpenXR takes action sets once per session, so a second call for the same session fails. session_
// is set only after that has worked. A space that can't be made is logged, but the result is still
// true.
bool Controllers::Attach(XrSession session) {
  XrSessionActionSetsAttachInfo info{.type = XR_TYPE_SESSION_ACTION_SETS_ATTACH_INFO};
  info.countActionSets = 1;
  info.actionSets = &set_;
  if (!instance_.Check(xrAttachSessionActionSets(session, &info), "xrAttachSessionActionSets")) return false;
  session_ = session;
  for (int hand = 0; hand < 2; hand++) {
    XrActionSpaceCreateInfo spaceInfo{.type = XR_TYPE_ACTION_SPACE_CREATE_INFO};
    spaceInfo.subactionPath = hands_[hand];
    // No offset: the space lies exactly where the run-time reports the pose.
    spaceInfo.poseInActionSpace = kOrigin;
    spaceInfo.action = actions_[GripPose];
    instance_.Check(xrCreateActionSpace(session, &spaceInfo, &grips_[hand]), "xrCreateActionSpace");
    spaceInfo.action = actions_[AimPose];
    instance_.Check(xrCreateActionSpace(session, &spaceInfo, &aims_[hand]), "xrCreateActionSpace");
  }
  return true;
}

// Belongs before the end of the session, which would take its spaces along. Null handles are
// skipped and the others set to null, so it may run twice or without an Attach. held_ stays, so
// Name still answers between sessions.
void Controllers::Detach() {
  for (XrSpace* space : {&grips_[0], &grips_[1], &aims_[0], &aims_[1]})
    if (*space != XR_NULL_HANDLE) xrDestroySpace(std::exchange(*space, XR_NULL_HANDLE));
  session_ = XR_NULL_HANDLE;
}

bool Controllers::Sync() const {
  // The null path stands for both hands, so one sync serves the Read of each.
  XrActiveActionSet active{set_, XR_NULL_PATH};
  XrActionsSyncInfo info{.type = XR_TYPE_ACTIONS_SYNC_INFO};
  info.countActiveActionSets = 1;
  info.activeActionSets = &active;
  const XrResult result = xrSyncActions(session_, &info);
  // XR_SESSION_NOT_FOCUSED is a success code and passes Check, so it has to be ruled out
  // separately; the actions are inactive then.
  return instance_.Check(result, "xrSyncActions") && result != XR_SESSION_NOT_FOCUSED;
}

// Without the hand's path the run-time would answer for both hands together.
XrActionStateGetInfo Controllers::Ask(Input input, Hand hand) const {
  XrActionStateGetInfo info{.type = XR_TYPE_ACTION_STATE_GET_INFO};
  info.action = actions_[input];
  info.subactionPath = hands_[static_cast<int>(hand)];
  return info;
}

// False as well when the call fails or nothing is bound, as with ThumbstickTouch on the Windows MR
// controller. Only for inputs that kActions makes boolean.
bool Controllers::ReadFlag(Input input, Hand hand) const {
  XrActionStateGetInfo info = Ask(input, hand);
  XrActionStateBoolean state{.type = XR_TYPE_ACTION_STATE_BOOLEAN};
  return instance_.Check(xrGetActionStateBoolean(session_, &info, &state), "xrGetActionStateBoolean") &&
         state.isActive && state.currentState;
}

// The same for float actions, with 0 for whatever can't be read.
float Controllers::ReadNumber(Input input, Hand hand) const {
  XrActionStateGetInfo info = Ask(input, hand);
  XrActionStateFloat state{.type = XR_TYPE_ACTION_STATE_FLOAT};
  bool isKnown =
      instance_.Check(xrGetActionStateFloat(session_, &info, &state), "xrGetActionStateFloat") && state.isActive;
  return isKnown ? state.currentState : 0;
}

// Starts from the last pose and replaces only the parts that are valid now: if the position is
// lost, it stays where it was while the rotation goes on. `last` must therefore be in the same
// space as `origin`.
TrackedPose Controllers::Locate(XrSpace space, XrSpace origin, XrTime time, const Pose& last) const {
  TrackedPose tracked{.pose = last};
  XrSpaceLocation location{.type = XR_TYPE_SPACE_LOCATION};
  if (!instance_.Check(xrLocateSpace(space, origin, time, &location), "xrLocateSpace")) return tracked;
  // The valid bits are also set for a pose that the run-time merely infers; the tracked bits,
  // which aren't asked here, would tell the difference.
  tracked.hasPosition = location.locationFlags & XR_SPACE_LOCATION_POSITION_VALID_BIT;
  tracked.hasRotation = location.locationFlags & XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
  if (tracked.hasPosition) tracked.pose.position = ToEngine(location.pose.position);
  if (tracked.hasRotation) tracked.pose.rotation = ToEngine(location.pose.orientation);
  return tracked;
}

// The order counts: the kind of input and the click decide whether the position is taken, and the
// touch builds on both. A stick at (0.06, 0.09) has a length of about 0.108 and so counts as
// touched, one at (0.05, 0.05) with 0.07 doesn't.
void Controllers::ReadThumb(Hand hand, ControllerState& state) const {
  if (const Profile* profile = held_[static_cast<int>(hand)]) state.thumbInput = profile->thumbInput;
  const XrActionStateGetInfo info = Ask(Thumbstick, hand);
  XrActionStateVector2f stick{.type = XR_TYPE_ACTION_STATE_VECTOR2F};
  state.thumbstickClick = ReadFlag(ThumbstickClick, hand);
  // A finger at (0.8, 0) on a trackpad thus gives no deflection until it presses, while a stick
  // gives it at once.
  const bool isPushing = state.thumbInput != ThumbInput::Trackpad || state.thumbstickClick;  // a thumb rests on a pad
  if (instance_.Check(xrGetActionStateVector2f(session_, &info, &stick), "xrGetActionStateVector2f") &&
      stick.isActive && isPushing)
    state.thumbstick = {stick.currentState.x, stick.currentState.y};
  // Some thumbsticks have no touch sensor: then a deflection counts as a touch.
  state.thumbstickTouch =
      ReadFlag(ThumbstickTouch, hand) || state.thumbstickClick || glm::length(state.thumbstick) > 0.1f;
}

// Builds a fresh state and puts it in place of the caller's, so that of the old one only the poses
// live on. Needs an attached session.
void Controllers::Read(Hand hand, XrSpace origin, XrTime time, ControllerState& state) const {
  int index = static_cast<int>(hand);
  XrActionStateGetInfo info = Ask(GripPose, hand);
  XrActionStatePose pose{.type = XR_TYPE_ACTION_STATE_POSE};
  // Active means that something is bound that can give a pose; whether it can be located right now
  // is found out by Locate.
  bool isThere = instance_.Check(xrGetActionStatePose(session_, &info, &pose), "xrGetActionStatePose") && pose.isActive;
  // A controller that is gone stays at its last pose instead of jumping to the origin.
  ControllerState read{.grip = {state.grip.pose}, .aim = {state.aim.pose}};
  if (isThere) {
    read.grip = Locate(grips_[index], origin, time, state.grip.pose);
    read.aim = Locate(aims_[index], origin, time, state.aim.pose);
    // Out of the cameras' sight a pose is still guessed for a while, and the buttons go on working.
    read.isTracked = read.grip.hasRotation;
  }
  // Rotation alone decides, so the buttons still work without a position. Otherwise they keep the
  // defaults of the fresh state, and nothing stays pressed when a controller drops out.
  if (read.isTracked) {
    read.trigger = ReadNumber(Trigger, hand);
    read.squeeze = ReadNumber(Squeeze, hand);
    ReadThumb(hand, read);
    read.menuButton = ReadFlag(Menu, hand);
    read.rotateButton = ReadFlag(Rotate, hand);
  }
  state = read;
}

// Only starts the vibration; the run-time ends it when the time is up. Without a session there is
// nothing to send it to.
void Controllers::Vibrate(Hand hand, float amplitude, float seconds, float frequency) const {
  if (session_ == XR_NULL_HANDLE) return;
  XrHapticVibration vibration{.type = XR_TYPE_HAPTIC_VIBRATION};
  vibration.amplitude = glm::clamp(amplitude, 0.0f, 1.0f);
  // XrDuration counts nanoseconds, so 0.25 seconds become 250000000; the double keeps digits that
  // a float would round off. Zero or less asks for the shortest pulse the device can give.
  vibration.duration =
      seconds > 0 ? static_cast<XrDuration>(static_cast<double>(seconds) * 1e9) : XR_MIN_HAPTIC_DURATION;
  vibration.frequency = frequency > 0 ? frequency : XR_FREQUENCY_UNSPECIFIED;
  XrHapticActionInfo info{.type = XR_TYPE_HAPTIC_ACTION_INFO};
  info.action = actions_[Haptic];
  info.subactionPath = hands_[static_cast<int>(hand)];
  // The run-time tells the kind of record from its type field, hence the cast to the common
  // header.
  instance_.Check(xrApplyHapticFeedback(session_, &info, reinterpret_cast<const XrHapticBaseHeader*>(&vibration)),
                  "xrApplyHapticFeedback");
}

// Needs an attached session, as OpenXR refuses the question before that. A hand whose call fails
// keeps the profile it had.
void Controllers::UpdateNames() {
  for (Hand hand : kHands) {
    XrInteractionProfileState state{.type = XR_TYPE_INTERACTION_PROFILE_STATE};
    XrPath handPath = hands_[static_cast<int>(hand)];
    if (!instance_.Check(xrGetCurrentInteractionProfile(session_, handPath, &state), "xrGetCurrentInteractionProfile"))
      continue;
    if (state.interactionProfile == XR_NULL_PATH) continue;  // switched off: it stays known for when it is back
    // The run-time answers with a path number, so the table's texts are turned into numbers to
    // find the match.
    for (const Profile& profile : Profiles())
      if (PathOf(profile.path) == state.interactionProfile) held_[static_cast<int>(hand)] = &profile;
    Log::Info("[Devices] {} hand: {}", hand == Hand::Left ? "left" : "right", Name(hand));
  }
}

// Both bare-hand profiles bear the same name, so the name doesn't tell which extension serves
// them.
std::string Controllers::Name(Hand hand) const {
  const Profile* profile = held_[static_cast<int>(hand)];
  return profile ? profile->name : "";
}

}  // namespace engine::openxr
