// Shapes of the interface, on flat or bent canvases.

layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in uint style;
layout(location = 4) in uvec2 ids;  // canvas, command

struct Canvas {
  mat4 toWorld;
  float bendRadius;
  float opacity;
  uint firstStyle;
  uint padding;
};

struct Command {
  vec4 clip;      // smaller and larger corner
  vec2 offset;
  float clipRadius;
  float opacity;
};

layout(std430, binding = 3) readonly buffer Canvases { Canvas canvases[]; };
layout(std430, binding = 4) readonly buffer Commands { Command commands[]; };

out vec2 canvasPlace;
out vec2 shapePlace;
out vec4 shapeColor;
flat out uint shapeStyle;
flat out uint commandId;

void main() {
  Canvas canvas = canvases[ids.x];
  Command command = commands[ids.y];
  vec3 at = position + vec3(command.offset, 0.0);
  canvasPlace = at.xy;
  if (canvas.bendRadius > 0.0) {
    float angle = at.x / canvas.bendRadius;
    float away = canvas.bendRadius + at.z;
    at = vec3(sin(angle) * away, at.y, cos(angle) * away - canvas.bendRadius);
  }
  shapePlace = uv;
  shapeColor = vec4(color.rgb, color.a * canvas.opacity * command.opacity);
  shapeStyle = canvas.firstStyle + style;
  commandId = ids.y;
  gl_Position = viewProjection * canvas.toWorld * vec4(at, 1.0);
}
