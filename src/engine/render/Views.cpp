/*
 * Turns a picture order into matrices and a culling volume. ViewProjectionOf joins an eye's
 * projection with the inverse of its pose, and VolumeOf takes its planes from the same matrices,
 * so culling agrees with what is drawn.
 */
#include "engine/render/Views.h"

#include "engine/render/Painter.h"

namespace engine {

static Mat4 PerspectiveView(float left, float right, float bottom, float top, float nearest, float farthest) {
  Mat4 view(0);
  view[0][0] = 2 / (right - left);
  view[1][1] = 2 / (top - bottom);
  // Shifts the middle for sides of unequal width: from -1 to 3, x = 3 at z = 1 gives 0.5 * 3 - 0.5
  // = 1, the right edge.
  view[2][0] = -(right + left) / (right - left);
  view[2][1] = -(top + bottom) / (top - bottom);
  // Depth is divided by z later. For 1 and 101, z = 1 gives -0.01 + 1.01 = 1, and z = 101 gives
  // (-1.01 + 1.01) / 101 = 0.
  view[2][2] = -nearest / (farthest - nearest);
  view[2][3] = 1;
  view[3][2] = nearest * farthest / (farthest - nearest);
  return view;
}

Mat4 OrthographicProjection(Vec2 halfSize, float nearest, float farthest) {
  Mat4 view(1);
  view[0][0] = 1 / halfSize.x;
  view[1][1] = 1 / halfSize.y;
  view[2][2] = -1 / (farthest - nearest);
  view[3][2] = farthest / (farthest - nearest);
  return view;
}

Mat4 WorldToPose(const Pose& pose) {
  // The conjugate undoes a rotation only if the quaternion has length 1.
  const Mat3 turn = glm::mat3_cast(glm::conjugate(pose.rotation));
  Mat4 view(turn);
  // The position is turned too, because the matrix turns a point before it moves it.
  view[3] = Vec4(-(turn * pose.position), 1);
  return view;
}

Mat4 ViewProjectionOf(const PictureOrder& order, int eye) {
  const EyeView& view = order.eyes[eye];
  const float aspect = static_cast<float>(order.size.x) / static_cast<float>(order.size.y);
  const Mat4 projection =
      order.isOrthographic
          ? OrthographicProjection(Vec2(aspect, 1) * order.halfHeight, order.nearDistance, order.farDistance)
          : PerspectiveView(view.left, view.right, view.bottom, view.top, order.nearDistance, order.farDistance);
  return projection * WorldToPose(view.pose);
}

ViewVolume VolumeOf(const PictureOrder& order, float minimumSize) {
  ViewVolume volume;
  volume.sets = order.eyeCount;
  for (int eye = 0; eye < order.eyeCount; ++eye) {
    volume.SetPlanes(eye, ViewProjectionOf(order, eye));
    volume.eye += order.eyes[eye].pose.position / static_cast<float>(order.eyeCount);
  }
  volume.forward = order.eyes[0].pose.rotation * kForward;
  volume.isOrthographic = order.isOrthographic;
  // The same vertical factor as in the projection: a half height of 5 gives 0.2, and sides at 1
  // and -1 give 1.
  volume.sizeScale = order.isOrthographic ? 1 / order.halfHeight : 2 / (order.eyes[0].top - order.eyes[0].bottom);
  volume.minimumSize = minimumSize;
  volume.layers = order.layers;
  return volume;
}

}  // namespace engine
