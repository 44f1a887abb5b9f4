/*
 * Builds a platform with two plain blocks, and the XML that names a detailed file for each; the
 * block names must stay the same in both, since the XML refers to the blocks by them.
 */
#include "Workshop.h"

#include "ModelMaker.h"

namespace samples {

ModelDescription Workshop() {
  constexpr float kTop = 0.05f;
  const Vec3 centre(-6, 0, -3.4f);
  const Quat toAisle = About(kAxisY, 180);
  const Quat lying = About(kAxisX, 90);  // as where Z is up: the platform's "Axis Rotation" sets it upright
  ModelMaker model("Workshop corner", 1000);
  model.AddMesh("Platform", "Mat", "Green paint", BoxBetween({-2.2f, 0, -1.2f}, {2.2f, kTop, 1.2f}, 0.01f));
  model.Place(model.Root(), "Platform", lying * centre, lying);

  Solid bench = BoxBetween({-1, 0, -0.4f}, {1, 0.89f, 0.4f});
  bench += BoxBetween({-1, 0.89f, 0.34f}, {1, 1.7f, 0.4f});
  model.AddMesh("Bench envelope", "Block", "Plain grey", bench);
  // The right-hand turn acts first: the back panel at z 0.34 to 0.4 comes to -0.4 to -0.34, then
  // everything tips with the platform.
  model.Place(model.Root(), "Bench envelope", lying * (centre + Vec3(-0.7f, kTop, -0.5f)), lying * toAisle);
  model.AddMesh("Trolley envelope", "Block", "Plain grey", BoxBetween({-0.4f, 0, -0.25f}, {0.4f, 0.98f, 0.25f}));
  model.Place(model.Root(), "Trolley envelope", lying * (centre + Vec3(1.3f, kTop, -0.3f)), lying * toAisle);
  return model.Finish();
}

std::vector<uint8_t> WorkshopUngroup() {
  // An XML declaration must be the very first bytes, so the text begins straight after the
  // bracket.
  constexpr std::string_view kXml = R"(<?xml version="1.0" encoding="utf-8"?>
<AlternateGeometry>
  <Object name="Bench envelope" file="workbench.bin"/>
  <Object name="Trolley envelope" file="tool-trolley.bin"/>
</AlternateGeometry>
)";
  return {kXml.begin(), kXml.end()};
}

}  // namespace samples
