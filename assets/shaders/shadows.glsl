layout(binding = 9) uniform sampler2DArrayShadow shadowMap;

float SampleShadow(int map, vec3 place, vec3 normal) {
  // Off the surface by about a pixel of the map, so that it does not shade itself.
  vec3 offset = normal * (1.6 / shadowReach[map]);
  vec4 found = shadowMaps[map] * vec4(place + offset, 1.0);
  float spin = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) * 6.2831853;
  float lit = 0.0;
  for (int i = 0; i < 6; ++i) {
    float angle = spin + float(i) * 2.3999632;
    vec2 tap = vec2(cos(angle), sin(angle)) * sqrt((float(i) + 0.5) / 6.0) * 2.2 * shadowReach.w;
    lit += texture(shadowMap, vec4(found.xy + tap, float(map), found.z));
  }
  return lit / 6.0;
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
