/*
 * Builds the hall as a tree of named parts. Each step gives a part its meshes in the part's own
 * coordinates, places it as often as needed in a group such as the walls, and ends by placing its
 * group or part under the root, so that repeated columns, bays and lamps share one set of meshes.
 * The steps agree on sizes through a few common constants and, in places, through heights written
 * out as numbers. Machines and furniture come from other builders, which run before their parts
 * are placed.
 */
#include "Hall.h"

#include "Drive.h"
#include "Machines.h"

namespace samples {
namespace {

// The half sizes count from the hall's middle. kHalfLength has to stay a multiple of kBay: 36 / 6
// gives six wall bays and seven frames, at x = -18, -12 and so on to 18. Otherwise the loops that
// step by kBay no longer end at the far wall.
constexpr float kHalfLength = 18, kHalfWidth = 10, kBay = 6, kEaves = 7.4f, kRidge = 9;

// A sheet with ribs to the front (-z), standing on y = 0 around x = 0.
Solid RibbedSheet(float width, float height) {
  constexpr float kPitch = 0.25f, kDepth = 0.035f, kThickness = 0.004f;
  Line front, back;
  // Each pitch gives four points: flat from 0 to 0.12, up to the rib at 0.15, along it to 0.22;
  // the next pitch starts back on the flat at 0.25. The width has to be a multiple of kPitch, as
  // the 6 m bay is, or the last rib runs past the edge. The 0.01 keeps rounding from starting an
  // extra rib there.
  for (float x = -width / 2; x < width / 2 - 0.01f; x += kPitch) {
    for (Vec2 p : {Vec2(0, 0), Vec2(0.12f, 0), Vec2(0.15f, kDepth), Vec2(0.22f, kDepth)})
      front.push_back({x + p.x, p.y});
  }
  front.push_back({width / 2, 0});
  // The back runs the other way, 4 mm off in the profile's y, so that both together go once round
  // the sheet. It has its own line because growing front inside this loop would make the iterators
  // invalid.
  for (auto p = front.rbegin(); p != front.rend(); ++p) back.push_back({p->x, p->y + kThickness});
  front.insert(front.end(), back.begin(), back.end());
  return Upright(Extrude({front}, height));
}

void AddFloor(ModelMaker& model) {
  Solid slab;
  constexpr float kTile = 3;
  auto corner = [&](float x, float z) { return slab.Add({x, 0, z}, kAxisY, Vec2(x, z) / kTile); };
  // The corners run counter-clockwise seen from above, in keeping with the upward normal. C++
  // leaves open in which order the four calls add their vertices; what counts is the place each
  // result takes in AddQuad.
  slab.AddQuad(corner(-kHalfLength, -kHalfWidth), corner(-kHalfLength, kHalfWidth), corner(kHalfLength, kHalfWidth),
               corner(kHalfLength, -kHalfWidth));
  model.AddMesh("Floor", "Slab", "Concrete floor", slab, true);
  constexpr float kEdge = 0.3f, kEdgeHeight = 0.002f;  // the foundation shows around the walls
  Solid foundation;
  for (float side : {-1.0f, 1.0f}) {
    const float x = side * (kHalfLength + kEdge / 2), z = side * (kHalfWidth + kEdge / 2);
    foundation += BoxBetween({x - kEdge / 2, 0, -kHalfWidth}, {x + kEdge / 2, kEdgeHeight, kHalfWidth});
    foundation +=
        BoxBetween({-kHalfLength - kEdge, 0, z - kEdge / 2}, {kHalfLength + kEdge, kEdgeHeight, z + kEdge / 2});
  }
  model.AddMesh("Floor", "Foundation", "Light grey paint", foundation);
  // The markings' tops lie 4 mm above the slab; in its plane the two surfaces would flicker
  // against each other.
  constexpr float kLine = 0.1f, kHeight = 0.004f;
  Solid lines;
  for (float z : {-1.2f, 1.2f}) {  // the way through the hall
    lines += BoxBetween({-kHalfLength + 6.5f, 0, z - kLine / 2}, {kHalfLength - 0.5f, kHeight, z + kLine / 2});
  }
  for (float x : {-9.0f, -3.0f, 3.0f, 9.0f}) {  // and the places beside it
    for (float side : {-1.0f, 1.0f})
      lines += BoxBetween({x - kLine / 2, 0, side * 1.25f}, {x + kLine / 2, kHeight, side * 8.5f});
  }
  model.AddMesh("Floor", "Markings", "Yellow paint", lines);
  model.Place(model.Root(), "Floor");
}

void AddSteelwork(ModelMaker& model) {
  // Built for the -z wall, with the bracket pointing in along +z; the columns opposite are turned
  // round. The bracket's top at 5.6 has to match kRailY in AddCrane, and its reach has to match
  // kRailZ: from a column at z = -9.84 it spans -9.7 to -9.29, with the rail's middle at -9.38.
  Solid column = Upright(Beam(0.30f, 0.30f, kEaves, 0.012f, 0.02f));
  column += BoxBetween({-0.22f, 0, -0.22f}, {0.22f, 0.03f, 0.22f}, 0.003f);
  column += BoxBetween({-0.10f, 5.35f, 0.14f}, {0.10f, 5.6f, 0.55f}, 0.005f);  // carries the crane's rail
  model.AddMesh("Column", "Profile", "Light blue paint", column);
  Solid bolts;
  for (float x : {-0.17f, 0.17f}) {
    for (float z : {-0.17f, 0.17f}) bolts += HexBolt(0.024f, 0.02f).Turned(kAxisX, -90).Moved({x, 0.03f, z});
  }
  model.AddMesh("Column", "Anchors", "Zinc", bolts);

  Solid truss;
  const float inner = kHalfWidth - 0.15f;
  // Height of the top chord's axis: 8.75 at the ridge, falling to 7.7 at z = 10 on either side.
  // Purlins and glazing build on it too, so a new slope here moves the roof, but not the end
  // walls, whose outlines have their own heights.
  auto topAt = [&](float z) { return kRidge - 0.25f - std::abs(z) / kHalfWidth * (kRidge - kEaves - 0.55f); };
  truss += Tube({{0, kEaves, -inner}, {0, kEaves, inner}}, 0.06f);
  for (float side : {-1.0f, 1.0f}) truss += Tube({{0, topAt(inner), side * inner}, {0, topAt(0), 0}}, 0.07f);
  constexpr int kFields = 10;
  float field = 2 * inner / kFields;
  for (int i = 0; i <= kFields; i++) {
    float z = -inner + field * static_cast<float>(i);
    truss += Tube({{0, kEaves, z}, {0, topAt(z), z}}, 0.035f, 0, 8);
    if (i == kFields) break;
    // In both halves the diagonals fall towards the middle: on the left from the top of a post to
    // the foot of the next, on the right the other way round. kFields has to be even for a post to
    // stand on the middle line.
    bool isLeft = i < kFields / 2;
    truss +=
        Tube({{0, isLeft ? topAt(z) : kEaves, z}, {0, isLeft ? kEaves : topAt(z + field), z + field}}, 0.03f, 0, 8);
  }
  model.AddMesh("Roof truss", "Tubes", "Light blue paint", truss);

  for (float x = -kHalfLength; x <= kHalfLength; x += kBay) {
    model.Place("Steelwork", "Column", {x, 0, -kHalfWidth + 0.16f});
    model.Place("Steelwork", "Column", {x, 0, kHalfWidth - 0.16f}, About(kAxisY, 180));
    model.Place("Steelwork", "Roof truss", {x, 0, 0});
  }
  Solid purlin = Beam(0.14f, 0.07f, 2 * kHalfLength, 0.006f, 0.008f).Turned(kAxisY, 90).Moved({-kHalfLength, 0, 0});
  model.AddMesh("Purlin", "Profile", "Galvanised steel", purlin);
  // 0.14 is the chord's radius of 0.07 plus half the purlin's depth of 0.14, so the purlins rest
  // on the trusses. The glazing at 0.24 clears their tops at 0.21.
  for (float z = -9; z <= 9; z += 1.8f) model.Place("Steelwork", "Purlin", {0, topAt(z) + 0.14f, z});
  Solid glazing;
  for (float side : {-1.0f, 1.0f}) {
    Line slope{{side * kHalfWidth, topAt(kHalfWidth) + 0.24f},
               {0, topAt(0) + 0.24f},
               {0, topAt(0) + 0.25f},
               {side * kHalfWidth, topAt(kHalfWidth) + 0.25f}};
    glazing += Extrude({slope}, 2 * kHalfLength).Turned(kAxisY, 90).Moved({-kHalfLength, 0, 0});
  }
  model.AddMesh("Roof", "Glazing", "Glass", glazing);
  model.Place("Steelwork", "Roof");
  model.Place(model.Root(), "Steelwork");
}

// A bay is built with its inside at -z and the middle of its width at x = 0, so on the hall's -z
// side it has to be turned round. The end walls are outlines in x and y; their turn lays that x
// along the hall's z.
void AddWalls(ModelMaker& model) {
  constexpr float kWidth = kBay, kSill = 1.4f, kLintel = 3.8f;
  Solid window;
  for (int i = 0; i <= 4; i++) {
    float x = -kWidth / 2 + kWidth / 4 * static_cast<float>(i);
    window += BoxBetween({x - 0.03f, kSill, -0.03f}, {x + 0.03f, kLintel, 0.05f});
  }
  for (float y : {kSill, (kSill + kLintel) / 2, kLintel})
    window += BoxBetween({-kWidth / 2, y - 0.03f, -0.03f}, {kWidth / 2, y + 0.03f, 0.05f});
  const char* bay = "Wall bay";
  model.AddMesh(bay, "Plinth", "Light grey paint", BoxBetween({-kWidth / 2, 0, 0}, {kWidth / 2, kSill, 0.12f}));
  model.AddMesh(bay, "Sheet", "White paint", RibbedSheet(kWidth, kEaves - kLintel + 0.3f).Moved({0, kLintel, 0}));
  model.AddMesh(bay, "Window frame", "Dark grey paint", window);
  model.AddMesh(bay, "Panes", "Glass", BoxBetween({-kWidth / 2, kSill, 0.005f}, {kWidth / 2, kLintel, 0.011f}));
  for (float x = -kHalfLength + kBay / 2; x < kHalfLength; x += kBay) {
    model.Place("Walls", bay, {x, 0, -kHalfWidth - 0.01f}, About(kAxisY, 180));
    model.Place("Walls", bay, {x, 0, kHalfWidth + 0.01f});
  }

  // The ends: closed behind the gallery, with a gate at the other.
  const char* closed = "End wall";
  Line gable{
      {-kHalfWidth, 0}, {kHalfWidth, 0}, {kHalfWidth, kEaves + 0.3f}, {0, kRidge + 0.1f}, {-kHalfWidth, kEaves + 0.3f}};
  model.AddMesh(closed, "Panel", "White paint", Extrude({gable}, 0.1f));
  model.Place("Walls", closed, {-kHalfLength - 0.17f, 0, 0}, About(kAxisY, -90));
  const char* gated = "Gate wall";
  constexpr float kGate = 2.2f, kGateHeight = 4.5f;
  Line door = Rectangle({-7.2f, 0.02f}, {-6.2f, 2.1f});
  // The gate reaches the floor, so it is a notch in the outline itself, while the door starts 0.02
  // higher and can be a hole within it.
  gable = {{-kHalfWidth, 0},
           {-kGate, 0},
           {-kGate, kGateHeight},
           {kGate, kGateHeight},
           {kGate, 0},
           {kHalfWidth, 0},
           {kHalfWidth, kEaves + 0.3f},
           {0, kRidge + 0.1f},
           {-kHalfWidth, kEaves + 0.3f}};
  model.AddMesh(gated, "Panel", "White paint", Extrude({gable, {door}}, 0.1f));
  Solid frame = BoxBetween({-kGate - 0.12f, 0, -0.04f}, {-kGate, kGateHeight, 0.14f});
  frame += BoxBetween({kGate, 0, -0.04f}, {kGate + 0.12f, kGateHeight, 0.14f});
  frame += BoxBetween({-kGate - 0.12f, kGateHeight, -0.04f}, {kGate + 0.12f, kGateHeight + 0.12f, 0.14f});
  frame +=
      Cylinder(0.28f, 2 * kGate + 0.3f, 0.02f).Turned(kAxisY, 90).Moved({-kGate - 0.15f, kGateHeight + 0.42f, 0.36f});
  model.AddMesh(gated, "Gate", "Yellow paint", frame);
  Solid leaf = BoxBetween({-7.2f, 0.02f, 0.03f}, {-6.2f, 2.1f, 0.08f}, 0.004f);
  model.AddMesh(gated, "Door", "Green paint", leaf);
  model.AddMesh(gated, "Handle", "Aluminium",
                Tube({{-6.32f, 1.03f, 0.08f}, {-6.32f, 1.03f, 0.13f}, {-6.45f, 1.03f, 0.13f}}, 0.011f, 0.015f));
  model.Place("Walls", gated, {kHalfLength + 0.17f, 0, 0}, About(kAxisY, -90));
  model.Place(model.Root(), "Walls");
}

// Rails, bridge and trolley are drawn at their final heights, so they are placed with y = 0 and
// moved along x and z only. The heights build on each other: the beam stands on the columns'
// brackets at 5.6 and carries the rail on its top at 5.96.
void AddCrane(ModelMaker& model) {
  constexpr float kRailZ = kHalfWidth - 0.62f, kRailY = 5.6f;
  Solid track =
      Beam(0.36f, 0.2f, 2 * kHalfLength, 0.012f, 0.02f).Turned(kAxisY, 90).Moved({-kHalfLength, kRailY + 0.18f, 0});
  track += BoxBetween({-kHalfLength, kRailY + 0.36f, -0.03f}, {kHalfLength, kRailY + 0.42f, 0.03f}, 0.005f);
  model.AddMesh("Crane rail", "Rail", "Dark grey paint", track);
  for (float side : {-1.0f, 1.0f}) model.Place("Crane", "Crane rail", {0, 0, side * kRailZ});

  const char* bridge = "Crane bridge";
  Solid girders;
  for (float x : {-0.7f, 0.7f}) girders += BoxBetween({x - 0.16f, 6.15f, -kRailZ}, {x + 0.16f, 6.85f, kRailZ}, 0.01f);
  for (float side : {-1.0f, 1.0f})
    girders += BoxBetween({-1.5f, 6.08f, side * kRailZ - 0.14f}, {1.5f, 6.42f, side * kRailZ + 0.14f}, 0.02f);
  model.AddMesh(bridge, "Girders", "Yellow paint", girders);
  Solid wheels;
  for (float side : {-1.0f, 1.0f}) {
    // The wheels stand on the rail: 5.6 + 0.42 + their radius of 0.14 = 6.16. A change of kRailY
    // has to be carried into this and the bridge's other heights by hand.
    for (float x : {-1.2f, 1.2f}) wheels += Cylinder(0.14f, 0.1f, 0.01f).Moved({x, 6.16f, side * kRailZ - 0.05f});
  }
  model.AddMesh(bridge, "Wheels", "Black steel", wheels);

  const char* trolley = "Trolley";
  Solid frame = BoxBetween({-0.95f, 6.87f, -0.5f}, {0.95f, 7.0f, 0.5f}, 0.01f);
  frame += Cylinder(0.2f, 0.9f, 0.02f).Moved({0, 7.2f, -0.45f});
  frame += BoxBetween({0.35f, 7.0f, -0.3f}, {0.7f, 7.25f, 0.3f}, 0.02f);
  model.AddMesh(trolley, "Hoist", "Red paint", frame);
  Solid ropes;
  for (float z : {-0.09f, 0.09f}) {
    for (float x : {-0.1f, 0.1f}) ropes += Tube({{x, 7.1f, z}, {x * 0.7f, 3.3f, z * 0.8f}}, 0.008f, 0, 6);
  }
  model.AddMesh(trolley, "Ropes", "Black steel", ropes);
  Solid block = Extrude({Rectangle({-0.16f, 2.95f}, {0.16f, 3.4f}, 0.08f)}, 0.2f, {0.015f}).Moved({0, 0, -0.1f});
  model.AddMesh("Hook", "Block", "Yellow paint", block);
  std::vector<Vec3> hook{{0, 3.0f, 0}, {0, 2.8f, 0}};
  // The arc runs from 90 degrees clockwise through 0 and -90 to -160, which leaves the hook open
  // on its -x side. The two points before it are the shank, which starts inside the block.
  for (Vec2 p : Arc({0, 2.68f}, 0.1f, 90, -160, 14)) hook.push_back({p, 0});
  model.AddMesh("Hook", "Hook", "Black steel", Tube(hook, 0.028f, 0, 12));
  model.Place(trolley, "Hook");
  model.Place(bridge, trolley, {0, 0, 2.5f});
  // The trolley reaches up to 7.4, as high as the trusses' lower chords, so x = 5 keeps it between
  // the trusses at 0 and 6.
  model.Place("Crane", bridge, {5, 0, 0});
  model.Place(model.Root(), "Crane");
}

Solid Railing(float length) {  // along x from 0, on the floor
  Solid rail;
  // Posts stand about 1.25 apart: 4.9 / 1.25 rounds to 4 fields of 1.225. A short length would
  // round to 0, and the loop divides by fields, hence the minimum of one.
  int fields = std::max(1, static_cast<int>(std::round(length / 1.25f)));
  for (int i = 0; i <= fields; i++) {
    float x = length * static_cast<float>(i) / static_cast<float>(fields);
    rail += Tube({{x, 0, 0}, {x, 1.1f, 0}}, 0.021f);
  }
  rail += Tube({{-0.02f, 1.1f, 0}, {length + 0.02f, 1.1f, 0}}, 0.024f);
  rail += Tube({{0, 0.58f, 0}, {length, 0.58f, 0}}, 0.016f);
  rail += BoxBetween({0, 0.005f, -0.004f}, {length, 0.1f, 0.004f});
  return rail;
}

// A gallery along the closed end, with a control room below and stairs up to it.
void AddGallery(ModelMaker& model) {
  constexpr float kDepth = 5, kHeight = 3.06f, kFrom = -kHalfLength + 0.3f, kTo = kFrom + kDepth, kHalf = 8;
  const char* gallery = "Gallery";
  Solid deck = BoxBetween({kFrom, kHeight - 0.04f, -kHalf}, {kTo, kHeight, kHalf}, 0.004f);
  Solid frame;
  for (float x : {kFrom + 0.15f, (kFrom + kTo) / 2, kTo - 0.12f})
    frame += Beam(0.24f, 0.12f, 2 * kHalf, 0.008f, 0.012f).Moved({x, kHeight - 0.16f, -kHalf});
  for (float z : {-kHalf + 0.12f, -2.7f, 2.7f, kHalf - 0.12f}) {
    frame += Upright(Beam(0.16f, 0.16f, kHeight - 0.28f, 0.008f, 0.012f)).Moved({kTo - 0.12f, 0, z});
    frame += BoxBetween({kTo - 0.25f, 0, z - 0.13f}, {kTo + 0.01f, 0.02f, z + 0.13f});
  }
  model.AddMesh(gallery, "Deck", "Galvanised steel", deck);
  model.AddMesh(gallery, "Frame", "Light blue paint", frame);

  constexpr float kStairs = 1.1f, kStairsZ = -kHalf + 1;  // its width and the middle of it
  constexpr int kSteps = 17;
  constexpr float kRise = kHeight / kSteps, kRun = 0.27f;
  Solid rails = Railing(kDepth - 0.1f).Moved({kFrom + 0.05f, kHeight, -kHalf + 0.05f});
  rails += Railing(kDepth - 0.1f).Moved({kFrom + 0.05f, kHeight, kHalf - 0.05f});
  // The turn points this railing towards -z, from z = 7.95 to -6.35. The 1.6 left out is the
  // opening at the head of the stairs, which lie around z = -7.
  rails += Railing(2 * kHalf - 0.1f - 1.6f).Turned(kAxisY, 90).Moved({kTo - 0.05f, kHeight, kHalf - 0.05f});
  model.AddMesh(gallery, "Railing", "Yellow paint", rails);

  Solid step = BoxBetween({0, -0.035f, -kStairs / 2}, {kRun + 0.03f, 0, kStairs / 2}, 0.003f);
  for (float x = 0.03f; x < kRun; x += 0.03f)
    step += BoxBetween({x, 0, -kStairs / 2 + 0.03f}, {x + 0.008f, 0.004f, kStairs / 2 - 0.03f});
  model.AddMesh("Step", "Tread", "Galvanised steel", step);
  // Seventeen rises need sixteen treads, as the deck takes the last one. i counts from the bottom:
  // i = 0 lies at x = 0.27 * 15 = 4.05, y = 0.18, and i = 15 at x = 0, y = 2.88, one rise below
  // the deck.
  for (int i = 0; i < kSteps - 1; i++) {
    model.Place("Stairs", "Step", {kRun * static_cast<float>(kSteps - 2 - i), kRise * static_cast<float>(i + 1), 0});
  }
  constexpr float kLength = kRun * (kSteps - 1);
  Solid strings, handrail;
  for (float side : {-1.0f, 1.0f}) {
    float z = side * (kStairs / 2 + 0.012f);
    Line string{{0, kHeight - 0.32f},
                {kLength + 0.15f, -0.0f},
                {kLength + 0.32f, 0},
                {kLength + 0.32f, 0.1f},
                {0.0f, kHeight + 0.02f}};
    strings += Extrude({string}, 0.012f).Moved({0, 0, z - 0.006f});
    std::vector<Vec3> rail{
        {0, kHeight + 1.1f, z}, {kLength + 0.1f, 1.02f, z}, {kLength + 0.3f, 1.02f, z}, {kLength + 0.3f, 0, z}};
    handrail += Tube(rail, 0.022f, 0.1f);
    for (int i = 2; i < kSteps; i += 4) {
      float x = kRun * static_cast<float>(i), y = kHeight - kRise * static_cast<float>(i);
      handrail += Tube({{x, y - 0.02f, z}, {x, y + 1.03f, z}}, 0.018f, 0, 10);
    }
    handrail += Tube({{0, kHeight + 0.56f, z}, {kLength + 0.3f, 0.45f, z}}, 0.014f, 0, 8);
  }
  model.AddMesh("Stairs", "Strings", "Light blue paint", strings);
  model.AddMesh("Stairs", "Handrail", "Yellow paint", handrail);
  model.Place(gallery, "Stairs", {kTo, 0, kStairsZ});

  const char* room = "Control room";
  constexpr float kRoom = 2.6f, kCeiling = 2.7f, kFront = kTo - 0.5f;
  // The low wall stops 1.1 before the room's end, which leaves the doorway. There is no back wall;
  // the side walls run to the gallery's rear edge, near the hall's end wall.
  Solid walls = BoxBetween({kFront - 0.08f, 0, -kRoom}, {kFront, 0.95f, kRoom - 1.1f});
  walls += BoxBetween({kFront - 0.08f, 2.2f, -kRoom}, {kFront, kCeiling, kRoom});
  for (float z : {-kRoom, kRoom - 0.08f}) walls += BoxBetween({kFrom, 0, z}, {kFront, kCeiling, z + 0.08f});
  for (float z : {-kRoom, -0.56f, kRoom - 1.14f, kRoom - 0.08f})
    walls += BoxBetween({kFront - 0.08f, 0, z}, {kFront, 2.2f, z + 0.06f});
  model.AddMesh(room, "Walls", "Light grey paint", walls);
  model.AddMesh(room, "Window", "Glass",
                BoxBetween({kFront - 0.045f, 0.95f, -kRoom + 0.06f}, {kFront - 0.035f, 2.2f, kRoom - 1.12f}));
  AddDesk(model);
  // Turned so that the desk's front, -z, points away from the window and whoever sits there looks
  // out into the hall.
  for (float z : {-1.7f, 0.0f}) model.Place(room, "Desk", {kFront - 0.55f, 0, z}, About(kAxisY, 90));
  model.Place(gallery, room);
  AddCabinet(model);
  for (int i = 0; i < 6; i++)
    model.Place(gallery, "Switch cabinet", {kFrom + 0.35f, kHeight, 1.2f + 0.82f * static_cast<float>(i)},
                About(kAxisY, -90));
  model.Place(model.Root(), gallery);
}

void AddLamps(ModelMaker& model) {
  model.AddMesh(
      "Lamp", "Shade", "Aluminium",
      Upright(Lathe({{0.05f, 0.25f}, {0.24f, 0.0f}, {0.245f, 0.0f}, {0.06f, 0.26f}, {0.06f, 0.38f}, {0, 0.38f}}, 28)));
  model.AddMesh("Lamp", "Light", "Lamp", Upright(Cylinder(0.19f, 0.012f).Moved({0, 0, 0.05f})));
  model.AddMesh("Lamp", "Rope", "Black steel", Tube({{0, 0.38f, 0}, {0, 1.0f, 0}}, 0.006f, 0, 6));
  for (float x = -kHalfLength + kBay; x < kHalfLength; x += kBay) {
    // The lamps hang below posts of the trusses: x steps with the bays, and 5.9 is close to the
    // post at -9.85 + 8 * 1.97 = 5.91. The rope ends at 6.95 + 1 = 7.95, above the lower chord at
    // 7.4.
    for (float z : {-5.9f, 0.0f, 5.9f}) model.Place("Lighting", "Lamp", {x, 6.95f, z});
  }
  model.Place(model.Root(), "Lighting");
}

void AddMachines(ModelMaker& model) {
  const char* machines = "Machines";
  const Quat toFront = About(kAxisY, 180);  // machines are made with their front at -z
  AddMachiningCentre(model);
  model.Place(machines, "Machining centre", {-6, 0, 5.6f});
  model.Place(machines, "Machining centre", {0, 0, 5.6f});
  // Has to run before AddPalletRack, because it builds the "Loaded pallet" that the rack places.
  AddRobotCell(model);
  model.Place(machines, "Robot cell", {6, 0, 5.4f});
  AddTankPlant(model);
  model.Place(machines, "Tank plant", {13.6f, 0, 6.2f});
  AddPalletRack(model);
  for (float x : {9.6f, 12.4f, 15.2f}) model.Place("Store", "Pallet rack", {x, 0, -8.7f}, toFront);
  AddWorkbench(model);
  for (float x : {-7.6f, -5.2f}) model.Place(machines, "Workbench", {x, 0, -8.7f}, toFront);
  std::string drive = AddGearDrive(model);
  model.Place(machines, drive, {-0.3f, 0, -5.2f}, toFront);
  AddConveyor(model);
  model.Place(machines, "Conveyor", {6, 0, -4.2f});
  model.Place(model.Root(), machines);
  model.Place(model.Root(), "Store");
}

}  // namespace

// The gallery's desks and the machining centre both ask for the "Screen" part; its builder adds it
// for whichever comes first.
ModelDescription Hall() {
  ModelMaker model("Production hall", 1000);
  AddFloor(model);
  AddSteelwork(model);
  AddWalls(model);
  AddCrane(model);
  AddGallery(model);
  AddLamps(model);
  AddMachines(model);
  return model.Finish();
}

}  // namespace samples
