/*
 * Builds a bracket from extruded outlines and makes point clouds of other models. For a cloud,
 * Surfaces walks a finished model from its root, puts its triangles into the space of the whole
 * and draws random points from them, larger triangles more often. Scan wraps the points in a
 * model, HallScan writes them out as text. The generator has a fixed seed, so the same model gives
 * the same cloud again.
 */
#include "Small.h"

#include <numeric>
#include <random>

#include "Hall.h"
#include "Machines.h"
#include "Materials.h"

namespace samples {

// A cast bearing bracket: a foot with four holes, a ring on a web, and ribs.
ModelDescription Bracket() {
  ModelMaker model("Bracket", 1);
  constexpr float kWidth = 0.2f, kDepth = 0.12f, kAxis = 0.13f, kRing = 0.055f, kBore = 0.036f;
  Outline foot{Rectangle({-kWidth / 2, -kDepth / 2}, {kWidth / 2, kDepth / 2}, 0.02f)};
  for (float x : {-0.075f, 0.075f}) {
    for (float z : {-0.038f, 0.038f}) foot.holes.push_back(Circle(0.0065f, {x, z}, 28));
  }
  Solid body = Extrude(foot, 0.018f, {0.002f, 4}).Turned(engine::kRight, -90);

  Line ends = Circle(kRing - 0.004f, {0, kAxis}, 64);
  // 0.015 lies below the foot's top at 0.018, so the web sinks into it and leaves no gap. The
  // pieces of the casting overlap; they are not merged.
  ends.insert(ends.end(), {{-0.08f, 0.015f}, {0.08f, 0.015f}});
  // The web's hole is 3 mm wider in radius than the bore, so its edge stays hidden inside the
  // ring.
  body += Extrude({Hull(ends), {Circle(kBore + 0.003f, {0, kAxis}, 48)}}, 0.022f, {0.003f, 4}).Moved({0, 0, -0.011f});
  body += Extrude({Circle(kRing, {}, 72), {Circle(kBore, {}, 64)}}, 0.064f, {0.0025f, 4}).Moved({0, kAxis, -0.032f});
  for (float side : {0.0f, 180.0f}) {
    // Starts inside the web, whose face is at 0.011, and ends 4 mm inside the ring.
    Line rib{{0.009f, 0.016f},
             {0.05f, 0.016f},
             {0.05f, 0.022f},
             {0.03f, kAxis - kRing + 0.004f},
             {0.009f, kAxis - kRing + 0.004f}};
    body += Extrude({rib}, 0.014f, {0.002f, 3}).Moved({0, 0, -0.007f}).Turned(engine::kUp, 90 + side);
  }
  model.AddMesh(model.Root(), "Casting", "Green paint", body);
  Outline bush{Circle(kBore, {}, 64), {Circle(0.03f, {}, 64)}};
  model.AddMesh(model.Root(), "Bush", "Brass", Extrude(bush, 0.07f, {0.001f}).Moved({0, kAxis, -0.035f}));
  return model.Finish();
}

namespace {

// Every triangle of a model, placed, with its material's colour.
class Surfaces {
 public:
  explicit Surfaces(const ModelDescription& model) {
    for (auto& part : model.parts) parts_[part.name] = &part;
    for (auto& instance : model.instances) instances_[instance.key] = &instance;
    Add(model.root, engine::Mat4(1));
    // Add leaves single areas; summed up, 2, 1, 3 become 2, 3, 6, which is what Scan searches.
    std::partial_sum(areas_.begin(), areas_.end(), areas_.begin());
  }

