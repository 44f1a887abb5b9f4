/*
 * Builds small object trees in a World and checks searches, references, sibling order, poses,
 * reports of moves and the unloading of scenes. The world creates and destroys the objects, while
 * the tests hold plain pointers, or a Ref where they ask about a target after its end. Changes to
 * a parent are read back through its children, since a child's world pose follows from the whole
 * chain above it. Results computed through such chains are compared within a tolerance.
 */
#include <random>

#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct IHover {
  virtual ~IHover() = default;
  virtual std::string Hover() = 0;
};
struct Padding {
  virtual ~Padding() = default;
  int64_t data[3] = {};
};
// The interface is the last base, behind Component and Padding, so its part lies at another
// address than the component. A search has to adjust the pointer; one merely reinterpreted would
// call Hover through the wrong table.
struct Knob : Component, Padding, IHover {
  std::string Hover() override { return Owner().Name(); }
};
struct Dial : Knob {};
struct Mute : Component {};

class SceneObjects : public testing::Test {
 protected:
  World world;
};

TEST_F(SceneObjects, FindsByClassAndInterface) {
  SceneObject* root = world.Create("root");
  SceneObject* a = world.Create("a", root);
  SceneObject* b = world.Create("b", a);
  SceneObject* c = world.Create("c", root);
  SceneObject* off = world.CreateInactive("off", root);
  // Object a gets no components, so a search from the root has to pass through it to reach b.
  for (SceneObject* object : {root, b, c, off}) {
    object->Add<Mute>();
    object->Add<Dial>();
  }
  const auto names = [](const std::vector<IHover*>& found) {
    std::vector<std::string> all;
    for (IHover* hover : found) all.push_back(hover->Hover());
    return all;
  };
  EXPECT_THAT(names(root->GetAllBelow<IHover>()), ElementsAre("root", "b", "c"));
  EXPECT_THAT(names(root->GetAllBelow<IHover>(Reach::InactiveToo)), ElementsAre("root", "b", "c", "off"));
  EXPECT_THAT(names(world.FindAll<IHover>()), ElementsAre("root", "b", "c"));
  EXPECT_EQ(a->Get<IHover>(), nullptr);
  EXPECT_EQ(a->GetInParents<Knob>(), root->Get<Dial>());
  // The inactive object's own component doesn't count here, so the search climbs on to the root.
  // With InactiveToo, below, it finds its own.
  EXPECT_EQ(off->GetInParents<IHover>(), root->Get<IHover>());
  EXPECT_EQ(off->GetInParents<Knob>(Reach::InactiveToo), off->Get<Dial>());
  EXPECT_EQ(root->FindChild("a/b"), b);
  EXPECT_EQ(root->FindChild("a/c"), nullptr);
  // A direct child whose whole name is "a/b" wins over the path from a to b, although a comes
  // earlier among the children.
  off->SetName("a/b");
  EXPECT_EQ(root->FindChild("a/b"), off);
  off->SetName("off");
  EXPECT_EQ(world.FindObject("off"), nullptr);
  EXPECT_EQ(world.FindObject("off", Reach::InactiveToo), off);

  root->EachBelow<IHover>(Reach::InactiveToo, [&](IHover* hover) {
    // The cast goes sideways from the interface to the component, which dynamic_cast can do
    // because it looks at the whole object. Returning false lets the walk go on, here over a tree
    // that loses the component just visited.
    world.DestroyNow(dynamic_cast<Component*>(hover));
    return false;
  });
  EXPECT_TRUE(root->GetAllBelow<IHover>(Reach::InactiveToo).empty());
}

TEST_F(SceneObjects, WalksPassOverWhatIsDestroyedOnTheWay) {
  SceneObject* root = world.Create("root");
  for (const char* name : {"a", "b"}) {
    SceneObject* object = world.Create(name, root);
    // The object is listed twice and so gets two components, and a child below it gets a third.
    for (SceneObject* holder : {object, object, world.Create("below", object)}) holder->Add<Mute>();
  }
  int visits = 0;
  root->EachBelow<Mute>(Reach::ActiveOnly, [&](Mute* mute) {
    world.DestroyNow(&mute->Owner());
    ++visits;
    return false;
  });
  // The first visit in each branch destroys the object with its second component and its child, so
  // there is one visit for a and one for b, not six.
  EXPECT_EQ(visits, 2);
}

