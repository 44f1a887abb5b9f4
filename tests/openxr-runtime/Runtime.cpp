/*
 * An OpenXR runtime without a headset, for tests that run a program's whole session. The loader
 * fetches GetInstanceProcAddr through the negotiation function at the end, and the other functions
 * are looked up there by name. They work on the one State that Runtime() returns, which is also
 * the Control by which a test moves the head, changes settings and provokes failures. The handles
 * are plain pointers to the objects here. Time moves on in WaitFrame and BeginSession and not by a
 * clock, and MoveOn steps through the session states, whose events wait for PollEvent.
 */
#include <unistd.h>
#include <algorithm>

#include <cmath>
#include <cstring>
#include <deque>
#include <map>
#include <memory>
#include <set>
#include <utility>

#include <epoxy/gl.h>

#define XR_USE_GRAPHICS_API_OPENGL
#define XR_USE_PLATFORM_EGL
#define XR_USE_PLATFORM_XLIB
#include <EGL/egl.h>
#include <epoxy/glx.h>
#include <openxr/openxr.h>
#include <openxr/openxr_platform.h>
#include <openxr/openxr_reflection.h>

#include "ControllerProfile.h"

namespace testruntime {
namespace {

constexpr int64_t kFramePeriod = 11111111;  // ns: 90 Hz
constexpr uint32_t kEyeWidth = 256, kEyeHeight = 288;
// Images in each swapchain, handed out in turn.
constexpr int kImages = 3;
// In metres from the middle of the head, so the eyes are 0.064 m apart.
constexpr float kHalfEyeDistance = 0.032f;
// The index is the hand as used throughout: 0 left, 1 right.
constexpr const char* kHandPaths[] = {"/user/hand/left", "/user/hand/right"};

// What an XrSpace handle points to. The members are filled from brace lists, so their order
// matters. The action and the path are used by action spaces alone, and PlaceOf applies the offset
// to Local and Stage.
struct Space {
  enum Kind { View, Local, Stage, ActionPose } kind;
  XrAction action = XR_NULL_HANDLE;
  XrPath subactionPath = XR_NULL_PATH;
  XrPosef offset;
};

// What an XrAction handle points to. State::actions owns it until the next CreateInstance.
struct Action {
  XrActionType type;
  std::vector<XrPath> subactionPaths;
  std::map<std::string, std::vector<std::string>> bindings;  // for each interaction profile
  std::map<XrPath, std::array<float, 2>> last;               // for changedSinceLastSync
};

// What an XrSwapchain handle points to. An image goes through acquire, wait and release, and just
// one can be under way at a time.
struct Swapchain {
  uint32_t width, height;
  std::array<GLuint, kImages> textures;
  // The image to hand out next: 0, 1, 2, then 0 again.
  int next = 0;
  // The image that the program holds, or -1 if it holds none.
  int acquired = -1;
  bool isWaited = false;
  // The image released last, which is the one that EndFrame submits and Picture reads; -1 before
  // the first release.
  int released = -1;
};

// Pose keeps its rotation as x, y, z, w like OpenXR, so {0, 0, 0, 1} is no rotation.
XrPosef ToXr(const Pose& pose) {
  return {{pose.rotation[0], pose.rotation[1], pose.rotation[2], pose.rotation[3]},
          {pose.position[0], pose.position[1], pose.position[2]}};
}

Pose FromXr(const XrPosef& pose) {
  return {{pose.orientation.x, pose.orientation.y, pose.orientation.z, pose.orientation.w},
          {pose.position.x, pose.position.y, pose.position.z}};
}

// Rotates a vector by a unit quaternion without building a matrix: t is twice the cross product of
// q and v, and the result is v + w * t + q x t. A quarter turn to the left, q = (0, 0.707, 0,
// 0.707), takes (0, 0, -1) to (-1, 0, 0): t is (-1.414, 0, 0), which adds -1 to x and 1 to z.
XrVector3f Turn(const XrQuaternionf& q, const XrVector3f& v) {
  XrVector3f t{2 * (q.y * v.z - q.z * v.y), 2 * (q.z * v.x - q.x * v.z), 2 * (q.x * v.y - q.y * v.x)};
  return {v.x + q.w * t.x + q.y * t.z - q.z * t.y, v.y + q.w * t.y + q.z * t.x - q.x * t.z,
          v.z + q.w * t.z + q.x * t.y - q.y * t.x};
}

// The product of two rotations, which turns by b first and then by a. Swapping the arguments gives
// another rotation in general.
XrQuaternionf Turn(const XrQuaternionf& a, const XrQuaternionf& b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
          a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// A pose that is given within another.
XrPosef Within(const XrPosef& outer, const XrPosef& inner) {
  // The inner position is given along the outer pose's axes, so it has to be turned before it is
  // added. With the outer pose at (1, 0, 0) and turned a quarter to the left, an inner (0, 0, -1)
  // ends up at (0, 0, 0).
  const XrVector3f offset = Turn(outer.orientation, inner.position);
  return {Turn(outer.orientation, inner.orientation),
          {outer.position.x + offset.x, outer.position.y + offset.y, outer.position.z + offset.z}};
}

// The reverse of Within: Within(base, SeenFrom(base, pose)) is the pose again. From a base at a
// height of 1.65 m that is not turned, a head at 1.7 m is seen at 0.05 m.
XrPosef SeenFrom(const XrPosef& base, const XrPosef& pose) {
  const XrQuaternionf& q = base.orientation;
  // The conjugate undoes a rotation only if the quaternion has unit length.
  const XrQuaternionf back{-q.x, -q.y, -q.z, q.w};
  const XrVector3f offset{pose.position.x - base.position.x, pose.position.y - base.position.y,
                          pose.position.z - base.position.z};
  return {Turn(back, pose.orientation), Turn(back, offset)};
}

// Also serves as the pose that changes nothing, where one is needed as a default.
constexpr XrPosef kRoomOrigin{{0, 0, 0, 1}, {0, 0, 0}};
// Where the local space starts: 1.65 m above the room's origin, without a turn.
constexpr XrPosef kEyeLevel{{0, 0, 0, 1}, {0, 1.65f, 0}};

// The settings of the test and the objects of the program in one place. Its address is the handle
// of the instance, the session and the action set alike, so there can be just one of each. Reset
// restores the settings, while CreateInstance, CreateSession and DestroySession clear what belongs
// to the program.
struct State final : Control {
  // What the test says
  bool isWorn = true, isMenuOpen = false, isConnected = true;
  // These decide the flags in PlaceOf. Without a known position the head keeps a valid
  // orientation; without a known head or stage, that space has no valid pose at all.
  bool isPositionKnown = true, isHeadKnown = true, isStageKnown = true;
  // dropsContext makes LeaveContext take the context away, and isFrozen keeps WaitFrame and
  // DestroySession from returning.
  bool offersSrgb = true, offersPassthrough = true, dropsContext = false, isFrozen = false;
  bool refusesVibrations = false;
  ControllerKind controllerKind = ControllerKind::Touch;
  // Counts the successful calls of CreateInstance since the last Reset, so a test can see whether
  // the program has tried anew.
  int instancesMade = 0;
  Pose head{{0, 0, 0, 1}, {0, 1.7f, 0}};
  std::array<Controller, 2> controllers;
  std::vector<Pulse> pulses;
  std::vector<Plane> room;
  // Misuse by the program, in words. Some of it also makes the call fail, some is just noted here
  // while the call succeeds.
  std::vector<std::string> faults;

  // Where the spaces' origins are in the room, and where they will be.
  XrPosef stage = kRoomOrigin, local = kEyeLevel;
  // A move of a space's origin that has been announced but not made. The pointer leads to stage or
  // local of this State, and WaitFrame writes through it when the time has come.
  struct SpaceChange {
    XrPosef* origin;
    XrPosef wanted;
    XrTime at;
  };
  std::vector<SpaceChange> spaceChanges;

  // What the program made
  bool hasInstance = false, hasSession = false, isClosing = false, hasActionSet = false;
  // InNextFrame makes the next AcquireSwapchainImage report a lost instance and turns into Told.
  // From then on the frame functions report a lost session and CreateSession fails, until a new
  // instance is made or the test calls Reset.
  enum class Crash { Never, InNextFrame, Told } crash = Crash::Never;
  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext context = EGL_NO_CONTEXT;  // of the program, if it is no GLX one
  // An XrPath is the index here plus 1, which leaves 0 for XR_NULL_PATH.
  std::vector<std::string> paths;
  std::vector<std::unique_ptr<Action>> actions;
  std::vector<std::unique_ptr<Space>> spaces;
  // Owned here although the pointers are plain: DestroySwapchain deletes one, DestroySession those
  // that are left.
  std::set<Swapchain*> swapchains;
  std::deque<XrEventDataBuffer> events;
  XrSessionState sessionState = XR_SESSION_STATE_UNKNOWN;
  // isProfileTold says whether the program was sent the event about its controllers since the
  // session began or SetControllers was called.
  bool isRunning = false, areActionsAttached = false, hasGraphicsRequirements = false, isProfileTold = false;
  // Either equal, or one more waited than begun. WaitFrame asks for the first and BeginFrame for
  // the second, so the two have to take turns.
  int waitedFrames = 0, begunFrames = 0;
  bool isFrameOpen = false;
  // Starts at one second because OpenXR times must be positive, and because a SceneObserver uses 0
  // for "not yet computed".
  XrTime time = 1'000'000'000;
  Frame frame;
  // The swapchain last submitted for each eye. These do not own it, so they have to be cleared
  // when it is destroyed.
  std::array<const Swapchain*, 2> submitted{};

  void Fault(std::string text) { faults.push_back(std::move(text)); }

  // Returns the settings to their defaults between tests. Faults that nobody has taken yet
  // survive, and an instance that is still open adds one more. The instance itself and its session
  // are not touched.
  void Reset() override {
    auto keptFaults = std::move(faults);
    if (hasInstance) keptFaults.push_back("an instance was left open");
    isWorn = true;
    isMenuOpen = false;
    isConnected = isPositionKnown = isHeadKnown = isStageKnown = offersSrgb = offersPassthrough = true;
    dropsContext = isFrozen = isClosing = refusesVibrations = false;
    crash = Crash::Never;
    controllerKind = ControllerKind::Touch;
    stage = kRoomOrigin;
    local = kEyeLevel;
    spaceChanges.clear();
    instancesMade = 0;
    head = Pose{{0, 0, 0, 1}, {0, 1.7f, 0}};
    controllers = {};
    for (int hand = 0; hand < 2; hand++) {
      // The hands are 0.2 m to each side, 1.2 m up and 0.3 m in front, as -z is ahead. Both aim
      // from where they are held.
      controllers[hand].grip.position = {hand ? 0.2f : -0.2f, 1.2f, -0.3f};
      controllers[hand].aim = controllers[hand].grip;
    }
    pulses.clear();
    room.clear();
    frame = {};
    submitted = {};
    faults = std::move(keptFaults);
  }

  void SetHead(const Pose& pose) override { head = pose; }
  Controller& Hand(int hand) override { return controllers[hand]; }
  // Clearing isProfileTold makes the next SyncActions send the event about a changed profile.
  // Bindings are looked up by the new kind at once.
  void SetControllers(ControllerKind kind) override {
    controllerKind = kind;
    isProfileTold = false;
  }
  // Empties the list as it returns it, so a pulse is seen by one call only.
  std::vector<Pulse> TakePulses() override { return std::exchange(pulses, {}); }
  std::vector<Plane>& Room() override { return room; }
  std::vector<std::string> TakeFaults() override { return std::exchange(faults, {}); }
  const Frame& LastFrame() const override { return frame; }

  // The states are stepped through at once, so the events are queued by the time this returns.
  void SetWorn(bool worn) override {
    isWorn = worn;
    MoveOn();
  }
  void SetSystemMenu(bool isOpen) override {
    isMenuOpen = isOpen;
    MoveOn();
  }
  void SetConnected(bool connected) override { isConnected = connected; }
  void SetPositionKnown(bool isKnown) override { isPositionKnown = isKnown; }
  void SetHeadKnown(bool isKnown) override { isHeadKnown = isKnown; }
  void SetStageKnown(bool isKnown) override { isStageKnown = isKnown; }
  void OfferSrgb(bool isOffered) override { offersSrgb = isOffered; }
  void OfferPassthrough(bool isOffered) override { offersPassthrough = isOffered; }
  void DropContext(bool drops) override { dropsContext = drops; }
  void Freeze() override { isFrozen = true; }
  int InstancesMade() const override { return instancesMade; }
  bool HasInstance() const override { return hasInstance; }
  // Makes the head's place and heading the origin of the local space, from the second frame on.
  void Recentre() override {
    XrPosef wanted = ToXr(head);
    // Keeps the turn about the vertical axis and leaves out nodding and tilting, so that the new
    // space stays level. What is left has to be scaled to unit length again: y = 0.7 and w = 0.7
    // become 0.707 each.
    wanted.orientation = {0, head.rotation[1], 0, head.rotation[3]};
    const float length = std::hypot(wanted.orientation.y, wanted.orientation.w);
    wanted.orientation.y /= length;
    wanted.orientation.w /= length;
    ChangeSpace(XR_REFERENCE_SPACE_TYPE_LOCAL, wanted, true);
  }
  // The new origin is given as seen from the present stage, so it is first brought into the room.
  void CorrectStage(const Pose& inOldStage, bool tellsPose) override {
    ChangeSpace(XR_REFERENCE_SPACE_TYPE_STAGE, Within(stage, ToXr(inOldStage)), tellsPose);
  }
  // Announces a new origin by an event now and leaves the move itself to WaitFrame. Without
  // tellsPose the event says that the new pose is not known, and carries a neutral one.
  void ChangeSpace(XrReferenceSpaceType type, const XrPosef& wanted, bool tellsPose) {
    XrPosef& origin = type == XR_REFERENCE_SPACE_TYPE_STAGE ? stage : local;
    // WaitFrame adds one period each time, so the second call from now makes the change. The event
    // names the same time.
    spaceChanges.push_back({&origin, wanted, time + 2 * kFramePeriod});
    // Written straight into the queued buffer, which OpenXR makes large enough for the events it
    // defines.
    auto& event = reinterpret_cast<XrEventDataReferenceSpaceChangePending&>(events.emplace_back());
    event = {.type = XR_TYPE_EVENT_DATA_REFERENCE_SPACE_CHANGE_PENDING,
             .session = reinterpret_cast<XrSession>(this),
             .referenceSpaceType = type,
             .changeTime = time + 2 * kFramePeriod,
             .poseValid = tellsPose,
             .poseInPreviousSpace = tellsPose ? SeenFrom(origin, wanted) : kRoomOrigin};
  }
  // GetSystem reports a lost instance from now on, until a new one is made. Without an instance
  // there is nobody to send the event to.
  void CloseRuntime() override {
    isClosing = true;
    if (hasInstance) events.emplace_back().type = XR_TYPE_EVENT_DATA_INSTANCE_LOSS_PENDING;
  }
  void CrashInNextFrame() override { crash = Crash::InNextFrame; }
  void RefuseVibrations() override { refusesVibrations = true; }
  // Drops what is waiting in the queue and leaves one event that tells how many were lost.
  void LoseEvents() override {
    auto& event = reinterpret_cast<XrEventDataEventsLost&>(events.emplace_back());
    // The new event is in the queue already and must not count itself: with three waiting, the
    // size is 4 and the count 3.
    event = {.type = XR_TYPE_EVENT_DATA_EVENTS_LOST, .lostEventCount = static_cast<uint32_t>(events.size() - 1)};
    events.erase(events.begin(), events.end() - 1);
  }
  // The wish to end stays until the next CreateSession. MoveOn leads a running session to
  // STOPPING, and to EXITING once the program has called xrEndSession.
  void EndSession() override {
    isEnding = true;
    MoveOn();
  }
  // The headset is gone as well, so GetSystem finds none until the test connects it again.
  void LoseSession() override {
    isConnected = false;
    if (hasSession) Enter(XR_SESSION_STATE_LOSS_PENDING);
  }

  // Reads back what the eye was last shown, with four bytes per pixel and the lowest row first as
  // in OpenGL. The context that owns the textures has to be current. If nothing was submitted, the
  // result is empty and width and height are left as they were.
  std::vector<uint8_t> Picture(int eye, int& width, int& height) const override {
    const Swapchain* chain = submitted[eye];
    if (!chain) return {};
    width = static_cast<int>(chain->width);
    height = static_cast<int>(chain->height);
    std::vector<uint8_t> pixels(size_t(4) * chain->width * chain->height);
    glGetTextureImage(chain->textures[chain->released], 0, GL_RGBA, GL_UNSIGNED_BYTE,
                      static_cast<GLsizei>(pixels.size()), pixels.data());
    return pixels;
  }

  // Session states --------------------------------------------------------------------------------
  bool isEnding = false;

  // Queues one event for each real change. Asking for the present state does nothing, which lets
  // MoveOn ask without checking.
  void Enter(XrSessionState state) {
    if (state == sessionState) return;
    sessionState = state;
    XrEventDataBuffer buffer{};
    auto* event = reinterpret_cast<XrEventDataSessionStateChanged*>(&buffer);
    event->type = XR_TYPE_EVENT_DATA_SESSION_STATE_CHANGED;
    event->session = reinterpret_cast<XrSession>(this);
    event->state = state;
    event->time = time;
    events.push_back(buffer);
  }

  // Steps through the states, one after the other, towards the one that the test's settings ask for.
  void MoveOn() {
    // A lost session stays lost; only a new one starts again from UNKNOWN.
    if (!hasSession || sessionState == XR_SESSION_STATE_LOSS_PENDING) return;
    // A new session passes through IDLE even if the headset is worn, so the program gets two
    // events: IDLE, then READY.
    if (sessionState == XR_SESSION_STATE_UNKNOWN) Enter(XR_SESSION_STATE_IDLE);
    bool wantsFrames = isWorn && !isEnding;
    if (!isRunning) {
      if (sessionState == XR_SESSION_STATE_STOPPING) return;  // until xrEndSession
      // EXITING is reached only while the session is not running: before it was begun, or after
      // xrEndSession.
      if (isEnding) return Enter(XR_SESSION_STATE_EXITING);
      // Taking the headset off before xrBeginSession leads back from READY to IDLE.
      return Enter(wantsFrames ? XR_SESSION_STATE_READY : XR_SESSION_STATE_IDLE);
    }
    if (begunFrames == 0) return;  // synchronised with the first frame
    if (sessionState == XR_SESSION_STATE_READY) Enter(XR_SESSION_STATE_SYNCHRONIZED);
    // With the first frame of a worn headset this goes on from SYNCHRONIZED over VISIBLE to
    // FOCUSED in one call, with an event for each. An open system menu holds it at VISIBLE, or
    // takes it back there.
    if (wantsFrames) {
      if (sessionState == XR_SESSION_STATE_SYNCHRONIZED) Enter(XR_SESSION_STATE_VISIBLE);
      return Enter(isMenuOpen ? XR_SESSION_STATE_VISIBLE : XR_SESSION_STATE_FOCUSED);
    }
    // The way down leaves out no state either: from FOCUSED the program is told VISIBLE,
    // SYNCHRONIZED and STOPPING. After that it is its turn to call xrEndSession.
    if (sessionState == XR_SESSION_STATE_FOCUSED) Enter(XR_SESSION_STATE_VISIBLE);
    if (sessionState == XR_SESSION_STATE_VISIBLE) Enter(XR_SESSION_STATE_SYNCHRONIZED);
    Enter(XR_SESSION_STATE_STOPPING);
  }

  // OpenGL ------------------------------------------------------------------------------------------
  void UseContext() const {
    // Needed before OpenGL calls, as LeaveContext may have taken the context away. For a GLX
    // context there is nothing recorded, and the program has to have it current itself.
    if (context != EGL_NO_CONTEXT) eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context);
  }
  // Called at the end of functions after which a runtime may leave another context or none. It
  // acts only if the test asked for it with DropContext, and the program then has to make its own
  // context current again.
  void LeaveContext() const {
    if (dropsContext && context != EGL_NO_CONTEXT)
      eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  }

  // Paths -------------------------------------------------------------------------------------------
  XrPath PathOf(const std::string& text) {
    // The same text gives the same path for as long as the instance lives. A new text is added and
    // gets the next number: the first one is 1.
    for (size_t i = 0; i < paths.size(); i++)
      if (paths[i] == text) return i + 1;
    paths.push_back(text);
    return paths.size();
  }
  // The null path and numbers not given out yield an empty text, which PathToString reports as an
  // invalid path.
  std::string TextOf(XrPath path) const { return path && path <= paths.size() ? paths[path - 1] : ""; }

  // Those that the program suggested for the controllers in use.
  const std::vector<std::string>& BindingsOf(XrAction action) const {
    // Static because a reference to it is returned.
    static const std::vector<std::string> kNone;
    const auto& all = reinterpret_cast<const Action*>(action)->bindings;
    // Looked up by the controllers in use now, so an action without bindings for their profile
    // gets an empty list and reads as inactive.
    const auto found = all.find(ControllerProfile::Of(controllerKind).path);
    return found == all.end() ? kNone : found->second;
  }
};

// Made at the first call and kept until the library is unloaded. The test and the program thus
// meet in the same object.
State& Runtime() {
  static State state;
  return state;
}

// The two-call idiom: how many there are, then the items.
template <class T, class Write>
XrResult List(uint32_t capacity, uint32_t* count, T* items, uint32_t available, Write write) {
  *count = available;
  // The count is written before this, so it is right for a query with capacity 0 and also when the
  // space turns out too small. In that last case no item is written.
  if (capacity == 0) return XR_SUCCESS;
  if (capacity < available) return XR_ERROR_SIZE_INSUFFICIENT;
  // The writer changes the caller's item in place, so the type and next that the caller has set
  // stay unless the writer replaces them.
  for (uint32_t i = 0; i < available; i++) write(items[i], i);
  return XR_SUCCESS;
}

// Counts the closing zero as OpenXR asks: "abc" needs a capacity of 4. The last index reads that
// zero from c_str().
XrResult WriteText(const std::string& text, uint32_t capacity, uint32_t* count, char* buffer) {
  return List(capacity, count, buffer, static_cast<uint32_t>(text.size() + 1),
              [&](char& target, uint32_t i) { target = text.c_str()[i]; });
}

// Instance -------------------------------------------------------------------------------------------

// It knows the passthrough layer, but no headset here has that.
constexpr const char* kExtensions[] = {XR_KHR_OPENGL_ENABLE_EXTENSION_NAME, XR_MNDX_EGL_ENABLE_EXTENSION_NAME,
                                       XR_MSFT_SCENE_UNDERSTANDING_EXTENSION_NAME,
                                       XR_MSFT_HAND_INTERACTION_EXTENSION_NAME, XR_FB_PASSTHROUGH_EXTENSION_NAME};

XrResult XRAPI_CALL EnumerateInstanceExtensionProperties(const char*, uint32_t capacity, uint32_t* count,
                                                         XrExtensionProperties* properties) {
  // A layer's name is not looked at, as this runtime has the same extensions to offer either way.
  return List(capacity, count, properties, std::size(kExtensions), [](XrExtensionProperties& target, uint32_t i) {
    std::strcpy(target.extensionName, kExtensions[i]);
    target.extensionVersion = 1;
  });
}

XrResult XRAPI_CALL CreateInstance(const XrInstanceCreateInfo* info, XrInstance* instance) {
  // One unknown extension is enough to refuse the instance, and nothing has been changed by then.
  for (uint32_t i = 0; i < info->enabledExtensionCount; i++) {
    std::string name = info->enabledExtensionNames[i];
    if (std::count(std::begin(kExtensions), std::end(kExtensions), name) == 0) return XR_ERROR_EXTENSION_NOT_PRESENT;
  }
  State& state = Runtime();
  if (state.hasInstance) return XR_ERROR_LIMIT_REACHED;
  // Takes programs written for 1.0 with any patch number and refuses 1.1, as a runtime for the
  // older version would.
  if (XR_VERSION_MINOR(info->applicationInfo.apiVersion) > 0) return XR_ERROR_API_VERSION_UNSUPPORTED;
  state.instancesMade++;
  // A new instance ends a closure or crash that the test has caused, so a program can recover by
  // starting over.
  state.isClosing = state.hasActionSet = false;
  state.crash = State::Crash::Never;
  state.hasInstance = true;
  // Paths and actions of the instance before become invalid here. Numbers for paths start from 1
  // again, so the program must not keep old ones.
  state.paths.clear();
  state.events.clear();
  state.actions.clear();
  state.areActionsAttached = state.hasGraphicsRequirements = false;
  *instance = reinterpret_cast<XrInstance>(&state);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL DestroySession(XrSession session);

XrResult XRAPI_CALL DestroyInstance(XrInstance) {
  State& state = Runtime();
  // The wrong order is noted, but the session is still taken down, so that it cannot leak into the
  // next instance.
  if (state.hasSession) {
    state.Fault("the instance was destroyed before its session");
    DestroySession(reinterpret_cast<XrSession>(&state));
  }
  state.hasInstance = false;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetInstanceProperties(XrInstance, XrInstanceProperties* properties) {
  properties->runtimeVersion = XR_MAKE_VERSION(1, 0, 0);
  std::strcpy(properties->runtimeName, "Test runtime");
  return XR_SUCCESS;
}

XrResult XRAPI_CALL PollEvent(XrInstance, XrEventDataBuffer* buffer) {
  State& state = Runtime();
  // This is a success code in OpenXR, and the buffer is left alone. A program calls until it gets
  // it, and receives the events in the order in which they arose.
  if (state.events.empty()) return XR_EVENT_UNAVAILABLE;
  *buffer = state.events.front();
  state.events.pop_front();
  return XR_SUCCESS;
}

XrResult XRAPI_CALL ResultToString(XrInstance, XrResult value, char buffer[XR_MAX_RESULT_STRING_SIZE]) {
  // The list from the reflection header is expanded into one case for each result, so names need
  // not be kept up by hand.
  switch (value) {
#define RESULT_NAME(name, number) \
  case name:                      \
    std::strcpy(buffer, #name);   \
    return XR_SUCCESS;
    XR_LIST_ENUM_XrResult(RESULT_NAME)
#undef RESULT_NAME
        default : break;
  }
  // For numbers that the header does not know, in the form that OpenXR prescribes.
  std::snprintf(buffer, XR_MAX_RESULT_STRING_SIZE, "XR_UNKNOWN_%d", value);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL StructureTypeToString(XrInstance, XrStructureType value, char buffer[XR_MAX_STRUCTURE_NAME_SIZE]) {
  std::snprintf(buffer, XR_MAX_STRUCTURE_NAME_SIZE, "XR_UNKNOWN_STRUCTURE_TYPE_%d", value);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL StringToPath(XrInstance, const char* text, XrPath* path) {
  *path = Runtime().PathOf(text);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL PathToString(XrInstance, XrPath path, uint32_t capacity, uint32_t* count, char* buffer) {
  std::string text = Runtime().TextOf(path);
  if (text.empty()) return XR_ERROR_PATH_INVALID;
  return WriteText(text, capacity, count, buffer);
}

// System ---------------------------------------------------------------------------------------------

XrResult XRAPI_CALL GetSystem(XrInstance, const XrSystemGetInfo* info, XrSystemId* system) {
  // The order of the checks decides what a program learns. A closing runtime is told before a
  // missing headset, since it takes a new instance to get over the first, while for the second it
  // is enough to ask again.
  if (info->formFactor != XR_FORM_FACTOR_HEAD_MOUNTED_DISPLAY) return XR_ERROR_FORM_FACTOR_UNSUPPORTED;
  if (Runtime().isClosing) return XR_ERROR_INSTANCE_LOST;
  if (!Runtime().isConnected) return XR_ERROR_FORM_FACTOR_UNAVAILABLE;
  *system = 1;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetSystemProperties(XrInstance, XrSystemId system, XrSystemProperties* properties) {
  properties->systemId = system;
  properties->vendorId = 1;
  std::strcpy(properties->systemName, "Test headset");
  // The height comes before the width in this struct: 576 by 512 pixels, and up to 16 layers.
  properties->graphicsProperties = {kEyeHeight * 2, kEyeWidth * 2, 16};
  properties->trackingProperties = {XR_TRUE, XR_TRUE};
  return XR_SUCCESS;
}

XrResult XRAPI_CALL EnumerateEnvironmentBlendModes(XrInstance, XrSystemId, XrViewConfigurationType, uint32_t capacity,
                                                   uint32_t* count, XrEnvironmentBlendMode* modes) {
  // Opaque stands first and is left alone when passthrough is not offered, because the count alone
  // cuts off the rest.
  constexpr XrEnvironmentBlendMode kModes[] = {XR_ENVIRONMENT_BLEND_MODE_OPAQUE, XR_ENVIRONMENT_BLEND_MODE_ALPHA_BLEND};
  return List(capacity, count, modes, Runtime().offersPassthrough ? 2 : 1,
              [&](XrEnvironmentBlendMode& target, uint32_t i) { target = kModes[i]; });
}

XrResult XRAPI_CALL EnumerateViewConfigurations(XrInstance, XrSystemId, uint32_t capacity, uint32_t* count,
                                                XrViewConfigurationType* types) {
  return List(capacity, count, types, 1,
              [](XrViewConfigurationType& target, uint32_t) { target = XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO; });
}

XrResult XRAPI_CALL GetViewConfigurationProperties(XrInstance, XrSystemId, XrViewConfigurationType type,
                                                   XrViewConfigurationProperties* properties) {
  properties->viewConfigurationType = type;
  properties->fovMutable = XR_FALSE;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL EnumerateViewConfigurationViews(XrInstance, XrSystemId, XrViewConfigurationType, uint32_t capacity,
                                                    uint32_t* count, XrViewConfigurationView* views) {
  // Images may be up to twice as large as recommended in each direction: 512 by 576 instead of 256
  // by 288.
  return List(capacity, count, views, 2, [](XrViewConfigurationView& target, uint32_t) {
    target.recommendedImageRectWidth = kEyeWidth;
    target.maxImageRectWidth = kEyeWidth * 2;
    target.recommendedImageRectHeight = kEyeHeight;
    target.maxImageRectHeight = kEyeHeight * 2;
    target.recommendedSwapchainSampleCount = 1;
    target.maxSwapchainSampleCount = 4;
  });
}

XrResult XRAPI_CALL GetOpenGLGraphicsRequirements(XrInstance, XrSystemId,
                                                  XrGraphicsRequirementsOpenGLKHR* requirements) {
  requirements->minApiVersionSupported = XR_MAKE_VERSION(4, 0, 0);
  requirements->maxApiVersionSupported = XR_MAKE_VERSION(4, 6, 0);
  // CreateSession refuses to work before this was called, as OpenXR demands of programs.
  Runtime().hasGraphicsRequirements = true;
  return XR_SUCCESS;
}

// Session --------------------------------------------------------------------------------------------

// The textures are made in the program's context, so it has to be current. A test without a display
// may pass its EGL context off as a GLX one.
bool HasCurrentContext(const void* next) {
  // The binding may stand anywhere in the chain of structs. The first one of a known type decides,
  // and without one the session is refused.
  for (auto* base = static_cast<const XrBaseInStructure*>(next); base; base = base->next) {
    if (base->type == XR_TYPE_GRAPHICS_BINDING_EGL_MNDX) {
      auto* binding = reinterpret_cast<const XrGraphicsBindingEGLMNDX*>(base);
      return binding->context != EGL_NO_CONTEXT && binding->context == eglGetCurrentContext() && binding->config &&
             binding->getProcAddress;
    }
    if (base->type == XR_TYPE_GRAPHICS_BINDING_OPENGL_XLIB_KHR) {
      auto* binding = reinterpret_cast<const XrGraphicsBindingOpenGLXlibKHR*>(base);
      // If an EGL context is current, just the context itself is compared. Display and
      // configuration are checked only for a real GLX one.
      if (eglGetCurrentContext() != EGL_NO_CONTEXT) return binding->glxContext == eglGetCurrentContext();
      return binding->glxContext && binding->glxContext == glXGetCurrentContext() && binding->xDisplay &&
             binding->glxFBConfig;
    }
  }
  return false;
}

XrResult XRAPI_CALL CreateSession(XrInstance, const XrSessionCreateInfo* info, XrSession* session) {
  State& state = Runtime();
  // After a crash the program needs a new instance; a new session in the old one is no way out.
  if (state.crash == State::Crash::Told) return XR_ERROR_RUNTIME_FAILURE;
  if (!state.hasGraphicsRequirements) return XR_ERROR_GRAPHICS_REQUIREMENTS_CALL_MISSING;
  if (!HasCurrentContext(info->next)) return XR_ERROR_GRAPHICS_DEVICE_INVALID;
  state.display = eglGetCurrentDisplay();
  // Has to come before LeaveContext, which may make no context current. With GLX this yields
  // EGL_NO_CONTEXT, and UseContext then does nothing.
  state.context = eglGetCurrentContext();
  state.LeaveContext();
  state.hasSession = true;
  state.sessionState = XR_SESSION_STATE_UNKNOWN;
  // Also forgets a wish to end the session before, which would lead the new one straight to
  // EXITING.
  state.isRunning = state.isFrameOpen = state.isEnding = state.isProfileTold = false;
  state.waitedFrames = state.begunFrames = 0;
  *session = reinterpret_cast<XrSession>(&state);
  // Comes last because MoveOn does nothing without hasSession, and starts from the UNKNOWN set
  // above.
  state.MoveOn();
  return XR_SUCCESS;
}

XrResult XRAPI_CALL DestroySession(XrSession) {
  State& state = Runtime();
  while (state.isFrozen) pause();
  // The order is noted as a fault, and the structs are deleted here, so their handles are no
  // longer valid afterwards.
  if (!state.swapchains.empty()) state.Fault("the session was destroyed before its swapchains");
  for (Swapchain* chain : state.swapchains) delete chain;
  state.swapchains.clear();
  state.spaces.clear();
  // Points to swapchains that have just been deleted, so it has to be cleared with them.
  state.submitted = {};
  // With areActionsAttached cleared, actions and bindings can be added again and attached to the
  // next session.
  state.hasSession = state.isRunning = state.areActionsAttached = false;
  // Events of a session that is gone would mislead the program. The loss of the instance still
  // concerns it and stays in the queue.
  std::erase_if(state.events, [](const auto& event) { return event.type != XR_TYPE_EVENT_DATA_INSTANCE_LOSS_PENDING; });
  state.LeaveContext();
  return XR_SUCCESS;
}

XrResult XRAPI_CALL BeginSession(XrSession, const XrSessionBeginInfo*) {
  State& state = Runtime();
  if (state.isRunning) return XR_ERROR_SESSION_RUNNING;
  if (state.sessionState != XR_SESSION_STATE_READY) return XR_ERROR_SESSION_NOT_READY;
  state.isRunning = true;
  // With no frame begun, MoveOn holds the session at READY until the program's first BeginFrame.
  state.waitedFrames = state.begunFrames = 0;
  state.time += 10'000'000'000;  // no frames told the time while the headset was off
  return XR_SUCCESS;
}

XrResult XRAPI_CALL EndSession(XrSession) {
  State& state = Runtime();
  if (!state.isRunning) return XR_ERROR_SESSION_NOT_RUNNING;
  if (state.sessionState != XR_SESSION_STATE_STOPPING) return XR_ERROR_SESSION_NOT_STOPPING;
  state.isRunning = false;
  // IDLE is told first. MoveOn then goes on to EXITING if the session is to end, to READY if the
  // headset is worn again, or stays here.
  state.Enter(XR_SESSION_STATE_IDLE);
  state.MoveOn();
  return XR_SUCCESS;
}

XrResult XRAPI_CALL RequestExitSession(XrSession) {
  State& state = Runtime();
  if (!state.isRunning) return XR_ERROR_SESSION_NOT_RUNNING;
  // The program's wish takes the same way as the test's EndSession. If no frame has been begun
  // yet, the states move on with the first one.
  state.EndSession();
  return XR_SUCCESS;
}

// Spaces ---------------------------------------------------------------------------------------------

XrResult XRAPI_CALL EnumerateReferenceSpaces(XrSession, uint32_t capacity, uint32_t* count,
                                             XrReferenceSpaceType* types) {
  constexpr XrReferenceSpaceType kTypes[] = {XR_REFERENCE_SPACE_TYPE_VIEW, XR_REFERENCE_SPACE_TYPE_LOCAL,
                                             XR_REFERENCE_SPACE_TYPE_STAGE};
  return List(capacity, count, types, 3, [&](XrReferenceSpaceType& target, uint32_t i) { target = kTypes[i]; });
}

XrResult AddSpace(Space space, XrSpace* handle) {
  // Each space has its own allocation, so its handle stays valid when the vector grows.
  Runtime().spaces.push_back(std::make_unique<Space>(space));
  *handle = reinterpret_cast<XrSpace>(Runtime().spaces.back().get());
  return XR_SUCCESS;
}

XrResult XRAPI_CALL CreateReferenceSpace(XrSession, const XrReferenceSpaceCreateInfo* info, XrSpace* space) {
  // A type other than VIEW and LOCAL is taken for the stage.
  Space::Kind kind = info->referenceSpaceType == XR_REFERENCE_SPACE_TYPE_VIEW    ? Space::View
                     : info->referenceSpaceType == XR_REFERENCE_SPACE_TYPE_LOCAL ? Space::Local
                                                                                 : Space::Stage;
  return AddSpace({kind, XR_NULL_HANDLE, XR_NULL_PATH, info->poseInReferenceSpace}, space);
}

XrResult XRAPI_CALL GetReferenceSpaceBoundsRect(XrSession, XrReferenceSpaceType, XrExtent2Df* bounds) {
  *bounds = {0, 0};
  // A success code that says the size of the play area is not known; the bounds have to be zero
  // then.
  return XR_SPACE_BOUNDS_UNAVAILABLE;
}

XrResult XRAPI_CALL CreateActionSpace(XrSession, const XrActionSpaceCreateInfo* info, XrSpace* space) {
  return AddSpace({Space::ActionPose, info->action, info->subactionPath, info->poseInActionSpace}, space);
}

XrResult XRAPI_CALL DestroySpace(XrSpace space) {
  std::erase_if(Runtime().spaces, [&](const auto& each) { return each.get() == reinterpret_cast<Space*>(space); });
  return XR_SUCCESS;
}

// Whatever does not begin with the left hand's path counts as right, an empty text too. Where that
// matters, the caller compares the beginning itself.
int HandOf(const std::string& path) {
  return path.starts_with(kHandPaths[0]) ? 0 : 1;
}

// Where a space's origin is in the room, and whether that is known.
XrPosef PlaceOf(const Space& space, XrSpaceLocationFlags& flags) {
  const State& state = Runtime();
  constexpr XrSpaceLocationFlags kValid =
      XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
  constexpr XrSpaceLocationFlags kSeen =
      XR_SPACE_LOCATION_POSITION_TRACKED_BIT | XR_SPACE_LOCATION_ORIENTATION_TRACKED_BIT;
  // Starts with a pose that is valid and tracked; the cases below take away what is not known.
  flags = kValid | kSeen;
  switch (space.kind) {
    case Space::View:
      // The orientation alone is valid and nothing is tracked. The next line overrules this if the
      // head is not known at all.
      if (!state.isPositionKnown) flags = XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
      if (!state.isHeadKnown) flags = 0;
      return ToXr(state.head);
    case Space::Local:
      return Within(state.local, space.offset);
    case Space::Stage:
      if (!state.isStageKnown) flags = 0;
      return Within(state.stage, space.offset);
    case Space::ActionPose:
      break;
  }
  const std::string handPath = state.TextOf(space.subactionPath);
  const Controller& controller = state.controllers[HandOf(handPath)];
  // The first binding for this hand decides between the aim and the grip pose. Without one, or
  // with the controller switched off, the loop ends without a result.
  for (const std::string& binding : state.BindingsOf(space.action)) {
    if (!binding.starts_with(handPath) || !controller.isConnected) continue;
    // A controller out of sight still has its last pose, valid but not tracked.
    flags = controller.isSeen ? kValid | kSeen : kValid;
    return ToXr(binding.ends_with("aim/pose") ? controller.aim : controller.grip);
  }
  // The pose has no meaning here; the flags tell the caller not to use it.
  flags = 0;
  return kRoomOrigin;
}

XrResult XRAPI_CALL LocateSpace(XrSpace handle, XrSpace base, XrTime time, XrSpaceLocation* location) {
  // The time is checked but not used for a prediction: the poses are those that the test has set
  // at this moment.
  if (time <= 0) return XR_ERROR_TIME_INVALID;
  XrSpaceLocationFlags flags = 0, baseFlags = 0;
  const XrPosef origin = PlaceOf(*reinterpret_cast<const Space*>(base), baseFlags);
  // Both spaces are first placed in the room and then related to each other, so two spaces of
  // different kinds can be compared freely.
  location->pose = SeenFrom(origin, PlaceOf(*reinterpret_cast<const Space*>(handle), flags));
  // A pose is only as good as the weaker of the two: with an unknown stage as the base, nothing is
  // valid.
  location->locationFlags = flags & baseFlags;
  // A position that is not known is set to zero and does not give away the value behind it.
  if (!(location->locationFlags & XR_SPACE_LOCATION_POSITION_VALID_BIT)) location->pose.position = {};
  return XR_SUCCESS;
}

XrResult XRAPI_CALL LocateViews(XrSession, const XrViewLocateInfo* info, XrViewState* viewState, uint32_t capacity,
                                uint32_t* count, XrView* views) {
  if (info->displayTime <= 0) return XR_ERROR_TIME_INVALID;
  const Space head{Space::View, XR_NULL_HANDLE, XR_NULL_PATH, kRoomOrigin};
  XrSpaceLocationFlags flags = 0, baseFlags = 0;
  const XrPosef origin = PlaceOf(*reinterpret_cast<const Space*>(info->space), baseFlags);
  // The head's pose, midway between the eyes, as seen from the space that the program asked for.
  const XrPosef middle = SeenFrom(origin, PlaceOf(head, flags));
  viewState->viewStateFlags = flags & baseFlags;  // the bits have the same values
  const bool hasPosition = viewState->viewStateFlags & XR_VIEW_STATE_POSITION_VALID_BIT;
  return List(capacity, count, views, 2, [&](XrView& target, uint32_t eye) {
    // The distance is along the head's own x axis, so the eyes turn with it. The left eye is eye
    // 0, at -0.032 m.
    target.pose = Within(middle, {{0, 0, 0, 1}, {eye ? kHalfEyeDistance : -kHalfEyeDistance, 0, 0}});
    if (!hasPosition) target.pose.position = {};
    // Each eye sees further to its own side.
    target.fov = eye ? XrFovf{-0.7f, 0.85f, 0.8f, -0.9f} : XrFovf{-0.85f, 0.7f, 0.8f, -0.9f};
  });
}

// Swapchains -----------------------------------------------------------------------------------------

XrResult XRAPI_CALL EnumerateSwapchainFormats(XrSession, uint32_t capacity, uint32_t* count, int64_t* formats) {
  constexpr int64_t kFormats[] = {GL_RGBA8, GL_SRGB8_ALPHA8};
  // The sRGB format is last, so a count of 1 leaves just the linear one.
  return List(capacity, count, formats, Runtime().offersSrgb ? 2 : 1,
              [&](int64_t& target, uint32_t i) { target = kFormats[i]; });
}

XrResult XRAPI_CALL CreateSwapchain(XrSession, const XrSwapchainCreateInfo* info, XrSwapchain* swapchain) {
  if (info->format != GL_SRGB8_ALPHA8 && info->format != GL_RGBA8) return XR_ERROR_SWAPCHAIN_FORMAT_UNSUPPORTED;
  // The textures have to belong to the program's context, as the program is going to draw into
  // them.
  Runtime().UseContext();
  auto* chain = new Swapchain{.width = info->width, .height = info->height, .textures = {}};
  glCreateTextures(GL_TEXTURE_2D, kImages, chain->textures.data());
  // The storage has a single level, and its size cannot be changed later.
  for (GLuint texture : chain->textures)
    glTextureStorage2D(texture, 1, static_cast<GLenum>(info->format), static_cast<GLsizei>(info->width),
                       static_cast<GLsizei>(info->height));
  Runtime().LeaveContext();
  Runtime().swapchains.insert(chain);
  *swapchain = reinterpret_cast<XrSwapchain>(chain);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL DestroySwapchain(XrSwapchain swapchain) {
  auto* chain = reinterpret_cast<Swapchain*>(swapchain);
  State& state = Runtime();
  // An eye that still shows this swapchain would leave Picture with a pointer to freed memory.
  for (const Swapchain*& submitted : state.submitted)
    if (submitted == chain) submitted = nullptr;
  state.UseContext();
  glDeleteTextures(kImages, chain->textures.data());
  state.LeaveContext();
  state.swapchains.erase(chain);
  delete chain;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL EnumerateSwapchainImages(XrSwapchain swapchain, uint32_t capacity, uint32_t* count,
                                             XrSwapchainImageBaseHeader* images) {
  auto* chain = reinterpret_cast<Swapchain*>(swapchain);
  // The caller passes an array of the OpenGL struct under the type of its header, so it has to be
  // cast back before it is indexed.
  return List(capacity, count, reinterpret_cast<XrSwapchainImageOpenGLKHR*>(images), kImages,
              [&](XrSwapchainImageOpenGLKHR& target, uint32_t i) { target.image = chain->textures[i]; });
}

XrResult XRAPI_CALL AcquireSwapchainImage(XrSwapchain swapchain, const XrSwapchainImageAcquireInfo*, uint32_t* index) {
  // This is where CrashInNextFrame strikes: the first call reports a lost instance and notes that
  // this was told, later ones report a lost session.
  if (Runtime().crash != State::Crash::Never)
    return std::exchange(Runtime().crash, State::Crash::Told) == State::Crash::Told ? XR_ERROR_SESSION_LOST
                                                                                    : XR_ERROR_INSTANCE_LOST;
  auto* chain = reinterpret_cast<Swapchain*>(swapchain);
  // The image before has to be released first.
  if (chain->acquired >= 0) return XR_ERROR_CALL_ORDER_INVALID;
  chain->acquired = chain->next;
  chain->next = (chain->next + 1) % kImages;
  chain->isWaited = false;
  *index = static_cast<uint32_t>(chain->acquired);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL WaitSwapchainImage(XrSwapchain swapchain, const XrSwapchainImageWaitInfo*) {
  auto* chain = reinterpret_cast<Swapchain*>(swapchain);
  // One wait belongs to each acquired image; a wait without an image or a second one is out of
  // order.
  if (chain->acquired < 0 || chain->isWaited) return XR_ERROR_CALL_ORDER_INVALID;
  chain->isWaited = true;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL ReleaseSwapchainImage(XrSwapchain swapchain, const XrSwapchainImageReleaseInfo*) {
  auto* chain = reinterpret_cast<Swapchain*>(swapchain);
  // Covers two mistakes, as acquiring clears isWaited: a release without an image, and one without
  // a wait.
  if (!chain->isWaited) return XR_ERROR_CALL_ORDER_INVALID;
  // From here on this is the image that EndFrame and Picture use.
  chain->released = chain->acquired;
  chain->acquired = -1;
  chain->isWaited = false;
  Runtime().LeaveContext();
  return XR_SUCCESS;
}

// Frames ---------------------------------------------------------------------------------------------

XrResult XRAPI_CALL WaitFrame(XrSession, const XrFrameWaitInfo*, XrFrameState* frame) {
  State& state = Runtime();
  if (state.crash == State::Crash::Told) return XR_ERROR_SESSION_LOST;
  while (state.isFrozen) pause();
  if (!state.isRunning) return XR_ERROR_SESSION_NOT_RUNNING;
  // A real runtime may block here until another thread begins the frame. This one returns an error
  // instead, so the test fails and does not hang.
  if (state.waitedFrames != state.begunFrames) {
    state.Fault("xrWaitFrame would wait for ever: the frame before was not begun");
    return XR_ERROR_RUNTIME_FAILURE;
  }
  state.waitedFrames++;
  // Time advances by one period for each frame without a pause, so tests run as fast as they can
  // and get the same times in each run.
  state.time += kFramePeriod;
  // The condition does the work as well: a change that is due moves its origin and is removed from
  // the list, the others wait on.
  std::erase_if(state.spaceChanges, [&](const State::SpaceChange& change) {
    const bool isDue = change.at <= state.time;
    if (isDue) *change.origin = change.wanted;
    return isDue;
  });
  // EndFrame expects exactly this time back.
  frame->predictedDisplayTime = state.time;
  frame->predictedDisplayPeriod = kFramePeriod;
  // Only a session that can be seen needs pictures. The program still has to begin and end its
  // other frames.
  frame->shouldRender =
      state.sessionState == XR_SESSION_STATE_VISIBLE || state.sessionState == XR_SESSION_STATE_FOCUSED;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL BeginFrame(XrSession, const XrFrameBeginInfo*) {
  State& state = Runtime();
  if (state.crash == State::Crash::Told) return XR_ERROR_SESSION_LOST;
  if (!state.isRunning) return XR_ERROR_SESSION_NOT_RUNNING;
  // There has to be exactly one WaitFrame that was not answered yet.
  if (state.waitedFrames != state.begunFrames + 1) return XR_ERROR_CALL_ORDER_INVALID;
  // OpenXR allows beginning a frame without ending the one before. Here it goes through too, but
  // is noted for the test.
  if (state.isFrameOpen) state.Fault("a frame was discarded");
  // Has to be counted before MoveOn, which waits for the first frame to leave READY.
  state.begunFrames++;
  state.isFrameOpen = true;
  state.MoveOn();
  state.LeaveContext();
  return XR_SUCCESS;
}

XrResult XRAPI_CALL EndFrame(XrSession, const XrFrameEndInfo* info) {
  State& state = Runtime();
  if (state.crash == State::Crash::Told) return XR_ERROR_SESSION_LOST;
  if (!state.isFrameOpen) return XR_ERROR_CALL_ORDER_INVALID;
  // Done before the checks, so a frame that is refused is over all the same and the next can
  // begin.
  state.isFrameOpen = false;
  state.LeaveContext();
  // Must be the time from the latest WaitFrame; one that the program has kept from an earlier
  // frame is refused.
  if (info->displayTime != state.time) return XR_ERROR_TIME_INVALID;
  state.frame.count++;
  state.frame.layers = static_cast<int>(info->layerCount);
  state.frame.isTransparent = info->environmentBlendMode == XR_ENVIRONMENT_BLEND_MODE_ALPHA_BLEND;
  // Projection layers with two views are the only kind taken. With no layers the loop does not
  // run, and the eyes keep what an earlier frame submitted.
  for (uint32_t i = 0; i < info->layerCount; i++) {
    if (info->layers[i]->type != XR_TYPE_COMPOSITION_LAYER_PROJECTION) return XR_ERROR_LAYER_INVALID;
    auto* layer = reinterpret_cast<const XrCompositionLayerProjection*>(info->layers[i]);
    if (layer->viewCount != 2) return XR_ERROR_VALIDATION_FAILURE;
    for (int eye = 0; eye < 2; eye++) {
      const XrCompositionLayerProjectionView& view = layer->views[eye];
      auto* chain = reinterpret_cast<Swapchain*>(view.subImage.swapchain);
      // The swapchain needs a released image, and none may be acquired still.
      if (chain->released < 0 || chain->acquired >= 0) {
        state.Fault("a picture was submitted that is not released");
        return XR_ERROR_LAYER_INVALID;
      }
      const XrQuaternionf& q = view.pose.orientation;
      // The squared length may differ from 1 by 0.01. This catches a pose that was left at zeros,
      // where the difference is 1.
      if (std::abs(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w - 1) > 0.01f) return XR_ERROR_POSE_INVALID;
      const XrRect2Di& rectangle = view.subImage.imageRect;
      // The part that is shown may be smaller than the image but not larger.
      if (rectangle.extent.width > int(chain->width) || rectangle.extent.height > int(chain->height))
        return XR_ERROR_SWAPCHAIN_RECT_INVALID;
      // Kept for the test, which compares the pose with LastFrame and the pixels with Picture. If
      // there are several layers, the last one stays.
      state.frame.eyes[eye] = FromXr(view.pose);
      state.submitted[eye] = chain;
    }
  }
  return XR_SUCCESS;
}

// Actions --------------------------------------------------------------------------------------------

XrResult XRAPI_CALL CreateActionSet(XrInstance, const XrActionSetCreateInfo*, XrActionSet* set) {
  // Sets the flag and looks at its old value in one step. There is room for one set, so a second
  // one is refused until the first is destroyed.
  if (std::exchange(Runtime().hasActionSet, true)) return XR_ERROR_NAME_DUPLICATED;
  *set = reinterpret_cast<XrActionSet>(&Runtime());
  return XR_SUCCESS;
}

XrResult XRAPI_CALL DestroyActionSet(XrActionSet) {
  Runtime().hasActionSet = false;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL CreateAction(XrActionSet, const XrActionCreateInfo* info, XrAction* action) {
  State& state = Runtime();
  // Attaching fixes the actions and bindings. They have to be complete before that.
  if (state.areActionsAttached) return XR_ERROR_ACTIONSETS_ALREADY_ATTACHED;
  auto made = std::make_unique<Action>();
  made->type = info->actionType;
  // Copied, since the caller's array need not outlive the call.
  made->subactionPaths.assign(info->subactionPaths, info->subactionPaths + info->countSubactionPaths);
  *action = reinterpret_cast<XrAction>(made.get());
  state.actions.push_back(std::move(made));
  return XR_SUCCESS;
}

// The object stays until the next CreateInstance, so action spaces and bindings that refer to it
// do not dangle.
XrResult XRAPI_CALL DestroyAction(XrAction) {
  return XR_SUCCESS;
}

XrResult XRAPI_CALL SuggestInteractionProfileBindings(XrInstance,
                                                      const XrInteractionProfileSuggestedBinding* suggested) {
  State& state = Runtime();
  if (state.areActionsAttached) return XR_ERROR_ACTIONSETS_ALREADY_ATTACHED;
  const std::string profile = state.TextOf(suggested->interactionProfile);
  // Finds the known profile with the suggested path. A profile that is not among them is accepted
  // without effect, so programs can suggest bindings for other controllers.
  for (ControllerKind kind :
       {ControllerKind::Touch, ControllerKind::Wand, ControllerKind::Simple, ControllerKind::BareHand}) {
    const ControllerProfile& known = ControllerProfile::Of(kind);
    if (profile != known.path) continue;
    for (uint32_t i = 0; i < suggested->countSuggestedBindings; i++) {
      const XrActionSuggestedBinding& binding = suggested->suggestedBindings[i];
      const std::string path = state.TextOf(binding.binding);
      const int hand = HandOf(path);
      // HandOf takes anything else for the right hand, so the beginning is compared as well.
      // "/user/hand/left/input/x/click" becomes hand 0 and "/input/x/click", which the touch
      // controller has; the same for the right hand is a fault.
      if (!path.starts_with(kHandPaths[hand]) || !known.hasInput(path.substr(std::strlen(kHandPaths[hand])), hand)) {
        state.Fault("no such input: " + path);
        return XR_ERROR_PATH_UNSUPPORTED;
      }
      // Kept under the profile's path, so an action can have different inputs for each kind of
      // controller.
      reinterpret_cast<Action*>(binding.action)->bindings[profile].push_back(path);
    }
  }
  return XR_SUCCESS;
}

XrResult XRAPI_CALL AttachSessionActionSets(XrSession, const XrSessionActionSetsAttachInfo*) {
  State& state = Runtime();
  // A session takes its action sets once; DestroySession makes it possible again.
  if (state.areActionsAttached) return XR_ERROR_ACTIONSETS_ALREADY_ATTACHED;
  state.areActionsAttached = true;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetCurrentInteractionProfile(XrSession, XrPath hand, XrInteractionProfileState* profile) {
  State& state = Runtime();
  if (!state.areActionsAttached) return XR_ERROR_ACTIONSET_NOT_ATTACHED;
  // The profile is told from the first SyncActions on, as the event says, and not for a hand whose
  // controller is switched off.
  bool isKnown = state.isProfileTold && state.controllers[HandOf(state.TextOf(hand))].isConnected;
  profile->interactionProfile = isKnown ? state.PathOf(ControllerProfile::Of(state.controllerKind).path) : XR_NULL_PATH;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL SyncActions(XrSession, const XrActionsSyncInfo*) {
  State& state = Runtime();
  if (!state.areActionsAttached) return XR_ERROR_ACTIONSET_NOT_ATTACHED;
  // The first synchronisation of a session, and the first after SetControllers, sends the event
  // that makes the program ask for the profile.
  if (!state.isProfileTold) {
    state.isProfileTold = true;
    XrEventDataBuffer buffer{};
    auto* event = reinterpret_cast<XrEventDataInteractionProfileChanged*>(&buffer);
    event->type = XR_TYPE_EVENT_DATA_INTERACTION_PROFILE_CHANGED;
    event->session = reinterpret_cast<XrSession>(&state);
    state.events.push_back(buffer);
  }
  // Both are success codes. Without focus, Read reports the actions as inactive.
  return state.sessionState == XR_SESSION_STATE_FOCUSED ? XR_SUCCESS : XR_SESSION_NOT_FOCUSED;
}

// What Read finds out, for the functions below to put into their own structs. The defaults are
// those of an inactive action.
struct Reading {
  XrBool32 isActive = XR_FALSE;
  XrBool32 hasChanged = XR_FALSE;
  std::array<float, 2> value{0, 0};
};

// The common part of the functions for action states. It finds the bindings for the present
// controllers and the asked hand, and reads the value straight from what the test has set.
Reading Read(const XrActionStateGetInfo* info) {
  State& state = Runtime();
  auto& action = *reinterpret_cast<Action*>(info->action);
  std::string handPath = state.TextOf(info->subactionPath);
  const Controller& controller = state.controllers[HandOf(handPath)];
  Reading reading;
  // Returns before the last value is touched, so when the focus comes back the value is compared
  // with the one from before.
  if (!controller.isConnected || state.sessionState != XR_SESSION_STATE_FOCUSED) return reading;
  // If several inputs of a hand are bound to the action, the last of them gives the value.
  for (const std::string& binding : state.BindingsOf(info->action)) {
    if (!binding.starts_with(handPath)) continue;
    reading.isActive = XR_TRUE;
    reading.value = ValueOf(binding, controller);
  }
  // Kept for each hand, and zero at first. With the trigger at 0.7 the first reading reports a
  // change, the next one with the same value does not.
  auto& last = action.last[info->subactionPath];
  reading.hasChanged = last != reading.value;
  last = reading.value;
  return reading;
}

XrResult XRAPI_CALL GetActionStateBoolean(XrSession, const XrActionStateGetInfo* info, XrActionStateBoolean* result) {
  Reading reading = Read(info);
  result->isActive = reading.isActive;
  result->changedSinceLastSync = reading.hasChanged;
  // An analogue input can be bound to a boolean action: 0.6 counts as pressed, 0.5 does not.
  result->currentState = reading.value[0] > 0.5f;
  result->lastChangeTime = Runtime().time;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetActionStateFloat(XrSession, const XrActionStateGetInfo* info, XrActionStateFloat* result) {
  Reading reading = Read(info);
  result->isActive = reading.isActive;
  result->changedSinceLastSync = reading.hasChanged;
  result->currentState = reading.value[0];
  result->lastChangeTime = Runtime().time;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetActionStateVector2f(XrSession, const XrActionStateGetInfo* info, XrActionStateVector2f* result) {
  Reading reading = Read(info);
  result->isActive = reading.isActive;
  result->changedSinceLastSync = reading.hasChanged;
  result->currentState = {reading.value[0], reading.value[1]};
  result->lastChangeTime = Runtime().time;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetActionStatePose(XrSession, const XrActionStateGetInfo* info, XrActionStatePose* result) {
  // Tells just whether there is a pose. The pose itself comes from LocateSpace, with the space of
  // this action.
  result->isActive = Read(info).isActive;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL ApplyHapticFeedback(XrSession, const XrHapticActionInfo* info, const XrHapticBaseHeader* header) {
  State& state = Runtime();
  // Tests that the program gets along with a failure here; no pulse is recorded then.
  if (state.refusesVibrations) return XR_ERROR_RUNTIME_FAILURE;
  auto* vibration = reinterpret_cast<const XrHapticVibration*>(header);
  if (vibration->amplitude < 0 || vibration->amplitude > 1) return XR_ERROR_VALIDATION_FAILURE;
  // The shortest possible pulse has a special value that is no length of time, and is recorded as
  // 0. Others are converted from nanoseconds: 50'000'000 become 0.05 s.
  double seconds = vibration->duration == XR_MIN_HAPTIC_DURATION ? 0 : static_cast<double>(vibration->duration) * 1e-9;
  state.pulses.push_back(
      {HandOf(state.TextOf(info->subactionPath)), vibration->amplitude, vibration->frequency, seconds});
  return XR_SUCCESS;
}

XrResult XRAPI_CALL StopHapticFeedback(XrSession, const XrHapticActionInfo*) {
  return XR_SUCCESS;
}

// Scene understanding --------------------------------------------------------------------------------

struct SceneObserver {
  // The room as it was when the computation began. Later changes by the test show up only after
  // the next one.
  std::vector<Plane> snapshot;
  XrTime doneAt = 0;  // 0 before the first computation
};

// Each plane is the child of an object. The first byte of an id is the type, the second the index.
XrUuidMSFT ComponentId(XrSceneComponentTypeMSFT type, uint32_t index) {
  // The index has one byte, so ids are distinct for up to 256 planes.
  return {{static_cast<uint8_t>(type), static_cast<uint8_t>(index)}};
}

XrResult XRAPI_CALL CreateSceneObserverMSFT(XrSession, const XrSceneObserverCreateInfoMSFT*,
                                            XrSceneObserverMSFT* made) {
  *made = reinterpret_cast<XrSceneObserverMSFT>(new SceneObserver);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL DestroySceneObserverMSFT(XrSceneObserverMSFT observer) {
  // The observer belongs to the session and should go first. The fault is noted and the memory is
  // freed anyway.
  if (!Runtime().hasSession) Runtime().Fault("a scene observer was destroyed after its session");
  delete reinterpret_cast<SceneObserver*>(observer);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL ComputeNewSceneMSFT(XrSceneObserverMSFT handle, const XrNewSceneComputeInfoMSFT*) {
  auto& observer = *reinterpret_cast<SceneObserver*>(handle);
  // A computation has to be finished before the next may begin. The 0 of a new observer lets the
  // first one through.
  if (Runtime().time < observer.doneAt) return XR_ERROR_COMPUTE_NEW_SCENE_NOT_COMPLETED_MSFT;
  // Takes the room now but gives it out three frames later, so the program has to ask for the
  // state in the meantime.
  observer = {Runtime().room, Runtime().time + 3 * kFramePeriod};
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetSceneComputeStateMSFT(XrSceneObserverMSFT handle, XrSceneComputeStateMSFT* state) {
  const XrTime doneAt = reinterpret_cast<SceneObserver*>(handle)->doneAt;
  *state = Runtime().time < doneAt ? XR_SCENE_COMPUTE_STATE_UPDATING_MSFT : XR_SCENE_COMPUTE_STATE_COMPLETED_MSFT;
  // Has to be asked apart, as the comparison above would call an observer completed that has not
  // computed anything.
  if (doneAt == 0) *state = XR_SCENE_COMPUTE_STATE_NONE_MSFT;
  return XR_SUCCESS;
}

XrResult XRAPI_CALL CreateSceneMSFT(XrSceneObserverMSFT handle, const XrSceneCreateInfoMSFT*, XrSceneMSFT* scene) {
  const auto& observer = *reinterpret_cast<SceneObserver*>(handle);
  // Refused before the first computation and while one is going on.
  if (observer.doneAt == 0 || Runtime().time < observer.doneAt) return XR_ERROR_COMPUTE_NEW_SCENE_NOT_COMPLETED_MSFT;
  *scene = reinterpret_cast<XrSceneMSFT>(new std::vector<Plane>(observer.snapshot));
  return XR_SUCCESS;
}

// The scene holds its own copy of the planes, so it may be destroyed before or after its observer.
XrResult XRAPI_CALL DestroySceneMSFT(XrSceneMSFT scene) {
  delete reinterpret_cast<std::vector<Plane>*>(scene);
  return XR_SUCCESS;
}

XrResult XRAPI_CALL GetSceneComponentsMSFT(XrSceneMSFT scene, const XrSceneComponentsGetInfoMSFT* info,
                                           XrSceneComponentsMSFT* list) {
  // The plane's kind is the index, so the order has to match its enumerators.
  constexpr XrSceneObjectTypeMSFT kTypes[] = {XR_SCENE_OBJECT_TYPE_WALL_MSFT, XR_SCENE_OBJECT_TYPE_FLOOR_MSFT,
                                              XR_SCENE_OBJECT_TYPE_CEILING_MSFT, XR_SCENE_OBJECT_TYPE_PLATFORM_MSFT};
  const auto& planes = *reinterpret_cast<std::vector<Plane>*>(scene);
  // Planes and objects come in equal numbers, one of each for every entry of the room. What is not
  // asked for as a plane is given as an object.
  const bool isPlane = info->componentType == XR_SCENE_COMPONENT_TYPE_PLANE_MSFT;
  const auto write = [&](XrSceneComponentMSFT& component, uint32_t i) {
    component = {info->componentType, ComponentId(info->componentType, i), {}, Runtime().time};
    // Links plane i to object i, which is how the program learns what the plane is: the type is
    // with the object, the size with the plane.
    if (isPlane) component.parentId = ComponentId(XR_SCENE_COMPONENT_TYPE_OBJECT_MSFT, i);
    // The details are optional. If there is a struct in the chain, it has to be the one for the
    // type asked for, with room for as many entries as the list.
    if (!list->next) return;
    if (isPlane)
      static_cast<XrScenePlanesMSFT*>(list->next)->scenePlanes[i].size = {planes[i].width, planes[i].height};
    else
      static_cast<XrSceneObjectsMSFT*>(list->next)->sceneObjects[i] = {kTypes[static_cast<int>(planes[i].kind)]};
  };
  return List(list->componentCapacityInput, &list->componentCountOutput, list->components,
              static_cast<uint32_t>(planes.size()), write);
}

XrResult XRAPI_CALL LocateSceneComponentsMSFT(XrSceneMSFT scene, const XrSceneComponentsLocateInfoMSFT* info,
                                              XrSceneComponentLocationsMSFT* located) {
  XrSpaceLocationFlags flags = 0;
  // The poses in the scene are kept in the room, so the base has to be placed there as well before
  // they can be compared.
  const XrPosef origin = PlaceOf(*reinterpret_cast<const Space*>(info->baseSpace), flags);
  const auto& planes = *reinterpret_cast<std::vector<Plane>*>(scene);
  // The caller provides the array of locations, which must have exactly one entry for each id.
  if (located->locationCount != info->componentIdCount) return XR_ERROR_SIZE_INSUFFICIENT;
  for (uint32_t i = 0; i < info->componentIdCount; i++) {
    // The second byte is the index from ComponentId. The type does not matter, so an object is
    // located where its plane is.
    const size_t index = info->componentIds[i].bytes[1];
    if (index >= planes.size()) return XR_ERROR_SCENE_COMPONENT_ID_INVALID_MSFT;
    located->locations[i] = {XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT,
                             SeenFrom(origin, ToXr(planes[index].pose))};
  }
  return XR_SUCCESS;
}

// Entry points ---------------------------------------------------------------------------------------

template <class Function>
PFN_xrVoidFunction Entry(Function function) {
  // OpenXR hands out functions under one general pointer type, and the caller casts them back to
  // their own before calling.
  return reinterpret_cast<PFN_xrVoidFunction>(function);
}

XrResult XRAPI_CALL GetInstanceProcAddr(XrInstance, const char* name, PFN_xrVoidFunction* function) {
// Puts the prefix in front, so CreateInstance is found as "xrCreateInstance". A name that ends
// differently from the function here needs its own entry, like the last one.
#define ENTRY(name) \
  { "xr" #name, Entry(name) }
  static const std::map<std::string, PFN_xrVoidFunction> kFunctions = {
      ENTRY(GetInstanceProcAddr),
      ENTRY(EnumerateInstanceExtensionProperties),
      ENTRY(CreateInstance),
      ENTRY(DestroyInstance),
      ENTRY(GetInstanceProperties),
      ENTRY(PollEvent),
      ENTRY(ResultToString),
      ENTRY(StructureTypeToString),
      ENTRY(StringToPath),
      ENTRY(PathToString),
      ENTRY(GetSystem),
      ENTRY(GetSystemProperties),
      ENTRY(EnumerateEnvironmentBlendModes),
      ENTRY(EnumerateViewConfigurations),
      ENTRY(GetViewConfigurationProperties),
      ENTRY(EnumerateViewConfigurationViews),
      ENTRY(CreateSession),
      ENTRY(DestroySession),
      ENTRY(BeginSession),
      ENTRY(EndSession),
      ENTRY(RequestExitSession),
      ENTRY(EnumerateReferenceSpaces),
      ENTRY(CreateReferenceSpace),
      ENTRY(GetReferenceSpaceBoundsRect),
      ENTRY(CreateActionSpace),
      ENTRY(DestroySpace),
      ENTRY(LocateSpace),
      ENTRY(LocateViews),
      ENTRY(EnumerateSwapchainFormats),
      ENTRY(CreateSwapchain),
      ENTRY(DestroySwapchain),
      ENTRY(EnumerateSwapchainImages),
      ENTRY(AcquireSwapchainImage),
      ENTRY(WaitSwapchainImage),
      ENTRY(ReleaseSwapchainImage),
      ENTRY(WaitFrame),
      ENTRY(BeginFrame),
      ENTRY(EndFrame),
      ENTRY(CreateActionSet),
      ENTRY(DestroyActionSet),
      ENTRY(CreateAction),
      ENTRY(DestroyAction),
      ENTRY(SuggestInteractionProfileBindings),
      ENTRY(AttachSessionActionSets),
      ENTRY(GetCurrentInteractionProfile),
      ENTRY(SyncActions),
      ENTRY(GetActionStateBoolean),
      ENTRY(GetActionStateFloat),
      ENTRY(GetActionStateVector2f),
      ENTRY(GetActionStatePose),
      ENTRY(ApplyHapticFeedback),
      ENTRY(StopHapticFeedback),
      ENTRY(CreateSceneObserverMSFT),
      ENTRY(DestroySceneObserverMSFT),
      ENTRY(ComputeNewSceneMSFT),
      ENTRY(GetSceneComputeStateMSFT),
      ENTRY(CreateSceneMSFT),
      ENTRY(DestroySceneMSFT),
      ENTRY(GetSceneComponentsMSFT),
      ENTRY(LocateSceneComponentsMSFT),
      {"xrGetOpenGLGraphicsRequirementsKHR", Entry(GetOpenGLGraphicsRequirements)}};
#undef ENTRY
  // A function that is not in the table gives a null pointer along with the error. A new function
  // has to be added there to be reachable.
  auto found = kFunctions.find(name);
  *function = found == kFunctions.end() ? nullptr : found->second;
  return *function ? XR_SUCCESS : XR_ERROR_FUNCTION_UNSUPPORTED;
}

}  // namespace
}  // namespace testruntime

// Exported with a plain C name, so that a test can look it up in the loaded library. The object
// stays the runtime's own and must not be deleted.
extern "C" __attribute__((visibility("default"))) testruntime::Control* GetTestRuntimeControl() {
  return &testruntime::Runtime();
}

// The loader's own interface; its header is not part of the public ones.
struct LoaderInfo {
  // Filled in by the loader, so the order and types of the members must match its own struct
  // exactly.
  uint32_t structType, structVersion;
  size_t structSize;
  uint32_t minInterfaceVersion, maxInterfaceVersion;
  XrVersion minApiVersion, maxApiVersion;
};
// The loader provides this one too, but the last three members are for the runtime to fill in.
struct RuntimeRequest {
  uint32_t structType, structVersion;
  size_t structSize;
  uint32_t runtimeInterfaceVersion;
  XrVersion runtimeApiVersion;
  PFN_xrGetInstanceProcAddr getInstanceProcAddr;
};

// The loader calls this after loading the library, before it asks for other functions. What it
// gets here is the one pointer through which it reaches the rest.
extern "C" __attribute__((visibility("default"))) XrResult XRAPI_CALL
xrNegotiateLoaderRuntimeInterface(const LoaderInfo* loader, RuntimeRequest* request) {
  // Version 1 of the interface is the one spoken here, so a loader that asks for a higher one at
  // least is turned away.
  if (!loader || !request || loader->minInterfaceVersion > 1) return XR_ERROR_INITIALIZATION_FAILED;
  request->runtimeInterfaceVersion = 1;
  request->runtimeApiVersion = XR_CURRENT_API_VERSION;
  request->getInstanceProcAddr = testruntime::GetInstanceProcAddr;
  return XR_SUCCESS;
}
