/*
 * Checks when components get their wake, enable, start, update, disable and destroy calls, and
 * what becomes of them if those calls change or destroy the very objects they run on. Recorders
 * write what they hear to one global list and can run an action in the middle of a call; the tests
 * step a World by hand and compare the list. Destroy takes effect at the end of a frame,
 * DestroyNow at once.
 */
#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

std::vector<std::string> calls;
std::vector<std::string> TakeCalls() {
  return std::exchange(calls, {});
}

// Notes its calls as "object call", or "name call" if it has one, and does in one of them what a test asks for.
struct Recorder : Component {
  // Needed where several recorders sit on one object, whose name couldn't tell them apart.
  std::string name;
  std::map<std::string, std::function<void()>> during;
  ~Recorder() override { ++destructions; }
  // Counts real destructions, which can come frames after the destroy call.
  static inline int destructions = 0;

 protected:
  void Note(const std::string& call) {
    calls.push_back((name.empty() ? Owner().Name() : name) + " " + call);
    const auto found = during.find(call);
    const std::function<void()> then = found == during.end() ? nullptr : found->second;  // it may change the map
    if (then) then();
  }
  void OnWake() override { Note("wake"); }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnUpdate() override { Note("update"); }
  void OnLateUpdate() override { Note("late"); }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override { Note("destroy"); }
  void OnQuit() override { Note("quit"); }
};
// A lower order goes first, so this one wakes, starts and updates before a plain Recorder, even
// one on its parent.
struct Early : Recorder {
  static constexpr int kOrder = -5;
};

class Lifecycle : public testing::Test {
 protected:
  // The list is global and the world of the previous test ends after that test's body, so its last
  // calls may still be in there.
  Lifecycle() { calls.clear(); }
  // Under an active parent, or none, the object is active from the start, so wake and enable are
  // noted before this returns.
  Recorder* Make(const char* name, SceneObject* parent = nullptr) {
    return world.Create(name, parent)->Add<Recorder>();
  }
  World world;
};

TEST_F(Lifecycle, WakesStartsAndEndsInOrder) {
  // Built inactive, so that nothing wakes until the whole tree exists. Disabling runs from a to b,
  // the reverse of enabling, and waking and starting aren't repeated when the tree is switched on
  // again.
  SceneObject* root = world.CreateInactive("a");
  root->Add<Recorder>();
  world.Create("b", root)->Add<Early>();
  EXPECT_THAT(TakeCalls(), IsEmpty());

  root->SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("b wake", "b enable", "a wake", "a enable"));
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("b start", "a start", "b update", "a update", "b late", "a late"));

  root->SetActive(false);
  root->SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("a disable", "b disable", "b enable", "a enable"));

  // Asked for twice, but carried out once. The objects still get the update and late calls of the
  // coming frame before they end.
  world.Destroy(root);
  world.Destroy(root);
  EXPECT_THAT(TakeCalls(), IsEmpty());
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("b update", "a update", "b late", "a late", "a disable", "b disable",
                                       "a destroy", "b destroy"));
}

TEST_F(Lifecycle, DisabledComponentWakesButStartsLater) {
  SceneObject* object = world.CreateInactive("a");
  Recorder* recorder = object->Add<Recorder>();
  // Waking depends on the object alone, so it happens although the component is disabled; enable
  // and start wait until it is switched on.
  recorder->SetEnabled(false);
  object->SetActive(true);
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("a wake"));
  recorder->SetEnabled(true);
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("a enable", "a start", "a update", "a late"));
}

TEST_F(Lifecycle, NeverWokenNeverHearsOfItsEnd) {
  SceneObject* object = world.CreateInactive("a");
  object->Add<Recorder>();
  // Without a wake call there is no disable or destroy call either, so OnDestroy can't be relied
  // on to undo what a constructor did.
  world.DestroyNow(object);
  EXPECT_THAT(calls, IsEmpty());
}

TEST_F(Lifecycle, StartsInTheFrameItWasMadeIn) {
  // b is made after the updates of this frame have begun. It still starts and gets its late call,
  // but its first update comes a frame later.
  Make("a")->during["update"] = [&] { Make("b"); };
  world.RunFrame(0.1);
  EXPECT_THAT(calls, ElementsAre("a wake", "a enable", "a start", "a update", "b wake", "b enable", "b start", "a late",
                                 "b late"));
}

