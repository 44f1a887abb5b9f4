layout(binding = 9) uniform sampler2DArrayShadow shadowMap;

// With explicit gradients: this runs in branches, where implicit ones are undefined.
float Tap(vec4 at, vec2 offset) { return textureGrad(shadowMap, at + vec4(offset, 0.0, 0.0), vec2(0.0), vec2(0.0)); }

float SampleShadow(int map, vec3 place, vec3 normal) {
  // Off the surface by about a pixel of the map, so that it does not shade itself.
  vec3 offset = normal * (2.0 / shadowReach[map]);
  vec3 found = (shadowMaps[map] * vec4(place + offset, 1.0)).xyz;
  vec4 at = vec4(found.xy, float(map), found.z);
  if (shadowReach.w <= 0.0) return Tap(at, vec2(0.0));
  vec2 arm = vec2(0.92, 0.38) * shadowReach.w, across = vec2(-arm.y, arm.x);
  return 0.25 * (Tap(at, arm) + Tap(at, -arm) + Tap(at, across) + Tap(at, -across));
}

// How much of the sun's light reaches a place: 0..1.
float Shadow(vec3 place, vec3 normal, Object object) {
  if (sunDirection.w <= 0.0 || object.receivesShadows == 0u) return 1.0;
  float away = distance(place, eye.xyz) / shadowReach.z;
  if (away >= 1.0) return 1.0;
  vec3 inNear = (shadowMaps[0] * vec4(place, 1.0)).xyz;
  bool isNear = all(greaterThan(inNear.xy, vec2(0.01))) && all(lessThan(inNear.xy, vec2(0.99)));
  float lit = SampleShadow(isNear ? 0 : 1, place, normal);
  return mix(1.0, lit, sunDirection.w * (1.0 - smoothstep(0.85, 1.0, away)));
}
