# Every outside library in one place, as an imported target. All of them are Debian packages
# (tools/packages.txt).
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(fmt REQUIRED)
find_package(spdlog REQUIRED)
find_package(glm REQUIRED)
find_package(GTest REQUIRED)

# library(NAME pkg-config-module…): an imported target PkgConfig::NAME.
macro(library name)
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET ${ARGN})
endmacro()

library(PUGIXML pugixml)
library(ZIP libzip zlib)
library(ICU icu-uc icu-i18n)
library(CURL libcurl)
library(HTTPLIB cpp-httplib)
library(CRYPTO libcrypto)
library(SDL sdl2 SDL2_image)
library(GL epoxy egl x11)
library(TEXT freetype2 harfbuzz)
library(BULLET bullet)
library(OBJ tinyobjloader)
library(GLTF tinygltf)
library(OPENXR openxr)
library(SECRET libsecret-1)
library(SOUND sndfile)
library(ENET libenet)
library(VIDEO gstreamer-1.0 gstreamer-app-1.0 gstreamer-video-1.0)
library(VOICE opus speexdsp webrtc-audio-processing)
library(WEBSOCKET libsoup-3.0)
library(WEBRTC gstreamer-sdp-1.0 gstreamer-webrtc-1.0 libsoup-3.0)

# It has neither a CMake nor a pkg-config file.
find_library(RECAST_LIBRARY Recast REQUIRED)