TEST_F(Lifecycle, ActivityMayChangeInsideItsCalls) {
  SceneObject* root = world.CreateInactive("a");
  Recorder* first = root->Add<Recorder>();
  Make("b", root);
  // Switching off inside wake cancels the rest: a isn't enabled and b, further down, isn't woken
  // at all. The next activation wakes b only, since a has been awake before.
  first->during["wake"] = [&] { root->SetActive(false); };
  root->SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("a wake"));
  first->during["enable"] = [&] {
    // Clears the action first, or the enable call caused by the lines below would run it again
    // without end.
    first->during.clear();
    root->SetActive(false);
    root->SetActive(true);
  };
  root->SetActive(true);
  EXPECT_THAT(calls, ElementsAre("b wake", "a enable", "a disable", "a enable", "b enable"));
}

// Tries seven calls, each with b destroying itself first or the root first, and destroys a and the
// root on top of that. Whatever the order, all three must be gone after three frames, and b must
// have heard of its end exactly once.
TEST_F(Lifecycle, DestroyingInsideAnyCallIsSafe) {
  for (const char* call : {"wake", "enable", "start", "update", "late", "disable", "destroy"}) {
    for (const bool self : {true, false}) {
      SceneObject* root = world.CreateInactive("root");
      Ref<Recorder> a = Make("a", root), b = Make("b", root), c = Make("c", root);
      b->during[call] = [&, self] {
        world.DestroyNow(self ? &b->Owner() : root);
        world.DestroyNow(a ? &a->Owner() : nullptr);
        world.Destroy(root);
      };
      root->SetActive(true);
      world.RunFrame(0.1);
      // The disable and destroy actions don't run before something ends b. If the root is still
      // there, this sets them off.
      if (root) world.Destroy(b ? &b->Owner() : nullptr);
      world.RunFrame(0.1);
      world.RunFrame(0.1);
      EXPECT_FALSE(a || b || c) << call << self;
      EXPECT_EQ(std::count(calls.begin(), calls.end(), "b destroy"), 1) << call << self;
      TakeCalls();
    }
  }
}

TEST_F(Lifecycle, RemovingSiblingsInsideACallCostsNoneItsCalls) {
  for (const char* call : {"disable", "destroy"}) {
    SceneObject* object = world.Create("abc");
    std::vector<Ref<Recorder>> recorders;
    for (const char* name : {"a", "b", "c"}) {
      recorders.push_back(object->Add<Recorder>());
      recorders.back()->name = name;
    }
    TakeCalls();
    // b removes its sibling a while their object is being taken apart. The order may shift, so it
    // isn't checked, but none of the six calls may be lost or doubled.
    recorders[1]->during[call] = [&] { world.DestroyNow(recorders[0]); };
    world.DestroyNow(object);
    EXPECT_THAT(TakeCalls(),
                UnorderedElementsAre("a disable", "b disable", "c disable", "a destroy", "b destroy", "c destroy"))
        << call;
  }
}

TEST_F(Lifecycle, NothingGoesOnThatADestroyCallStarts) {
  for (const bool alone : {true, false}) {
    Recorder* recorder = Make("a");
    SceneObject* object = &recorder->Owner();
    bool called = false;
    // The delay of 0.05 would be over within the first of the three frames of 0.1, so a call that
    // survived would be seen.
    recorder->during["destroy"] = [&] { recorder->CallAfter(0.05f, [&] { called = true; }); };
    alone ? world.DestroyNow(recorder) : world.DestroyNow(object);
    for (int i = 0; i < 3; ++i) world.RunFrame(0.1);
    EXPECT_FALSE(called) << alone;
  }
}

TEST_F(Lifecycle, DestroyCallsMayAddToWhatDies) {
  Recorder* recorder = Make("a");
  SceneObject* object = &recorder->Owner();
  Ref<SceneObject> late;
  Ref<Recorder> lateComponent;
  // What is added during the destroy call dies along with the object. It isn't woken before that,
  // so it leaves no lines in the list.
  recorder->during["destroy"] = [&] {
    late = world.Create("late", object);
    lateComponent = object->Add<Recorder>();
  };
  world.DestroyNow(object);
  EXPECT_FALSE(late || lateComponent);
  EXPECT_THAT(calls, ElementsAre("a wake", "a enable", "a disable", "a destroy"));
}

