// Depth alone. DISCARDS for surfaces with holes.

in vec3 worldPosition;
in vec2 texturePlace;
flat in uint materialId;

#ifdef TEXTURED
layout(binding = 0) uniform sampler2D baseMap;
#endif

void main() {
#ifdef DISCARDS
  Material material = materials[materialId];
  float alpha = material.color.a;
#ifdef TEXTURED
  float found = texture(baseMap, texturePlace).a;
  if ((material.maps & 1u) != 0u) alpha *= found;
#endif
  if (alpha < material.emission.w || (material.isSectioned != 0u && IsCutAway(worldPosition))) discard;
#endif
}
