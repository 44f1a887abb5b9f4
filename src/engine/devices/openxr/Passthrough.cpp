/*
 * Shows the real surroundings through one of two ways, chosen in the constructor by what the
 * run-time offers. With the alpha blend mode, Set merely changes what BlendMode returns for the
 * next frame. Otherwise Set makes a passthrough layer when first switched on and starts or pauses
 * it later, and the device puts Layer beneath its own picture. The blend mode wins where both
 * exist.
 */
#include "engine/devices/openxr/Passthrough.h"

namespace engine::openxr {
namespace {

// Run-times know the layers also for headsets that have no cameras.
bool HasLayers(Instance& instance, XrSystemId system) {
  // The extension is looked for first, as its structure may be chained to the properties only
  // where it is known.
  const std::vector<std::string>& extensions = instance.Extensions();
  if (std::find(extensions.begin(), extensions.end(), XR_FB_PASSTHROUGH_EXTENSION_NAME) == extensions.end())
    return false;
  XrSystemPassthroughPropertiesFB cameras{.type = XR_TYPE_SYSTEM_PASSTHROUGH_PROPERTIES_FB};
  XrSystemProperties properties{.type = XR_TYPE_SYSTEM_PROPERTIES, .next = &cameras};
  return instance.Check(xrGetSystemProperties(instance.Handle(), system, &properties), "xrGetSystemProperties") &&
         cameras.supportsPassthrough;
}

}  // namespace

Passthrough::Passthrough(Instance& instance, XrSystemId system, XrSession session)
    : instance_(instance), session_(session) {
  auto modes =
      List(XR_ENVIRONMENT_BLEND_MODE_OPAQUE, [&](uint32_t capacity, uint32_t* count, XrEnvironmentBlendMode* items) {
        return xrEnumerateEnvironmentBlendModes(instance.Handle(), system, XR_VIEW_CONFIGURATION_TYPE_PRIMARY_STEREO,
                                                capacity, count, items);
      });
  auto offers = [&](XrEnvironmentBlendMode mode) { return std::find(modes.begin(), modes.end(), mode) != modes.end(); };
  hasBlendMode_ = offers(XR_ENVIRONMENT_BLEND_MODE_ALPHA_BLEND);
  // If the list is empty, the opaque mode stays. If it holds the additive mode alone, that one
  // becomes the usual.
  if (!offers(usualMode_) && !modes.empty()) usualMode_ = modes.front();  // see-through glasses have no opaque one
  hasLayers_ = HasLayers(instance, system);
}

Passthrough::~Passthrough() {
  // Nothing was ever switched on by way of a layer. A passthrough whose layer couldn't be made
  // does get past this line and is destroyed below.
  if (passthrough_ == XR_NULL_HANDLE) return;
  auto destroyLayer = FindFunction<PFN_xrDestroyPassthroughLayerFB>(instance_.Handle(), "xrDestroyPassthroughLayerFB");
  auto destroy = FindFunction<PFN_xrDestroyPassthroughFB>(instance_.Handle(), "xrDestroyPassthroughFB");
  // The layer was made from the passthrough, so it goes first.
  if (destroyLayer && layer_.layerHandle != XR_NULL_HANDLE) destroyLayer(layer_.layerHandle);
  if (destroy) destroy(passthrough_);
}

bool Passthrough::CreateLayer() {
  auto create = FindFunction<PFN_xrCreatePassthroughFB>(instance_.Handle(), "xrCreatePassthroughFB");
  auto createLayer = FindFunction<PFN_xrCreatePassthroughLayerFB>(instance_.Handle(), "xrCreatePassthroughLayerFB");
  // Both functions are needed before anything is made, or a passthrough could be left without a
  // layer.
  if (!create || !createLayer) return false;
  XrPassthroughCreateInfoFB info{.type = XR_TYPE_PASSTHROUGH_CREATE_INFO_FB};
  // Both parts start running when made, so Set needs no extra start the first time.
  info.flags = XR_PASSTHROUGH_IS_RUNNING_AT_CREATION_BIT_FB;
  if (!instance_.Check(create(session_, &info, &passthrough_), "xrCreatePassthroughFB")) return false;
  XrPassthroughLayerCreateInfoFB layerInfo{.type = XR_TYPE_PASSTHROUGH_LAYER_CREATE_INFO_FB};
  layerInfo.passthrough = passthrough_;
  layerInfo.flags = XR_PASSTHROUGH_IS_RUNNING_AT_CREATION_BIT_FB;
  layerInfo.purpose = XR_PASSTHROUGH_LAYER_PURPOSE_RECONSTRUCTION_FB;
  // Set once, as layer_ lives as long as this object and the same record is handed to each frame
  // that shows it.
  layer_.flags = XR_COMPOSITION_LAYER_BLEND_TEXTURE_SOURCE_ALPHA_BIT;
  return instance_.Check(createLayer(session_, &layerInfo, &layer_.layerHandle), "xrCreatePassthroughLayerFB");
}

void Passthrough::Set(bool on) {
  if (on == isOn_ || !IsAvailable()) return;
  isOn_ = on;
  // Nothing to start or pause: the next frame that ends asks for BlendMode.
  if (hasBlendMode_) return;
  if (passthrough_ == XR_NULL_HANDLE) {
    // After a failure hasLayers_ is false as well, so IsAvailable says no and later calls do
    // nothing instead of failing anew.
    if (on && !CreateLayer()) isOn_ = hasLayers_ = false;
    return;
  }
  // Its cameras cost power: they rest while nobody looks through them.
  auto toggle = on ? FindFunction<PFN_xrPassthroughStartFB>(instance_.Handle(), "xrPassthroughStartFB")
                   : FindFunction<PFN_xrPassthroughPauseFB>(instance_.Handle(), "xrPassthroughPauseFB");
  if (toggle) instance_.Check(toggle(passthrough_), "xrPassthroughStartFB or PauseFB");
}

XrEnvironmentBlendMode Passthrough::BlendMode() const {
  return isOn_ && hasBlendMode_ ? XR_ENVIRONMENT_BLEND_MODE_ALPHA_BLEND : usualMode_;
}

const XrCompositionLayerBaseHeader* Passthrough::Layer() const {
  // In the blend mode there is no layer, and a null pointer tells the device to add none.
  if (!isOn_ || hasBlendMode_) return nullptr;
  return reinterpret_cast<const XrCompositionLayerBaseHeader*>(&layer_);
}

}  // namespace engine::openxr
