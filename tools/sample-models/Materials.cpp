/*
 * Looks up a material by name and builds the description that goes into a model. Names that need
 * more than a colour, metal, smoothness and alpha are answered first by direct comparison; the
 * others come from a constant table searched from the top. A name found in neither place ends in
 * an exception, so a misspelt material stops the build of the model instead of passing unnoticed.
 */
#include "Materials.h"

#include "Pictures.h"

namespace samples {
namespace {

struct Look {
  const char* name;
  Vec3 colour;
  float metal;
  float smoothness;
  // Rows that leave this out are opaque, and FindMaterial then leaves the material's alpha unset.
  float alpha = 1;
};

constexpr Look kLooks[] = {
    {"Ground steel", {0.78f, 0.79f, 0.80f}, 0.95f, 0.72f},
    {"Turned steel", {0.66f, 0.67f, 0.69f}, 0.90f, 0.62f},
    {"Hardened steel", {0.50f, 0.51f, 0.54f}, 0.90f, 0.66f},
    {"Black steel", {0.16f, 0.16f, 0.17f}, 0.60f, 0.45f},
    {"Zinc", {0.74f, 0.75f, 0.73f}, 0.85f, 0.50f},
    {"Galvanised steel", {0.62f, 0.65f, 0.67f}, 0.70f, 0.40f},
    {"Cast iron", {0.27f, 0.28f, 0.29f}, 0.45f, 0.25f},
    {"Aluminium", {0.83f, 0.84f, 0.86f}, 0.90f, 0.55f},
    {"Brass", {0.85f, 0.68f, 0.34f}, 0.95f, 0.65f},
    {"Copper", {0.80f, 0.47f, 0.33f}, 0.95f, 0.60f},
    {"Rubber", {0.07f, 0.07f, 0.07f}, 0, 0.20f},
    {"Orange plastic", {0.90f, 0.35f, 0.06f}, 0, 0.45f},
    {"Black plastic", {0.09f, 0.09f, 0.10f}, 0, 0.45f},
    {"White plastic", {0.88f, 0.88f, 0.86f}, 0, 0.50f},
    {"Wood", {0.70f, 0.53f, 0.34f}, 0, 0.20f},
    {"Cardboard", {0.66f, 0.50f, 0.33f}, 0, 0.10f},
    {"Blue paint", {0.06f, 0.25f, 0.42f}, 0, 0.55f},
    {"Light blue paint", {0.36f, 0.56f, 0.70f}, 0, 0.50f},
    {"Green paint", {0.18f, 0.42f, 0.30f}, 0, 0.50f},
    {"Grey paint", {0.46f, 0.49f, 0.51f}, 0, 0.45f},
    {"Dark grey paint", {0.20f, 0.22f, 0.24f}, 0, 0.45f},
    {"Light grey paint", {0.78f, 0.80f, 0.80f}, 0, 0.45f},
    {"Plain grey", {0.8f, 0.8f, 0.8f}, 0, 0.45f},
    {"White paint", {0.90f, 0.90f, 0.88f}, 0, 0.40f},
    {"Yellow paint", {0.95f, 0.72f, 0.05f}, 0, 0.50f},
    {"Red paint", {0.72f, 0.10f, 0.08f}, 0, 0.50f},
    {"Clear cover", {0.72f, 0.86f, 0.93f}, 0, 0.92f, 0.10f},
    {"Glass", {0.70f, 0.82f, 0.86f}, 0, 0.95f, 0.15f},
    {"Oil", {0.80f, 0.55f, 0.10f}, 0, 0.90f, 0.70f},
};

}  // namespace

MaterialDescription FindMaterial(const std::string& name) {
  if (name == "Nameplate")
    return {name, Vec3(1), {}, Vec3(0.3f), {}, 0.5f, {{"Texture", "nameplate.png", Nameplate()}}};
  if (name == "Concrete floor") return {name, Vec3(1), {}, {}, {}, 0.35f, {{"Texture", "floor.png", ConcreteFloor()}}};
  if (name == "Lamp") return {name, Vec3(1), {}, {}, Vec3(1, 0.97f, 0.9f), 0.5f};
  if (name == "Screen") return {name, Vec3(0.05f), {}, {}, Vec3(0.10f, 0.35f, 0.50f), 0.9f};
  for (const Look& look : kLooks) {
    if (name != look.name) continue;
    // Alpha and specular stay unset where the row has nothing to say about them. "Ground steel"
    // gets a specular of 0.95 in all three channels and no alpha, while "Clear cover" gets an
    // alpha of 0.10 and no specular. Shininess is set for every row.
    MaterialDescription material{name, look.colour};
    if (look.alpha < 1) material.alpha = look.alpha;
    if (look.metal > 0) material.specular = Vec3(look.metal);
    material.shininess = look.smoothness;
    return material;
  }
  throw std::logic_error("No material is called " + name);
}

}  // namespace samples