TEST_F(SceneObjects, ReferencesEndWithTheirTarget) {
  Ref<IHover> hover = world.Create("a")->Add<Knob>();
  SceneObject* object = &dynamic_cast<Knob*>(hover.Get())->Owner();
  const Ref<SceneObject> reference = object;
  std::unordered_map<uint64_t, int> table{{reference.Key(), 7}};
  world.DestroyNow(object);
  EXPECT_FALSE(hover);
  EXPECT_TRUE(reference == nullptr);
  // The key outlives the target and is the same for a Ref to a base class, so a table entry can
  // still be found after the object is gone.
  EXPECT_EQ(Ref<Object>(reference).Key(), reference.Key());
  EXPECT_EQ(table.at(reference.Key()), 7);
  for (int i = 0; i < 10; ++i) {
    world.RunFrame(0.1);
    EXPECT_NE(world.Create("new")->Key(), reference.Key());  // though its memory and slot are used again
  }
  EXPECT_FALSE(reference);
}

TEST_F(SceneObjects, SiblingsKeepTheirOrder) {
  SceneObject* root = world.Create("root");
  for (const char* name : {"a", "b", "c", "d", "e"}) world.Create(name, root);
  const auto order = [&] {
    std::string names;
    for (const SceneObject* child : root->Children()) {
      names += child->Name();
      // The names are single letters, so the length of the string so far, less one, is the
      // position of this child.
      EXPECT_EQ(child->SiblingIndex(), static_cast<int>(names.size()) - 1);
    }
    return names;
  };
  root->FindChild("d")->SetSiblingIndex(0);
  EXPECT_EQ(order(), "dabce");
  root->FindChild("a")->SetAsLastSibling();
  EXPECT_EQ(order(), "dbcea");
  world.DestroyNow(root->FindChild("b"));
  // A negative index counts as 0. After b was destroyed the order is d c e a, and e moves to the
  // front.
  root->FindChild("e")->SetSiblingIndex(-3);
  EXPECT_EQ(order(), "edca");
  root->FindChild("c")->SetParent(nullptr);
  EXPECT_EQ(order(), "eda");
}

TEST_F(SceneObjects, SiblingsKeepTheirOrderWhileManyComeAndGo) {
  SceneObject *parent = world.Create("parent"), *other = world.Create("other");
  std::vector<SceneObject*> expected;
  // The fixed seed gives the same sequence in each run, so a failure can be repeated.
  std::mt19937 random(1);
  for (int step = 0; step < 3000; ++step) {
    // Adding has five chances in nine, so the list grows by about one child in nine steps, to some
    // hundreds at the end.
    if (expected.empty() || random() % 9 < 5) {
      expected.push_back(world.Create("child", parent));
    } else {
      // At least half of the removals take the first child, which shifts the index of all that
      // remain.
      const size_t index = random() % 2 ? 0 : random() % expected.size();
      ASSERT_EQ(expected[index]->SiblingIndex(), static_cast<int>(index));
      expected[index]->SetParent(other);
      expected.erase(expected.begin() + static_cast<ptrdiff_t>(index));
    }
    ASSERT_TRUE(std::ranges::equal(parent->Children(), expected));
  }
}

TEST_F(SceneObjects, CanNotBeMovedBelowItself) {
  LoggedLines log;
  SceneObject* root = world.Create("root");
  SceneObject* child = world.Create("child", root);
  root->SetParent(child);
  // Becoming a child of its own child would close a loop, so the call changes nothing and logs one
  // line.
  EXPECT_EQ(root->Parent(), nullptr);
  EXPECT_EQ(log.lines.size(), 1u);
}