TEST_F(Lifecycle, RemovedComponentVanishesAtOnceAndEndsWithTheFrame) {
  Ref<Recorder> recorder = Make("a");
  SceneObject* object = &recorder->Owner();
  // The component is only marked: Get no longer finds it, while the Ref stays valid until the real
  // end.
  world.Destroy(recorder);
  EXPECT_EQ(object->Get<Recorder>(), nullptr);
  EXPECT_TRUE(recorder);
  world.DestroyNow(object);  // takes the component with it
  EXPECT_FALSE(recorder);
  EXPECT_THAT(calls, ElementsAre("a wake", "a enable", "a disable", "a destroy"));
  // The removal asked for above is still due in this frame, although its component is already
  // gone.
  world.RunFrame(0.1);
}

TEST_F(Lifecycle, FreesLargeModelsOverSeveralFrames) {
  constexpr int kParts = 10'000;
  SceneObject* root = world.Create("model");
  for (int i = 0; i < kParts; ++i) world.CreateInactive("part", root)->Add<Recorder>();
  // The counter is static and carries over from earlier tests. The first frame must free some of
  // the 10,000 parts but not all, so that a large model doesn't hold up one frame; a hundred more
  // frames must finish the rest.
  Recorder::destructions = 0;
  world.Destroy(root);
  world.RunFrame(0.1);
  EXPECT_GT(Recorder::destructions, 0);
  EXPECT_LT(Recorder::destructions, kParts);
  for (int i = 0; i < 100; ++i) world.RunFrame(0.1);
  EXPECT_EQ(Recorder::destructions, kParts);
}

TEST_F(Lifecycle, FailingCallEndsAlone) {
  LoggedLines log;
  Make("a")->during["update"] = [] { throw std::runtime_error("no luck"); };
  Make("b");
  world.RunFrame(0.1);
  // The exception costs a only the rest of that update: b is still updated, and a gets its late
  // call in the same frame.
  EXPECT_THAT(calls, testing::IsSupersetOf({"a update", "b update", "a late"}));
  EXPECT_THAT(log.lines,
              ElementsAre(AllOf(HasSubstr("Recorder"), HasSubstr("OnUpdate"), HasSubstr("'a'"), HasSubstr("no luck"))));
}

TEST_F(Lifecycle, QuitTellsAndStops) {
  Make("a");
  world.Quit();
  // After Quit a frame does nothing more; a hasn't even started, yet it is told of the end.
  world.RunFrame(0.1);
  EXPECT_THAT(calls, ElementsAre("a wake", "a enable", "a quit"));
}

// Makes another of its kind when it ends, as a service does that is made on first use.
struct Phoenix : Component {
 protected:
  void OnDestroy() override { Owner().World().Create("again")->Add<Phoenix>(); }
};

TEST(WorldEnd, EndsThoughDestroyCallsMakeObjects) {
  World world;
  world.Create("a")->Add<Phoenix>();
  Scene* scene = world.ActiveScene();
  // The Phoenix of the unloaded scene makes a new one as it dies, which must land in a scene that
  // lives on. At the end of the test the world itself is destroyed with a Phoenix inside, and that
  // has to come to an end too.
  world.Unload(scene);
  world.RunFrame(0.1);
  EXPECT_EQ(world.Scenes().size(), 1u);
  EXPECT_NE(world.Find<Phoenix>(), nullptr);
}

struct Wheel : Component {};
struct Axle : Component {
  using Requires = Companions<Wheel>;
};
struct Cart : Component {
  using Requires = Companions<Axle, Wheel>;
};

TEST_F(Lifecycle, CompanionsComeOnceAndFirst) {
  SceneObject* object = world.Create("cart");
  // Cart asks for Axle before Wheel, but Axle needs a Wheel itself, so Wheel is added first.
  // Cart's own wish for a Wheel then finds it present and adds no second one.
  object->Add<Cart>();
  std::vector<std::string_view> names;
  for (const Component* component : object->Components()) names.push_back(component->Class().Name());
  EXPECT_THAT(names, ElementsAre("Wheel", "Axle", "Cart"));
}

}  // namespace
