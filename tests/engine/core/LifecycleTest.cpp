#include <gmock/gmock.h>

#include "engine/core/World.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> calls;

std::vector<std::string> TakeCalls() {
  return std::exchange(calls, {});
}

struct Recorder : Component {
  std::function<void()> onWake, onUpdate, onDestroy;

 protected:
  void Note(const char* call) { calls.push_back(Owner().Name() + " " + call); }
  void OnWake() override {
    Note("wake");
    if (onWake) onWake();
  }
  void OnEnable() override { Note("enable"); }
  void OnStart() override { Note("start"); }
  void OnUpdate() override {
    Note("update");
    if (onUpdate) onUpdate();
  }
  void OnDisable() override { Note("disable"); }
  void OnDestroy() override {
    Note("destroy");
    if (onDestroy) onDestroy();
  }
};

struct Early : Recorder {
  static constexpr int kOrder = -5;
};

class Lifecycle : public testing::Test {
 protected:
  void SetUp() override { calls.clear(); }
  World world;
};

TEST_F(Lifecycle, CallsComeInOrder) {
  SceneObject* root = world.CreateInactive("root");
  root->Add<Recorder>();
  world.Create("child", root)->Add<Early>();
  EXPECT_THAT(TakeCalls(), IsEmpty());

  root->SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("child wake", "child enable", "root wake", "root enable"));
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("child start", "root start", "child update", "root update"));

  root->SetActive(false);
  root->SetActive(true);
  EXPECT_THAT(TakeCalls(), ElementsAre("root disable", "child disable", "child enable", "root enable"));

  world.Destroy(root);
  world.Destroy(root);
  EXPECT_THAT(TakeCalls(), IsEmpty());
  world.RunFrame(0.1);
  EXPECT_THAT(TakeCalls(), ElementsAre("child update", "root update", "root disable", "child disable", "root destroy",
                                       "child destroy"));
}

}  // namespace
