#include "engine/core/Log.h"
#include "engine/devices/FramePacer.h"
#include "engine/devices/Headset.h"
#include "engine/devices/openxr/Controllers.h"
#include "engine/devices/openxr/Graphics.h"
#include "engine/devices/openxr/OpenXr.h"
#include "engine/devices/openxr/Passthrough.h"
#include "engine/devices/openxr/Pictures.h"
#include "engine/devices/openxr/PlaneDetection.h"
#include "engine/devices/XrDevice.h"

namespace engine {
namespace openxr {
namespace {

// Where a run-time knows no floor, its origin is taken to be the eyes of a person of common height.
constexpr float kAssumedEyeHeight = 1.65f;
// Some run-times give the focus to a headset that lies on a desk. It is worn once it has been this high for this long.
constexpr float kLowestWornHeight = 1;
constexpr XrDuration kTimeToPutOn = 1'000'000'000;  // nanoseconds

constexpr auto kNoRuntime = "no OpenXR run-time is installed and running";

XrResult CreateInstance(std::span<const char* const> extensions, XrInstance& instance) {
  XrInstanceCreateInfo info{.type = XR_TYPE_INSTANCE_CREATE_INFO};
  SetText(info.applicationInfo.applicationName, "Brindlow XR");
  SetText(info.applicationInfo.engineName, "Brindlow");
  info.applicationInfo.apiVersion = XR_MAKE_VERSION(1, 0, 0);  // newer headers would shut out older run-times
  info.enabledExtensionCount = static_cast<uint32_t>(extensions.size());
  info.enabledExtensionNames = extensions.data();
  XrResult result = xrCreateInstance(&info, &instance);
  if (XR_FAILED(result)) instance = XR_NULL_HANDLE;
  return result;
}

XrResult GetSystem(XrInstance instance, XrSystemId& system) {
  XrSystemGetInfo info{.type = XR_TYPE_SYSTEM_GET_INFO};
  info.formFactor = XR_FORM_FACTOR_HEAD_MOUNTED_DISPLAY;
  return xrGetSystem(instance, &info, &system);
}

std::string RuntimeNameOf(XrInstance instance) {
  XrInstanceProperties properties{.type = XR_TYPE_INSTANCE_PROPERTIES};
  return XR_SUCCEEDED(xrGetInstanceProperties(instance, &properties)) ? properties.runtimeName : "The run-time";
}

class OpenXrDevice final : public XrDevice {
 public:
  ~OpenXrDevice() override;
  bool Open(const GraphicsContext& context, std::string& reason);

  std::string HeadsetName() const override { return headsetName_; }
  std::string RuntimeName() const override { return runtimeName_; }
  std::string ControllerName(Hand hand) const override { return controllers_->Name(hand); }

  bool MayComeBack() const override { return !wasLeft_; }
  void Update() override;
  bool HasDisplay() const override { return true; }
  const HeadsetPictures& BeginPictures() override;
  void EndPictures() override;

  void Vibrate(Hand hand, float amplitude, float seconds, float frequency) override {
    if (presence_ == Presence::Focused) controllers_->Vibrate(hand, amplitude, seconds, frequency);
  }
  bool HasPassthrough() const override { return passthrough_->IsAvailable(); }
  void SetPassthrough(bool on) override { passthrough_->Set(on); }
  void SetPlaneDetection(bool on) override { planes_->Set(on); }
  std::span<const RoomPlane> Planes() const override { return planes_->Planes(); }

 private:
  bool CreateInstance(const GraphicsContext& context, std::string& reason);
  bool FindHeadset(std::string& reason);
  bool CreateOrigin();

  void ReadEvents();
  void Enter(XrSessionState state);
  void WaitForFrame();
  void EndFrame();
  void LocateHead();
  void NoticePlacement();
  bool CheckLoss(XrResult result, const char* call);

  XrInstance instance_ = XR_NULL_HANDLE;
  std::vector<std::string> extensions_;
  XrSystemId system_ = XR_NULL_SYSTEM_ID;
  std::string headsetName_, runtimeName_;
  std::unique_ptr<Controllers> controllers_;

  XrSession session_ = XR_NULL_HANDLE;
  std::unique_ptr<Pictures> pictures_;
  std::unique_ptr<Passthrough> passthrough_;
  std::unique_ptr<PlaneDetection> planes_;
  XrSpace origin_ = XR_NULL_HANDLE;
  XrSpace headSpace_ = XR_NULL_HANDLE;

