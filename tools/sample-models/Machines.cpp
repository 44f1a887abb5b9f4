/*
 * Models the equipment that scenes are furnished with: a builder fills one or more named parts
 * with meshes and leaves it to the caller to place the finished one. Small parts that several
 * builders need are looked up by name first, so they are added once. The large builders have no
 * such check, so call each once per model and then place its part as often as needed. Parts refer
 * to each other by name, and a builder may count on one that another has made, as the pallet rack
 * does with its loads.
 */
#include "Machines.h"

namespace samples {
namespace {

void AddSignalLamp(ModelMaker& model) {
  if (model.Has("Signal lamp")) return;
  model.AddMesh("Signal lamp", "Post", "Aluminium", Upright(Cylinder(0.012f, 0.25f)));
  const char* colours[] = {"Green paint", "Yellow paint", "Red paint"};
  // The lights are 0.068 high on a step of 0.07, which leaves 2 mm between them: they start at
  // 0.25, the post's top, then at 0.32 and 0.39.
  for (int i = 0; i < 3; i++) {
    model.AddMesh("Signal lamp", fmt::format("Light {}", i + 1), colours[i],
                  Upright(Cylinder(0.035f, 0.068f, 0.004f)).Moved({0, 0.25f + 0.07f * static_cast<float>(i), 0}));
  }
}

void AddScreen(ModelMaker& model) {  // 0.5 m wide, around its middle, seen from -z
  if (model.Has("Screen")) return;
  model.AddMesh("Screen", "Housing", "Black plastic", Box({0.5f, 0.32f, 0.035f}, 0.006f));
  // The picture stands 1 mm out of the housing's front at z = -0.0175; flush with it, the two
  // faces would flicker.
  model.AddMesh("Screen", "Picture", "Screen", BoxBetween({-0.235f, -0.145f, -0.0185f}, {0.235f, 0.145f, -0.017f}));
}

void AddCarton(ModelMaker& model) {
  if (model.Has("Carton")) return;
  model.AddMesh("Carton", "Box", "Cardboard", BoxBetween({-0.19f, 0, -0.14f}, {0.19f, 0.28f, 0.14f}, 0.004f));
  model.AddMesh("Carton", "Tape", "Wood", BoxBetween({-0.191f, 0.2f, -0.025f}, {0.191f, 0.281f, 0.025f}));
}

void AddPallet(ModelMaker& model) {
  if (model.Has("Pallet")) return;
  Solid boards;
  // From the floor up there are boards to 0.022, blocks to 0.1, cross boards to 0.122 and this
  // deck to 0.144, the height at which loads are placed. Five boards on a step of 0.175 end at
  // -0.4 + 0.7 + 0.1 = 0.4, the pallet's edge.
  for (int i = 0; i < 5; i++) {
    float z = -0.4f + 0.175f * static_cast<float>(i);
    boards += BoxBetween({-0.6f, 0.122f, z}, {0.6f, 0.144f, z + 0.1f}, 0.002f);
  }
  for (float z : {-0.4f, -0.05f, 0.3f}) boards += BoxBetween({-0.6f, 0, z}, {0.6f, 0.022f, z + 0.1f}, 0.002f);
  for (float x : {-0.6f, -0.0725f, 0.455f}) {
    boards += BoxBetween({x, 0.1f, -0.4f}, {x + 0.145f, 0.122f, 0.4f});
    for (float z : {-0.4f, -0.05f, 0.3f}) boards += BoxBetween({x, 0.022f, z}, {x + 0.145f, 0.1f, z + 0.1f});
  }
  model.AddMesh("Pallet", "Boards", "Wood", boards);
}

}  // namespace

void AddMachiningCentre(ModelMaker& model) {
  const char* machine = "Machining centre";
  constexpr float kHalf = 1.7f, kFront = -1.1f, kBack = 1.2f, kTop = 2.45f, kDoor = 0.75f;
  // Five boxes make the enclosure and leave an opening between the side boxes, from 0.8 up to 2.2,
  // for the spindle and the table. The middle boxes reach 0.05 into the side ones so that no slit
  // shows.
  Solid shell = BoxBetween({-kHalf, 0.12f, kFront + 0.1f}, {-kDoor - 0.35f, kTop, kBack}, 0.03f);
  shell += BoxBetween({kDoor + 0.35f, 0.12f, kFront + 0.1f}, {kHalf, kTop, kBack}, 0.03f);
  shell += BoxBetween({-kDoor - 0.4f, 0.12f, 0.75f}, {kDoor + 0.4f, kTop, kBack}, 0.01f);
  shell += BoxBetween({-kDoor - 0.4f, kTop - 0.25f, kFront + 0.12f}, {kDoor + 0.4f, kTop, kBack}, 0.01f);
  shell += BoxBetween({-kDoor - 0.4f, 0.12f, kFront + 0.12f}, {kDoor + 0.4f, 0.8f, 0.8f}, 0.01f);
  model.AddMesh(machine, "Enclosure", "Light grey paint", shell);
  // Both trims are whole boxes round the machine, 0.01 wider on each side. They fill the inside at
  // their heights too, so they have to stay below the opening's floor at 0.8 or above its top at
  // 2.2.
  Solid trim = BoxBetween({-kHalf - 0.01f, 0.12f, kFront + 0.06f}, {kHalf + 0.01f, 0.5f, kBack + 0.01f}, 0.02f);
  trim +=
      BoxBetween({-kHalf - 0.01f, kTop - 0.2f, kFront + 0.07f}, {kHalf + 0.01f, kTop - 0.08f, kBack + 0.01f}, 0.01f);
  model.AddMesh(machine, "Trim", "Blue paint", trim);
  Solid feet;
  for (float x : {-1.4f, 0.0f, 1.4f}) {
    for (float z : {-0.7f, 0.9f}) feet += Upright(Cylinder(0.07f, 0.13f, 0.005f)).Moved({x, 0, z});
  }
  model.AddMesh(machine, "Feet", "Black steel", feet);

  // Two doors with windows; the right one stands open.
  Outline leaf{Rectangle({0, 0.82f}, {0.76f, kTop - 0.28f}, 0.02f), {Rectangle({0.12f, 1.15f}, {0.64f, 1.95f}, 0.05f)}};
  model.AddMesh("Door", "Leaf", "White paint", Extrude(leaf, 0.04f, {0.003f}));
  model.AddMesh("Door", "Window", "Glass", BoxBetween({0.1f, 1.13f, 0.018f}, {0.66f, 1.97f, 0.024f}));
  model.AddMesh("Door", "Handle", "Black plastic",
                Tube({{0.7f, 1.3f, 0}, {0.7f, 1.3f, -0.05f}, {0.7f, 1.75f, -0.05f}, {0.7f, 1.75f, 0}}, 0.012f, 0.02f));
  model.Place(machine, "Door", {-0.76f, 0, kFront + 0.05f});
  // Shut, this leaf would start at x = 0, where the left one ends. It is slid 0.62 to the right
  // and stands 0.04, a leaf's thickness, further forward, so that the two can pass each other.
  model.Place(machine, "Door", {0.62f, 0, kFront + 0.01f});

  const char* inside = "Spindle";
  model.AddMesh(inside, "Head", "Grey paint", BoxBetween({-0.2f, 1.55f, 0.0f}, {0.2f, 2.3f, 0.75f}, 0.02f));
  // The profile gives radius and height from the tool's tip up, and starts and ends on the axis so
  // that both ends are closed. The tip at 1.22 clears the workpiece's top at 1.05, and the upper
  // end at 1.58 reaches 0.03 into the head.
  model.AddMesh(inside, "Nose", "Ground steel",
                Upright(Lathe({{0, 0},
                               {0.012f, 0},
                               {0.012f, 0.11f},
                               {0.03f, 0.12f},
                               {0.032f, 0.19f},
                               {0.05f, 0.2f},
                               {0.085f, 0.23f},
                               {0.085f, 0.36f},
                               {0, 0.36f}}))
                    .Moved({0, 1.22f, 0.2f}));
  model.Place(machine, inside);
  Solid table = BoxBetween({-0.6f, 0.8f, -0.25f}, {0.6f, 0.9f, 0.45f}, 0.006f);
  // Strips of 0.09 on a step of 0.12 leave slots 0.03 wide and 6 mm deep; the workpiece therefore
  // stands at 0.906.
  for (float z = -0.15f; z < 0.4f; z += 0.12f) table += BoxBetween({-0.6f, 0.9f, z}, {0.6f, 0.906f, z + 0.09f}, 0.002f);
  model.AddMesh("Machine table", "Table", "Turned steel", table);
  Solid part = BoxBetween({-0.14f, 0.906f, 0.02f}, {0.14f, 1.05f, 0.34f}, 0.004f);
  model.AddMesh("Machine table", "Workpiece", "Aluminium", part);
  model.Place(machine, "Machine table");

  AddSignalLamp(model);
  AddScreen(model);
  model.Place(machine, "Signal lamp", {-1.45f, kTop, -0.6f});
  model.AddMesh("Control panel", "Panel", "Dark grey paint",
                BoxBetween({-0.29f, 0.95f, 0.02f}, {0.29f, 1.78f, 0.12f}, 0.015f));
  Solid keys;
  for (int i = 0; i < 28; i++) {
    // Four rows of seven: i % 7 is the column and i / 7 the row. Key 9 is in column 2 of row 1, at
    // x = -0.09 and y = 1.1.
    float x = -0.22f + 0.065f * static_cast<float>(i % 7), y = 1.04f + 0.06f * static_cast<float>(i / 7);
    keys += BoxBetween({x, y, 0.008f}, {x + 0.045f, y + 0.04f, 0.024f}, 0.003f);
  }
  model.AddMesh("Control panel", "Keys", "White plastic", keys);
  model.AddMesh("Control panel", "Emergency stop", "Red paint",
                Cylinder(0.025f, 0.04f, 0.006f).Turned(kAxisY, 180).Moved({0.25f, 1.30f, 0.02f}));
  model.Place("Control panel", "Screen", {0, 1.56f, 0.01f});
  model.Place(machine, "Control panel", {1.36f, 0, kFront - 0.10f});
}

// Each joint is a part that holds the next one.
void AddRobotCell(ModelMaker& model) {
  // Each moving part of the arm has its origin on its joint's axis, so the turn given to Place
  // bends that joint and carries along whatever hangs on it.
  const char* orange = "Orange plastic";
  model.AddMesh("Robot base", "Plinth", "Dark grey paint",
                BoxBetween({-0.45f, 0, -0.45f}, {0.45f, 0.25f, 0.45f}, 0.01f));
  model.AddMesh("Robot base", "Foot", orange,
                Upright(Lathe({{0, 0}, {0.3f, 0}, {0.3f, 0.05f}, {0.24f, 0.1f}, {0.22f, 0.26f}, {0, 0.26f}}))
                    .Moved({0, 0.25f, 0}));

  Solid shoulder = Upright(Cylinder(0.25f, 0.14f, 0.02f));
  shoulder += BoxBetween({-0.16f, 0.1f, -0.05f}, {0.16f, 0.5f, 0.27f}, 0.04f);
  shoulder += Cylinder(0.17f, 0.36f, 0.02f).Turned(kAxisY, 90).Moved({-0.18f, 0.42f, 0.2f});
  model.AddMesh("Robot axis 1", "Shoulder", orange, shoulder);
  model.AddMesh("Robot axis 1", "Drive", "Black plastic",
                Cylinder(0.1f, 0.22f, 0.01f).Turned(kAxisY, 90).Moved({0.18f, 0.42f, 0.2f}));

  // The hull round a large circle at the shoulder and a smaller one 0.95 above gives the tapered
  // outline. The smaller circle's middle is where the next joint goes.
  Line arm = Hull([] {
    Line ends = Circle(0.16f, {0, 0}, 32);
    for (Vec2 p : Circle(0.11f, {0, 0.95f}, 32)) ends.push_back(p);
    return ends;
  }());
  // The arm fills x = -0.34 to -0.18 and so lies beside the cylinders of shoulder and elbow, which
  // start at -0.18.
  model.AddMesh("Robot axis 2", "Arm", orange,
                Extrude({arm}, 0.16f, {0.02f, 3}).Turned(kAxisY, 90).Moved({-0.34f, 0, 0}));

  Solid elbow = Cylinder(0.13f, 0.34f, 0.015f).Turned(kAxisY, 90).Moved({-0.18f, 0, 0});
  elbow += BoxBetween({-0.11f, -0.1f, -0.25f}, {0.13f, 0.15f, 0.2f}, 0.03f);
  elbow += Lathe({{0, 0}, {0.1f, 0}, {0.085f, 0.6f}, {0, 0.6f}}).Turned(kAxisY, 180).Moved({0, 0.03f, -0.2f});
  model.AddMesh("Robot axis 3", "Forearm", orange, elbow);
  model.AddMesh("Robot axis 3", "Hose", "Rubber",
                Tube({{0.15f, 0.1f, 0.15f}, {0.2f, 0.28f, -0.2f}, {0.05f, 0.16f, -0.75f}}, 0.02f, 0.2f));

  Solid wrist = Cylinder(0.075f, 0.18f, 0.01f).Turned(kAxisY, 90).Moved({-0.09f, 0, 0});
  wrist += Lathe({{0, 0}, {0.06f, 0}, {0.06f, 0.14f}, {0.05f, 0.15f}, {0, 0.15f}}).Turned(kAxisY, 180);
  model.AddMesh("Robot axis 5", "Wrist", orange, wrist);
  model.AddMesh("Gripper", "Flange", "Aluminium", Cylinder(0.055f, 0.05f, 0.003f).Turned(kAxisY, 180));
  Solid jaws = BoxBetween({-0.1f, -0.04f, -0.1f}, {0.1f, 0.04f, -0.05f}, 0.004f);
  for (float side : {-1.0f, 1.0f})
    jaws += BoxBetween({side * 0.05f, -0.02f, -0.24f}, {side * 0.08f, 0.02f, -0.1f}, 0.003f);
  model.AddMesh("Gripper", "Jaws", "Turned steel", jaws);

  model.Place("Robot axis 5", "Gripper", {0, 0, -0.15f}, About(kAxisZ, 90));
  // This turn and the next two are all about x, so they add up along the chain: -18 leans the arm
  // forward, +2 leaves the forearm 16 degrees below level, and -62 brings the wrist to -78, so
  // that the gripper points almost straight down.
  model.Place("Robot axis 3", "Robot axis 5", {0, 0.03f, -0.84f}, About(kAxisX, -62));
  model.Place("Robot axis 2", "Robot axis 3", {0, 0.95f, 0}, About(kAxisX, 2));
  model.Place("Robot axis 1", "Robot axis 2", {0, 0.42f, 0.2f}, About(kAxisX, -18));
  model.Place("Robot base", "Robot axis 1", {0, 0.51f, 0}, About(kAxisY, 25));

  const char* cell = "Robot cell";
  model.Place(cell, "Robot base", {0, 0, 0.4f});

  Solid frame = BoxBetween({0.03f, 0.15f, -0.01f}, {1.07f, 0.18f, 0.01f});
  for (float y : {1.15f, 2.12f}) frame += BoxBetween({0.03f, y, -0.01f}, {1.07f, y + 0.03f, 0.01f});
  model.AddMesh("Fence panel", "Frame", "Black steel", frame);
  Solid wires;
  for (float x = 0.05f; x < 1.07f; x += 0.05f) wires += BoxBetween({x, 0.15f, -0.0015f}, {x + 0.003f, 2.14f, 0.0015f});
  for (float y = 0.35f; y < 2.1f; y += 0.2f) wires += BoxBetween({0.03f, y, -0.003f}, {1.07f, y + 0.003f, 0});
  model.AddMesh("Fence panel", "Wires", "Black steel", wires);
  model.AddMesh("Fence post", "Post", "Yellow paint", BoxBetween({-0.03f, 0, -0.03f}, {0.03f, 2.2f, 0.03f}, 0.003f));
  // Each side starts at a corner and stops one field short of the next, where another side puts
  // its first post, so sixteen posts stand round the square with none doubled. Side 1 starts at
  // (-2.2, 0, 2.2), the first corner turned by 90 degrees.
  for (int side = 0; side < 4; side++) {
    Quat turn = About(kAxisY, 90.0f * static_cast<float>(side));
    for (int i = 0; i < 4; i++) {
      Vec3 place = turn * Vec3(-2.2f + 1.1f * static_cast<float>(i), 0, -2.2f);
      model.Place(cell, "Fence post", place, turn);
      // Comes after the post, which the panel before the gap still needs.
      if (side == 0 && i == 3) continue;  // the way in
      model.Place(cell, "Fence panel", place, turn);
    }
  }
  AddCarton(model);
  AddPallet(model);
  // This part has no mesh of its own here, just a placed pallet and cartons. The pallet rack uses
  // it by this name.
  model.Place("Loaded pallet", "Pallet");
  // Three layers of two rows of three: i % 3 gives the column, i / 3 % 2 the row and i / 6 the
  // layer. Carton 10 is in column 1, row 1 and layer 1, at (0, 0.426, 0.15). The layer step of
  // 0.282 leaves 1 mm above the tape.
  for (int i = 0; i < 18; i++) {
    model.Place("Loaded pallet", "Carton",
                {-0.395f + 0.395f * static_cast<float>(i % 3), 0.144f + 0.282f * static_cast<float>(i / 6),
                 i / 3 % 2 ? 0.15f : -0.15f});
  }
  model.Place(cell, "Loaded pallet", {1.25f, 0, 0.9f}, About(kAxisY, 90));
}

void AddConveyor(ModelMaker& model) {
  const char* conveyor = "Conveyor";
  constexpr float kLength = 5, kHalf = 0.3f, kHeight = 0.75f;
  Solid frame;
  for (float side : {-1.0f, 1.0f}) {
    frame += BoxBetween({0, kHeight - 0.1f, side * kHalf}, {kLength, kHeight + 0.03f, side * (kHalf + 0.04f)}, 0.004f);
    for (float x : {0.15f, kLength / 2, kLength - 0.2f})
      frame += BoxBetween({x, 0, side * kHalf}, {x + 0.05f, kHeight - 0.1f, side * (kHalf + 0.04f)}, 0.003f);
  }
  for (float x : {0.15f, kLength / 2, kLength - 0.2f})
    frame += BoxBetween({x, 0.25f, -kHalf}, {x + 0.05f, 0.3f, kHalf}, 0.003f);
  model.AddMesh(conveyor, "Frame", "Blue paint", frame);
  Solid rollers;
  // The rollers' tops are at 0.73 + 0.025 = 0.755, and the cartons stand 1 mm above them, at
  // 0.756.
  for (float x = 0.06f; x < kLength; x += 0.1f)
    rollers +=
        Lathe({{0, 0}, {0.025f, 0}, {0.025f, 2 * kHalf}, {0, 2 * kHalf}}, 16).Moved({x, kHeight - 0.02f, -kHalf});
  model.AddMesh(conveyor, "Rollers", "Galvanised steel", rollers);
  model.AddMesh(conveyor, "Drive", "Grey paint",
                Cylinder(0.07f, 0.28f, 0.006f).Turned(kAxisY, 90).Moved({2.3f, kHeight - 0.2f, 0}));
  AddCarton(model);
  // Seven degrees per metre, 4.2 for the first carton and 30.1 for the last, make them lie
  // unevenly, yet the same on each run.
  for (float x : {0.6f, 1.5f, 2.9f, 4.3f})
    model.Place(conveyor, "Carton", {x, kHeight + 0.006f, 0}, About(kAxisY, x * 7));
}

void AddPump(ModelMaker& model) {
  // The origin is on the shaft, 0.25 above the underside of the base plate, so the pump has to be
  // placed at y = 0.25 to stand on the floor.
  Solid pump = Lathe({{0, 0}, {0.14f, 0}, {0.16f, 0.02f}, {0.16f, 0.12f}, {0.1f, 0.16f}, {0.06f, 0.26f}, {0, 0.26f}});
  pump += Upright(Cylinder(0.06f, 0.18f)).Moved({0, 0, 0.07f});
  pump += BoxBetween({-0.16f, -0.25f, -0.02f}, {0.16f, -0.2f, 0.65f}, 0.004f);
  pump += BoxBetween({-0.05f, -0.21f, 0.03f}, {0.05f, -0.05f, 0.13f}, 0.004f);
  model.AddMesh("Pump", "Casing", "Blue paint", pump);
  model.AddMesh("Pump", "Motor", "Grey paint", Cylinder(0.11f, 0.34f, 0.01f).Moved({0, 0, 0.28f}));
}

void AddTankPlant(ModelMaker& model) {
  const char* plant = "Tank plant";
  constexpr float kRadius = 0.8f, kLow = 0.75f, kHigh = 3.3f;
  // The vessel's profile, radius and height, runs from the lower tip to the upper one. The dishes
  // stop at 84 degrees and the tips are added with a radius of exactly 0, which a rounded cosine
  // of 90 degrees might miss. The straight wall is the line between the two dishes.
  Line vessel{{0, kLow - 0.3f}};
  auto dish = [&](float y, float from, float to) {
    // Squashes the unit circle into an ellipse 0.8 wide and 0.3 high: -84 degrees gives a radius
    // of 0.084, 0.298 below y.
    for (Vec2 p : Arc(Vec2(0), 1, from, to, 10)) vessel.push_back({p.x * kRadius, y + p.y * 0.3f});
  };
  dish(kLow, -84, 0);
  dish(kHigh, 0, 84);
  vessel.push_back({0, kHigh + 0.3f});
  Solid shell = Lathe(vessel);
  for (float y : {kLow, (kLow + kHigh) / 2, kHigh})
    shell += Lathe(
        {{kRadius, y - 0.012f}, {kRadius + 0.006f, y - 0.006f}, {kRadius + 0.006f, y + 0.006f}, {kRadius, y + 0.012f}},
        64);
  // The neck starts at 3.5, below the dish, which is at about 3.58 where the radius is 0.25, so no
  // gap shows between them.
  shell += Lathe({{0, kHigh + 0.2f},
                  {0.25f, kHigh + 0.2f},
                  {0.25f, kHigh + 0.36f},
                  {0.3f, kHigh + 0.36f},
                  {0.3f, kHigh + 0.42f},
                  {0, kHigh + 0.42f}});
  model.AddMesh("Tank", "Vessel", "Ground steel", Upright(shell));
  Solid legs;
  for (int i = 0; i < 3; i++) {
    Solid leg = Upright(Cylinder(0.05f, kLow + 0.1f)).Moved({kRadius - 0.06f, 0, 0});
    leg += BoxBetween({kRadius - 0.16f, 0, -0.1f}, {kRadius + 0.04f, 0.015f, 0.1f}, 0.002f);
    // The extra 90 degrees put the first leg at -z. The legs' tops end inside the vessel: they run
    // 0.1 above kLow, and their outer edge at 0.79 is within its radius of 0.8.
    legs += leg.Turned(kAxisY, 120.0f * static_cast<float>(i) + 90);
  }
  model.AddMesh("Tank", "Legs", "Turned steel", legs);
  Solid ladder;
  for (float x : {-0.2f, 0.2f})
    ladder += Tube({{x, 0, -kRadius - 0.18f}, {x, kHigh + 0.9f, -kRadius - 0.18f}}, 0.02f, 0, 8);
  for (float y = 0.28f; y < kHigh + 0.5f; y += 0.28f)
    ladder += Tube({{-0.2f, y, -kRadius - 0.18f}, {0.2f, y, -kRadius - 0.18f}}, 0.014f, 0, 8);
  model.AddMesh("Tank", "Ladder", "Yellow paint", ladder);
  for (float x : {-1.3f, 1.3f}) model.Place(plant, "Tank", {x, 0, 1});

  Solid body = Lathe({{0, -0.09f},
                      {0.055f, -0.09f},
                      {0.055f, -0.075f},
                      {0.035f, -0.07f},
                      {0.045f, 0},
                      {0.035f, 0.07f},
                      {0.055f, 0.075f},
                      {0.055f, 0.09f},
                      {0, 0.09f}},
                     24)
                   .Turned(kAxisY, 90);
  body += Upright(Cylinder(0.012f, 0.16f));
  model.AddMesh("Valve", "Body", "Brass", body);
  Solid wheel;
  Line rim = Circle(0.009f, {0.075f, 0.16f}, 10);
  // Puts the last point in front of the first as well, so a, b, c becomes c, a, b, c: the profile
  // closes into a ring and keeps its direction.
  std::reverse(rim.begin(), rim.end());
  rim.push_back(rim.front());
  std::reverse(rim.begin(), rim.end());
  wheel += Lathe(rim, 28);
  for (float angle : {0.0f, 60.0f, 120.0f})
    wheel += Box({0.15f, 0.012f, 0.008f}).Moved({0, 0, 0.16f}).Turned(kAxisZ, angle);
  model.AddMesh("Valve", "Wheel", "Red paint", Upright(wheel));

  Solid pipes;
  // x and z = 1 repeat where the tanks are placed. The pipe starts at 0.5, just inside the vessel,
  // whose tip is at 0.45, so the joint is closed.
  for (float x : {-1.3f, 1.3f})
    pipes += Tube({{x, 0.5f, 1}, {x, 0.25f, 1}, {x, 0.25f, -0.45f}, {0, 0.25f, -0.45f}}, 0.04f, 0.12f, 20);
  pipes += Tube({{0, 0.25f, -0.45f}, {0, 0.25f, -0.9f}}, 0.05f, 0, 20);
  pipes += Tube({{0, 0.4f, -1.05f}, {0, 1.9f, -1.05f}, {0, 1.9f, 2.3f}, {0, 5.2f, 2.3f}, {-8, 5.2f, 2.3f}}, 0.045f,
                0.15f, 20);
  for (float x : {-1.3f, 1.3f})
    pipes += Tube({{x, 3.6f, 1}, {x, 4.3f, 1}, {x, 4.3f, 2.3f}, {x, 4.9f, 2.3f}}, 0.035f, 0.12f, 16);
  pipes += Tube({{2.2f, 4.9f, 2.3f}, {-8, 4.9f, 2.3f}}, 0.035f, 0, 16);
  model.AddMesh("Pipework", "Pipes", "Ground steel", pipes);
  Solid flanges;
  for (float x : {-1.05f, -0.35f, 0.35f, 1.05f})
    flanges += Cylinder(0.075f, 0.02f, 0.002f).Turned(kAxisY, 90).Moved({x, 0.25f, -0.45f});
  model.AddMesh("Pipework", "Flanges", "Turned steel", flanges);
  for (float x : {-0.7f, 0.7f}) model.Place("Pipework", "Valve", {x, 0.25f, -0.45f});
  model.Place(plant, "Pipework");

  AddPump(model);
  // Turned round, the outlet, 0.07 along the shaft, comes to z = -0.98 - 0.07 = -1.05, right below
  // the rising pipe. Its top at 0.25 + 0.18 = 0.43 overlaps the pipe's start at 0.4.
  model.Place(plant, "Pump", {0, 0.25f, -0.98f}, About(kAxisY, 180));
}

// The model needs a "Loaded pallet" part before this runs, from AddRobotCell or AddLoadedPallet;
// the rack places it but does not build it.
void AddPalletRack(ModelMaker& model) {
  const char* rack = "Pallet rack";
  constexpr float kHalf = 1.38f, kDepth = 1.0f, kHeight = 4.2f;
  Solid uprights;
  for (float x : {-kHalf, kHalf}) {
    for (float z : {-kDepth / 2, kDepth / 2})
      uprights += BoxBetween({x - 0.045f, 0, z - 0.035f}, {x + 0.045f, kHeight, z + 0.035f}, 0.004f);
    bool isForward = true;
    // The braces zigzag: each starts at the depth where the one below ended, as isForward swaps
    // the ends. The last runs from 3.3 to 3.9, below the uprights' top at 4.2.
    for (float y = 0.3f; y < kHeight - 0.5f; y += 0.6f) {
      float z = isForward ? kDepth / 2 : -kDepth / 2;
      uprights += Tube({{x, y, -z}, {x, y + 0.6f, z}}, 0.014f, 0, 6);
      isForward = !isForward;
    }
  }
  model.AddMesh(rack, "Uprights", "Blue paint", uprights);
  Solid beams;
  // y is the top of the beams, so both levels have to match the upper two at which the pallets are
  // placed.
  for (float y : {1.5f, 2.9f}) {
    for (float z : {-kDepth / 2, kDepth / 2})
      beams += BoxBetween({-kHalf + 0.045f, y - 0.11f, z - 0.025f}, {kHalf - 0.045f, y, z + 0.025f}, 0.004f);
  }
  model.AddMesh(rack, "Beams", "Orange plastic", beams);
  for (float y : {0.0f, 1.5f, 2.9f}) {
    for (float x : {-0.66f, 0.66f}) model.Place(rack, "Loaded pallet", {x, y, 0});
  }
}

void AddWorkbench(ModelMaker& model) {
  const char* bench = "Workbench";
  model.AddMesh(bench, "Top", "Wood", BoxBetween({-1, 0.84f, -0.4f}, {1, 0.89f, 0.4f}, 0.004f));
  Solid frame;
  for (float x : {-0.95f, 0.9f}) {
    for (float z : {-0.36f, 0.31f}) frame += BoxBetween({x, 0, z}, {x + 0.05f, 0.84f, z + 0.05f}, 0.003f);
  }
  frame += BoxBetween({0.3f, 0.2f, -0.36f}, {0.9f, 0.84f, 0.35f}, 0.004f);
  frame += BoxBetween({-1, 0.89f, 0.36f}, {1, 1.7f, 0.38f});
  model.AddMesh(bench, "Frame", "Blue paint", frame);
  Solid drawers;
  for (int i = 0; i < 4; i++) {
    float y = 0.23f + 0.15f * static_cast<float>(i);
    drawers += BoxBetween({0.32f, y, -0.375f}, {0.88f, y + 0.135f, -0.355f}, 0.003f);
  }
  model.AddMesh(bench, "Drawers", "Light grey paint", drawers);
  // Drawn at the height of the bench's top, 0.89, so the vice is placed with y = 0.
  Solid vice = BoxBetween({-0.08f, 0.89f, -0.1f}, {0.08f, 0.96f, 0.12f}, 0.008f);
  vice += BoxBetween({-0.08f, 0.95f, 0.03f}, {0.08f, 1.06f, 0.09f}, 0.006f);
  vice += BoxBetween({-0.08f, 0.95f, -0.12f}, {0.08f, 1.06f, -0.05f}, 0.006f);
  vice += Cylinder(0.014f, 0.2f).Moved({0, 0.93f, -0.3f});
  vice += Cylinder(0.007f, 0.22f, 0.003f).Turned(kAxisY, 90).Moved({-0.11f, 0.93f, -0.29f});
  model.AddMesh("Vice", "Vice", "Cast iron", vice);
  model.Place(bench, "Vice", {-0.6f, 0, -0.25f});
  Solid spanners;
  for (int i = 0; i < 8; i++) {
    // The spanners hang from one line at 1.6 and grow shorter towards +x, from 0.3 down to 0.3 -
    // 0.02 * 7 = 0.16. They lie just in front of the back panel at z = 0.36.
    float x = -0.85f + 0.09f * static_cast<float>(i), length = 0.3f - 0.02f * static_cast<float>(i);
    spanners += BoxBetween({x - 0.008f, 1.6f - length, 0.35f}, {x + 0.008f, 1.6f, 0.358f}, 0.002f);
    for (float y : {1.6f - length, 1.6f}) spanners += Cylinder(0.018f, 0.01f, 0.002f).Moved({x, y, 0.349f});
  }
  model.AddMesh(bench, "Spanners", "Ground steel", spanners);
}

void AddDesk(ModelMaker& model) {
  model.AddMesh("Desk", "Top", "White plastic", BoxBetween({-0.8f, 0.72f, -0.4f}, {0.8f, 0.745f, 0.4f}, 0.003f));
  Solid legs;
  for (float x : {-0.74f, 0.7f}) legs += BoxBetween({x, 0, -0.34f}, {x + 0.04f, 0.72f, 0.34f}, 0.003f);
  model.AddMesh("Desk", "Legs", "Dark grey paint", legs);
  AddScreen(model);
  for (float x : {-0.3f, 0.3f}) {
    // At x = 0.3 the turn is 12 degrees, at -0.3 it is -12, so both screens face whoever sits at
    // the middle of the desk.
    model.Place("Desk", "Screen", {x, 1.05f, 0.12f}, About(kAxisY, x * 40));
    model.AddMesh("Desk", x < 0 ? "Left stand" : "Right stand", "Black plastic",
                  BoxBetween({x - 0.02f, 0.745f, 0.15f}, {x + 0.02f, 1.0f, 0.17f}));
  }
  model.AddMesh("Desk", "Keyboard", "Black plastic",
                BoxBetween({-0.22f, 0.745f, -0.25f}, {0.22f, 0.765f, -0.1f}, 0.004f));
}

void AddCabinet(ModelMaker& model) {
  const char* cabinet = "Switch cabinet";
  model.AddMesh(cabinet, "Body", "Light grey paint", BoxBetween({-0.4f, 0.1f, -0.25f}, {0.4f, 2, 0.25f}, 0.006f));
  model.AddMesh(cabinet, "Base", "Dark grey paint", BoxBetween({-0.39f, 0, -0.24f}, {0.39f, 0.1f, 0.24f}));
  model.AddMesh(cabinet, "Door", "Light grey paint",
                BoxBetween({-0.385f, 0.12f, -0.27f}, {0.385f, 1.98f, -0.25f}, 0.005f));
  Solid fittings = BoxBetween({0.3f, 1.0f, -0.29f}, {0.335f, 1.2f, -0.268f}, 0.004f);
  // These slats and the other fittings reach 2 mm into the door, whose face is at z = -0.27, so
  // none of them floats in front of it.
  for (int i = 0; i < 6; i++)
    fittings += BoxBetween({-0.15f, 0.3f + 0.03f * static_cast<float>(i), -0.275f},
                           {0.15f, 0.312f + 0.03f * static_cast<float>(i), -0.268f});
  model.AddMesh(cabinet, "Fittings", "Black plastic", fittings);
  model.AddMesh(cabinet, "Switch", "Red paint",
                Cylinder(0.035f, 0.03f, 0.004f).Turned(kAxisY, 180).Moved({0, 1.55f, -0.27f}));
}

void AddSafetyFence(ModelMaker& model) {
  Solid posts, grid;
  for (float x : {-1.0f, 1.0f}) {
    posts += BoxBetween({x - 0.03f, 0, -0.03f}, {x + 0.03f, 2, 0.03f}, 0.004f);
    posts += BoxBetween({x - 0.08f, 0, -0.08f}, {x + 0.08f, 0.012f, 0.08f});
  }
  // The limit lies half a step past the last bar at 0.9, so the rounding that builds up in x can
  // neither drop that bar nor add another.
  for (float x = -0.9f; x < 0.95f; x += 0.1f)
    grid += BoxBetween({x - 0.005f, 0.15f, -0.005f}, {x + 0.005f, 1.95f, 0.005f});
  for (float y = 0.15f; y < 2; y += 0.3f) grid += BoxBetween({-0.97f, y - 0.012f, -0.01f}, {0.97f, y + 0.012f, 0.01f});
  model.AddMesh("Safety fence", "Posts", "Yellow paint", posts);
  model.AddMesh("Safety fence", "Grid", "Black steel", grid);
}

// Makes the load as two plain meshes, while AddRobotCell puts one together under the same part
// name from placed pallets and cartons. Use one of the two per model, or both loads share a part.
void AddLoadedPallet(ModelMaker& model) {
  Solid wood, cartons;
  for (float z : {-0.35f, 0.0f, 0.35f}) {
    wood += BoxBetween({-0.6f, 0, z - 0.05f}, {0.6f, 0.022f, z + 0.05f});
    for (float x : {-0.53f, 0.0f, 0.53f})
      wood += BoxBetween({x - 0.07f, 0.022f, z - 0.05f}, {x + 0.07f, 0.12f, z + 0.05f});
  }
  for (float z = -0.35f; z < 0.4f; z += 0.175f)
    wood += BoxBetween({-0.6f, 0.12f, z - 0.05f}, {0.6f, 0.144f, z + 0.05f});
  // Two layers of six. The boxes are centred, so the lower layer at 0.322 reaches from the deck at
  // 0.144 to 0.5, and the upper one starts 4 mm above it.
  for (float x : {-0.39f, 0.0f, 0.39f})
    for (float y : {0.322f, 0.682f})
      for (float z : {-0.19f, 0.19f}) cartons += Box({0.375f, 0.356f, 0.365f}, 0.005f).Moved({x, y, z});
  model.AddMesh("Loaded pallet", "Boards", "Wood", wood);
  model.AddMesh("Loaded pallet", "Cartons", "Cardboard", cartons);
}

void AddToolTrolley(ModelMaker& model) {
  const char* trolley = "Tool trolley";
  model.AddMesh(trolley, "Body", "Red paint", BoxBetween({-0.38f, 0.13f, -0.23f}, {0.38f, 0.95f, 0.23f}, 0.01f));
  model.AddMesh(trolley, "Top", "Black plastic", BoxBetween({-0.4f, 0.95f, -0.25f}, {0.4f, 0.98f, 0.25f}, 0.008f));
  Solid handles, wheels;
  for (float y = 0.3f; y < 0.95f; y += 0.145f)
    handles += BoxBetween({-0.32f, y, -0.25f}, {0.32f, y + 0.02f, -0.23f}, 0.004f);
  // The wheels' centre is one radius above the floor, and their tops at 0.13 meet the body's
  // underside. z is where a wheel 0.04 wide begins, hence -0.2 and 0.16: both pairs end up equally
  // far from the middle.
  for (float x : {-0.3f, 0.3f})
    for (float z : {-0.2f, 0.16f}) wheels += Cylinder(0.065f, 0.04f, 0.008f).Moved({x, 0.065f, z});
  model.AddMesh(trolley, "Handles", "Aluminium", handles);
  model.AddMesh(trolley, "Wheels", "Rubber", wheels);
}

}  // namespace samples
