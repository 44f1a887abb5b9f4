#pragma once

#include "engine/math/Types.h"
#include "engine/render/Culling.h"

namespace engine {

struct EyeView;
struct PictureOrder;

// Left-handed, looking along z; depth runs from 1 at `nearest` to 0 at `farthest`, which keeps
// distant surfaces apart.
Mat4 OrthographicProjection(Vec2 halfSize, float nearest, float farthest);
Mat4 WorldToPose(const Pose& pose);

Mat4 ViewProjectionOf(const PictureOrder& order, int eye);
ViewVolume VolumeOf(const PictureOrder& order, float minimumSize);

}  // namespace engine
