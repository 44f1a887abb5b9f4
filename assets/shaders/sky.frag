// Behind everything: a picture all round with PANORAMA, or else three colours.

in vec2 place;

layout(binding = 0) uniform sampler2D panorama;
layout(std140, binding = 2) uniform Sky {
  vec4 top;        // colours as amounts of light, exposure included
  vec4 middle;
  vec4 bottom;
  vec4 turn;       // x: turns about the upright axis
};
layout(location = 0) out vec4 pixel;

void main() {
  vec2 slopes = mix(edges.xz, edges.yw, place);
  vec3 direction = eye.w > 0.5 ? forward.xyz : normalize(forward.xyz + right.xyz * slopes.x + up.xyz * slopes.y);
#ifdef PANORAMA
  // The picture's middle lies ahead, along z. The seam behind must not blur, hence the gradients.
  float around = atan(direction.x, direction.z) / 6.2831853 + 0.5 - turn.x;
  vec2 at = vec2(around, asin(clamp(direction.y, -1.0, 1.0)) / 3.1415927 + 0.5);
  vec2 dx = dFdx(at), dy = dFdy(at);
  dx.x -= round(dx.x);
  dy.x -= round(dy.x);
  pixel = vec4(min(textureGrad(panorama, at, dx, dy).rgb * top.rgb, 1.0), 1.0);
#else
  float height = direction.y;
  vec3 pole = height > 0.0 ? top.rgb : bottom.rgb;
  vec3 color = mix(middle.rgb, pole, smoothstep(0.0, 1.0, pow(abs(height), 0.7)));
  // Finer than the picture's steps, so that no bands show.
  float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5;
  pixel = vec4(ToneMap(color) + grain * 0.004, 1.0);
#endif
}
