// One triangle that covers the picture, as far away as can be.

out vec2 place;  // 0..1 from the bottom left

void main() {
  place = vec2((gl_VertexID & 1) * 2, (gl_VertexID >> 1) * 2);
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
