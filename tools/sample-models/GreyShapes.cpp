/*
 * Builds a small scene from boxes and extruded outlines, each shape in metres around its own
 * origin. The shape functions only return a solid; a helper then files it as a part with one mesh
 * in the shared material and places it under the model's root. The room and its cupboards use the
 * same coordinates, so both have to be placed at the same point.
 */
#include "GreyShapes.h"

namespace samples {
namespace {

void Add(ModelMaker& model, const std::string& part, const Solid& solid, Vec3 place) {
  model.AddMesh(part, part + " body", "Plain grey", solid);
  model.Place(model.Root(), part, place);
}

// 1.6 m long, with three cylinder bores from above and three pockets in each long side.
Solid EngineBlock() {
  Solid block = BoxBetween({-0.9f, 0, -0.5f}, {0.9f, 0.15f, 0.5f});
  block += BoxBetween({-0.8f, 0.15f, -0.25f}, {0.8f, 0.7f, 0.25f});
  Outline side{Rectangle({-0.8f, 0.15f}, {0.8f, 0.7f})};
  Outline deck{Rectangle({-0.72f, -0.24f}, {0.72f, 0.24f})};
  for (float x : {-0.48f, 0.0f, 0.48f}) {
    side.holes.push_back(Rectangle({x - 0.14f, 0.3f}, {x + 0.14f, 0.56f}, 0.02f));
    deck.holes.push_back(Circle(0.16f, {x, 0}, 48));
  }
  // The pockets go right through these plates; the core behind, z = -0.25 to 0.25, closes them at
  // a depth of 0.15.
  for (float z : {-0.4f, 0.25f}) block += Extrude(side, 0.15f).Moved({0, 0, z});
  block += Upright(Extrude(deck, 0.5f)).Moved({0, 0.7f, 0});
  const Outline fin{Rectangle({-0.8f, -0.34f}, {0.8f, 0.34f}, 0.04f), {Rectangle({-0.7f, -0.22f}, {0.7f, 0.22f})}};
  // The fins' opening, 1.4 by 0.44, is 0.02 smaller on each side than the deck, so they bite into
  // it, yet it stays clear of the bores, which end at x = 0.64 and z = 0.16.
  for (int i = 0; i < 5; ++i) block += Upright(Extrude(fin, 0.02f)).Moved({0, 0.8f + 0.075f * i, 0});
  const Solid boss = Extrude({Circle(0.2f, {}, 48), {Circle(0.11f, {}, 40)}}, 0.14f).Moved({0, 0.43f, 0.8f});
  for (float degrees : {90.0f, -90.0f}) block += boss.Turned(kAxisY, degrees);
  return block;
}

// 4 m square and 2.7 m high, with a door in front and a window behind.
Solid Room() {
  Solid room = BoxBetween({-2.1f, 0, -2.1f}, {2.1f, 0.05f, 2.1f});
  room += BoxBetween({-2.1f, 2.7f, -2.1f}, {2.1f, 2.85f, 2.1f});
  for (float x : {-2.1f, 2.0f}) room += BoxBetween({x, 0.05f, -2}, {x + 0.1f, 2.7f, 2});
  const Line wall = Rectangle({-2.1f, 0.05f}, {2.1f, 2.7f});
  // The door starts 0.02 above the wall's lower edge, so it stays a closed hole within the
  // outline.
  room += Extrude({wall, {Rectangle({-1.6f, 0.07f}, {-0.7f, 2.1f})}}, 0.1f).Moved({0, 0, -2.1f});
  room += Extrude({wall, {Rectangle({-1.4f, 1.1f}, {-0.2f, 2.1f})}}, 0.1f).Moved({0, 0, 2});
  return room;
}

// In the room's far right corner.
Solid Cupboards() {
  Solid cupboards = BoxBetween({0.2f, 0.05f, 1.4f}, {2, 0.9f, 2});
  cupboards += BoxBetween({0.2f, 1.55f, 1.65f}, {2, 2.25f, 2});
  cupboards += BoxBetween({1.45f, 0.05f, -0.9f}, {2, 2.1f, 0.3f});
  for (float x : {0.24f, 0.83f, 1.42f}) {
    cupboards += BoxBetween({x, 0.15f, 1.37f}, {x + 0.54f, 0.85f, 1.4f});
    cupboards += BoxBetween({x, 1.59f, 1.62f}, {x + 0.54f, 2.21f, 1.65f});
  }
  return cupboards;
}

void AddCubeOnPost(ModelMaker& model, const std::string& name, Vec3 foot) {
  Add(model, name + " post", Upright(Cylinder(0.015f, 1.1f)), foot);
  // The box is centred on its place: 1.3 - 0.2 = 1.1, the top of the post.
  Add(model, name + " cube", Box(Vec3(0.4f)), foot + Vec3(0, 1.3f, 0));
}

}  // namespace

ModelDescription GreyShapes() {
  ModelMaker model("Grey shapes", 1000);
  Add(model, "Engine block", EngineBlock(), {-2.7f, 0, 0});
  Add(model, "Room", Room(), {1.5f, 0, 0});
  Add(model, "Cupboards", Cupboards(), {1.5f, 0, 0});
  AddCubeOnPost(model, "Outdoor", {-2, 0, -1.9f});
  AddCubeOnPost(model, "Indoor", {1.3f, 0, 0});
  return model.Finish();
}

}  // namespace samples
