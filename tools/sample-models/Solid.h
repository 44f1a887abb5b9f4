#pragma once

#include <vector>

#include "ModelWriter.h"
#include "Outline.h"

namespace samples {

const Vec3 kAxisX{1, 0, 0}, kAxisY{0, 1, 0}, kAxisZ{0, 0, 1};

// Triangles with normals, in metres. Shapes are made along the z axis, or about it, and then placed.
class Solid {
 public:
  uint32_t Add(Vec3 position, Vec3 normal, Vec2 texture = Vec2(0));
  // Seen from the front, the corners run against the clock in a right-handed drawing: the normal is
  // (b - a) x (c - a). Triangles without area are left out.
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
  void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d);

  Solid& operator+=(const Solid& other);
  Solid Moved(Vec3 by) const;
  Solid Turned(Vec3 axis, float degrees) const;
  Solid Mirrored(Vec3 normal) const;

  MeshDescription ToMesh(std::string name, std::string material, bool withTextures = false) const;

 private:
  std::vector<Vec3> positions_;
  std::vector<Vec3> normals_;
  std::vector<Vec2> textures_;
  std::vector<uint32_t> indices_;
};

Solid Upright(const Solid& alongZ);  // its z axis up

// How the edges around both ends of a shape are broken.
struct Edge {
  float size = 0;
  int steps = 1;  // 1: a chamfer; more: rounded
};

// The area of the outline moved along z from 0 to `depth`, turned by `twistDegrees` on the way.
Solid Extrude(const Outline& outline, float depth, Edge edge = {}, float twistDegrees = 0);

// A line of (radius, z) turned about the z axis. It runs up the outside: (0, 0) (r, 0) (r, h) (0, h) is a
// cylinder. Corners below 30 degrees are smooth.
Solid Lathe(const Line& line, int segments = 0);

// From the centre of one end to that of the other, with round bends.
Solid Tube(const std::vector<Vec3>& path, float radius, float bendRadius = 0, int segments = 12);

Solid Box(Vec3 size, float bevel = 0);  // around the origin
Solid BoxBetween(Vec3 corner, Vec3 oppositeCorner, float bevel = 0);
Solid Cylinder(float radius, float length, float bevel = 0);
Solid Ball(float radius, int segments = 16);
// A hexagon head on z = 0 with its washer, standing up, and a plain shank below.
Solid HexBolt(float diameter, float length);
// A socket head, likewise.
Solid SocketScrew(float diameter, float length);
// An I-beam with its length along z.
Solid Beam(float height, float width, float length, float web = 0.01f, float flange = 0.016f);

}  // namespace samples
