/*
 * Runs one OpenXR session and turns it into what XrDevice offers: head, controllers, room planes
 * and pictures. Open makes the session and everything that hangs on it. After that each Update
 * reads events, which move the presence and start or stop the session, waits for a frame, and then
 * reads head, floor, space changes, controllers and planes for that frame's predicted display
 * time. BeginPictures and EndPictures must follow Update, since they begin and end the frame it
 * has waited for. All places are given relative to origin_, which may be swapped while running.
 */
#include "engine/devices/openxr/OpenXrDevice.h"

#include "engine/core/Log.h"
#include "engine/devices/FramePacer.h"
#include "engine/devices/openxr/Controllers.h"
#include "engine/devices/openxr/Graphics.h"
#include "engine/devices/openxr/Passthrough.h"
#include "engine/devices/openxr/Pictures.h"
#include "engine/devices/openxr/PlaneDetection.h"

namespace engine::openxr {
namespace {

// Where a run-time knows no floor, its origin is taken to be the eyes of a person of common height.
constexpr float kAssumedEyeHeight = 1.65f;
// Some run-times give the focus to a headset that lies on a desk. It is worn once it has been this high for this long.
constexpr float kLowestWornHeight = 1;
constexpr XrDuration kTimeToPutOn = 1'000'000'000;  // nanoseconds

// Some run-times offer a space on the floor that they can't locate. After this long the one at the eyes takes its
// place.
constexpr XrDuration kTimeToFindFloor = 3'000'000'000;  // nanoseconds

// Both bits must be set before a pose counts as found: a place without a direction, or the
// reverse, isn't enough.
constexpr XrSpaceLocationFlags kWholePose =
    XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;

class OpenXrDevice final : public XrDevice {
 public:
  OpenXrDevice(Instance& instance, const GraphicsContext& context) : instance_(instance), context_(context) {}
  ~OpenXrDevice() override;
  bool Open(std::string& reason);

  std::string HeadsetName() const override { return headsetName_; }
  std::string RuntimeName() const override { return runtimeName_; }
  std::string ControllerName(Hand hand) const override { return controllers_->Name(hand); }

  // False after the session has gone to EXITING; a session that is lost in another way may be
  // opened again.
  bool MayComeBack() const override { return !wasLeft_; }
  void Update() override;
  bool HasDisplay() const override { return true; }
  const HeadsetPictures& BeginPictures() override;
  void EndPictures() override;

  void Vibrate(Hand hand, float amplitude, float seconds, float frequency) override {
    // OpenXR takes vibration from a focused session, so calls in other states are dropped here.
    if (presence_ == Presence::Focused) controllers_->Vibrate(hand, amplitude, seconds, frequency);
  }
  bool HasPassthrough() const override { return passthrough_->IsAvailable(); }
  void SetPassthrough(bool on) override { passthrough_->Set(on); }
  void SetPlaneDetection(bool on) override { planes_->Set(on); }
  std::span<const RoomPlane> Planes() const override { return planes_->Planes(); }

 private:
  bool CreateSpaces();
  XrSpace CreateSpace(XrReferenceSpaceType type, float height) const;
  void UseOrigin(XrReferenceSpaceType type);

  void ReadEvents();
  void Enter(XrSessionState state);
  XrResult Begin();
  void Stop();
  void AskForState();
  void WaitForFrame();
  void EndFrame();
  void LocateHead();
  void FindFloor();
  void ApplySpaceChanges();
  void NoticePlacement();
  bool CheckLoss(XrResult result, const char* call);

  Instance& instance_;
  const GraphicsContext& context_;
  XrSystemId system_ = XR_NULL_SYSTEM_ID;
  // The headset's name stays empty if the run-time can't give the system's properties; that
  // doesn't stop Open.
  std::string headsetName_, runtimeName_;
  std::unique_ptr<Controllers> controllers_;

  // Pictures, passthrough, planes and both spaces are made from this session and have to go before
  // it.
  XrSession session_ = XR_NULL_HANDLE;
  std::unique_ptr<Pictures> pictures_;
  std::unique_ptr<Passthrough> passthrough_;
  std::unique_ptr<PlaneDetection> planes_;
  XrSpace origin_ = XR_NULL_HANDLE;
  XrReferenceSpaceType originType_ = XR_REFERENCE_SPACE_TYPE_STAGE;
  XrSpace headSpace_ = XR_NULL_HANDLE;

