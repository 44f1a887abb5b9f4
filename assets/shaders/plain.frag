// Surfaces that no light falls on. Defined by the shader's kind: UNLIT, LINE, PARTICLE, POINTS, GHOST, GRID,
// MASK, OUTLINE, PROJECTION, FAULT; and by need: TEXTURED, DISCARDS, SEE_THROUGH.

in vec3 worldPosition;
in vec3 worldNormal;
in vec4 worldTangent;
in vec2 texturePlace;
in vec4 vertexColor;
flat in uint materialId;
flat in uint objectId;
flat in float handedness;

layout(binding = 0) uniform sampler2D baseMap;
layout(location = 0) out vec4 pixel;

#ifdef PROJECTION
layout(binding = 10) uniform sampler2D sceneDepth;

// Where the surface lies that this pixel shows, in the object's own space.
vec3 FindSurface(Object object) {
  float depth = texelFetch(sceneDepth, ivec2(gl_FragCoord.xy), 0).r;
  vec2 slopes = mix(edges.xz, edges.yw, gl_FragCoord.xy / picture.xy);
  float away = eye.w > 0.5 ? (depth - depths.x) / depths.y : depths.y / max(depth - depths.x, 1e-7);
  vec3 place = eye.xyz + forward.xyz * away + (right.xyz * slopes.x + up.xyz * slopes.y) * (eye.w > 0.5 ? 1.0 : away);
  mat3 toWorld = transpose(mat3(object.rows[0].xyz, object.rows[1].xyz, object.rows[2].xyz));
  return inverse(toWorld) * (place - vec3(object.rows[0].w, object.rows[1].w, object.rows[2].w));
}
#endif

#ifdef GRID
#include "shadows.glsl"

// How much of a pixel lines at every whole number cover, `width` wide.
float Lines(vec2 place, vec2 step, float width) {
  step = max(step, vec2(1e-5));
  vec2 drawn = clamp(vec2(width), step, vec2(0.5));
  vec2 away = abs(fract(place - 0.5) - 0.5);
  vec2 lines = (1.0 - smoothstep(drawn - step * 1.5, drawn + step * 1.5, away * 2.0)) * clamp(width / drawn, 0.0, 1.0);
  lines = mix(lines, vec2(width), clamp(step * 2.0 - 1.0, 0.0, 1.0));
  return mix(lines.x, 1.0, lines.y);
}
#endif

void main() {
#ifdef GRID
  vec3 upright = abs(worldNormal);
  vec2 place = upright.y > 0.5 ? worldPosition.xz : (upright.x > 0.5 ? worldPosition.zy : worldPosition.xy);
  vec2 step = fwidth(place);  // before any discard, and before values from buffers, which helper pixels may lack
#endif
  Material material = materials[materialId];
  vec4 color = material.color;
  vec3 light = vec3(0.0);

#if defined(LINE) || defined(PARTICLE) || defined(POINTS)
  color *= vec4(pow(max(vertexColor.rgb, 0.0), vec3(2.2)), vertexColor.a);
#endif
#ifdef PROJECTION
  vec3 surface = FindSurface(objects[objectId]);
  if (!all(lessThanEqual(abs(surface), vec3(0.5)))) discard;  // the sky is no number's distance away
#ifdef TEXTURED
  color *= textureLod(baseMap, clamp(surface.xz + 0.5, 0.0, 1.0), 0.0);
#endif
#elif defined(TEXTURED)
  color *= texture(baseMap, texturePlace);
#endif
#ifdef POINTS
  vec2 off = gl_PointCoord * 2.0 - 1.0;
  if (dot(off, off) > 1.0) discard;
  vec3 facing = vec3(off.x, -off.y, sqrt(max(1.0 - dot(off, off), 0.0)));
  color.rgb *= mix(1.0, 0.2 + 0.8 * max(dot(facing, vec3(-0.36, 0.6, 0.71)), 0.0), material.extra.z);
#endif
#if defined(PARTICLE) && !defined(TEXTURED)
  color.a *= 1.0 - smoothstep(0.3, 1.0, length(texturePlace * 2.0 - 1.0));
#endif
#ifdef DISCARDS
  if (color.a < material.emission.w || (material.isSectioned != 0u && IsCutAway(worldPosition))) discard;
#if defined(LINE) || defined(POINTS)
  if (distance(worldPosition, eye.xyz) < material.extra.y) discard;
#endif
#endif

#ifdef GHOST
  vec3 toEye = eye.w > 0.5 ? -forward.xyz : normalize(eye.xyz - worldPosition);
  float rim = 1.0 - abs(dot(normalize(worldNormal), toEye));
  rim *= rim;
  float pulse = 0.5 - 0.5 * cos(time.x * material.extra.x * 6.2831853);
  color.a = clamp(color.a * mix(0.55, 1.0, pulse) + rim * 0.65, 0.0, 1.0);
  light = material.emission.rgb * mix(1.0, 0.3, pulse);
#endif
#ifdef GRID
  float cell = max(material.extra.x, 1e-3);
  place /= cell;
  step /= cell;
  float shown = max(Lines(place, step, material.extra.y), Lines(place * 0.1, step * 0.1, material.extra.y * 0.2));
  float near = 1.0 - smoothstep(0.35, 1.0, distance(worldPosition, eye.xyz) / max(material.extra.z, 1e-3));
  color = mix(vec4(material.emission.rgb, material.extra.w), color, shown * color.a);
  color.a *= near;
  // No light falls on it, but shadows do, so that things stand on it.
  vec3 normal = normalize(worldNormal);
  float slope = max(dot(normal, sunDirection.xyz), 0.0);
  if (slope > 0.0) color.rgb *= mix(1.0, Shadow(worldPosition, normal, objects[objectId]), 0.55 * slope);
#endif
#ifdef FAULT
  color = vec4(1.0, 0.0, 0.6, 1.0) * (mod(floor(gl_FragCoord.x / 8.0) + floor(gl_FragCoord.y / 8.0), 2.0) * 0.6 + 0.4);
#endif

  vec3 total = ToneMap(color.rgb + light);
#ifdef SEE_THROUGH
  pixel = vec4(total * color.a, color.a);
#else
  pixel = vec4(total, 1.0);
#endif
}
