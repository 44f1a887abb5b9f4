/*
 * Checks meshes, materials, renderers, cameras and images by drawing small scenes and looking at a
 * few pixels. Most scenes put something plain red or blue at the origin, change one thing and ask
 * whether the middle of the picture changed with it. The Studio fixture supplies the world,
 * camera, renderer and sun. TakePicture gives one camera's finished picture, while DrawFrame
 * followed by ReadLastFrame shows a frame as it is, with uploads still pending and the other
 * cameras included.
 */
#include <fstream>

#include "engine/core/Log.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "engine/scene/Copy.h"
#include "Studio.h"

namespace engine {

namespace {

constexpr Color kRed{1, 0, 0}, kBlue{0, 0, 1};

std::shared_ptr<Material> Plain(const Color& color) {
  auto material = std::make_shared<Material>("Unlit");
  material->SetMainColor(color);
  return material;
}

// Green is not looked at, so these two only tell red and blue apart from each other and from the
// backgrounds used.
bool IsRed(Color32 pixel) {
  return pixel.r > 200 && pixel.b < 60;
}
bool IsBlue(Color32 pixel) {
  return pixel.b > 200 && pixel.r < 60;
}

}  // namespace

TEST(MeshData, RejectsWhatWouldReadOutOfRange) {
  const std::vector<Vertex> corners(3);
  const float nothing = std::numeric_limits<float>::quiet_NaN();
  // An empty fault stands for a sound mesh. The part {4, UINT32_MAX} is there for its sum: in 32
  // bits 4 + 4,294,967,295 wraps round to 3, which would look like a valid end. Two indices are
  // wrong for triangles but right for one line.
  const struct {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<MeshPart> parts;
    const char* fault;
  } cases[] = {
      {corners, {0, 1, 2}, {}, ""},
      {corners, {0, 1, 3}, {}, "index 3 is out of range: there are 3 vertices"},
      {corners, {0, 1, 2}, {{1, 3}}, "part 0 ends beyond the 3 indices"},
      {corners, {0, 1, 2}, {{4, UINT32_MAX}}, "part 0 ends beyond the 3 indices"},
      {corners, {0, 1}, {}, "part 0 has 2 indices, no multiple of 3"},
      {corners, {0, 1}, {{0, 2, Topology::Lines}}, ""},
      {{{}, {{0, nothing, 0}}, {}}, {0, 1, 2}, {}, "a vertex's position is no number"},
  };
  for (const auto& [vertices, indices, parts, fault] : cases) {
    MeshData data = MeshData::Take(vertices, indices, parts);
    data.Check();
    EXPECT_EQ(data.fault, fault);
    const Mesh mesh("Part", std::move(data));
    EXPECT_EQ(mesh.IsDamaged(), *fault != 0);
    // Damaged meshes have to keep some indices too.
    EXPECT_FALSE(mesh.Indices().empty()) << "something is shown";
  }
}

TEST(Material, PropertiesFollowTheShader) {
  auto material = Material::Opaque({0.2f, 0.4f, 0.6f}, 0.3f, 0.7f);
  EXPECT_TRUE(material->Has("_BaseColor"));
  EXPECT_TRUE(material->Has("_Glossiness"));
  EXPECT_FALSE(material->Has("_SpecColor"));
  // Two names for one value, as _Color and the main colour are below.
  EXPECT_EQ(material->GetFloat("_Glossiness"), material->GetFloat("_Smoothness"));
  material->SetColor("_Color", kRed);
  EXPECT_EQ(material->MainColor(), kRed);
  material->SetFloat("_Shininess", 3);
  EXPECT_EQ(material->GetFloat("_Shininess"), 0) << "not there, so not set";

  Material unlit("Unlit");
  // Only what both shaders have can be taken over; the main colour is such a property.
  unlit.CopyCommonProperties(*material);
  EXPECT_EQ(unlit.MainColor(), kRed);
  material->SetShader(*Shader::Find("Unlit"));
  EXPECT_EQ(material->MainColor(), kRed);
  // Changing the shader keeps the colour, which the new one has as well, and drops what it does
  // not know.
  EXPECT_FALSE(material->Has("_Metallic"));
}

TEST_F(Studio, RenderersFollowEveryChange) {
  LookFrom({0, 0, -3}, {0, 0, 0});
  camera->SetBackground(CameraBackground::Color);
  MeshRenderer* part = Show(shapes::SharedBox(), Plain(kRed));
  // Takes a new picture on every call, so each check sees the state just set.
  const auto middle = [&] { return camera->TakePicture({32, 32}).At(16, 16); };
  EXPECT_TRUE(IsRed(middle()));
  part->SetEnabled(false);
  EXPECT_FALSE(IsRed(middle()));
  part->SetEnabled(true);
  part->Owner().SetActive(false);
  EXPECT_FALSE(IsRed(middle()));
  part->Owner().SetActive(true);
  part->Owner().SetPosition({5, 0, 0});
  EXPECT_EQ(part->WorldBounds().Centre(), Vec3(5, 0, 0));
  EXPECT_FALSE(IsRed(middle()));
  part->Owner().SetPosition({0, 0, 0});
  part->Owner().SetLayer(7);
  // First every layer but the part's own, then that layer alone.
  camera->SetLayerMask(~(1u << 7));
  EXPECT_FALSE(IsRed(middle()));
  camera->SetLayerMask(1u << 7);
  EXPECT_TRUE(IsRed(middle()));

  const auto shared = part->SharedMaterial();
  // Gives this renderer a material of its own, so the shared one stays red.
  part->PrivateMaterial()->SetMainColor(kBlue);
  EXPECT_TRUE(IsBlue(middle()));
  EXPECT_EQ(shared->MainColor(), kRed);
  EXPECT_TRUE(part->SharedMaterial()->Name().ends_with(" (Instance)"));
  // Back to the shared material, because the steps below change it and expect the renderer to
  // follow.
  part->SetSharedMaterials({shared});
  // An override wins over the material for this renderer alone and leaves the material as it is.
  part->SetOverride("_BaseColor", {0, 0, 1, 1});
  EXPECT_TRUE(IsBlue(middle()));
  shared->SetInt("_Cull", 1);
  EXPECT_TRUE(IsBlue(middle())) << "the far side, in the renderer's own colour";
  shared->SetInt("_Cull", 2);
  part->ClearOverrides();
  EXPECT_TRUE(IsRed(middle()));
  shared->SetMainColor(kBlue);
  EXPECT_TRUE(IsBlue(middle())) << "shared by all who use it";
  shared->SetRenderOrder(3000);
  EXPECT_TRUE(IsBlue(middle()));

  part->Owner().SetLocalScale(Vec3(0.4f));
  EXPECT_TRUE(IsBlue(middle()));
  // The limit hides the box because it was shrunk just before; a limit of 0 shows it again.
  part->SetMinimumScreenSize(0.3f);
  EXPECT_FALSE(IsBlue(middle()));
  part->SetMinimumScreenSize(0);
  SceneObject* copy = Copy(part->Owner());
  // The copy is made first and must not depend on anything that goes with the original.
  world.DestroyNow(&part->Owner());
  EXPECT_TRUE(IsBlue(middle())) << "the copy shows the same";
  world.DestroyNow(copy);
  EXPECT_FALSE(IsBlue(middle()));
}

TEST_F(Studio, PartsAreDrawnWhereTheirCarrierTakesThem) {
  LookFrom({0, 0, -3}, {0, 0, 0});
  camera->SetBackground(CameraBackground::Color);
  const auto middle = [&] { return camera->TakePicture({32, 32}).At(16, 16); };
  SceneObject* holder = world.Create("Holder");
  SceneObject* carrier = world.Create("Carrier", holder);
  carrier->SetIsCarrier(true);
  SceneObject& red = Show(shapes::SharedBox(), Plain(kRed))->Owner();
  SceneObject& blue = Show(shapes::SharedBox(), Plain(kBlue), {5, 0, 0})->Owner();
  for (SceneObject* part : {&red, &blue}) part->SetParent(carrier);
  EXPECT_TRUE(IsRed(middle()));
  // The carrier moves with its parent, which brings the blue box from x = 5 to 0 and the red one
  // from 0 to -5.
  holder->SetPosition({-5, 0, 0});
  EXPECT_TRUE(IsBlue(middle()));
  // The red box keeps its place in the world, x = -5; had it kept its local place, it would be
  // back in the middle. The carrier then takes the blue one to 10, and with the carrier at -5 it
  // is at 0 again.
  red.SetParent(nullptr);
  carrier->SetPosition({5, 0, 0});
  EXPECT_FALSE(IsRed(middle()) || IsBlue(middle())) << "the red one stayed behind";
  carrier->SetPosition({-5, 0, 0});
  EXPECT_TRUE(IsBlue(middle()));
}

TEST_F(Studio, MirroredPartsShowTheirOutside) {
  LookFrom({0.4f, 0.5f, -3}, {0, 0, 0});
  MeshRenderer* part = Show(shapes::SharedBox(), Material::Opaque({0.8f, 0.5f, 0.2f}));
  const Image usual = camera->TakePicture({64, 64});
  // A negative scale turns the triangles' winding round, so without a correction the box would
  // show its inside. The box is symmetric, so both pictures should look the same.
  part->Owner().SetLocalScale({-1, 1, 1});
  const Image mirrored = camera->TakePicture({64, 64});
  for (Int2 place : {Int2(32, 32), Int2(32, 16), Int2(20, 40)}) {
    const Color32 a = usual.At(place.x, place.y), b = mirrored.At(place.x, place.y);
    EXPECT_NEAR(a.r, b.r, 4);
    EXPECT_NEAR(a.g, b.g, 4);
  }
}

// As many exported models have them, some even with normals that cancel out.
TEST_F(Studio, MeshesWithoutNormalsAreLit) {
  LookFrom({0, 0.3f, -1}, {0, 0, 0});
  const MeshData quad = shapes::Quad();
  const auto look = [&](std::array<Vec3, 4> normals) {
    std::vector<Vertex> corners(quad.vertices.begin(), quad.vertices.end());
    // Only the normals change; positions and indices are those of the quad.
    for (int i = 0; i < 4; ++i) corners[i].normal = PackDirection(normals[i]);
    MeshData data = MeshData::Take(corners, {quad.indices.begin(), quad.indices.end()});
    MeshRenderer* part =
        Show(std::make_shared<Mesh>("Part", std::move(data)), Material::Opaque({0.8f, 0.8f, 0.8f}, 1, 0.9f));
    const Color32 seen = camera->TakePicture({33, 33}).At(16, 16);
    // Removed at once, or the next quad would lie in the same place.
    world.DestroyNow(&part->Owner());
    return seen;
  };
  const Vec3 front(0, 0, -1);
  const Color32 expected = look({front, front, front, front});
  // Makes sure that the reference is lit; otherwise black quads would pass the comparison below.
  EXPECT_GT(expected.r, 40);
  for (const auto& normals : {std::array{Vec3(0), Vec3(0), Vec3(0), Vec3(0)}, std::array{kUp, -kUp, kUp, -kUp}})
    EXPECT_NEAR(look(normals).r, expected.r, 4);
}

TEST_F(Studio, LinesAndParticlesFollowInTheSameFrame) {
  LookFrom({0, 0, -3}, {0, 0, 0});
  camera->SetBackground(CameraBackground::Color);
  // Inactive, so that the bounds are asked for before anything was drawn.
  SceneObject* object = world.CreateInactive("Line");
  auto* line = object->Add<LineRenderer>();
  line->SetPoints(std::array{Vec3(-5, 1, 0), Vec3(5, 1, 0)});
  EXPECT_NEAR(line->WorldBounds().Centre().y, 1, 1e-5f) << "never drawn";
  line->SetSharedMaterial(std::make_shared<Material>("Line"));
  line->SetWidths(0.5f, 0.5f);
  line->SetColors(kRed, kRed);
  object->SetActive(true);
  const auto middle = [&] { return camera->TakePicture({32, 32}).At(16, 16); };
  EXPECT_FALSE(IsRed(middle()));
  // At y = 1 the line, 0.5 wide, passed above the middle; now it crosses it, without a world frame
  // in between.
  line->SetPoints(std::array{Vec3(-5, 0, 0), Vec3(5, 0, 0)});
  EXPECT_TRUE(IsRed(middle()));
  line->SetPointCount(0);
  EXPECT_FALSE(IsRed(middle()));

  auto* sparks = world.Create("Sparks")->Add<ParticleSystem>();
  sparks->SetSharedMaterial(std::make_shared<Material>("Particle"));
  sparks->SetSettings({.startSize = 1, .startColor = kRed});
  // One particle, drawn without any time having passed.
  sparks->Emit(1);
  EXPECT_TRUE(IsRed(middle()));
  sparks->Clear();
  EXPECT_FALSE(IsRed(middle()));
}

// The second camera sees none of the parts that the first one's shadows come from.
TEST_F(Studio, CamerasOverOthersLeaveTheirShadowsAlone) {
  // The sun shines straight down, so the small plate shades the middle of the large one.
  sun->Owner().SetAngles({90, 0, 0});
  Show(shapes::SharedBox(), Material::Opaque(), {0, 1.5f, 0})->Owner().SetLocalScale({1, 0.1f, 1});
  Show(shapes::SharedBox(), Material::Opaque())->Owner().SetLocalScale({4, 0.1f, 4});
  LookFrom({0, 0.7f, -2}, {0, 0, 0});
  const auto floor = [&] {
    renderer->DrawFrame({64, 64});
    return renderer->ReadLastFrame().At(32, 32).r;
  };
  const int shaded = floor();
  auto* over = world.Create("Over")->Add<Camera>();
  // Draws after the main camera and clears nothing, so the first picture stays visible below it.
  // No part is on layer 9, so shadows prepared for this camera would be empty.
  over->SetOrder(1);
  over->SetBackground(CameraBackground::Nothing);
  over->SetLayerMask(1u << 9);
  EXPECT_NEAR(floor(), shaded, 2);
  sun->SetShadows(LightShadows::None);
  // Shows that the middle was in shadow before, without which the check above would prove nothing.
  EXPECT_GT(floor(), shaded + 10);
}

TEST_F(Studio, LargeTexturesArriveInSlices) {
  Image image(1024, 1024, {255, 0, 0, 255});
  for (int i = 0; i < 1024; ++i) image.At(515, i) = image.At(516, i) = {0, 0, 255, 255};  // too fine for a coarse copy
  auto material = Plain({});
  auto texture = std::make_shared<Texture>("Large", std::move(image));
  material->SetMainTexture(texture);
  Show(shapes::SharedQuad(), material);
  // So close that a few columns of the texture fill the view and the blue ones, just right of the
  // middle, can be seen. The near distance has to be smaller than this 0.01.
  LookFrom({0, 0, -0.01f}, {0, 0, 0});
  camera->SetDistances(0.001f, 10);
  // The image takes 1024 * 1024 * 4 bytes = 4 MiB, so at 1 MiB a frame it needs several frames.
  // Until then a coarse copy is shown.
  renderer->SetUploadBudget(1 << 20);
  const auto draw = [&] {
    renderer->DrawFrame({65, 65});
    return renderer->ReadLastFrame();
  };
  EXPECT_TRUE(IsRed(draw().At(5, 32)));
  EXPECT_GT(renderer->PendingUploadBytes(), 0u);
  for (int i = 0; i < 4; ++i) draw();
  EXPECT_EQ(renderer->PendingUploadBytes(), 0u);
  const Image whole = draw();
  EXPECT_TRUE(std::any_of(whole.Pixels().begin(), whole.Pixels().end(), IsBlue));

  texture->SetImage(Image(1024, 1024, {0, 0, 255, 255}));
  EXPECT_TRUE(IsRed(draw().At(5, 32))) << "the old picture until all of the new one is there";
  // With the draw above, five frames for the 4 MiB of the new image.
  for (int i = 0; i < 4; ++i) draw();
  EXPECT_TRUE(IsBlue(draw().At(5, 32)));
}

TEST_F(Studio, PicturesWaitForMeshesOnTheirWay) {
  // Far less than the sphere needs, so the first frame is drawn without it. TakePicture has to
  // wait until the mesh is complete.
  renderer->SetUploadBudget(1000);
  Show(std::make_shared<Mesh>("Sphere", shapes::Sphere()), Plain(kRed));
  renderer->DrawFrame({32, 32});
  EXPECT_GT(renderer->PendingUploadBytes(), 0u);
  EXPECT_FALSE(IsRed(renderer->ReadLastFrame().At(16, 16)));
  EXPECT_TRUE(IsRed(camera->TakePicture({32, 32}).At(16, 16)));
}

// The camera's picture hangs on a wall that the main camera looks at.
TEST_F(Studio, CamerasDrawIntoTextures) {
  auto* second = world.Create("Second")->Add<Camera>();
  // The second scene lies 50 m behind the wall's, so the main camera, looking the other way, does
  // not see it. The box is 3 m in front of this camera and above its middle.
  second->Owner().SetPosition({0, 0, -53});
  second->SetTarget(Texture::Target("Picture", {64, 64}));
  second->SetBackground(CameraBackground::Color);
  second->SetBackgroundColor(kBlue);
  Show(shapes::SharedBox(), Plain(kRed), {0, 0.7f, -50});
  auto wall = Plain({});
  wall->SetMainTexture(second->Target());
  Show(shapes::SharedQuad(), wall);
  LookFrom({0, 0, -1}, {0, 0, 0});
  renderer->DrawFrame({100, 100});
  const Image seen = renderer->ReadLastFrame();
  EXPECT_TRUE(IsRed(seen.At(50, 25))) << "above in the picture, above on the wall";
  EXPECT_TRUE(IsBlue(seen.At(50, 75)));

  second->SetEnabled(false);
  // The new colour must not appear before the camera draws again, which for a disabled camera
  // takes a call of Render.
  second->SetBackgroundColor(kRed);
  renderer->DrawFrame({100, 100});
  EXPECT_TRUE(IsBlue(renderer->ReadLastFrame().At(50, 75))) << "switched off, it keeps its picture";
  EXPECT_TRUE(second->Render());
  // A corner that the box does not reach, so it shows the background.
  EXPECT_EQ(renderer->Read(*second->Target()).At(5, 60), (Color32{255, 0, 0, 255}));
  renderer->DrawFrame({100, 100});
  EXPECT_TRUE(IsRed(renderer->ReadLastFrame().At(50, 75)));
  // A camera that draws into a texture does not become the main one.
  EXPECT_EQ(Camera::Main(), camera);
}

TEST_F(Studio, ClearBackgroundsStaySeeThrough) {
  camera->SetBackground(CameraBackground::Color);
  camera->SetBackgroundColor({0, 0, 0, 0});
  LookFrom({0, 0, -3}, {0, 0, 0});
  Show(shapes::SharedBox(), Material::Opaque());
  const Image picture = camera->TakePicture({32, 32});
  // The corner keeps the background's alpha of 0, while the box writes 255.
  EXPECT_EQ(picture.At(1, 1), (Color32{0, 0, 0, 0}));
  EXPECT_EQ(picture.At(16, 16).a, 255);
}

TEST_F(Studio, EachEyeSeesFromItsPlace) {
  LookFrom({0, 0, 0}, kForward);
  camera->SetBackground(CameraBackground::Color);
  Show(shapes::SharedBox(), Plain(kRed), {0, 0, 1});
  const PictureTarget targets[] = {{.size = {64, 64}}, {.size = {64, 64}}};
  // Gives the first red column in the first eye's picture, or 63 if there is none. The second eye
  // stands 0.3 further right, so mixed up eyes would give another column.
  const auto leftEdge = [&](float offset) {
    const EyeView eyes[] = {{.pose = {{offset, 0, 0}}}, {.pose = {{offset + 0.3f, 0, 0}}}};
    renderer->DrawFrame(eyes, targets);
    const Image seen = renderer->ReadLastFrame();
    int x = 0;
    while (x < 63 && !IsRed(seen.At(x, 32))) ++x;
    return x;
  };
  EXPECT_NEAR(leftEdge(0), 0, 1);        // the box's near side at 0.5 m fills the width
  // At 0.5 m the picture shows 1 m. From x = -0.25 the box's left side, at -0.5, is 0.25 m to the
  // left, which is 16 of 64 columns, so it appears at 32 - 16 = 16.
  EXPECT_NEAR(leftEdge(-0.25f), 16, 1);  // half a metre is half the picture there
}

TEST_F(Studio, OrthographicViewsKeepSizes) {
  camera->SetOrthographic(true);
  // 2 m fill 64 pixels, so the box, 1 m wide, covers the columns 16 to 48 at any distance.
  camera->SetHalfHeight(1);
  camera->SetBackground(CameraBackground::Color);
  for (float distance : {2.0f, 50.0f}) {
    LookFrom({0, 0, -distance}, {0, 0, 0});
    MeshRenderer* part = Show(shapes::SharedBox(), Plain(kRed));
    const Image picture = camera->TakePicture({64, 64});
    EXPECT_TRUE(IsRed(picture.At(18, 32)) && IsRed(picture.At(45, 32)));
    EXPECT_FALSE(IsRed(picture.At(13, 32)) || IsRed(picture.At(50, 32)));
    world.DestroyNow(&part->Owner());
  }
  // The view reaches from -1 to 1, so 0.5 becomes (0.5 + 1) / 2 = 0.75 and -0.5 becomes 0.25; y
  // counts from below.
  const Vec3 place = camera->WorldToView({0.5f, -0.5f, 0}, 1);
  EXPECT_NEAR(place.x, 0.75f, 1e-5f);
  EXPECT_NEAR(place.y, 0.25f, 1e-5f);
  // The camera is still 50 m away, so the ray reaches the point's plane at 50.
  EXPECT_NEAR(camera->ViewToRay({place.x, place.y}, 1).At(50).y, -0.5f, 1e-4f);
}

TEST_F(Studio, DamagedPicturesAreSeen) {
  const std::filesystem::path file = BINARY_FOLDER "/damaged.png";
  // Begins as a PNG does, so the file is recognised and fails only after that.
  std::ofstream(file, std::ios::binary) << "\x89PNG\r\n\x1a\nnothing more";
  std::string said;
  const uint64_t listener = Log::AddListener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) said = text;
  });
  const auto texture = Texture::Load(file);
  // The listener refers to a local variable, so it has to go before that does.
  Log::RemoveListener(listener);
  EXPECT_NE(said.find("damaged.png"), std::string::npos);
  auto material = Plain({});
  material->SetMainTexture(texture);
  Show(shapes::SharedQuad(), material);
  LookFrom({0, 0, -0.8f}, {0, 0, 0});
  const Image picture = camera->TakePicture({64, 64});
  // Two places near each other must differ: a damaged picture shows a pattern, not one even
  // colour.
  EXPECT_NE(picture.At(30, 30), picture.At(38, 30));
}

