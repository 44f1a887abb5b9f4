/*
 * Keeps one swapchain for each eye and lends its images to the renderer. Begin locates the eyes,
 * takes an image from each chain and fills in two matching lists: eyes and targets for the
 * renderer, layer views for the run-time. End gives the images back, and must come before the
 * layer views go to xrEndFrame. If the eyes can't be located, the old layer views stay, so the
 * last pictures are shown again.
 */
#include "engine/devices/openxr/Pictures.h"

#include "engine/devices/openxr/Graphics.h"

namespace engine::openxr {

constexpr XrViewConfigurationType kTwoEyes = XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO;

Pictures::Pictures(Instance& instance, XrSystemId system, XrSession session) : instance_(instance), session_(session) {
  auto views =
      List(XrViewConfigurationView{.type = XR_TYPE_VIEW_CONFIGURATION_VIEW},
           [&](uint32_t capacity, uint32_t* count, XrViewConfigurationView* items) {
             return xrEnumerateViewConfigurationViews(instance.Handle(), system, kTwoEyes, capacity, count, items);
           });
  auto formats = List(int64_t(0), [&](uint32_t capacity, uint32_t* count, int64_t* items) {
    return xrEnumerateSwapchainFormats(session, capacity, count, items);
  });
  for (const XrViewConfigurationView& view : views) {
    XrSwapchainCreateInfo info{.type = XR_TYPE_SWAPCHAIN_CREATE_INFO};
    info.usageFlags =
        XR_SWAPCHAIN_USAGE_COLOR_ATTACHMENT_BIT | XR_SWAPCHAIN_USAGE_TRANSFER_DST_BIT | XR_SWAPCHAIN_USAGE_SAMPLED_BIT;
    info.format = ChooseFormat(formats);
    // The targets pass this on to the renderer, along with the texture.
    isLinear_ = IsLinear(info.format);
    info.sampleCount = 1;  // the renderer smooths edges itself
    info.width = view.recommendedImageRectWidth;
    info.height = view.recommendedImageRectHeight;
    info.faceCount = info.arraySize = info.mipCount = 1;
    Chain chain{.swapchain = XR_NULL_HANDLE, .size = Int2(info.width, info.height), .textures = {}};
    // Leaves fewer than two chains, so IsReady is false and the device doesn't open. A chain is
    // stored only once its swapchain exists, so the destructor meets no null handle.
    if (!instance_.Check(xrCreateSwapchain(session, &info, &chain.swapchain), "xrCreateSwapchain")) break;
    chain.textures = TexturesOf(chain.swapchain);
    chains_.push_back(std::move(chain));
  }
}

Pictures::~Pictures() {
  for (const Chain& chain : chains_) xrDestroySwapchain(chain.swapchain);
}

// Acquiring only tells which image is next; the run-time may still be reading it, so nothing may
// be drawn before the wait is over. The last check keeps the index within the textures that are
// known.
bool Pictures::Take(const Chain& chain, uint32_t& image) const {
  XrSwapchainImageAcquireInfo acquire{.type = XR_TYPE_SWAPCHAIN_IMAGE_ACQUIRE_INFO};
  XrSwapchainImageWaitInfo wait{.type = XR_TYPE_SWAPCHAIN_IMAGE_WAIT_INFO};
  wait.timeout = XR_INFINITE_DURATION;
  return instance_.Check(xrAcquireSwapchainImage(chain.swapchain, &acquire, &image), "xrAcquireSwapchainImage") &&
         instance_.Check(xrWaitSwapchainImage(chain.swapchain, &wait), "xrWaitSwapchainImage") &&
         image < chain.textures.size();
}

// Without a position the eyes turn about the place where the head last was.
void Pictures::KeepPosition(std::array<XrView, 2>& views, bool isValid) {
  const auto placeOf = [](const XrView& view) {
    return Vec3(view.pose.position.x, view.pose.position.y, view.pose.position.z);
  };
  // Remembers the middle and the distance of the eyes each time they are known, for the frames in
  // which they aren't.
  if (isValid) {
    betweenEyes_ = (placeOf(views[0]) + placeOf(views[1])) / 2.0f;
    eyeDistance_ = glm::distance(placeOf(views[0]), placeOf(views[1]));
    return;
  }
  for (size_t eye = 0; eye < views.size(); eye++) {
    // The sum is done in OpenXR's axes, since the result goes back into the views. With no turn
    // and the starting values, the eyes come to x = -0.032 and 0.032 at a height of 1.65; with a
    // turn they swing about the middle.
    const XrQuaternionf& turn = views[eye].pose.orientation;
    const Vec3 place =
        betweenEyes_ + Quat(turn.w, turn.x, turn.y, turn.z) * Vec3((eye == 0 ? -0.5f : 0.5f) * eyeDistance_, 0, 0);
    views[eye].pose.position = {place.x, place.y, place.z};
  }
}

const HeadsetPictures& Pictures::Begin(XrSpace origin, XrTime time) {
  // Emptied first, so that each early return hands out no pictures. layerViews_ is left alone
  // until the eyes are located.
  pictures_.eyes.clear();
  pictures_.targets.clear();

  XrViewLocateInfo info{.type = XR_TYPE_VIEW_LOCATE_INFO};
  info.viewConfigurationType = kTwoEyes;
  info.displayTime = time;
  info.space = origin;
  XrViewState state{.type = XR_TYPE_VIEW_STATE};
  std::array<XrView, 2> views{XrView{.type = XR_TYPE_VIEW}, XrView{.type = XR_TYPE_VIEW}};
  uint32_t count = 0;
  if (chains_.size() != views.size() ||
      !instance_.Check(xrLocateViews(session_, &info, &state, uint32_t(views.size()), &count, views.data()),
                       "xrLocateViews") ||
      !(state.viewStateFlags & XR_VIEW_STATE_ORIENTATION_VALID_BIT))
    return pictures_;
  // Done before the loop, so that the renderer's eyes and the layer get the same corrected place.
  KeepPosition(views, state.viewStateFlags & XR_VIEW_STATE_POSITION_VALID_BIT);

  layerViews_.clear();
  // Set before the first image is taken, because End would otherwise give nothing back when the
  // second eye fails.
  areTaken_ = true;
  for (size_t eye = 0; eye < views.size(); eye++) {
    const Chain& chain = chains_[eye];
    const XrView& view = views[eye];
    uint32_t image = 0;
    if (!Take(chain, image)) {
      // Gives back the image of an eye that was already done, then drops both lists: a layer with
      // one eye must not go out.
      End();
      layerViews_.clear();
      pictures_ = {};
      return pictures_;
    }
    // The renderer gets the tangents of the angles, which are the edges of the view at distance 1.
    // An edge at -45 degrees becomes -1.
    pictures_.eyes.push_back({ToEngine(view.pose), std::tan(view.fov.angleLeft), std::tan(view.fov.angleRight),
                              std::tan(view.fov.angleDown), std::tan(view.fov.angleUp)});
    pictures_.targets.push_back(
        {.texture = chain.textures[image], .layer = -1, .corner = Int2(0), .size = chain.size, .isLinear = isLinear_});
    XrCompositionLayerProjectionView layer{.type = XR_TYPE_COMPOSITION_LAYER_PROJECTION_VIEW};
    // The pose and angles have to be those the picture is drawn with, as the run-time uses them to
    // fit it to where the head really is when it is shown.
    layer.pose = view.pose;
    layer.fov = view.fov;
    layer.subImage.swapchain = chain.swapchain;
    layer.subImage.imageRect.extent = {chain.size.x, chain.size.y};
    layerViews_.push_back(layer);
  }
  return pictures_;
}

void Pictures::End() {
  // Makes a second call harmless, and also a call after Begin has returned without taking images.
  if (!std::exchange(areTaken_, false)) return;
  XrSwapchainImageReleaseInfo info{.type = XR_TYPE_SWAPCHAIN_IMAGE_RELEASE_INFO};
  // Goes by the layer views, as there is one for each eye that was fully taken. A failed release
  // empties them, which ends the loop and leaves the frame without our layer.
  for (size_t eye = 0; eye < layerViews_.size(); eye++)
    if (!instance_.Check(xrReleaseSwapchainImage(chains_[eye].swapchain, &info), "xrReleaseSwapchainImage"))
      layerViews_.clear();
}

}  // namespace engine::openxr
