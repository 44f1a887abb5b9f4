/*
 * Builds 200 units on a grid and fills each with 100 parts of random shape. A unit puts up its
 * frame, then vessels, then pipes, and count_, raised by Add, tells Build when to go on and when
 * to stop. The random numbers come from a generator seeded with the unit's number, so a unit
 * doesn't depend on those built before it; within a unit, one more or one fewer draw changes what
 * follows.
 */
#include "Plant.h"

#include <random>

namespace samples {
namespace {

constexpr int kColumns = 20, kRows = 10, kPartsInUnit = 100;
constexpr float kUnit = 9;  // metres from unit to unit

class Unit {
 public:
  Unit(ModelMaker& model, int number) : model_(model), name_(fmt::format("Unit {:03}", number)), random_(number) {}

  const std::string& Build() {
    // Three decks and four columns make 7 parts, so 9 vessels and 84 pipes follow.
    Frame();
    while (count_ < 16) Vessel();
    while (count_ < kPartsInUnit) Pipe();
    return name_;
  }

 private:
  float Between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(random_); }
  int Pick(int count) { return static_cast<int>(random_() % static_cast<unsigned>(count)); }

  void Add(const char* kind, const char* material, const Solid& solid, Vec3 place) {
    // The count keeps part names apart within the unit, the unit's name across the plant.
    std::string part = fmt::format("{} {} {}", name_, kind, ++count_);
    model_.AddMesh(part, kind, material, solid);
    model_.Place(name_, part, place);
  }

  void Frame() {  // three decks on four columns
    for (int level = 0; level < 3; level++) {
      Solid deck;
      for (float x = -3.5f; x <= 3.5f; x += 0.5f) deck += Beam(0.12f, 0.06f, 7).Moved({x, 0, -3.5f});
      for (float z : {-3.5f, 3.5f}) deck += Beam(0.2f, 0.1f, 7.1f).Turned(engine::kUp, 90).Moved({-3.55f, 0, z});
      Add("Deck", "Galvanised steel", deck, {0, 2.8f * static_cast<float>(level + 1), 0});
    }
    for (float x : {-3.5f, 3.5f}) {
      for (float z : {-3.5f, 3.5f}) {
        Solid column = Beam(0.24f, 0.24f, 8.5f).Turned(engine::kRight, -90);
        for (int i = 0; i < 9; i++)
          column += Box({0.3f, 0.02f, 0.3f}, 0.004f).Moved({0, 0.01f + 0.93f * static_cast<float>(i), 0});
        Add("Column", "Dark grey paint", column, {x, 0, z});
      }
    }
  }

  void Vessel() {
    float radius = Between(0.3f, 0.75f), height = Between(1.2f, 2.2f), dish = radius * 0.4f;
    // The profile from the axis out and up: 0.314 is about a twentieth of a turn, so five steps
    // make the quarter of the lower dish.
    Line line{{0, 0}};
    for (int i = 1; i <= 5; i++)
      line.push_back(
          {radius * std::sin(0.314f * static_cast<float>(i)), dish * (1 - std::cos(0.314f * static_cast<float>(i)))});
    for (int i = 4; i >= 0; i--)
      line.push_back({radius * std::sin(0.314f * static_cast<float>(i)),
                      height - dish * (1 - std::cos(0.314f * static_cast<float>(i)))});
    const char* materials[] = {"Ground steel", "White paint", "Aluminium", "Light blue paint"};
    Vec3 place{-2.6f + 1.75f * static_cast<float>(Pick(4)), 0.3f + 2.8f * static_cast<float>(Pick(3)),
               -2.6f + 1.75f * static_cast<float>(Pick(4))};
    Add("Vessel", materials[Pick(4)], Lathe(line, 26).Turned(engine::kRight, -90), place);
  }

  // Along the three axes in turn, on a grid, so that pipes run side by side.
  void Pipe() {
    auto grid = [&](int steps, float pitch) { return pitch * static_cast<float>(Pick(2 * steps + 1) - steps); };
    Vec3 from{grid(12, 0.3f), 0.4f + 0.3f * static_cast<float>(Pick(28)), grid(12, 0.3f)}, to = from;
    std::vector<Vec3> path{from};
    for (int leg = 0, axis = Pick(3); leg < 3; leg++, axis = (axis + 1) % 3) {
      float way = Between(0.9f, axis == 1 ? 2.5f : 4.0f);
      // Turns back from the far side: at x = 1.2 a way of 3 leads to -1.8. That keeps the path
      // within 4 m of the unit's middle sideways.
      to[axis] += to[axis] > (axis == 1 ? 4 : 0) ? -way : way;
      path.push_back(to);
    }
    float radius = 0.03f + 0.015f * static_cast<float>(Pick(6));
    const char* materials[] = {"Ground steel", "Galvanised steel", "Green paint",
                               "Yellow paint", "Grey paint",       "Copper"};
    // The thickest pipe, 0.105, takes 0.42 off a leg at a bend, so even the shortest leg, 0.9, has
    // room for two.
    Add("Pipe", materials[Pick(6)], Tube(path, radius, radius * 4, 13), Vec3(0));
  }

  ModelMaker& model_;
  std::string name_;
  std::mt19937 random_;
  int count_ = 0;
};

}  // namespace

ModelDescription Plant() {
  ModelMaker model("Process plant", 1000);
  for (int i = 0; i < kColumns * kRows; i++) {
    // Centred on the origin: columns run from -85.5 to 85.5.
    Vec3 place{(static_cast<float>(i % kColumns) - (kColumns - 1) / 2.0f) * kUnit, 0,
               (static_cast<float>(i / kColumns) - (kRows - 1) / 2.0f) * kUnit};
    model.Place(model.Root(), Unit(model, i + 1).Build(), place);
  }
  return model.Finish();
}

}  // namespace samples
