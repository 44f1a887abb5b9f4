// Vertices of everything made of meshes. Defined by the shader's kind: LINE, PARTICLE, POINTS, OUTLINE.

layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 tangent;
layout(location = 3) in vec2 uv;
layout(location = 4) in vec4 color;
layout(location = 5) in uvec2 ids;  // object, material

layout(std430, binding = 2) readonly buffer OutlineNormals { uint outlineNormals[]; };

out vec3 worldPosition;
out vec3 worldNormal;
out vec4 worldTangent;
out vec2 texturePlace;
out vec4 vertexColor;
flat out uint materialId;
flat out uint objectId;
flat out float handedness;

invariant gl_Position;

vec3 Unpack(uint bits) {
  ivec3 values = ivec3(int(bits << 22) >> 22, int(bits << 12) >> 22, int(bits << 2) >> 22);
  return max(vec3(values) / 511.0, vec3(-1.0));
}

void main() {
  Object object = objects[ids.x];
  Material material = materials[ids.y];
  vec4 local = vec4(position, 1.0);
  vec3 world = vec3(dot(object.rows[0], local), dot(object.rows[1], local), dot(object.rows[2], local));
  mat3 turn = transpose(mat3(object.rows[0].xyz, object.rows[1].xyz, object.rows[2].xyz));
  // Right for normals under uneven scales, as the columns are those of the inverse transposed.
  mat3 turnNormals = mat3(cross(turn[1], turn[2]), cross(turn[2], turn[0]), cross(turn[0], turn[1]));
  handedness = dot(turn[0], turnNormals[0]) < 0.0 ? -1.0 : 1.0;
  vec3 direction = turnNormals * normal.xyz * handedness;
  float size = dot(direction, direction);
  worldNormal = size > 0.0 ? direction * inversesqrt(size) : direction;
  worldTangent = vec4(turn * tangent.xyz, tangent.w < 0.0 ? -1.0 : 1.0);
  texturePlace = uv * material.mapTransform.xy + material.mapTransform.zw;
  vertexColor = color;
  materialId = ids.y;
  objectId = ids.x;
  vec3 toEye = eye.w > 0.5 ? -forward.xyz : eye.xyz - world;

#ifdef LINE
  // uv.x is half the width, its sign the side; the normal runs along the line.
  vec3 side = cross(turn * normal.xyz, toEye);
  float length2 = dot(side, side);
  side = length2 > 1e-20 ? side * inversesqrt(length2) : vec3(0.0);
  float pixel = (eye.w > 0.5 ? 1.0 : max(dot(world - eye.xyz, forward.xyz), 1e-3)) / picture.z;
  float halfWidth = max(abs(uv.x), 0.6 * pixel);  // thinner lines fade instead of breaking up
  vertexColor.a *= clamp(abs(uv.x) / halfWidth, 0.15, 1.0);
  world += side * sign(uv.x) * halfWidth;
  texturePlace = vec2(uv.y, sign(uv.x) * 0.5 + 0.5) * material.mapTransform.xy + material.mapTransform.zw;
#endif
#ifdef PARTICLE
  world += right.xyz * uv.x + up.xyz * uv.y;
  texturePlace = sign(uv) * 0.5 + 0.5;
#endif
#ifdef OUTLINE
  vec3 widening = worldNormal;
  if (object.outlineNormals > -2147483647) {
    widening = turnNormals * Unpack(outlineNormals[object.outlineNormals + gl_VertexID]) * handedness;
    float length2 = dot(widening, widening);
    widening = length2 > 0.0 ? widening * inversesqrt(length2) : widening;
  }
  // In thousandths of the distance, so that the band is as wide on screen near and far.
  float unit = eye.w > 0.5 ? 1000.0 / picture.z : length(toEye);
  if (material.extra.x > 0.0) world += widening * unit * material.extra.x * 0.001;
#endif

  worldPosition = world;
  gl_Position = viewProjection * vec4(world, 1.0);
#ifdef POINTS
  gl_PointSize = max(material.extra.x * picture.z / max(gl_Position.w, 1e-4), 1.0);
#endif
}
