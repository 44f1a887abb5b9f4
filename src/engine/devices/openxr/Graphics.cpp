/*
 * Ties OpenXR to the program's OpenGL context. GraphicsExtension works before there is an
 * instance, and its choice has to fit the binding that CreateSession later passes for the same
 * handles. For the swapchains, ChooseFormat and IsLinear settle the colour format, and TexturesOf
 * fetches the images once a swapchain exists.
 */
#include "engine/devices/openxr/Graphics.h"

#include <epoxy/gl.h>

#include <EGL/egl.h>
#include <GL/glx.h>  // brings Xlib's macros: nothing else belongs in this source

#define XR_USE_GRAPHICS_API_OPENGL
#define XR_USE_PLATFORM_EGL
#define XR_USE_PLATFORM_XLIB
#include <openxr/openxr_platform.h>

namespace engine::openxr {

// Both kinds of context need the OpenGL extension, which also brings the requirements call and the
// image type used below. GLX needs no more; for EGL the name of the second extension is returned,
// and ChooseExtensions adds the first.
const char* GraphicsExtension(const GraphicsContext::Handles& handles, const std::vector<std::string>& offered) {
  auto has = [&](const char* name) { return std::find(offered.begin(), offered.end(), name) != offered.end(); };
  if (!has(XR_KHR_OPENGL_ENABLE_EXTENSION_NAME)) return nullptr;
  if (handles.kind == GraphicsContext::Handles::Kind::Glx) return XR_KHR_OPENGL_ENABLE_EXTENSION_NAME;
  return has(XR_MNDX_EGL_ENABLE_EXTENSION_NAME) ? XR_MNDX_EGL_ENABLE_EXTENSION_NAME : nullptr;
}

XrResult CreateSession(XrInstance instance, XrSystemId system, const GraphicsContext::Handles& handles,
                       XrSession& session) {
  // Run-times refuse a session before this was asked; a context of 4.5 is good enough for all of them.
  auto getRequirements =
      FindFunction<PFN_xrGetOpenGLGraphicsRequirementsKHR>(instance, "xrGetOpenGLGraphicsRequirementsKHR");
  XrGraphicsRequirementsOpenGLKHR requirements{.type = XR_TYPE_GRAPHICS_REQUIREMENTS_OPENGL_KHR};
  if (!getRequirements) return XR_ERROR_FUNCTION_UNSUPPORTED;
  if (XrResult result = getRequirements(instance, system, &requirements); XR_FAILED(result)) return result;

  // Both records are filled from the same handles, but only the one that fits their kind is passed
  // on through info.next.
  XrGraphicsBindingEGLMNDX egl{.type = XR_TYPE_GRAPHICS_BINDING_EGL_MNDX};
  egl.getProcAddress = reinterpret_cast<PFNEGLGETPROCADDRESSPROC>(handles.getProcAddress);
  egl.display = handles.display;
  egl.config = handles.config;
  egl.context = handles.context;
  XrGraphicsBindingOpenGLXlibKHR glx{.type = XR_TYPE_GRAPHICS_BINDING_OPENGL_XLIB_KHR};
  glx.xDisplay = static_cast<Display*>(handles.display);
  glx.visualid = handles.visual;
  glx.glxFBConfig = static_cast<GLXFBConfig>(handles.config);
  glx.glxDrawable = handles.drawable;
  glx.glxContext = static_cast<GLXContext>(handles.context);

  XrSessionCreateInfo info{.type = XR_TYPE_SESSION_CREATE_INFO};
  // The cast gives both branches a common type.
  info.next = handles.kind == GraphicsContext::Handles::Kind::Egl ? static_cast<const void*>(&egl) : &glx;
  info.systemId = system;
  return xrCreateSession(instance, &info, &session);
}

// The order must stay, as the index that the run-time gives when an image is acquired counts in
// this list. The textures belong to the swapchain and aren't ours to delete. Empty when the call
// fails.
std::vector<uint32_t> TexturesOf(XrSwapchain swapchain) {
  auto images = List(XrSwapchainImageOpenGLKHR{.type = XR_TYPE_SWAPCHAIN_IMAGE_OPENGL_KHR},
                     [&](uint32_t capacity, uint32_t* count, XrSwapchainImageOpenGLKHR* items) {
                       return xrEnumerateSwapchainImages(swapchain, capacity, count,
                                                         reinterpret_cast<XrSwapchainImageBaseHeader*>(items));
                     });
  std::vector<uint32_t> textures;
  for (const auto& image : images) textures.push_back(image.image);
  return textures;
}

// Knows the one sRGB format that ChooseFormat can return; another one added there has to be added
// here too.
bool IsLinear(int64_t format) {
  return format != GL_SRGB8_ALPHA8;
}

// Our order decides, not the run-time's: {GL_RGBA8, GL_SRGB8_ALPHA8} still gives GL_SRGB8_ALPHA8.
int64_t ChooseFormat(const std::vector<int64_t>& offered) {
  for (int64_t wanted : {GL_SRGB8_ALPHA8, GL_RGBA8})
    if (std::find(offered.begin(), offered.end(), wanted) != offered.end()) return wanted;
  return 0;
}

}  // namespace engine::openxr
