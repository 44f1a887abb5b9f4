// Screen-space ambient occlusion, which darkens recesses and corners. Without BLEND: estimates it from the depth
// buffer, at half the picture's size. With BLEND: smooths that estimate and lays it over the picture.

layout(binding = 10) uniform sampler2D sceneDepth;
layout(location = 0) out vec4 pixel;

float DepthAt(ivec2 at) { return texelFetch(sceneDepth, clamp(at, ivec2(0), ivec2(picture.xy) - 1), 0).r; }
float DistanceOf(float depth) { return depths.y / max(depth - depths.x, 1e-9); }

#ifdef BLEND
layout(binding = 0) uniform sampler2D estimate;  // occlusion, distance

void main() {
  ivec2 at = ivec2(gl_FragCoord.xy);
  float depth = DepthAt(at);
  if (depth <= 0.0) discard;
  float away = DistanceOf(depth);
  // Any 2 by 2 estimates hold all four turns of the sampling spiral. Those of other surfaces hardly count.
  vec2 corner = vec2((at + 1) / 2) / vec2(textureSize(estimate, 0));
  vec4 weights = 1.0 / (0.02 + abs(textureGather(estimate, corner, 1) - away) / away);
  weights *= weights;
  pixel = vec4(0.0, 0.0, 0.0, dot(textureGather(estimate, corner, 0), weights) / dot(weights, vec4(1.0)));
}
#else
const int kTaps = 10;
const float kAngularRadius = 0.09;  // so that a bore and a room's corner are both found, by both eyes alike
const float kLargestRadius = 0.7;   // metres
const mat2 kGoldenAngle = mat2(-0.7373688, 0.6754903, -0.6754903, -0.7373688);

// In the eye's space.
vec3 PositionAt(ivec2 at) {
  return vec3(mix(edges.xz, edges.yw, (vec2(at) + 0.5) / picture.xy), 1.0) * DistanceOf(DepthAt(at));
}

// Along the surface, towards the neighbour that is less likely to lie beyond an edge.
vec3 Tangent(vec3 centre, ivec2 at, ivec2 offset) {
  vec3 ahead = PositionAt(at + offset) - centre, behind = centre - PositionAt(at - offset);
  return abs(ahead.z) < abs(behind.z) ? ahead : behind;
}

void main() {
  ivec2 cell = ivec2(gl_FragCoord.xy);
  ivec2 at = clamp(cell * 2, ivec2(1), ivec2(picture.xy) - 2);
  vec3 centre = PositionAt(at);
  pixel = vec4(0.0, min(centre.z, 6e4), 0.0, 1.0);
  if (DepthAt(at) <= 0.0) return;
  vec3 normal = cross(Tangent(centre, at, ivec2(0, 1)), Tangent(centre, at, ivec2(1, 0)));
  normal *= inversesqrt(max(dot(normal, normal), 1e-36));

  float radius = min(centre.z * kAngularRadius, kLargestRadius);
  float pixels = radius * picture.z / centre.z;
  int turn = (cell.x & 1) + 2 * (cell.y & 1);
  vec2 direction = ((turn & 1) == 0 ? vec2(1.0, 0.0) : vec2(0.0, 1.0)) * (turn < 2 ? 1.0 : -1.0);
  float sum = 0.0;
  for (int i = 0; i < kTaps; ++i) {
    float share = (float(i) + 0.125 + 0.25 * float(turn)) / float(kTaps);
    ivec2 tap = at + ivec2(round(direction * (2.0 + pixels * share * (0.4 + 0.6 * share))));
    vec3 offset = PositionAt(clamp(tap, ivec2(0), ivec2(picture.xy) - 1)) - centre;
    float squared = max(dot(offset, offset), 1e-12);
    float elevation = dot(offset, normal) * inversesqrt(squared) - 0.12;
    sum += max(elevation, 0.0) * max(1.0 - squared / (9.0 * radius * radius), 0.0);  // far things cast no halo
    direction = kGoldenAngle * direction;
  }
  pixel.r = min(sum * (2.5 / float(kTaps)), 0.75) * reflection.z;
}
#endif
