in vec2 canvasPlace;
in vec2 shapePlace;
in vec4 shapeColor;
flat in uint shapeStyle;
flat in uint commandId;

struct Style {
  uint shape;      // 0: picture, 1: text, 2: box
  uint edgeColor;
  float edge;
  float softness;
  vec2 halfSize;
  float radius;
  float weight;
};

struct Command {
  vec4 clip;
  vec2 offset;
  float clipRadius;
  float opacity;
};

layout(std430, binding = 4) readonly buffer Commands { Command commands[]; };
layout(std430, binding = 5) readonly buffer Styles { Style styles[]; };
layout(binding = 0) uniform sampler2D picture0;
layout(location = 0) out vec4 pixel;

// From the edge of a box with round corners; below 0 inside.
float BoxDistance(vec2 at, vec2 halfSize, float radius) {
  vec2 over = abs(at) - halfSize + radius;
  return length(max(over, 0.0)) + min(max(over.x, over.y), 0.0) - radius;
}

vec3 ToLight(vec3 shown) {
  return mix(shown / 12.92, pow((max(shown, 0.0) + 0.055) / 1.055, vec3(2.4)), greaterThan(shown, vec3(0.04045)));
}

void main() {
  Command command = commands[commandId];
  vec2 clipHalf = (command.clip.zw - command.clip.xy) * 0.5;
  float beyond = BoxDistance(canvasPlace - command.clip.xy - clipHalf, clipHalf, min(command.clipRadius, min(clipHalf.x, clipHalf.y)));
  float unit = max(length(vec2(dFdx(canvasPlace.x), dFdy(canvasPlace.x))), length(vec2(dFdx(canvasPlace.y), dFdy(canvasPlace.y))));
  float kept = clamp(0.5 - beyond / max(unit, 1e-6), 0.0, 1.0);

  Style style = styles[shapeStyle];
  vec4 color = vec4(ToLight(shapeColor.rgb), shapeColor.a);
  vec4 edgeColor = unpackUnorm4x8(style.edgeColor);
  edgeColor = vec4(ToLight(edgeColor.rgb), edgeColor.a * shapeColor.a);

  vec4 found = texture(picture0, shapePlace);
  vec2 across = dFdx(shapePlace), up = dFdy(shapePlace);
  float slope = fwidth(found.r);  // before values from buffers come in, which neighbours off the shape may lack
  if (style.shape == 0u) {
    color *= found;
  } else if (style.shape == 1u) {
    float inside = found.r - 0.5 + style.weight;
    float blur = max(slope * 0.6, 0.002) + style.softness;
    float glyph = smoothstep(-blur, blur, inside);
    if (style.edge == 0.0 && style.softness == 0.0) {
      // At four places in the pixel: strokes of small letters are finer than it.
      vec4 places = vec4(textureLod(picture0, shapePlace + 0.125 * across + 0.375 * up, 0.0).r,
                         textureLod(picture0, shapePlace - 0.375 * across + 0.125 * up, 0.0).r,
                         textureLod(picture0, shapePlace + 0.375 * across - 0.125 * up, 0.0).r,
                         textureLod(picture0, shapePlace - 0.125 * across - 0.375 * up, 0.0).r);
      glyph = dot(smoothstep(-0.6 * blur, 0.6 * blur, places - 0.5 + style.weight), vec4(0.25));
    } else if (style.edge > 0.0) {
      color = mix(edgeColor, color, glyph);
      glyph = smoothstep(-blur, blur, inside + style.edge);
    }
    color.a *= glyph;
  } else {
    float away = BoxDistance(shapePlace, style.halfSize, min(style.radius, min(style.halfSize.x, style.halfSize.y)));
    float blur = max(unit, 1e-6) * 0.7 + style.softness;
    color.a *= 1.0 - style.weight;
    if (style.edge > 0.0) {
      float border = smoothstep(-blur, blur, away + style.edge);
      float alpha = mix(color.a, edgeColor.a, border);
      color.rgb = mix(color.rgb * color.a, edgeColor.rgb * edgeColor.a, border) / max(alpha, 1e-5);
      color.a = alpha;
    }
    color.a *= 1.0 - smoothstep(-blur, blur, away);
  }
  color.a *= kept;
  if (color.a < 0.002) discard;  // leaves nothing in the depth buffer either
  pixel = vec4(color.rgb * color.a, color.a);
}
