// Puts changed records in their places in a large table.

layout(local_size_x = 64) in;

layout(std430, binding = 0) writeonly buffer Table { uvec4 table[]; };
layout(std430, binding = 1) readonly buffer Changes { uvec4 changes[]; };
layout(std430, binding = 2) readonly buffer Places { uint places[]; };
layout(std140, binding = 2) uniform Sizes {
  uvec4 sizes;  // number of records, uvec4s in each
};

void main() {
  uint record = gl_GlobalInvocationID.x / sizes.y;
  uint part = gl_GlobalInvocationID.x % sizes.y;
  if (record < sizes.x) table[places[record] * sizes.y + part] = changes[record * sizes.y + part];
}