  bool isRunning_ = false;
  bool wasLeft_ = false;
  bool wasFocused_ = false, wasWorn_ = false;
  XrTime lastLow_ = 0;                // when the head was last too low to be worn; 0: never
  std::optional<XrTime> recentreAt_;  // when the run-time's new origin takes effect
  enum class Frame { None, Waited, Begun } frame_ = Frame::None;
  XrFrameState frameState_{.type = XR_TYPE_FRAME_STATE};
  HeadsetPictures nothing_;
  FramePacer idlePacer_{60};
};

OpenXrDevice::~OpenXrDevice() {
  pictures_.reset();
  passthrough_.reset();
  planes_.reset();
  if (controllers_) controllers_->Detach();
  if (origin_ != XR_NULL_HANDLE) xrDestroySpace(origin_);
  if (headSpace_ != XR_NULL_HANDLE) xrDestroySpace(headSpace_);
  if (session_ != XR_NULL_HANDLE) xrDestroySession(session_);
  if (instance_ != XR_NULL_HANDLE) xrDestroyInstance(instance_);
}

// Opening -------------------------------------------------------------------------------------------

bool OpenXrDevice::Open(const GraphicsContext& context, std::string& reason) {
  if (!CreateInstance(context, reason) || !FindHeadset(reason)) return false;
  XrResult result = openxr::CreateSession(instance_, system_, context.NativeHandles(), session_);
  if (!Check(result, "xrCreateSession")) {
    reason = "the headset's run-time can't draw with this graphics driver";
    return false;
  }
  controllers_ = std::make_unique<Controllers>(instance_, extensions_);
  pictures_ = std::make_unique<Pictures>(instance_, system_, session_);
  passthrough_ = std::make_unique<Passthrough>(instance_, system_, session_, extensions_);
  planes_ = std::make_unique<PlaneDetection>(instance_, session_, extensions_);
  if (controllers_->Attach(session_) && pictures_->IsReady() && CreateOrigin()) return true;
  reason = "the headset's run-time lacks what is needed, see the log";
  return false;
}

bool OpenXrDevice::CreateInstance(const GraphicsContext& context, std::string& reason) {
  auto properties = List(XrExtensionProperties{.type = XR_TYPE_EXTENSION_PROPERTIES},
                         [](uint32_t capacity, uint32_t* count, XrExtensionProperties* items) {
                           return xrEnumerateInstanceExtensionProperties(nullptr, capacity, count, items);
                         });
  if (properties.empty()) {
    reason = kNoRuntime;
    return false;
  }
  std::vector<std::string> offered;
  for (const auto& property : properties) offered.push_back(property.extensionName);
  const char* graphics = GraphicsExtension(context.NativeHandles(), offered);
  if (!graphics) {
    reason = "the headset's run-time can't share the OpenGL context";
    return false;
  }
  extensions_ = {graphics};
  if (extensions_[0] != "XR_KHR_opengl_enable") extensions_.push_back("XR_KHR_opengl_enable");
  std::vector<std::string> wanted = Controllers::WantedExtensions();
  wanted.push_back(XR_FB_PASSTHROUGH_EXTENSION_NAME);
  wanted.push_back(PlaneDetection::kExtension);
  for (const std::string& name : wanted)
    if (std::find(offered.begin(), offered.end(), name) != offered.end()) extensions_.push_back(name);

  std::vector<const char*> names;
  for (const std::string& name : extensions_) names.push_back(name.c_str());
  if (XrResult result = openxr::CreateInstance(names, instance_); XR_FAILED(result)) {
    reason = fmt::format("the OpenXR run-time does not start (error {})", static_cast<int>(result));
    return false;
  }
  return true;
}

bool OpenXrDevice::FindHeadset(std::string& reason) {
  runtimeName_ = RuntimeNameOf(instance_);
  if (XR_FAILED(GetSystem(instance_, system_))) {
    reason = fmt::format("{} finds no headset", runtimeName_);
    return false;
  }
  XrSystemProperties properties{.type = XR_TYPE_SYSTEM_PROPERTIES};
  if (Check(xrGetSystemProperties(instance_, system_, &properties), "xrGetSystemProperties"))
    headsetName_ = properties.systemName;
  return true;
}

bool OpenXrDevice::CreateOrigin() {
  auto types = List(XR_REFERENCE_SPACE_TYPE_VIEW, [&](uint32_t capacity, uint32_t* count, XrReferenceSpaceType* items) {
    return xrEnumerateReferenceSpaces(session_, capacity, count, items);
  });
  bool knowsFloor = std::find(types.begin(), types.end(), XR_REFERENCE_SPACE_TYPE_STAGE) != types.end();
  XrReferenceSpaceCreateInfo info{.type = XR_TYPE_REFERENCE_SPACE_CREATE_INFO};
  info.poseInReferenceSpace = kOrigin;
  info.referenceSpaceType = knowsFloor ? XR_REFERENCE_SPACE_TYPE_STAGE : XR_REFERENCE_SPACE_TYPE_LOCAL;
  if (!knowsFloor) info.poseInReferenceSpace.position.y = -kAssumedEyeHeight;
  if (!Check(xrCreateReferenceSpace(session_, &info, &origin_), "xrCreateReferenceSpace")) return false;
  info.poseInReferenceSpace = kOrigin;
  info.referenceSpaceType = XR_REFERENCE_SPACE_TYPE_VIEW;
  return Check(xrCreateReferenceSpace(session_, &info, &headSpace_), "xrCreateReferenceSpace");
}

// Running -------------------------------------------------------------------------------------------

bool OpenXrDevice::CheckLoss(XrResult result, const char* call) {
  if (result == XR_ERROR_SESSION_LOST || result == XR_ERROR_INSTANCE_LOST || result == XR_ERROR_RUNTIME_FAILURE) {
    presence_ = Presence::Lost;
    isRunning_ = false;
  }
  return Check(result, call);
}

void OpenXrDevice::ReadEvents() {
  for (;;) {
    XrEventDataBuffer event{.type = XR_TYPE_EVENT_DATA_BUFFER};
    XrResult result = xrPollEvent(instance_, &event);
    if (result == XR_EVENT_UNAVAILABLE || !CheckLoss(result, "xrPollEvent")) return;
    switch (event.type) {
      case XR_TYPE_EVENT_DATA_SESSION_STATE_CHANGED:
        Enter(reinterpret_cast<const XrEventDataSessionStateChanged&>(event).state);
        break;
      case XR_TYPE_EVENT_DATA_INTERACTION_PROFILE_CHANGED:
        controllers_->UpdateNames();
        break;
      case XR_TYPE_EVENT_DATA_REFERENCE_SPACE_CHANGE_PENDING:
        recentreAt_ = reinterpret_cast<const XrEventDataReferenceSpaceChangePending&>(event).changeTime;
        break;
      case XR_TYPE_EVENT_DATA_INSTANCE_LOSS_PENDING:
        presence_ = Presence::Lost;
        break;
      default:
        break;
    }
  }
}

void OpenXrDevice::Enter(XrSessionState state) {
  switch (state) {
    case XR_SESSION_STATE_READY: {
      XrSessionBeginInfo info{.type = XR_TYPE_SESSION_BEGIN_INFO};
      info.primaryViewConfigurationType = XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO;
      isRunning_ = CheckLoss(xrBeginSession(session_, &info), "xrBeginSession");
      frame_ = Frame::None;
      break;
    }
    case XR_SESSION_STATE_STOPPING:
      EndFrame();
      isRunning_ = false;
      CheckLoss(xrEndSession(session_), "xrEndSession");
      presence_ = Presence::Absent;
      break;
    case XR_SESSION_STATE_VISIBLE:
      presence_ = Presence::Visible;
      break;
    case XR_SESSION_STATE_FOCUSED:
      presence_ = Presence::Focused;
      break;
    case XR_SESSION_STATE_LOSS_PENDING:
    case XR_SESSION_STATE_EXITING:
      wasLeft_ = state == XR_SESSION_STATE_EXITING;
      presence_ = Presence::Lost;
      isRunning_ = false;
      break;
    default:
      presence_ = Presence::Absent;
      break;
  }
}

void OpenXrDevice::Update() {
  if (presence_ == Presence::Lost) return;
  ReadEvents();
  WaitForFrame();
  if (!isRunning_) {
    for (Hand hand : kHands) EditController(hand) = {};
    if (presence_ != Presence::Lost) idlePacer_.Wait();
    return;
  }
  LocateHead();
  NoticePlacement();
  planes_->Update(origin_, frameState_.predictedDisplayTime);
  controllers_->Sync();
  for (Hand hand : kHands) controllers_->Read(hand, origin_, frameState_.predictedDisplayTime, EditController(hand));
}

void OpenXrDevice::WaitForFrame() {
  if (!isRunning_) return;
  EndFrame();  // if it wasn't drawn: the run-time would wait for its end forever
  XrFrameWaitInfo info{.type = XR_TYPE_FRAME_WAIT_INFO};
  frameState_ = {.type = XR_TYPE_FRAME_STATE};
  if (CheckLoss(xrWaitFrame(session_, &info, &frameState_), "xrWaitFrame")) frame_ = Frame::Waited;
}

void OpenXrDevice::LocateHead() {
  XrSpaceLocation location{.type = XR_TYPE_SPACE_LOCATION};
  if (!Check(xrLocateSpace(headSpace_, origin_, frameState_.predictedDisplayTime, &location), "xrLocateSpace")) return;
  head_.hasPosition = location.locationFlags & XR_SPACE_LOCATION_POSITION_VALID_BIT;
  head_.hasRotation = location.locationFlags & XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
  if (head_.hasPosition) head_.pose.position = ToEngine(location.pose.position);
  if (head_.hasRotation) head_.pose.rotation = ToEngine(location.pose.orientation);
}

void OpenXrDevice::NoticePlacement() {
  if (!head_.hasRotation) return;
  const XrTime now = frameState_.predictedDisplayTime;
  if (recentreAt_ && now >= *recentreAt_) {
    recentreAt_.reset();
    placement_ = Placement::Recentre;
  }
  if (wasWorn_ || presence_ != Presence::Focused || !head_.hasPosition) return;
  if (head_.pose.position.y < kLowestWornHeight) lastLow_ = now;
  wasWorn_ = lastLow_ == 0 || now - lastLow_ > kTimeToPutOn;
  if (!std::exchange(wasFocused_, true) || wasWorn_) placement_ = Placement::Recentre;
}

const HeadsetPictures& OpenXrDevice::BeginPictures() {
  if (frame_ != Frame::Waited) return nothing_;
  XrFrameBeginInfo info{.type = XR_TYPE_FRAME_BEGIN_INFO};
  if (!CheckLoss(xrBeginFrame(session_, &info), "xrBeginFrame")) return nothing_;
  frame_ = Frame::Begun;
  return frameState_.shouldRender ? pictures_->Begin(origin_, frameState_.predictedDisplayTime) : nothing_;
}

void OpenXrDevice::EndPictures() {
  EndFrame();
}

void OpenXrDevice::EndFrame() {
  if (frame_ == Frame::None) return;
  if (frame_ == Frame::Waited) {
    XrFrameBeginInfo info{.type = XR_TYPE_FRAME_BEGIN_INFO};
    frameState_.shouldRender = XR_FALSE;
    if (!CheckLoss(xrBeginFrame(session_, &info), "xrBeginFrame")) return;
  }
  frame_ = Frame::None;

  std::array<const XrCompositionLayerBaseHeader*, 2> layers{};
  uint32_t layerCount = 0;
  XrCompositionLayerProjection projection{.type = XR_TYPE_COMPOSITION_LAYER_PROJECTION};
  if (frameState_.shouldRender) {
    pictures_->End();
    const auto& views = pictures_->LayerViews();
    if (passthrough_->Layer()) layers[layerCount++] = passthrough_->Layer();
    if (!views.empty()) {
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
}  // namespace openxr

std::unique_ptr<XrDevice> OpenHeadset(const GraphicsContext& context, std::string& reason) {
  // Most machines have no run-time: the loader need not complain about it on the console as well.
  setenv("XR_LOADER_DEBUG", "none", 0);
  auto device = std::make_unique<openxr::OpenXrDevice>();
  if (!device->Open(context, reason)) return nullptr;
  return device;
}

struct HeadsetSearch::Connection {
  XrInstance instance = XR_NULL_HANDLE;
  ~Connection() {
    if (instance != XR_NULL_HANDLE) xrDestroyInstance(instance);
  }
};

HeadsetSearch::HeadsetSearch() = default;
HeadsetSearch::~HeadsetSearch() = default;

std::string HeadsetSearch::Look() {
  if (!connection_) {
    auto connection = std::make_unique<Connection>();
    if (XR_FAILED(openxr::CreateInstance({}, connection->instance))) return openxr::kNoRuntime;
    connection_ = std::move(connection);
  }
  XrSystemId system = XR_NULL_SYSTEM_ID;
  const XrResult result = openxr::GetSystem(connection_->instance, system);
  if (XR_SUCCEEDED(result)) return "";
  if (result == XR_ERROR_FORM_FACTOR_UNAVAILABLE || result == XR_ERROR_FORM_FACTOR_UNSUPPORTED)
    return fmt::format("{} finds no headset", openxr::RuntimeNameOf(connection_->instance));
  connection_.reset();  // the run-time has gone
  return openxr::kNoRuntime;
}

}  // namespace engine
