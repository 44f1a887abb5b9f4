/*
 * Asks the photographer for thumbnails of parts and checks their pixels, and that the parts are
 * left unchanged. Request starts a routine that waits for NodePhotographer and appends the outcome
 * to pictures; WaitForPictures then runs frames until enough have arrived. Results are expected in
 * the order of the requests, so a picture's index tells whose it is.
 */
#include "model/NodePhotographer.h"

#include "../engine/render/Studio.h"
#include "engine/math/Math.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "model/MeshVisibility.h"

namespace brindlow {
namespace {

using namespace engine;

class NodePhotographerTest : public Studio {
 protected:
  // The override replaces the set-up of Studio, so that has to be called by hand, before the photo
  // studio is made.
  void SetUp() override {
    Studio::SetUp();
    Template::Get("PhotoStudio")->Make();
  }
  // A cube that lies far from its part's origin, as meshes of CAD models do.
  MeshRenderer* AddCube(SceneObject* part, Color colour, int layer = kCadModelLayer) {
    MeshRenderer* cube = Show(shapes::SharedBox(), Material::Opaque(colour));
    cube->Owner().SetParent(part);
    // Set after the parent, so the 20 units count from the part's origin.
    cube->Owner().SetLocalPosition({20, 0, 0});
    cube->Owner().SetLayer(layer);
    return cube;
  }
  void Request(SceneObject* part, bool guidesGroup = false) { StartRoutine(Ask(part, guidesGroup, &pictures)); }
  // Gives up after 20 frames. The assertion leaves only this helper, so callers wrap it in
  // ASSERT_NO_FATAL_FAILURE to avoid reading pictures that did not come.
  void WaitForPictures(size_t count) {
    for (int frame = 0; frame < 20 && pictures.size() < count; ++frame) world.RunFrame(0.01);
    ASSERT_EQ(pictures.size(), count);
  }
  Color32 Middle(size_t picture) const { return pictures[picture]->Picture().At(128, 128); }

  std::vector<std::shared_ptr<Texture>> pictures;

 private:
  // Everything comes in as a parameter, since a coroutine keeps its parameters while it is
  // suspended. An empty picture is appended as well, so failed requests count too.
  static Routine Ask(Ref<SceneObject> part, bool guidesGroup, std::vector<std::shared_ptr<Texture>>* pictures) {
    auto picture = co_await NodePhotographer::Instance->GetThumbnail(part, guidesGroup);
    pictures->push_back(std::move(picture));
  }
};

TEST_F(NodePhotographerTest, ShowsEachPartAloneAndWholeAndLeavesItAsItWas) {
  SceneObject* red = world.Create("Red");
  SceneObject* blue = world.Create("Blue");
  MeshRenderer* hidden = AddCube(red, {1, 0, 0});
  MeshVisibility::Hide(hidden->Owner(), MeshVisibility::Person);
  red->SetAngles({10, 70, 0});
  const Quat rotation = red->LocalRotation();
  AddCube(blue, {0, 0, 1});
  // Being larger, the green cube covers the blue one when both are drawn. It is outside the model
  // layer, so a plain request must show blue and one for a guides group green.
  AddCube(blue, {0, 1, 0}, kDefaultLayer)->Owner().SetLocalScale(Vec3(1.2f));  // wraps the blue one

  Request(red);
  Request(blue);
  Request(blue, true);
  ASSERT_NO_FATAL_FAILURE(WaitForPictures(3));
  EXPECT_GT(Middle(0).r, 2 * Middle(0).b);
  EXPECT_GT(Middle(1).b, 2 * Middle(1).g);
  EXPECT_GT(Middle(2).g, 2 * Middle(2).b);
  // Alphas cannot be negative, so a sum of 0 means both pixels are clear: the part does not touch
  // the first row or column.
  for (int i = 0; i < 256; ++i) ASSERT_EQ(pictures[0]->Picture().At(i, 0).a + pictures[0]->Picture().At(0, i).a, 0);
  EXPECT_FALSE(hidden->IsEnabled());
  EXPECT_EQ(hidden->Owner().Layer(), kCadModelLayer);
  EXPECT_EQ(blue->Child(1)->Layer(), kDefaultLayer);
  EXPECT_EQ(red->LocalRotation(), rotation);
}

TEST_F(NodePhotographerTest, ARequestThatFailsEndsWithNoPictureAndTheNextIsServed) {
  SceneObject* gone = world.Create("Gone");
  SceneObject* part = world.Create("Part");
  AddCube(part, {1, 0, 0});
  Request(world.Create("Without meshes"));
  Request(gone);
  Request(part);
  // Destroyed after it was asked for but before a frame has run; the request behind it must still
  // be served.
  world.DestroyNow(gone);
  ASSERT_NO_FATAL_FAILURE(WaitForPictures(3));
  EXPECT_FALSE(pictures[0]);
  EXPECT_FALSE(pictures[1]);
  EXPECT_TRUE(pictures[2]);
}

}  // namespace
}  // namespace brindlow