TEST_F(SceneObjects, WorldPosesReadBackThroughScaledAndTurnedParents) {
  SceneObject* a = world.Create("a");
  a->SetLocalPose({5, -3, 2}, FromAngles({20, 130, 40}));
  a->SetLocalScale({2, 0.5f, 3});
  SceneObject* b = world.Create("b", a);
  b->SetLocalPose({1, 2, 3}, FromAngles({70, 10, 200}));
  // The negative scale mirrors one axis, and the unequal ones meet a turned parent. Setting a
  // world pose below has to undo all of this.
  b->SetLocalScale({-1, 4, 0.1f});
  SceneObject* c = world.Create("c", b);
  const Vec3 position(3.25f, 1.5f, -7);
  const Quat rotation = FromAngles({15, 25, 35});
  c->SetPose(position, rotation);
  EXPECT_LT(glm::length(c->Position() - position), 1e-5f);
  // A quaternion and its negative are the same rotation, so only the size of the dot product
  // counts.
  EXPECT_GT(std::abs(glm::dot(c->Rotation(), rotation)), 1 - 1e-5f);
  EXPECT_LT(glm::length(c->ToLocal(c->ToWorld({1, 2, 3})) - Vec3(1, 2, 3)), 1e-4f);

  a->SetLocalPosition({6, -3, 2});  // right at once, however deep
  // The topmost object has no parent, so its step from 5 to 6 moves all below it by 1 along the
  // world's x axis, whatever its own rotation and scale.
  EXPECT_LT(glm::length(c->Position() - position - Vec3(1, 0, 0)), 1e-5f);
}

TEST_F(SceneObjects, ReparentingKeepsTheChosenPose) {
  SceneObject* parent = world.Create("parent");
  parent->SetLocalPose({1, 2, 3}, AngleAxis(90, kUp));
  parent->SetLocalScale(Vec3(2));
  SceneObject* child = world.Create("child");
  child->SetPose({4, 5, 6}, AngleAxis(30, kRight));
  child->SetParent(parent);
  EXPECT_LT(glm::length(child->Position() - Vec3(4, 5, 6)), 1e-5f);
  // The parent's scale is 2, so the child needs a local 0.5 to keep its world scale of 1.
  EXPECT_LT(glm::length(child->LocalScale() - Vec3(0.5f)), 1e-5f);
  EXPECT_LT(glm::length(child->WorldScale() - Vec3(1)), 1e-5f);
  const Vec3 local = child->LocalPosition();
  // Keeps the local numbers instead of the place in the world. Without a parent they are the world
  // position, hence the exact comparison.
  child->SetParent(nullptr, KeepPose::Local);
  EXPECT_EQ(child->Position(), local);
}

TEST_F(SceneObjects, ScaledToNothingGivesNoInfinities) {
  SceneObject* panel = world.Create("panel");
  panel->SetLocalScale(Vec3(0));
  SceneObject* child = world.Create("child", panel);
  child->SetPosition({1, 2, 3});
  child->SetParent(nullptr);
  child->SetParent(panel);
  // At scale 0 the way back from world to local would divide by zero. An infinity stored in the
  // child meanwhile would show now that the panel has a size again.
  panel->SetLocalScale(Vec3(1));
  EXPECT_TRUE(std::isfinite(glm::length(child->Position()) + glm::length(child->WorldScale())));
}

TEST_F(SceneObjects, AxesAndTurning) {
  SceneObject* object = world.Create("object");
  // A vector of no length gives no direction, so the rotation stays as it was.
  object->SetForward({0, 0, 0});
  EXPECT_EQ(object->Rotation(), kNoRotation);
  object->SetRight({0, 0, 2});
  EXPECT_LT(glm::length(object->Right() - kForward), 1e-5f);
  object->SetPosition({1, 0, 0});
  object->RotateAround(Vec3(0), kUp, 90);
  // A quarter turn about the up axis takes +x to -z. From there the point looked at lies straight
  // along +z.
  EXPECT_LT(glm::length(object->Position() - Vec3(0, 0, -1)), 1e-5f);
  object->LookAt({0, 0, 5});
  EXPECT_LT(glm::length(object->Forward() - kForward), 1e-5f);

  object->SetAngles({0, 90, 0});
  // The target is too near to give a reliable direction. This call and the next must leave the
  // angles alone.
  object->LookAt(object->Position() + Vec3(1e-6f));
  object->SetUp(Vec3(1e-6f));
  EXPECT_TRUE(AreEqual(object->Rotation(), FromAngles({0, 90, 0})));
}