  // True between a successful xrBeginSession and the end or loss of the session. It is separate
  // from the presence: a session can run frames while the presence is Absent.
  bool isRunning_ = false;
  bool wasLeft_ = false;
  // Neither goes back to false, so the first focus and the putting on each recentre once in the
  // life of the device.
  bool wasFocused_ = false, wasWorn_ = false;
  // Set while the queue is read and dealt with once it is empty, by AskForState.
  bool wereEventsLost_ = false;
  XrTime lastLow_ = 0;      // when the head was last too low to be worn; 0: never
  XrTime lastLocated_ = 0;  // when the head last had a whole pose
  std::vector<XrEventDataReferenceSpaceChangePending> spaceChanges_;  // that haven't taken effect
  // How far the current frame has come: WaitForFrame makes it Waited, BeginPictures makes it
  // Begun, EndFrame makes it None. xrWaitFrame, xrBeginFrame and xrEndFrame have to come in this
  // order, and this field keeps them so.
  enum class Frame { None, Waited, Begun } frame_ = Frame::None;
  XrFrameState frameState_{.type = XR_TYPE_FRAME_STATE};
  // Stays empty; BeginPictures returns it by reference when there is nothing to draw.
  HeadsetPictures nothing_;
  FramePacer idlePacer_{60};
};

// Copes with a device that Open left half made, hence the checks for null. What was made from the
// session goes first and the session last. The controllers are only detached here, as their object
// lives until the members are destroyed, after the session has gone.
OpenXrDevice::~OpenXrDevice() {
  pictures_.reset();
  passthrough_.reset();
  planes_.reset();
  if (controllers_) controllers_->Detach();
  if (origin_ != XR_NULL_HANDLE) xrDestroySpace(origin_);
  if (headSpace_ != XR_NULL_HANDLE) xrDestroySpace(headSpace_);
  if (session_ != XR_NULL_HANDLE) xrDestroySession(session_);
  context_.MakeCurrent();
}

// Opening -------------------------------------------------------------------------------------------

bool OpenXrDevice::Open(std::string& reason) {
  // The order matters: the system is found first, the session needs it, and the objects further
  // down need the session. On failure the destructor clears up whatever has been made.
  runtimeName_ = instance_.RuntimeName();
  if (!instance_.FindHeadset(system_, reason)) return false;
  XrSystemProperties properties{.type = XR_TYPE_SYSTEM_PROPERTIES};
  if (instance_.Check(xrGetSystemProperties(instance_.Handle(), system_, &properties), "xrGetSystemProperties"))
    headsetName_ = properties.systemName;

  const XrResult result = CreateSession(instance_.Handle(), system_, context_.NativeHandles(), session_);
  if (!CheckLoss(result, "xrCreateSession")) {
    reason = instance_.IsLost() ? kClosed : "the headset's run-time can't draw with this graphics driver";
    return false;
  }
  controllers_ = std::make_unique<Controllers>(instance_);
  pictures_ = std::make_unique<Pictures>(instance_, system_, session_);
  passthrough_ = std::make_unique<Passthrough>(instance_, system_, session_);
  planes_ = std::make_unique<PlaneDetection>(instance_, session_);
  // The checks stop at the first that fails. The spaces come last, and CreateSpaces succeeds only
  // if both the origin and the head's space exist.
  if (controllers_->Attach(session_) && pictures_->IsReady() && CreateSpaces()) return true;
  reason = instance_.IsLost() ? kClosed : "the headset's run-time lacks what is needed, see the log";
  return false;
}

bool OpenXrDevice::CreateSpaces() {
  auto types = List(XR_REFERENCE_SPACE_TYPE_VIEW, [&](uint32_t capacity, uint32_t* count, XrReferenceSpaceType* items) {
    return xrEnumerateReferenceSpaces(session_, capacity, count, items);
  });
  // STAGE has its origin on the floor. LOCAL has it near the eyes, so UseOrigin lowers it.
  const bool knowsFloor = std::find(types.begin(), types.end(), XR_REFERENCE_SPACE_TYPE_STAGE) != types.end();
  UseOrigin(knowsFloor ? XR_REFERENCE_SPACE_TYPE_STAGE : XR_REFERENCE_SPACE_TYPE_LOCAL);
  headSpace_ = CreateSpace(XR_REFERENCE_SPACE_TYPE_VIEW, 0);
  return origin_ != XR_NULL_HANDLE && headSpace_ != XR_NULL_HANDLE;
}

XrSpace OpenXrDevice::CreateSpace(XrReferenceSpaceType type, float height) const {
  XrReferenceSpaceCreateInfo info{.type = XR_TYPE_REFERENCE_SPACE_CREATE_INFO};
  info.referenceSpaceType = type;
  info.poseInReferenceSpace = kOrigin;
  // Shifts the new space's origin along the vertical axis of the reference space; a negative
  // height puts it lower.
  info.poseInReferenceSpace.position.y = height;
  XrSpace space = XR_NULL_HANDLE;
  return instance_.Check(xrCreateReferenceSpace(session_, &info, &space), "xrCreateReferenceSpace") ? space
                                                                                                    : XR_NULL_HANDLE;
}

// Replaces the origin, so every pose located earlier is out of date afterwards. With LOCAL the
// origin lies 1.65 m below the eyes: a head at height 0 in the local space is at 1.65 in this one,
// much as it would be above a real floor.
void OpenXrDevice::UseOrigin(XrReferenceSpaceType type) {
  if (origin_ != XR_NULL_HANDLE) xrDestroySpace(origin_);
  origin_ = CreateSpace(type, type == XR_REFERENCE_SPACE_TYPE_LOCAL ? -kAssumedEyeHeight : 0);
  originType_ = type;
}

// Running -------------------------------------------------------------------------------------------

bool OpenXrDevice::CheckLoss(XrResult result, const char* call) {
  // For calls the session can't do without. Besides what the instance checks, it notices that the
  // session or the instance is lost, sets the presence to Lost and stops the frames, so callers
  // need only look at the result.
  const bool hasWorked = instance_.CheckVital(result, call);
  if (result == XR_ERROR_SESSION_LOST || instance_.IsLost()) {
    presence_ = Presence::Lost;
    isRunning_ = false;
  }
  return hasWorked;
}

void OpenXrDevice::ReadEvents() {
  XrEventDataBuffer event;
  // The breaks leave the switch and not the loop, so one Update drains the whole queue. Each event
  // lies in the common buffer and is read as its own type once its type field is known.
  while (instance_.ReadEvent(event)) switch (event.type) {
      case XR_TYPE_EVENT_DATA_SESSION_STATE_CHANGED:
        Enter(reinterpret_cast<const XrEventDataSessionStateChanged&>(event).state);
        break;
      case XR_TYPE_EVENT_DATA_INTERACTION_PROFILE_CHANGED:
        controllers_->UpdateNames();
        break;
      case XR_TYPE_EVENT_DATA_REFERENCE_SPACE_CHANGE_PENDING:
        // Only kept here: the event comes ahead of the change, which ApplySpaceChanges carries out
        // when its time has come.
        spaceChanges_.push_back(reinterpret_cast<const XrEventDataReferenceSpaceChangePending&>(event));
        break;
      case XR_TYPE_EVENT_DATA_EVENTS_LOST:
        wereEventsLost_ = true;
        break;
      default:
        break;
    }
  // Comes after the loop so that the loss of the instance wins over any state the events have set.
  if (instance_.IsLost()) presence_ = Presence::Lost;
}

void OpenXrDevice::Enter(XrSessionState state) {
  switch (state) {
    case XR_SESSION_STATE_READY:
      // READY is the run-time's leave to begin. The presence stays as it is until a later event
      // says that the wearer can see us.
      isRunning_ = CheckLoss(Begin(), "xrBeginSession");
      break;
    case XR_SESSION_STATE_STOPPING:
      return Stop();
    case XR_SESSION_STATE_VISIBLE:
      presence_ = Presence::Visible;
      break;
    case XR_SESSION_STATE_FOCUSED:
      presence_ = Presence::Focused;
      break;
    case XR_SESSION_STATE_LOSS_PENDING:
    case XR_SESSION_STATE_EXITING:
      // EXITING means that the user has ended the session, and MayComeBack then says no.
      // LOSS_PENDING leaves that open.
      wasLeft_ = state == XR_SESSION_STATE_EXITING;
      presence_ = Presence::Lost;
      isRunning_ = false;
      break;
    default:
      // Also reached when the session is synchronized: frames must go on then, though nobody sees
      // them, so isRunning_ is left alone.
      presence_ = Presence::Absent;
      break;
  }
}

XrResult OpenXrDevice::Begin() {
  frame_ = Frame::None;
  // Zero makes FindFloor start its count at the next frame, so the time off the head isn't taken
  // for a search that failed.
  lastLocated_ = 0;  // the clock went on while the headset was off
  XrSessionBeginInfo info{.type = XR_TYPE_SESSION_BEGIN_INFO};
  info.primaryViewConfigurationType = XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO;
  return xrBeginSession(session_, &info);
}

void OpenXrDevice::Stop() {
  // A frame that is still open is closed while the session runs, since xrEndFrame is refused once
  // it has ended.
  EndFrame();
  isRunning_ = false;
  CheckLoss(xrEndSession(session_), "xrEndSession");
  presence_ = Presence::Absent;
}

// The session's state can't be read, but the run-time refuses what doesn't suit it, and says who has the input.
void OpenXrDevice::AskForState() {
  wereEventsLost_ = false;
  controllers_->UpdateNames();
  if (!isRunning_) {
    // A refusal is an answer here and not a fault, so the result doesn't go through CheckLoss.
    // xrBeginSession succeeds only if the session is ready.
    isRunning_ = XR_SUCCEEDED(Begin());
    return;
  }
  EndFrame();
  // xrEndSession is granted only to a session that is stopping. A refusal therefore means that it
  // goes on running.
  if (XR_SUCCEEDED(xrEndSession(session_))) {
    isRunning_ = false;
    presence_ = Presence::Absent;
  } else {
    const bool isSeen = frameState_.shouldRender;
    presence_ = controllers_->Sync() ? Presence::Focused : isSeen ? Presence::Visible : Presence::Absent;
  }
}

void OpenXrDevice::Update() {
  if (presence_ == Presence::Lost) return;
  ReadEvents();
  // Waits for the end of the queue, as the events that did arrive may have changed the state that
  // is asked for.
  if (wereEventsLost_ && presence_ != Presence::Lost) AskForState();
  // Follows the events because they decide whether there is a session to wait on. The wait itself
  // may find the session lost, which is why isRunning_ is looked at afterwards.
  WaitForFrame();
  context_.MakeCurrent();
  if (!isRunning_) {
    // Clears the controllers so that no button stays pressed and no pose stays valid while the
    // session is stopped.
    for (Hand hand : kHands) EditController(hand) = {};
    // No xrWaitFrame holds the loop back now, so the pacer does.
    if (presence_ != Presence::Lost) idlePacer_.Wait();
    return;
  }
  // The head comes first, as the next three steps use it. The floor comes before planes and
  // controllers, because FindFloor may replace origin_ and they must be located in the new one.
  LocateHead();
  FindFloor();
  ApplySpaceChanges();
  NoticePlacement();
  planes_->Update(origin_, frameState_.predictedDisplayTime);
  controllers_->Sync();
  for (Hand hand : kHands) controllers_->Read(hand, origin_, frameState_.predictedDisplayTime, EditController(hand));
}

void OpenXrDevice::WaitForFrame() {
  if (!isRunning_) return;
  EndFrame();  // if it wasn't drawn: the run-time would wait for its end forever
  XrFrameWaitInfo info{.type = XR_TYPE_FRAME_WAIT_INFO};
  // Cleared only after EndFrame, which still needs the display time of the old frame.
  frameState_ = {.type = XR_TYPE_FRAME_STATE};
  if (CheckLoss(xrWaitFrame(session_, &info, &frameState_), "xrWaitFrame")) frame_ = Frame::Waited;
}

void OpenXrDevice::LocateHead() {
  XrSpaceLocation location{.type = XR_TYPE_SPACE_LOCATION};
  if (!instance_.Check(xrLocateSpace(headSpace_, origin_, frameState_.predictedDisplayTime, &location),
                       "xrLocateSpace"))
    return;
  // The flags are taken anew each time, but a part that isn't valid keeps its last value: a head
  // that loses its position still turns where it was. If the call itself fails, head_ stays wholly
  // as it was.
  head_.hasPosition = location.locationFlags & XR_SPACE_LOCATION_POSITION_VALID_BIT;
  head_.hasRotation = location.locationFlags & XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
  if (head_.hasPosition) head_.pose.position = ToEngine(location.pose.position);
  if (head_.hasRotation) head_.pose.rotation = ToEngine(location.pose.orientation);
}

void OpenXrDevice::FindFloor() {
  const XrTime now = frameState_.predictedDisplayTime;
  // Restarts the count in the first frame after Begin and whenever the whole pose is known. If
  // that was last so at 10 s, the local space is tried at 13 s.
  if (lastLocated_ == 0 || (head_.hasPosition && head_.hasRotation)) lastLocated_ = now;
  if (originType_ != XR_REFERENCE_SPACE_TYPE_STAGE || now - lastLocated_ < kTimeToFindFloor) return;
  // If the try below fails, the next one comes after another full wait and not in the next frame.
  lastLocated_ = now;
  const XrSpace eyes = CreateSpace(XR_REFERENCE_SPACE_TYPE_LOCAL, 0);
  if (eyes == XR_NULL_HANDLE) return;
  XrSpaceLocation location{.type = XR_TYPE_SPACE_LOCATION};
  // Asks whether the local space does any better. If the head can't be found there either, the
  // tracking is at fault rather than the floor, and the stage is kept.
  const bool isLocated = instance_.Check(xrLocateSpace(headSpace_, eyes, now, &location), "xrLocateSpace") &&
                         (location.locationFlags & kWholePose) == kWholePose;
  xrDestroySpace(eyes);
  if (!isLocated) return;
  Log::Warning("[Devices] The headset doesn't find the floor: {} m below the eyes is taken for it", kAssumedEyeHeight);
  UseOrigin(XR_REFERENCE_SPACE_TYPE_LOCAL);
  // The head was located in the old origin, and the later steps of this Update need it in the new
  // one.
  LocateHead();
  placement_ = Placement::Recentre;
}

// Run-times announce both that the wearer has recentred, which moves the local space, and that the tracking has
// corrected where the floor's space lies. Without a pose nobody can tell how far that has moved: the person stays.
void OpenXrDevice::ApplySpaceChanges() {
  const auto takeEffect = [this](const XrEventDataReferenceSpaceChangePending& change) {
    // Returning false keeps the change in the list for a later frame. A change due at 5.00 s is
    // left alone by a frame shown at 4.99 s.
    if (frameState_.predictedDisplayTime < change.changeTime) return false;
    if (change.referenceSpaceType == XR_REFERENCE_SPACE_TYPE_LOCAL) {
      // A recentring waits until it is known which way the head looks.
      if (!head_.hasRotation) return false;
      placement_ = Placement::Recentre;
    } else if (change.referenceSpaceType == originType_ && change.poseValid) {
      const Pose moved = ToEngine(change.poseInPreviousSpace);
      // Adds to a move that is still there instead of replacing it. If the first is 1 m along x
      // with a quarter turn about y, and the second is (0, 0, -1), the turn makes that (-1, 0, 0)
      // and the two places add up to zero.
      const Pose before = originMove_.value_or(Pose());
      originMove_ = {before.position + before.rotation * moved.position, before.rotation * moved.rotation};
      planes_->Refresh();
    }
    return true;
  };
  std::erase_if(spaceChanges_, takeEffect);
}

void OpenXrDevice::NoticePlacement() {
  const XrTime now = frameState_.predictedDisplayTime;
  if (wasWorn_ || presence_ != Presence::Focused || !head_.hasPosition) return;
  if (head_.pose.position.y < kLowestWornHeight) lastLow_ = now;
  // Worn at once if the head has not been seen low, otherwise when it has stayed up for more than
  // a second. Last low at 5.0 s, it isn't worn at 5.8 s but is at 6.1 s. Each low frame starts the
  // count again.
  wasWorn_ = lastLow_ == 0 || now - lastLow_ > kTimeToPutOn;
  // Recentres at the first focus, so that a headset on a desk has a sensible view too, and again
  // when it is put on.
  if (!std::exchange(wasFocused_, true) || wasWorn_) placement_ = Placement::Recentre;
}

const HeadsetPictures& OpenXrDevice::BeginPictures() {
  // Without a waiting frame there is nothing to begin, for instance when the session is stopped or
  // the pictures were already begun.
  if (frame_ != Frame::Waited) return nothing_;
  XrFrameBeginInfo info{.type = XR_TYPE_FRAME_BEGIN_INFO};
  if (CheckLoss(xrBeginFrame(session_, &info), "xrBeginFrame")) frame_ = Frame::Begun;
  // The frame is begun even if the run-time wants no pictures, since it must still be ended.
  const bool isSeen = frame_ == Frame::Begun && frameState_.shouldRender;
  const HeadsetPictures& pictures = isSeen ? pictures_->Begin(origin_, frameState_.predictedDisplayTime) : nothing_;
  context_.MakeCurrent();
  return pictures;
}

void OpenXrDevice::EndPictures() {
  EndFrame();
  context_.MakeCurrent();
}

void OpenXrDevice::EndFrame() {
  if (frame_ == Frame::None) return;
  // The frame was waited for but not drawn. It is begun here just to be ended, and clearing
  // shouldRender sends it off with no layers.
  if (frame_ == Frame::Waited) {
    XrFrameBeginInfo info{.type = XR_TYPE_FRAME_BEGIN_INFO};
    frameState_.shouldRender = XR_FALSE;
    if (!CheckLoss(xrBeginFrame(session_, &info), "xrBeginFrame")) return;
  }
  // Set before xrEndFrame, so that a frame whose end fails isn't ended a second time.
  frame_ = Frame::None;

  std::array<const XrCompositionLayerBaseHeader*, 2> layers{};
  uint32_t layerCount = 0;
  // Declared outside the block below because layers keeps a pointer to it until xrEndFrame.
  XrCompositionLayerProjection projection{.type = XR_TYPE_COMPOSITION_LAYER_PROJECTION};
  if (frameState_.shouldRender) {
    // The images must be released before the layer that shows them is handed in. This also comes
    // before the views are looked at, as a failed release empties them.
    pictures_->End();
    const auto& views = pictures_->LayerViews();
    // Layers are composed in the order of the array, so the surroundings come first and our
    // picture lies over them.
    if (passthrough_->Layer()) layers[layerCount++] = passthrough_->Layer();
    if (!views.empty()) {
      // Without this flag the run-time ignores the picture's alpha and the surroundings stay
      // hidden.
      if (passthrough_->IsOn()) projection.layerFlags = XR_COMPOSITION_LAYER_BLEND_TEXTURE_SOURCE_ALPHA_BIT;
      projection.space = origin_;
      projection.viewCount = static_cast<uint32_t>(views.size());
      projection.views = views.data();
      layers[layerCount++] = reinterpret_cast<const XrCompositionLayerBaseHeader*>(&projection);
    }
  }
  XrFrameEndInfo info{.type = XR_TYPE_FRAME_END_INFO};
  info.displayTime = frameState_.predictedDisplayTime;
  info.environmentBlendMode = passthrough_->BlendMode();
  info.layerCount = layerCount;
  info.layers = layers.data();
  CheckLoss(xrEndFrame(session_, &info), "xrEndFrame");
}

}  // namespace

std::unique_ptr<XrDevice> OpenDevice(Instance& instance, const GraphicsContext& context, std::string& reason) {
  auto device = std::make_unique<OpenXrDevice>(instance, context);
  const bool isOpen = device->Open(reason);
  // The run-time may have left another context current, whether or not the opening worked.
  context.MakeCurrent();
  return isOpen ? std::move(device) : nullptr;
}

}  // namespace engine::openxr
