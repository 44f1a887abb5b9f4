/*
 * Builds a two-stage gear drive with its motor, coupling and base frame from solids worked out of
 * a few shared sizes. The Add functions give meshes to a ModelMaker under part names and place
 * parts in assemblies by those names, so a name has to read the same wherever it is used. The
 * tooth counts fix the distances between the shafts, and these in turn shape the walls, bearing
 * seats, ribs and cover. AddGearDrive calls them, sets the assemblies in line and returns the name
 * of the whole, which Gearbox puts into a model of its own.
 */
#include "Drive.h"

namespace samples {
namespace {

// Metres. The shafts lie in the plane where the housing is parted; x runs from the input to the output.
constexpr float kModule1 = 0.005f, kModule2 = 0.007f;
constexpr int kPinion1 = 19, kWheel1 = 61, kPinion2 = 20, kWheel2 = 62;
// Two wheels in mesh stand half the sum of their pitch diameters apart: 0.005 * (19 + 61) / 2 =
// 0.2.
constexpr float kShaft2 = kModule1 * (kPinion1 + kWheel1) / 2;
// 0.2 + 0.007 * (20 + 62) / 2 = 0.487, again measured from the input shaft at x = 0.
constexpr float kShaft3 = kShaft2 + kModule2 * (kPinion2 + kWheel2) / 2;
// Tied to the circles around the gears in AddHousing: -0.085 is the radius around the input, and
// 0.487 + 0.255 = 0.742 the far side of the circle around the output. Change them together, or the
// cover no longer meets the housing.
constexpr float kLeft = -0.085f, kRight = kShaft3 + 0.255f;  // inside the housing
constexpr float kInside = 0.1f;                              // half its width
constexpr float kWall = 0.012f;
constexpr float kOutside = kInside + kWall;
constexpr float kBottom = -0.285f;
constexpr float kAxisHeight = 0.435f;  // above the floor
constexpr float kHelix = 12;           // degrees

struct Seat {  // of a bearing
  const char* name;
  float x, bore, outer, width;
};
// In the order input, middle, output, with x rising. Other functions pick a seat by its index, and
// the outlines in AddHousing rely on the order.
constexpr Seat kSeats[] = {{"Bearing 6208", 0, 0.040f, 0.080f, 0.018f},
                           {"Bearing 6210", kShaft2, 0.050f, 0.090f, 0.020f},
                           {"Bearing 6216", kShaft3, 0.080f, 0.140f, 0.026f}};
// The ribs, the bearing rings and the cut-outs of the cover share this radius, so they move
// together. The input's is 0.08 / 2 + 0.018 = 0.058.
float BossRadius(const Seat& seat) {
  return seat.outer / 2 + 0.018f;
}

// Turns a cross-section given as (radius, z); the last point repeats the first to close it around
// the hole. The bevel has to stay below half of both the wall and the length.
Solid Ring(float inner, float outer, float length, float bevel = 0.001f) {
  return Lathe({{inner, bevel},
                {inner + bevel, 0},
                {outer - bevel, 0},
                {outer, bevel},
                {outer, length - bevel},
                {outer - bevel, length},
                {inner + bevel, length},
                {inner, length - bevel},
                {inner, bevel}});
}

void AddBearing(ModelMaker& model, const Seat& seat) {
  float inner = seat.bore / 2, outer = seat.outer / 2, pitch = (inner + outer) / 2, w = seat.width;
  // For the 6208, with radii 0.020 and 0.040, the balls have radius 0.006 on a pitch radius of
  // 0.030. They reach in to 0.024, past the inner land at 0.0248 but short of the groove's bottom
  // at 0.0224.
  float ball = (outer - inner) * 0.3f, lip = (outer - inner) * 0.24f, groove = ball * 0.55f;
  auto race = [&](float land, float back) {  // from the inner edge of the ring to its groove and on
    return Line{
        {back, 0}, {land, 0}, {land, w / 2 - groove}, {(land + back) / 2, w / 2}, {land, w / 2 + groove}, {land, w},
        {back, w}, {back, 0}};
  };
  Line outerRing = race(outer - lip, outer);
  // In the outer ring the land lies inside the back, which mirrors the section and so turns its
  // direction round. Reversing the points makes both rings run the same way.
  std::reverse(outerRing.begin(), outerRing.end());
  Solid rings = Lathe(race(inner + lip, inner));
  rings += Lathe(outerRing);
  model.AddMesh(seat.name, "Rings", "Ground steel", rings);
  Solid balls;
  constexpr int kBalls = 10;
  for (int i = 0; i < kBalls; i++) {
    // Moved out first and then turned about the axis; the other way round, the ten balls would end
    // up in one place.
    balls += Ball(ball, 14).Moved({pitch, 0, w / 2}).Turned(engine::kForward, 360.0f * static_cast<float>(i) / kBalls);
  }
  model.AddMesh(seat.name, "Balls", "Ground steel", balls);
  model.AddMesh(seat.name, "Cage", "Brass",
                Ring(pitch - ball * 0.35f, pitch + ball * 0.35f, w * 0.5f).Moved({0, 0, w / 4}));
}

// A shaft of steps (radius, end), from `start` on.
Solid SteppedShaft(float start, const std::vector<Vec2>& steps) {
  constexpr float kChamfer = 0.0015f;
  // The outline begins and ends on the axis, which closes both ends of the shaft with a flat face.
  Line line{{0, start}};
  float z = start;
  for (size_t i = 0; i < steps.size(); i++) {
    float radius = steps[i].x, end = steps[i].y;
    // Only the higher side of a shoulder is chamfered, and both free ends; the lower step runs
    // square into the corner. From radius 0.020 to 0.026, the second step starts at 0.0245 and is
    // full 0.0015 further on. A step chamfered at both ends must therefore be longer than 0.003.
    bool isHigher = i == 0 || steps[i - 1].x < radius, endsHigher = i + 1 == steps.size() || steps[i + 1].x < radius;
    if (isHigher) line.push_back({radius - kChamfer, z});
    line.push_back({radius, isHigher ? z + kChamfer : z});
    line.push_back({radius, endsHigher ? end - kChamfer : end});
    if (endsHigher) line.push_back({radius - kChamfer, end});
    z = end;
  }
  line.push_back({0, z});
  return Lathe(line);
}

// A shaft end with the slot for a key, from z = 0 on.
Solid SlottedEnd(float radius, float length, float keyWidth, float keyDepth) {
  // The angle from the top to the slot's edge. With radius 0.0175 and a key 0.010 wide it is 16.6
  // degrees, so the arc runs from 106.6 round to 433.4 and leaves the top open for the two points
  // of the slot's floor.
  float half = keyWidth / 2, edge = glm::degrees(std::asin(half / radius));
  Line line = Arc(Vec2(0), radius, 90 + edge, 450 - edge, 64);
  line.push_back({half, radius - keyDepth});
  line.push_back({-half, radius - keyDepth});
  return Extrude({line}, length, {0.0012f});
}

// Drawn lying flat and then tipped up, so that it ends with its underside on y = 0 and its length
// along z from 0. The corner radius stays just below half the width, for nearly round ends.
Solid Key(float width, float height, float length) {
  return Extrude({Rectangle({-width / 2, 0}, {width / 2, length}, width * 0.49f)}, height, {0.0005f})
      .Turned(kAxisX, 90)
      .Moved({0, height, 0});
}

// A helical wheel with a web and holes to save weight.
Solid Wheel(float module, int teeth, float width, float bore, float twistDegrees) {
  // For module 0.005 and 61 teeth, the teeth begin at 0.005 * (30.5 - 1.25) = 0.146, and the rim
  // below them reaches in to 0.135.
  float root = module * (static_cast<float>(teeth) / 2 - 1.25f), rim = root - 2.2f * module;
  // The bore is a radius here, not a diameter as in Seat.
  float hub = bore * 1.55f, web = width * 0.3f, holes = (hub + rim) / 2;
  Solid wheel = Extrude({GearTeeth(module, teeth), {Circle(rim, {}, 72)}}, width, {module * 0.12f}, twistDegrees);
  // The hub is 4 percent longer than the wheel; moving it back by 2 percent lets it stand out
  // equally on both sides.
  wheel +=
      Extrude({Circle(hub, {}, 48), {Circle(bore, {}, 48)}}, width * 1.04f, {0.002f}).Moved({0, 0, -width * 0.02f});
  // Overlaps the rim and the hub by a millimetre, so no gap shows where the three solids meet.
  Outline disc{Circle(rim + 0.001f, {}, 72), {Circle(hub - 0.001f, {}, 48)}};
  for (int i = 0; i < 6; i++) {
    float angle = kPi * static_cast<float>(i) / 3;
    disc.holes.push_back(Circle((rim - hub) * 0.3f, Vec2(std::cos(angle), std::sin(angle)) * holes, 28));
  }
  wheel += Extrude(disc, web, {0.002f}).Moved({0, 0, (width - web) / 2});
  return wheel;
}

// The helix advances width * tan(12°) along the pitch circle, and dividing by the radius makes an
// angle of it. The input pinion, 0.055 wide on radius 0.0475, twists by 14.1 degrees, its wheel on
// 0.1525 by 4.4. Wheels in mesh need opposite signs.
float TwistOver(float width, float radius) {
  return glm::degrees(width * std::tan(glm::radians(kHelix)) / radius);
}

void AddShafts(ModelMaker& model) {
  // The first stage fills z from -0.08 to -0.025 and the second from 0.005 to 0.085, both between
  // the walls at ±0.1.
  constexpr float kWidth1 = 0.055f, kWidth2 = 0.08f, kZ1 = -0.08f, kZ2 = 0.005f;
  for (const Seat& seat : kSeats) AddBearing(model, seat);
  auto placeBearings = [&](const char* shaft, const Seat& seat) {
    // A bearing extends from its origin towards +z, so the front one is set back by its width as
    // well; both then start 2 mm outside the inner face of the wall.
    model.Place(shaft, seat.name, {0, 0, -kInside - seat.width - 0.002f});
    model.Place(shaft, seat.name, {0, 0, kInside + 0.002f});
  };

  const char* input = "Input shaft";
  float radius = kModule1 * kPinion1 / 2, twist = TwistOver(kWidth1, radius);
  // The steps of 0.020 carry the bearings, whose bore is 0.040. The pinion covers the thickest
  // step but for a few millimetres at each end.
  Solid shaft = SteppedShaft(-0.128f, {{0.020f, -kInside},
                                       {0.026f, -0.082f},
                                       {0.0365f, -0.022f},
                                       {0.026f, kInside},
                                       {0.020f, 0.135f},
                                       {0.0185f, 0.19f}});
  shaft += SlottedEnd(0.0175f, 0.07f, 0.010f, 0.005f).Moved({0, 0, 0.19f});
  model.AddMesh(input, "Shaft", "Turned steel", shaft);
  model.AddMesh(input, "Pinion", "Hardened steel",
                Extrude({GearTeeth(kModule1, kPinion1)}, kWidth1, {0.0006f}, twist).Moved({0, 0, kZ1}));
  placeBearings(input, kSeats[0]);
  model.AddMesh("Key 10x8x50", "Key", "Hardened steel", Key(0.010f, 0.008f, 0.05f));
  // Sits on the slot's floor, 0.0175 - 0.005 = 0.0125 above the axis, and stands 3 mm out of the
  // shaft. Follow any change to the slotted end here.
  model.Place(input, "Key 10x8x50", {0, 0.0125f, 0.20f});

  const char* middle = "Intermediate shaft";
  model.AddMesh(middle, "Shaft", "Turned steel",
                SteppedShaft(-0.124f, {{0.025f, -kInside},
                                       {0.031f, -0.018f},
                                       {0.038f, 0.002f},
                                       {0.052f, 0.088f},
                                       {0.032f, kInside},
                                       {0.025f, 0.124f}}));
  model.AddMesh("Wheel 61", "Wheel", "Hardened steel",
                Wheel(kModule1, kWheel1, kWidth1, 0.031f, -TwistOver(kWidth1, kModule1 * kWheel1 / 2)));
  // The hole is smaller than the step of 0.052 that passes through it, so shaft and pinion overlap
  // instead of leaving a gap.
  model.AddMesh("Pinion 20", "Pinion", "Hardened steel",
                Extrude({GearTeeth(kModule2, kPinion2), {Circle(0.045f, {}, 48)}}, kWidth2, {0.0008f},
                        -TwistOver(kWidth2, kModule2 * kPinion2 / 2)));
  model.Place(middle, "Wheel 61", {0, 0, kZ1});
  model.Place(middle, "Pinion 20", {0, 0, kZ2});
  placeBearings(middle, kSeats[1]);

  const char* output = "Output shaft";
  Solid large = SteppedShaft(
      -0.205f,
      {{0.037f, -0.14f}, {0.040f, -kInside}, {0.048f, 0}, {0.054f, 0.09f}, {0.046f, kInside}, {0.040f, 0.13f}});
  // The output leaves towards -z, the input towards +z; AddBearingHousings opens its covers to
  // match.
  large += SlottedEnd(0.035f, 0.12f, 0.020f, 0.0075f).Moved({0, 0, -0.325f});
  model.AddMesh(output, "Shaft", "Turned steel", large);
  model.AddMesh("Wheel 62", "Wheel", "Hardened steel",
                Wheel(kModule2, kWheel2, kWidth2, 0.052f, TwistOver(kWidth2, kModule2 * kWheel2 / 2)));
  // Half of the tooth pitch of 360 / 62 degrees, so 2.9. The wheel of 61 needs no such turn, since
  // with an odd count a gap lies opposite each tooth.
  model.Place(output, "Wheel 62", {0, 0, kZ2},
              About(engine::kForward, 180.0f / kWheel2));  // a gap where the pinion's tooth is
  model.AddMesh("Key 20x12x100", "Key", "Hardened steel", Key(0.020f, 0.012f, 0.10f));
  model.Place(output, "Key 20x12x100", {0, 0.0275f, -0.315f});
  placeBearings(output, kSeats[2]);
}

// What the shafts run in: a ring across the parting line, closed by a screwed cover.
void AddBearingHousings(ModelMaker& model) {
  model.AddMesh("Screw M6x16", "Screw", "Black steel", SocketScrew(0.006f, 0.016f));
  for (int i = 0; i < 3; i++) {
    const Seat& seat = kSeats[i];
    float boss = BossRadius(seat), depth = 0.07f;  // as far out as the flange
    std::string ring = fmt::format("Bearing housing {}", i + 1), cover = fmt::format("Bearing cover {}", i + 1);
    std::string blind = cover + " closed";
    model.AddMesh(ring, "Ring", "Blue paint", Ring(seat.outer / 2, boss, depth, 0.002f));
    // A hole of 0 gives a closed disc whose outline starts and ends on the axis. With a hole, the
    // first point is repeated to close the section, and a seal lines the edge.
    auto addCover = [&](const std::string& name, float hole) {
      float r = boss - 0.002f;
      Line line{
          {hole, 0},     {r, 0}, {r, 0.007f}, {r - 0.0015f, 0.0085f}, {boss * 0.62f, 0.0085f}, {boss * 0.58f, 0.013f},
          {hole, 0.013f}};
      if (hole > 0) line.push_back({hole, 0});
      model.AddMesh(name, "Cover", "Blue paint", Lathe(line));
      if (hole > 0) model.AddMesh(name, "Seal", "Rubber", Ring(hole - 0.004f, hole + 0.004f, 0.0145f, 0.0005f));
      for (int screw = 0; screw < 6; screw++) {
        float angle = kPi * (static_cast<float>(screw) / 3 + 1.0f / 6);
        model.Place(name, "Screw M6x16", {std::cos(angle) * boss * 0.8f, std::sin(angle) * boss * 0.8f, 0.0085f});
      }
    };
    addCover(blind, 0);
    bool isOpen = i != 1;  // the middle shaft ends inside
    // Leaves 4 mm around the given radius; for the output, the hole of 0.041 gets a seal reaching
    // in to the shaft's 0.037.
    if (isOpen) addCover(cover, (i == 0 ? 0.020f : 0.037f) + 0.004f);
    for (bool isFront : {true, false}) {
      // Rings and covers are built towards +z, so those at the front are turned round to point
      // outwards.
      Quat turn = isFront ? About(kAxisY, 180) : engine::kNoRotation;
      float side = isFront ? -1 : 1;
      // True at the back for the input and at the front for the output; every other end gets the
      // closed cover.
      bool hasShaft = isOpen && isFront == (i == 2);
      model.Place("Gear unit", ring, {seat.x, 0, side * (kInside - 0.004f)}, turn);
      model.Place("Gear unit", hasShaft ? cover : blind, {seat.x, 0, side * (kInside - 0.004f + depth)}, turn);
    }
  }
}

// The middle of a wall or rim: a ring in the x-z plane, from y = 0 up.
Solid Flange(float outward, float thickness) {
  Outline ring{Rectangle({kLeft - outward, -kOutside - outward}, {kRight + outward, kOutside + outward}, 0.022f),
               {Rectangle({kLeft, -kInside}, {kRight, kInside}, 0.01f)}};
  return Extrude(ring, thickness, {0.002f}).Turned(kAxisX, -90);
}

void AddHousing(ModelMaker& model) {
  const char* lower = "Housing";
  // The front and back wall, open where the shafts pass.
  Line wall = {{kLeft, 0}, {kLeft, kBottom + 0.05f}};
  for (Vec2 p : Arc({kLeft + 0.05f, kBottom + 0.05f}, 0.05f, 180, 270)) wall.push_back(p);
  for (Vec2 p : Arc({kRight - 0.05f, kBottom + 0.05f}, 0.05f, 270, 360)) wall.push_back(p);
  wall.push_back({kRight, 0});
  Line band = wall;  // the same without the shafts: the outside of the rim between the walls
  // The outline comes from the right end at y = 0, so the seats are taken from right to left, and
  // each arc dips below its shaft from 0 to -180 degrees.
  for (int i = 2; i >= 0; i--) {
    for (Vec2 p : Arc({kSeats[i].x, 0}, kSeats[i].outer / 2 + 0.004f, 0, -180, 28)) wall.push_back(p);
  }
  // Runs back from right to left around the same corner centres with a radius smaller by the wall,
  // so the band is equally thick all along.
  Line inner = {{kRight - kWall, 0}};
  for (Vec2 p : Arc({kRight - 0.05f, kBottom + 0.05f}, 0.05f - kWall, 360, 270)) inner.push_back(p);
  for (Vec2 p : Arc({kLeft + 0.05f, kBottom + 0.05f}, 0.05f - kWall, 270, 180)) inner.push_back(p);
  inner.push_back({kLeft + kWall, 0});
  band.insert(band.end(), inner.begin(), inner.end());

  Solid body = Extrude({wall}, kWall, {0.003f, 3}).Moved({0, 0, -kOutside});
  body += Extrude({wall}, kWall, {0.003f, 3}).Moved({0, 0, kInside});
  body += Extrude({band}, 2 * kInside).Moved({0, 0, -kInside});
  // Lowered by its own thickness so that its top lies at y = 0, where the cover's frame starts.
  body += Flange(0.05f, 0.018f).Moved({0, -0.018f, 0});
  for (const Seat& seat : kSeats) {  // ribs below the bearings
    // Ends 6 mm inside the bearing ring, and the plate starts 1 mm inside the wall, so neither
    // joint shows a gap.
    float top = -BossRadius(seat) + 0.006f, half = 0.007f;
    Line rib{{0, kBottom + 0.01f}, {0.018f, kBottom + 0.01f}, {0.036f, top}, {0, top}};
    Solid plate =
        Extrude({rib}, 2 * half, {0.002f, 3}).Turned(kAxisY, 90).Moved({seat.x - half, 0, -kOutside + 0.001f});
    body += plate;
    body += plate.Mirrored(engine::kForward);
  }
  for (float side : {-1.0f, 1.0f}) {  // feet
    Outline foot{Rectangle({kLeft - 0.03f, 0}, {kRight + 0.03f, 0.085f}, 0.015f)};
    for (float x : {kLeft + 0.02f, kRight - 0.02f}) foot.holes.push_back(Circle(0.009f, {x, 0.06f}, 24));
    // Turning swings the foot's depth to z and its thickness below zero; lifting it by 0.02 brings
    // the underside to kBottom exactly.
    Solid plate = Extrude(foot, 0.02f, {0.002f}).Turned(kAxisX, 90).Moved({0, kBottom + 0.02f, kOutside - 0.02f});
    body += side > 0 ? plate : plate.Mirrored(engine::kForward);
  }
  model.AddMesh(lower, "Body", "Blue paint", body);

  // The cover follows the gears.
  Line circles;
  // Each radius leaves room around the gear: 0.18 around a pitch radius of 0.1525, and 0.255
  // around 0.217.
  for (Vec2 circle : {Vec2(0, 0.085f), Vec2(kShaft2, 0.18f), Vec2(kShaft3, 0.255f)}) {  // x and radius
    for (Vec2 p : Circle(circle.y, {circle.x, 0}, 96)) circles.push_back(p);
  }
  Line over = {{kRight, 0}}, roof;
  for (Vec2 p : Hull(circles)) {
    // Keeps the part above the parting line. Points at or near it are dropped, as the two ends are
    // put in exactly at kRight and kLeft.
    if (p.y > 0.001f) over.push_back(p);
  }
  // Orders the points by their angle about (0.3, 0), which lies inside the hull, so they follow
  // the roof from right to left. The first point, the right end, is left out of the sorting.
  std::sort(over.begin() + 1, over.end(),
            [](Vec2 a, Vec2 b) { return std::atan2(a.y, a.x - 0.3f) < std::atan2(b.y, b.x - 0.3f); });
  over.push_back({kLeft, 0});
  roof = over;
  // Walks back along the roof 6 mm further in, which closes a thin shell. Counting down inside the
  // condition ends the loop at 0 without the unsigned index wrapping into it.
  for (size_t i = over.size(); i-- > 0;) {
    Vec2 before = over[i == 0 ? 0 : i - 1], after = over[std::min(i + 1, over.size() - 1)];
    Vec2 along = glm::normalize(after - before);
    // The roof runs counterclockwise, so the right of the direction is outside. At the top, where
    // it heads for (-1, 0), that is (0, 1), and taking it away lowers the point.
    Vec2 p = over[i] - Vec2(along.y, -along.x) * 0.006f;
    // Both ends are held at y = 0, so the shell stands flat on the parting line.
    roof.push_back({p.x, std::max(0.0f, i == 0 || i + 1 == over.size() ? 0 : p.y)});
  }
  Line side = over;
  for (int i = 0; i < 3; i++) {
    // The roof ended on the left, so here the seats go from left to right, with arcs over the top
    // that leave 1 mm around the rings.
    for (Vec2 p : Arc({kSeats[i].x, 0}, BossRadius(kSeats[i]) + 0.001f, 180, 0, 28)) side.push_back(p);
  }
  Solid clear = Extrude({side}, 0.006f).Moved({0, 0, -kInside - 0.006f});
  clear += Extrude({side}, 0.006f).Moved({0, 0, kInside});
  clear += Extrude({roof}, 2 * kInside).Moved({0, 0, -kInside});
  model.AddMesh("Cover", "Hood", "Clear cover", clear);
  model.AddMesh("Cover", "Frame", "Aluminium", Flange(0.05f, 0.012f));

  model.Place("Gear unit", lower);
  model.Place("Gear unit", "Cover");
}

void AddFittings(ModelMaker& model) {
  model.AddMesh("Bolt M12x50", "Bolt", "Zinc", HexBolt(0.012f, 0.05f));
  Quat up = About(kAxisX, -90);
  std::vector<Vec2> places;
  // The middle values fall between the bearing rings, which take up -0.058 to 0.058, 0.137 to
  // 0.263 and 0.399 to 0.575. Check them when a shaft moves.
  for (float x : {kLeft - 0.025f, 0.097f, 0.287f, 0.367f, 0.605f, 0.685f, kRight + 0.025f}) {
    places.push_back({x, kOutside + 0.027f});
    places.push_back({x, -kOutside - 0.027f});
  }
  for (float z : {-0.065f, 0.0f, 0.065f}) {
    places.push_back({kLeft - 0.025f, z});
    places.push_back({kRight + 0.025f, z});
  }
  // Here y of the place is the model's z. The height 0.012 is the thickness of the cover's frame,
  // on which the heads rest.
  for (Vec2 place : places) model.Place("Flange bolts", "Bolt M12x50", {place.x, 0.012f, place.y}, up);
  model.Place("Gear unit", "Flange bolts");

  Solid glass = Cylinder(0.016f, 0.004f).Moved({0, 0, 0.001f});
  Solid ring = Ring(0.016f, 0.024f, 0.01f, 0.0015f);
  model.AddMesh("Oil sight glass", "Ring", "Brass", ring);
  model.AddMesh("Oil sight glass", "Oil", "Oil", glass);
  model.Place("Gear unit", "Oil sight glass", {0.09f, -0.19f, -kOutside}, About(kAxisY, 180));

  Solid plug = Cylinder(0.015f, 0.004f, 0.0006f);
  plug += Extrude({RegularPolygon(0.019f, 6)}, 0.014f, {0.001f});
  model.AddMesh("Drain plug", "Plug", "Brass", plug);
  model.Place("Gear unit", "Drain plug", {kRight, kBottom + 0.065f, 0}, About(kAxisY, 90));

  model.AddMesh(
      "Breather", "Cap", "Brass",
      Lathe({{0, 0}, {0.011f, 0}, {0.011f, 0.012f}, {0.018f, 0.014f}, {0.018f, 0.032f}, {0.014f, 0.037f}, {0, 0.038f}},
            24));
  // Directly over the output shaft, where the roof peaks at 0.255, and sunk a millimetre into it.
  model.Place("Gear unit", "Breather", {kShaft3, 0.254f, 0.05f}, up);

  Solid plate;
  constexpr float w = 0.072f, h = 0.045f;  // seen from -z, x runs to the right
  const Vec3 out{0, 0, -1};
  plate.AddQuad(plate.Add({-w, -h, 0}, out, {0, 0}), plate.Add({-w, h, 0}, out, {0, 1}),
                plate.Add({w, h, 0}, out, {1, 1}), plate.Add({w, -h, 0}, out, {1, 0}));
  model.AddMesh("Nameplate", "Face", "Nameplate", plate, true);
  // Begins 0.2 mm behind the printed face: two surfaces in one plane would flicker.
  model.AddMesh("Nameplate", "Plate", "Aluminium",
                BoxBetween({-w - 0.003f, -h - 0.003f, 0.0002f}, {w + 0.003f, h + 0.003f, 0.002f}, 0.0005f));
  model.Place("Gear unit", "Nameplate", {0.34f, -0.165f, -kOutside - 0.0022f});
}

void AddMotor(ModelMaker& model) {
  const char* motor = "Motor";
  constexpr float kLength = 0.34f, kRadius = 0.125f, kFin = 0.155f;
  Line fins;
  constexpr int kFins = 44;
  for (int i = 0; i < kFins; i++) {
    float middle = 2 * kPi * static_cast<float>(i) / kFins;
    // Each pair is a radius and a share of one fin's pitch of 360 / 44 degrees. The foot spans
    // -0.3 to 0.3 and the tip -0.16 to 0.16, so 0.4 of the pitch stays as the valley before the
    // next fin.
    for (Vec2 p : {Vec2(kRadius, -0.3f), Vec2(kFin, -0.16f), Vec2(kFin, 0.16f), Vec2(kRadius, 0.3f)}) {
      float angle = middle + p.y * 2 * kPi / kFins;
      fins.push_back(Vec2(std::cos(angle), std::sin(angle)) * p.x);
    }
  }
  Solid body = Extrude({fins}, kLength, {0.001f}).Moved({0, 0, 0.06f});
  body += Lathe({{0.022f, -0.004f},
                 {0.055f, -0.004f},
                 {0.06f, 0.006f},
                 {0.09f, 0.012f},
                 {0.145f, 0.028f},
                 {0.158f, 0.036f},
                 {0.158f, 0.062f},
                 {0.022f, 0.062f}});
  body += Lathe({{0, kLength + 0.055f}, {0.158f, kLength + 0.055f}, {0.158f, kLength + 0.085f}, {0, kLength + 0.085f}});
  for (float side : {-1.0f, 1.0f}) {
    for (float z : {0.09f, 0.33f}) {
      // The underside at -0.18 has to match the blocks in AddFrame, whose tops are at kAxisHeight
      // - 0.18.
      Solid foot = BoxBetween({side * 0.095f, -0.18f, z}, {side * 0.17f, -0.162f, z + 0.06f}, 0.002f);
      foot += BoxBetween({side * 0.10f, -0.165f, z + 0.022f}, {side * 0.125f, -0.06f, z + 0.038f}, 0.002f);
      body += foot;
    }
  }
  model.AddMesh(motor, "Housing", "Grey paint", body);
  Solid cowl = Lathe({{0.16f, kLength + 0.085f},
                      {0.163f, kLength + 0.085f},
                      {0.163f, kLength + 0.155f},
                      {0.145f, kLength + 0.175f},
                      {0.125f, kLength + 0.175f}});
  for (float radius : {0.03f, 0.05f, 0.07f, 0.09f, 0.11f})
    cowl += Ring(radius, radius + 0.006f, 0.004f, 0.001f).Moved({0, 0, kLength + 0.172f});
  // Six bars join the rings of the grille to each other and reach just past the cowl's rim at
  // 0.125.
  for (int i = 0; i < 6; i++)
    cowl += BoxBetween({-0.004f, 0.02f, kLength + 0.171f}, {0.004f, 0.128f, kLength + 0.175f})
                .Turned(engine::kForward, 60.0f * static_cast<float>(i));
  model.AddMesh(motor, "Fan cowl", "Dark grey paint", cowl);
  Solid fan = Cylinder(0.03f, 0.05f, 0.003f).Moved({0, 0, kLength + 0.09f});
  for (int i = 0; i < 9; i++)
    fan += BoxBetween({-0.002f, 0.025f, kLength + 0.10f}, {0.002f, 0.14f, kLength + 0.14f})
               .Turned(engine::kForward, 40.0f * static_cast<float>(i));
  model.AddMesh(motor, "Fan", "Black plastic", fan);
  Solid box = BoxBetween({-0.06f, 0.13f, 0.13f}, {0.06f, 0.215f, 0.26f}, 0.005f);
  box += BoxBetween({-0.064f, 0.208f, 0.126f}, {0.064f, 0.222f, 0.264f}, 0.003f);
  model.AddMesh(motor, "Terminal box", "Grey paint", box);
  model.AddMesh(motor, "Cable gland", "Brass",
                Cylinder(0.014f, 0.025f, 0.002f).Turned(kAxisY, 90).Moved({0.06f, 0.165f, 0.195f}));
  model.AddMesh(
      motor, "Cable", "Rubber",
      Tube({{0.08f, 0.165f, 0.195f}, {0.21f, 0.165f, 0.195f}, {0.21f, 0.01f - kAxisHeight, 0.195f}}, 0.008f, 0.06f));
  Solid shaft = SteppedShaft(-0.005f, {{0.024f, 0.06f}});
  shaft += SlottedEnd(0.021f, 0.09f, 0.012f, 0.005f).Moved({0, 0, -0.095f});
  model.AddMesh(motor, "Shaft", "Turned steel", shaft);
}

void AddCoupling(ModelMaker& model) {
  Solid claws;
  for (int i = 0; i < 3; i++) {
    Line claw = Arc(Vec2(0), 0.054f, 120.0f * static_cast<float>(i), 120.0f * static_cast<float>(i) + 48, 8);
    // Runs back with its angles swapped, so that both arcs together go once around a claw of 48
    // degrees.
    Line back = Arc(Vec2(0), 0.026f, 120.0f * static_cast<float>(i) + 48, 120.0f * static_cast<float>(i), 6);
    claw.insert(claw.end(), back.begin(), back.end());
    claws += Extrude({claw}, 0.02f, {0.001f});
  }
  Solid hub = Lathe({{0.0178f, 0},
                     {0.036f, 0},
                     {0.038f, 0.002f},
                     {0.038f, 0.026f},
                     {0.054f, 0.03f},
                     {0.054f, 0.045f},
                     {0.0178f, 0.045f},
                     {0.0178f, 0}});
  hub += claws.Moved({0, 0, 0.045f});
  model.AddMesh("Coupling half", "Hub", "Aluminium", hub);
  Line star;
  for (int i = 0; i < 6; i++) {
    float from = 60.0f * static_cast<float>(i) - 11;
    for (Vec2 p : Arc(Vec2(0), 0.052f, from, from + 10, 3)) star.push_back(p);
    // An arc of a single piece gives just its two ends, the corners of the hollow between this arm
    // and the next.
    star.push_back(Arc(Vec2(0), 0.028f, from + 12, from + 46, 1)[0]);
    star.push_back(Arc(Vec2(0), 0.028f, from + 12, from + 46, 1)[1]);
  }
  model.AddMesh("Coupling star", "Star", "Orange plastic", Extrude({star}, 0.018f, {0.001f}));
  model.Place("Coupling", "Coupling half");
  // The length of 0.112 leaves 0.022 between the hubs, so claws of 0.02 end 2 mm short of the
  // other side, and the star of 0.018 has 2 mm at both faces.
  model.Place("Coupling", "Coupling half", {0, 0, 0.112f}, About(kAxisY, 180) * About(engine::kForward, 60));
  model.Place("Coupling", "Coupling star", {0, 0, 0.047f});
}

void AddFrame(ModelMaker& model) {
  constexpr float kPad = 0.012f, kTop = 0.13f, kHeight = kTop - kPad, kWidth = 0.07f;
  Solid frame;
  for (float x : {-0.16f, 0.72f}) {
    frame += Beam(kHeight, kWidth, 1.06f, 0.006f, 0.009f).Moved({x, kPad + kHeight / 2, -0.21f});
  }
  for (float z : {-0.155f, 0.155f, 0.43f, 0.67f}) {
    frame +=
        Beam(kHeight - 0.02f, kWidth, 0.88f, 0.006f, 0.009f).Turned(kAxisY, 90).Moved({-0.16f, kPad + kHeight / 2, z});
  }
  for (float z : {0.43f, 0.67f}) {  // what the motor stands on
    // Starts 8 mm inside the beams and ends at 0.255, under the motor's feet.
    frame += BoxBetween({-0.19f, kTop - 0.008f, z - 0.045f}, {0.19f, kAxisHeight - 0.18f, z + 0.045f}, 0.003f);
  }
  for (float z : {-0.155f, 0.155f}) {  // and the gear unit
    // The top is 0.435 - 0.285 = 0.15, the underside of the housing's feet.
    frame += BoxBetween({-0.12f, kTop - 0.008f, z - 0.05f}, {0.78f, kAxisHeight + kBottom, z + 0.05f}, 0.002f);
  }
  model.AddMesh("Base frame", "Frame", "Dark grey paint", frame);
  Solid pads;
  for (float x : {-0.16f, 0.72f}) {
    for (float z : {-0.17f, 0.81f}) pads += Cylinder(0.034f, kPad, 0.002f).Turned(kAxisX, -90).Moved({x, 0, z});
  }
  model.AddMesh("Base frame", "Pads", "Rubber", pads);
}

}  // namespace

// Places the shafts on y = 0 of the gear unit, and then lifts the unit, coupling and motor by the
// same height so that they share one axis.
std::string AddGearDrive(ModelMaker& model) {
  const char* drive = "Gear drive";
  AddHousing(model);
  AddShafts(model);
  AddBearingHousings(model);
  AddFittings(model);
  AddMotor(model);
  AddCoupling(model);
  AddFrame(model);
  model.Place("Gear unit", "Input shaft");
  model.Place("Gear unit", "Intermediate shaft", {kShaft2, 0, 0});
  model.Place("Gear unit", "Output shaft", {kShaft3, 0, 0});
  model.Place(drive, "Gear unit", {0, kAxisHeight, 0});
  model.Place(drive, "Coupling", {0, kAxisHeight, 0.215f});
  // Brings the end of the motor's shaft to 0.355 - 0.095 = 0.26, where the input shaft ends at
  // 0.19 + 0.07. The coupling spans this point, from 0.215 to 0.327.
  model.Place(drive, "Motor", {0, kAxisHeight, 0.355f});
  model.Place(drive, "Base frame");
  return drive;
}

ModelDescription Gearbox() {
  ModelMaker model("Gearbox", 1);
  model.Place(model.Root(), AddGearDrive(model));
  return model.Finish();
}

}  // namespace samples
