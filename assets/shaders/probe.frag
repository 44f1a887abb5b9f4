// One side of a reflection probe's cube map: the captured picture, with the studio's lamps and windows showing
// through, because metal that mirrors plain walls alone looks flat.

in vec2 place;

layout(binding = 0) uniform sampler2D captured;
layout(binding = 8) uniform samplerCube studio;
layout(location = 0) out vec4 pixel;

void main() {
  vec2 slopes = place * 2.0 - 1.0;
  vec3 lamps = textureLod(studio, forward.xyz + right.xyz * slopes.x + up.xyz * slopes.y, 0.0).rgb;
  vec3 seen = textureLod(captured, vec2(1.0 - place.x, place.y), 0.0).rgb;  // cube map sides are mirror images
  pixel = vec4(seen * 0.6 + lamps * 0.4, 1.0);
}
