// Turns the three planes of a video frame into colours.

in vec2 place;

layout(binding = 0) uniform sampler2D planeY;
layout(binding = 1) uniform sampler2D planeU;
layout(binding = 2) uniform sampler2D planeV;
layout(std140, binding = 2) uniform Video {
  mat4 yuvToRgb;
};
layout(location = 0) out vec4 pixel;

void main() {
  vec2 uv = vec2(place.x, 1.0 - place.y);  // the planes' rows run from the top down
  vec4 yuv = vec4(texture(planeY, uv).r, texture(planeU, uv).r, texture(planeV, uv).r, 1.0);
  pixel = vec4(clamp((yuvToRgb * yuv).rgb, 0.0, 1.0), 1.0);
}
