// Lit surfaces: metallic-roughness under the sun, lamps, light from all sides and a mirrored environment.
// Defined by need: TEXTURED, DISCARDS, VERTEX_COLORS, SEE_THROUGH.

in vec3 worldPosition;
in vec3 worldNormal;
in vec4 worldTangent;
in vec2 texturePlace;
in vec4 vertexColor;
flat in uint materialId;
flat in uint objectId;
flat in float handedness;

layout(binding = 0) uniform sampler2D baseMap;
layout(binding = 1) uniform sampler2D normalMap;
layout(binding = 2) uniform sampler2D surfaceMap;
layout(binding = 3) uniform sampler2D occlusionMap;
layout(binding = 4) uniform sampler2D emissionMap;
layout(binding = 8) uniform samplerCube environment;

layout(location = 0) out vec4 pixel;

#include "shadows.glsl"

vec3 Ambient(vec3 normal) {
  vec3 pole = normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb;
  return mix(ambientHorizon.rgb, pole, abs(normal.y));
}

// The share of light from all around that a surface sends on to the viewer.
vec3 MirroredShare(vec3 facing, float roughness, float towards) {
  vec4 r = roughness * vec4(-1.0, -0.0275, -0.572, 0.022) + vec4(1.0, 0.0425, 1.04, -0.04);
  float a = min(r.x * r.x, exp2(-9.28 * towards)) * r.x + r.y;
  vec2 scale = vec2(-1.04, 1.04) * a + r.zw;
  return facing * scale.x + scale.y;
}

vec3 Glint(vec3 normal, vec3 toEye, vec3 toLight, vec3 facing, float roughness) {
  vec3 between = normalize(toEye + toLight);
  float alpha = max(roughness * roughness, 0.003);
  float alpha2 = alpha * alpha;
  float nh = max(dot(normal, between), 0.0);
  float lh = clamp(dot(toLight, between), 0.0, 1.0);
  float spread = nh * nh * (alpha2 - 1.0) + 1.0;
  float shine = alpha2 / (max(lh * lh, 0.1) * (roughness + 0.5) * 4.0 * spread * spread);
  vec3 share = facing + (1.0 - facing) * pow(1.0 - lh, 5.0);
  return share * min(shine, 40.0);
}

// The share of a lamp's light that arrives here. It is 1 at a distance of one metre.
float LampReach(Lamp lamp, out vec3 toLight) {
  toLight = lamp.direction.xyz;
  if (lamp.position.w <= 0.0) return 1.0;
  vec3 offset = lamp.position.xyz - worldPosition;
  float squared = max(dot(offset, offset), 0.01);
  toLight = offset * inversesqrt(squared);
  float used = squared * lamp.position.w;
  float inRange = max(1.0 - used * used, 0.0);
  float inCone = smoothstep(lamp.direction.w, mix(lamp.direction.w, 1.0, 0.25), dot(toLight, lamp.direction.xyz));
  return inRange * inRange * inCone / squared;
}

