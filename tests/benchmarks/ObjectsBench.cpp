// A scene as a CAD model gives it: 150,000 parts below groups of a hundred.
#include "Bench.h"
#include "engine/core/Pool.h"
#include "engine/core/World.h"

using namespace engine;

namespace {

constexpr int kObjects = 150'000;
constexpr int kGroup = 100;

// Build sets only the id. The other fields keep their defaults, but they count in the time and the
// bytes of each object.
struct Part : Component {
  int id = 0, revision = 0, quantity = 1, material = 0;
  float mass = 0, volume = 0, area = 0, price = 0;
  bool isStandard = false, isHidden = false, isLocked = false, isGhost = false;
  Vec3 centre{0}, size{0};
  Color color;
  uint64_t file = 0, entity = 0;
  Ref<SceneObject> assembly, original;
  std::string number;
};
struct Renderer : Component {
  Ref<Object> mesh;
  std::vector<Ref<Object>> materials;
  Bounds box;
  uint32_t slot = 0;
};
struct Hull : Component {
  Ref<Object> mesh;
  void* shape = nullptr;
  uint32_t slot = 0;
};

// Every hundredth object is a group below the root, and the 99 after it are its parts: 101 to 199
// belong to object 100. Number 0 is a group, so parts never hang on the root. The root is inactive
// until the end, which activates the whole tree at once. `objects` must already have kObjects
// elements.
void Build(World& world, std::vector<SceneObject*>& objects) {
  SceneObject* root = world.CreateInactive("model");
  SceneObject* group = root;
  for (int i = 0; i < kObjects; ++i) {
    const bool isGroup = i % kGroup == 0;
    SceneObject* object = world.Create(isGroup ? "Group" : "Bolt M12x40", isGroup ? root : group);
    if (isGroup) group = object;
    object->SetLocalPosition({static_cast<float>(i % 100), 1, 2});
    object->Add<Part>()->id = i;
    // Odd numbers only: 75,000 parts are drawn and can be hit, and no group is among them.
    if (i % 2) {
      object->Add<Renderer>();
      object->Add<Hull>();
      world.SetTracked(object, World::Tracked::Renderer, true);
      world.SetTracked(object, World::Tracked::Collider, true);
    }
    objects[i] = object;
  }
  root->SetActive(true);
}

// Takes what has moved off both lists. Without this, the moves made by Build would be counted in
// the measurement that follows.
void Drain(World& world) {
  world.DrainMoved(World::Tracked::Renderer, [](SceneObject&, const Mat4& matrix) { bench::Use(matrix); });
  world.DrainMoved(World::Tracked::Collider, [](SceneObject&, const Mat4& matrix) { bench::Use(matrix); });
}

// The second number in statm is the resident memory in pages, here taken as 4,096 bytes each.
// Gives 0 if it cannot be read.
size_t ResidentBytes() {
  size_t total = 0, resident = 0;
  if (FILE* file = std::fopen("/proc/self/statm", "r")) {
    if (std::fscanf(file, "%zu %zu", &total, &resident) != 2) resident = 0;
    std::fclose(file);
  }
  return resident * 4096;
}

}  // namespace

FIGURES(Objects, {"objects.create", "ms", 100}, {"objects.bytes", "bytes", 600}, {"objects.destroy", "ms", 100}) {
  World world;
  std::vector<SceneObject*> objects(kObjects);
  // What a world does in its first frame stays out of the figures.
  world.RunFrame(0.01);
  const size_t before = ResidentBytes();
  const Stopwatch watch;
  Build(world, objects);
  bench::Report("objects.create", watch.Milliseconds());
  // Growth of the whole process, so components and names are included: 90 million bytes would be
  // exactly 600 for each object.
  bench::Report("objects.bytes", static_cast<double>(ResidentBytes() - before) / kObjects);

  Drain(world);
  // The first object is a group, so its parent is the root and everything goes with it.
  world.Destroy(objects.front()->Parent());
  double worst = 0;
  // The worst of the 200 frames counts and not their sum, so the work may be spread over them.
  for (int frame = 0; frame < 200; ++frame) worst = std::max(worst, bench::BestOf(1, [&] { world.RunFrame(0.01); }));
  bench::Report("objects.destroy", worst);
}

FIGURES(Reparent, {"objects.reparent", "ms", 50}) {
  World world;
  SceneObject *from = world.Create("from"), *to = world.Create("to");
  std::vector<SceneObject*> siblings(kObjects);
  for (SceneObject*& sibling : siblings) sibling = world.Create("part", from);
  bench::Report("objects.reparent", bench::BestOf(3, [&] {
                  for (SceneObject* sibling : siblings) sibling->SetParent(to);
                  // Sends the siblings back in the next round; otherwise they would be given the
                  // parent they already have.
                  std::swap(from, to);
                }));
}

FIGURES(Frame, {"frame.idle", "ms", 0.02}, {"frame.move", "ms", 0.2}) {
  World world;
  std::vector<SceneObject*> objects(kObjects);
  Build(world, objects);
  Drain(world);
  world.RunFrame(0.01);
  bench::Report("frame.idle", bench::BestOf(100, [&] { world.RunFrame(0.01); }));
  float step = 0;
  bench::Report("frame.move", bench::BestOf(20, [&] {
                  step += 0.1f;
                  // Moves one part in each of the 1,500 groups. These have odd numbers, so both
                  // lists track them. The step grows every round, so that each position is new.
                  for (size_t i = 1; i < objects.size(); i += 100) objects[i]->SetLocalPosition({step, 0, 0});
                  Vec3 sum(0);
                  // Reading the world positions and draining the lists makes the figure include
                  // what a move costs those who use it.
                  for (size_t i = 1; i < objects.size(); i += 100) sum += objects[i]->Position();
                  bench::Use(sum);
                  Drain(world);
                }));
}