  // Points spread evenly over the surfaces, lit from above, with the noise of a scanner.
  MeshDescription Scan(size_t count) const {
    MeshDescription points{"Points", ""};
    std::mt19937 random(7);
    std::uniform_real_distribution<float> unit(0, 1);
    std::normal_distribution<float> noise(0, 0.0015f);
    while (points.positions.size() < count) {
      // A draw of 2.5 from totals 2, 3, 6 falls to the second triangle, so a triangle's chance is
      // its share of the area. The min covers a draw that rounds up to the total.
      auto found = std::upper_bound(areas_.begin(), areas_.end(), unit(random) * areas_.back());
      const Triangle& triangle = triangles_[std::min(static_cast<size_t>(found - areas_.begin()), areas_.size() - 1)];
      float u = unit(random), v = unit(random);
      // Folds the far half of the parallelogram back onto the triangle: 0.7, 0.6 becomes 0.3, 0.4.
      // The points stay evenly spread.
      if (u + v > 1) u = 1 - u, v = 1 - v;
      Vec3 normal = glm::normalize(glm::cross(triangle.b - triangle.a, triangle.c - triangle.a));
      points.positions.push_back(triangle.a + (triangle.b - triangle.a) * u + (triangle.c - triangle.a) * v +
                                 normal * noise(random));
      float light = 0.48f + 0.26f * normal.y - 0.14f * normal.z + 0.06f * unit(random);
      points.colours.push_back({triangle.colour.r * light, triangle.colour.g * light, triangle.colour.b * light, 1});
    }
    return points;
  }

 private:
  struct Triangle {
    Vec3 a, b, c, colour;
  };

  // Goes down the tree; a part placed several times adds its triangles each time. Unknown names or
  // keys throw, and a part must not contain itself.
  void Add(const std::string& name, const engine::Mat4& place) {
    const PartDescription& part = *parts_.at(name);
    for (auto& mesh : part.meshes) {
      Vec3 colour = FindMaterial(mesh.material).diffuse;
      auto corner = [&](size_t i) { return Vec3(place * engine::Vec4(mesh.positions[mesh.indices[i]], 1)); };
      for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        triangles_.push_back({corner(i), corner(i + 1), corner(i + 2), colour});
        const Triangle& added = triangles_.back();
        // Twice the area, which doesn't matter, as the shares are what counts.
        areas_.push_back(glm::length(glm::cross(added.b - added.a, added.c - added.a)));
      }
    }
    for (auto& key : part.children) {
      const InstanceDescription& child = *instances_.at(key);
      Add(child.part, place * glm::translate(engine::Mat4(1), child.position) * glm::mat4_cast(child.rotation) *
                          glm::scale(engine::Mat4(1), child.scale));
    }
  }

  std::map<std::string, const PartDescription*> parts_;
  std::map<std::string, const InstanceDescription*> instances_;
  std::vector<Triangle> triangles_;
  std::vector<float> areas_;  // added up
};

}  // namespace

ModelDescription Scan() {
  ModelMaker scene("Scene", 1000);
  AddTankPlant(scene);
  scene.Place("Scene", "Tank plant");
  Solid room;  // a floor and a wall
  // Surfaces ignores these normals and takes its own from the order of the corners, which makes
  // the floor face up and the wall into the room.
  auto corner = [&](float x, float y, float z) { return room.Add({x, y, z}, engine::kUp); };
  room.AddQuad(corner(-3.2f, 0, -2.4f), corner(-3.2f, 0, 2.8f), corner(3.2f, 0, 2.8f), corner(3.2f, 0, -2.4f));
  room.AddQuad(corner(-3.2f, 0, 2.8f), corner(-3.2f, 4.6f, 2.8f), corner(3.2f, 4.6f, 2.8f), corner(3.2f, 0, 2.8f));
  scene.AddMesh("Scene", "Room", "Light grey paint", room);
  ModelDescription surfaces = scene.Finish();

  ModelMaker scan("Scan", 1000);
  scan.AddMesh("Tank room", Surfaces(surfaces).Scan(600'000));
  scan.Place(scan.Root(), "Tank room");
  return scan.Finish();
}

std::vector<uint8_t> HallScan() {
  const ModelDescription hall = Hall();
  const MeshDescription points = Surfaces(hall).Scan(500'000);
  std::vector<uint8_t> text;
  fmt::format_to(std::back_inserter(text), "{}\n", points.positions.size());
  for (size_t i = 0; i < points.positions.size(); ++i) {
    const Vec3 at = points.positions[i];
    const glm::ivec3 colour(Vec3(points.colours[i].r, points.colours[i].g, points.colours[i].b) * 255.0f);
    // Height, y here, goes third. The fourth number is made from green: 0 gives -2048 and 255
    // gives 2032.
    fmt::format_to(std::back_inserter(text), "{:.3f} {:.3f} {:.3f} {} {} {} {}\n", at.x, at.z, at.y,
                   colour.g * 16 - 2048, colour.r, colour.g, colour.b);
  }
  return text;
}

}  // namespace samples
