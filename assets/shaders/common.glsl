// What all shaders share. Colours are amounts of light until they reach the picture.

layout(std140, binding = 0) uniform View {
  mat4 viewProjection;
  vec4 edges;          // slopes of the picture's left, right, lower and upper edge; metres in an orthographic view
  vec4 eye;            // w: 1 for an orthographic view
  vec4 right;          // of the picture, in the world
  vec4 up;
  vec4 forward;
  vec4 picture;        // width, height; z: pixels that a metre takes at a distance of one metre
  vec4 depths;         // depth is x + y / distance, in an orthographic view x + y * distance
};

// A light other than the sun.
struct Lamp {
  vec4 position;       // w: 1 / range squared; 0 for a directional light
  vec4 direction;      // towards the light; w: cosine of half a spot's angle
  vec3 light;
  uint layers;
};

layout(std140, binding = 1) uniform Frame {
  vec4 sunDirection;   // towards the sun; w: strength of its shadows
  vec4 sunLight;
  vec4 ambientSky;
  vec4 ambientHorizon;
  vec4 ambientGround;
  vec4 fill;           // ambient light is scaled by 2 to the power of this along the normal
  vec4 reflection;     // x: strength, y: roughest level, z: strength of ambient occlusion
  mat4 shadowMaps[2];  // from the world to the near and the far shadow map
  vec4 shadowReach;    // x, y: pixels by metres of each map, z: distance at which shadows end, w: blur in UV, 0 if hard
  vec4 sectionCentre;
  vec4 sectionDirections[3];
  vec4 sectionScale;
  vec4 sectionPoint;   // w: radius of the sphere
  vec4 sectionPlane;
  uvec4 sectionOn;     // box, plane, sphere
  vec4 time;           // x: seconds
  uint sunLayers;
  uint lampCount;
  Lamp lamps[8];
};

struct Object {
  vec4 rows[3];
  uint receivesShadows;
  uint layers;
  int outlineNormals;
  uint padding;
};

struct Material {
  vec4 color;
  vec4 emission;       // w: alpha below which pixels are left out
  vec4 surface;        // metallic, smoothness, bump strength, occlusion strength
  vec4 mapTransform;
  vec4 extra;
  uint maps;
  uint isSectioned;
  uint padding0, padding1;
};

layout(std430, binding = 0) readonly buffer Objects { Object objects[]; };
layout(std430, binding = 1) readonly buffer Materials { Material materials[]; };

// Leaves the usual range alone, so that paint keeps its colour, and eases what is brighter into white.
vec3 ToneMap(vec3 light) {
  const float start = 0.76;
  float peak = max(light.r, max(light.g, light.b));
  if (peak <= start) return light;
  float room = 1.0 - start;
  float mapped = 1.0 - room * room / (peak + room - start);
  vec3 color = light * (mapped / peak);
  float faded = 1.0 - 1.0 / (0.15 * (peak - mapped) + 1.0);
  return mix(color, vec3(mapped), faded);
}

bool IsCutAway(vec3 place) {
  if (sectionOn.x != 0u) {
    vec3 offset = place - sectionCentre.xyz;
    for (int i = 0; i < 3; ++i)
      if (abs(dot(offset, sectionDirections[i].xyz)) > sectionScale[i] * 0.5) return true;
  }
  if (sectionOn.y != 0u && dot(place - sectionPoint.xyz, sectionPlane.xyz) > 0.0) return true;
  if (sectionOn.z != 0u && distance(place, sectionPoint.xyz) > sectionPoint.w) return true;
  return false;
}