TEST_F(Studio, PanoramasLookAllRound) {
  camera->SetBackground(CameraBackground::Color);
  LookFrom({0, 0, 0}, kForward);
  Show(shapes::SharedBox(), Plain(kRed), {0, 0, 3});
  Show(shapes::SharedBox(), Plain(kBlue), {3, 0, 0});
  // 128 columns for 360 degrees: ahead is column 64, and 90 degrees to the right is 32 columns
  // further, at 96.
  const Image picture = camera->TakePanorama({128, 64});
  EXPECT_TRUE(IsRed(picture.At(64, 32)));
  EXPECT_TRUE(IsBlue(picture.At(96, 32)));
  EXPECT_FALSE(IsRed(picture.At(32, 32)) || IsBlue(picture.At(32, 32)));
}

TEST_F(Studio, CapturedPanoramasShowEachDirectionInItsPlace) {
  camera->SetBackground(CameraBackground::Color);
  // The camera is turned on purpose. The capture below is given no rotation, so its directions
  // must not depend on the camera's own.
  LookFrom({0, 0, 0}, {1, 1, 1});
  std::vector<Vec2> directions;  // longitude and latitude, off the middle of every side of the cube
  for (const float longitude : {-160, -70, 20, 110})
    for (const float latitude : {-65, 15, 60}) directions.emplace_back(longitude, latitude);
  for (const Vec2 angles : directions) {
    // Latitude is negated because a positive turn around the right axis looks down.
    const Quat turn = glm::angleAxis(glm::radians(angles.x), kUp) * glm::angleAxis(glm::radians(-angles.y), kRight);
    Show(shapes::SharedBox(), Plain(kRed), turn * kForward * (6 + angles.x / 200));
  }
  // Up by atan(3 / 1), about 72 degrees, which is row 90 - 72 = 18.
  Show(shapes::SharedBox(), Plain(kBlue), {0, 3, 1});

  Image picture;
  // Camera and picture are parameters, which live in the coroutine's own frame while it waits.
  const auto capture = [](Camera* camera, Image* picture) -> Routine {
    *picture = co_await camera->CapturePanorama({360, 180}, kNoRotation);
  };
  // The capture only proceeds while frames run; the handle turns false when the routine has ended.
  for (const RoutineHandle routine = StartRoutine(capture(camera, &picture)); routine;) world.RunFrame(0.01);
  ASSERT_EQ(picture.Width(), 360);
  EXPECT_TRUE(IsBlue(picture.At(180, 18)));
  for (const Vec2 angles : directions) {
    // One pixel for each degree: longitude 110 and latitude 15 are column 290, row 75.
    const Int2 place(180 + angles.x, 90 - angles.y);
    // The blue box hides the red one in this direction: the line of sight enters it at about
    // (0.49, 2.5, 1.36), long before the red one some 6 m away.
    if (angles != Vec2(20, 60)) EXPECT_TRUE(IsRed(picture.At(place.x, place.y))) << angles.x << " " << angles.y;
    // 45 degrees on, halfway to the next longitude, nothing red may appear.
    EXPECT_FALSE(IsRed(picture.At(place.x + 45, place.y))) << angles.x << " " << angles.y;
  }
}

TEST(Image, KeepsPixelsThroughFiles) {
  Image image(5, 3);
  // Alpha differs from pixel to pixel too, so a file that dropped it would be noticed.
  for (int i = 0; i < 15; ++i)
    image.Pixels()[i] = {static_cast<uint8_t>(i * 17), 200, 30, static_cast<uint8_t>(255 - i)};
  const std::vector<uint8_t> png = image.EncodePng();
  const Image read = Image::Decode(png);
  ASSERT_EQ(read.Width(), 5);
  EXPECT_TRUE(std::equal(read.Pixels().begin(), read.Pixels().end(), image.Pixels().begin()));
  EXPECT_EQ(Image::Decode(image.EncodeJpeg()).Height(), 3);
  std::string fault;
  // Signature and header take 33 bytes, so the cut comes after the size is known but before the
  // pixels are complete.
  EXPECT_TRUE(Image::Decode(std::span(png).first(40), &fault).IsEmpty());
  EXPECT_FALSE(fault.empty());
}

}  // namespace engine
