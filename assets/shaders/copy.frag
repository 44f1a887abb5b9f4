// Brings a finished picture to its target.

in vec2 place;

layout(binding = 0) uniform sampler2D picture0;
layout(std140, binding = 2) uniform Copy {
  vec4 part;  // corner and size of what is shown, 0..1
};
layout(location = 0) out vec4 pixel;

void main() { pixel = texture(picture0, part.xy + place * part.zw); }