void main() {
  // Derivatives are undefined in branches and after a discard, so they are taken first.
  vec3 dx = dFdx(worldPosition), dy = dFdy(worldPosition);
#ifdef TEXTURED
  vec2 du = dFdx(texturePlace), dv = dFdy(texturePlace);
#define SAMPLE(map) textureGrad(map, texturePlace, du, dv)
#endif
  Material material = materials[materialId];
  vec4 base = material.color;
#ifdef VERTEX_COLORS
  base *= vec4(pow(max(vertexColor.rgb, 0.0), vec3(2.2)), vertexColor.a);
#endif
  float metallic = material.surface.x;
  float smoothness = material.surface.y;
  vec3 emission = material.emission.rgb;
  float open = 1.0;
#ifdef TEXTURED
  if ((material.maps & 1u) != 0u) base *= SAMPLE(baseMap);
  if ((material.maps & 4u) != 0u) {
    vec4 found = SAMPLE(surfaceMap);
    metallic = found.r;
    smoothness *= found.a;
  }
  if ((material.maps & 8u) != 0u) open = mix(1.0, SAMPLE(occlusionMap).g, material.surface.w);
  if ((material.maps & 16u) != 0u) emission *= SAMPLE(emissionMap).rgb;
#endif

  vec3 toEye = eye.w > 0.5 ? -forward.xyz : normalize(eye.xyz - worldPosition);
  bool isOutside = gl_FrontFacing == (handedness > 0.0);
  vec3 normal = isOutside ? worldNormal : -worldNormal;
  if (dot(normal, normal) < 0.01) normal = cross(dy, dx);  // a mesh without any
  float size = dot(normal, normal);
  normal = size > 1e-30 ? normal * inversesqrt(size) : toEye;
#ifdef TEXTURED
  if ((material.maps & 2u) != 0u) {
    vec3 along = worldTangent.xyz;
    vec3 across;
    if (dot(along, along) > 1e-12) {
      along = normalize(along - normal * dot(normal, along));
      across = cross(normal, along) * worldTangent.w;
    } else {
      vec3 byX = cross(dy, normal), byY = cross(normal, dx);
      along = byX * du.x + byY * dv.x;
      across = byX * du.y + byY * dv.y;
      float scale = inversesqrt(max(max(dot(along, along), dot(across, across)), 1e-20));
      along *= scale;
      across *= scale;
    }
    vec3 bump = SAMPLE(normalMap).xyz * 2.0 - 1.0;
    bump.xy *= material.surface.z;
    normal = normalize(along * bump.x + across * bump.y + normal * max(bump.z, 0.05));
  }
#endif

  float towards = clamp(dot(normal, toEye), 0.0, 1.0);
  float roughness = clamp(1.0 - smoothness, 0.03, 1.0);
  // Curved surfaces finer than a pixel would glitter.
  vec3 change = fwidth(normal);
#ifdef DISCARDS
  if (base.a < material.emission.w || (material.isSectioned != 0u && IsCutAway(worldPosition))) discard;
  if (distance(worldPosition, eye.xyz) < material.extra.y) discard;
#endif
  roughness = min(sqrt(roughness * roughness + min(dot(change, change) * 0.35, 0.2)), 1.0);
  vec3 facing = mix(vec3(0.04), base.rgb, metallic);
  vec3 matte = base.rgb * (1.0 - metallic) * 0.96;

  float sunOn = (objects[objectId].layers & sunLayers) != 0u ? 1.0 : 0.0;
  float slope = max(dot(normal, sunDirection.xyz), 0.0) * sunOn;
  float lit = slope > 0.0 ? slope * Shadow(worldPosition, normal, objects[objectId]) : 0.0;
  float filled = exp2(dot(normal, fill.xyz));
  vec3 around = Ambient(normal) * filled;
  vec3 spread = matte * (around * open + sunLight.rgb * lit);

  vec3 mirrored = textureLod(environment, reflect(-toEye, normal), roughness * reflection.y).rgb;
  // Keeps what is mirrored in step with the light of the surroundings.
  mirrored *= reflection.x * mix(1.0, open * filled, roughness);
  vec3 shine = mirrored * MirroredShare(facing, roughness, towards);
  if (lit > 0.0) shine += sunLight.rgb * lit * Glint(normal, toEye, sunDirection.xyz, facing, roughness);

  for (uint i = 0u; i < lampCount; ++i) {
    if ((objects[objectId].layers & lamps[i].layers) == 0u) continue;
    vec3 toLight;
    float reach = LampReach(lamps[i], toLight);
    vec3 light = lamps[i].light * reach * max(dot(normal, toLight), 0.0);
    spread += matte * light;
    shine += light * Glint(normal, toEye, toLight, facing, roughness);
  }

#ifdef SEE_THROUGH
  // What shines on glass is as bright however clear the glass is.
  vec3 total = ToneMap(spread * base.a + shine + emission * base.a);
  float covered = clamp(base.a + max(shine.r, max(shine.g, shine.b)) * (1.0 - base.a) * 0.5, 0.0, 1.0);
  pixel = vec4(total, covered);
#else
  pixel = vec4(ToneMap(spread + shine + emission), 1.0);
#endif
}