TEST_F(SceneObjects, MovedOnesAreToldOnce) {
  SceneObject* parent = world.Create("parent");
  SceneObject* child = world.Create("child", parent);
  world.SetTracked(child, World::Tracked::Renderer, true);
  const auto moved = [&] {
    std::vector<float> heights;
    // The fourth column of the matrix is the translation, so this is the height in the world.
    world.DrainMoved(World::Tracked::Renderer,
                     [&](SceneObject&, const Mat4& matrix) { heights.push_back(matrix[3].y); });
    return heights;
  };
  // Tracking an object already makes it due for one report, before it has moved.
  EXPECT_THAT(moved(), ElementsAre(0));
  parent->SetLocalPosition({0, 1, 0});
  parent->SetLocalPosition({0, 2, 0});
  child->SetLocalPosition({0, 1, 0});
  // Two moves of the parent and one of the child make a single report with the final height, 2 +
  // 1.
  EXPECT_THAT(moved(), ElementsAre(3));
  EXPECT_THAT(moved(), ElementsAre());
  child->SetLayer(3);
  // A new layer is reported like a move, with the height unchanged.
  EXPECT_THAT(moved(), ElementsAre(3));
  child->SetLocalPosition({0, 0, 0});
  world.DestroyNow(parent);
  EXPECT_THAT(moved(), ElementsAre());
}

TEST_F(SceneObjects, PosesAreTheSameOnCarriersAndTheirMovesAreNotTold) {
  std::vector<SceneObject*> plain, carried;
  for (auto* chain : {&plain, &carried})
    for (int depth = 0; depth < 5; ++depth) chain->push_back(world.Create("link", depth ? chain->back() : nullptr));
  carried[1]->SetIsCarrier(true);
  carried[3]->SetIsCarrier(true);
  // Both chains get the same changes in mixed order, so poses have to be right whether a link
  // above or below a carrier changes.
  for (const int depth : {4, 0, 3, 1, 2, 0}) {
    for (auto* chain : {&plain, &carried}) {
      SceneObject* link = (*chain)[depth];
      link->SetPose(link->Position() + Vec3(1, 2, depth), FromAngles({10, 20 * depth, 5}) * link->Rotation());
      link->SetLocalScale(link->LocalScale() * 1.1f);
    }
    EXPECT_LT(glm::distance(plain[4]->ToWorld(Vec3(1)), carried[4]->ToWorld(Vec3(1))), 1e-4f) << depth;
    EXPECT_LT(glm::distance(plain[4]->Position(), carried[4]->Position()), 1e-4f) << depth;
  }
  // Link 2 lies below the carrier at 1. The first drain takes the report that tracking itself
  // brings, so that afterwards a report could come only from moving link 0.
  world.SetTracked(carried[2], World::Tracked::Renderer, true);
  world.DrainMoved(World::Tracked::Renderer, [](SceneObject&, const Mat4&) {});
  carried[0]->SetPosition(Vec3(0));
  world.DrainMoved(World::Tracked::Renderer, [](SceneObject&, const Mat4&) { ADD_FAILURE(); });
}

TEST_F(SceneObjects, ScenesLoadAndUnload) {
  Ref<SceneObject> first = world.Create("first");
  Ref<SceneObject> kept = world.Create("kept");
  world.KeepAcrossLoads(kept);
  Scene* old = world.ActiveScene();
  Scene* next = world.CreateScene("next");
  world.SetActiveScene(next);
  Ref<SceneObject> second = world.Create("second");
  EXPECT_EQ(&second->Scene(), next);
  world.Unload(old);
  // Asking twice for the same scene does no harm, and the scene of kept objects stays although it
  // is asked for too.
  world.Unload(old);
  world.Unload(world.KeptScene());
  // Unloading waits for the next frame, so the object is still there until then.
  EXPECT_TRUE(first);
  world.RunFrame(0.1);
  EXPECT_FALSE(first);
  EXPECT_TRUE(kept && second);
  EXPECT_EQ(world.Scenes().size(), 2u);
}

}  // namespace
