/*
 * Draws whole scenes, each showing several kinds of material, renderer or canvas together, and
 * compares them with stored pictures through ExpectPicture. Scenes are built from fixed numbers,
 * and where something moves, time advances in fixed steps, so that a run can be repeated. Shader
 * globals and the active surroundings are shared beyond a single test, so the tests that change
 * them also switch them back where a later picture would suffer.
 */
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Surroundings.h"
#include "engine/render/Texture.h"
#include "engine/render/TrailRenderer.h"
#include "engine/render/UiDrawList.h"
#include "ExpectPicture.h"
#include "Studio.h"

namespace engine {

constexpr Int2 kSize{400, 240};

TEST_F(Studio, PaintAndMetal) {
  Show(std::make_shared<Mesh>("Floor", shapes::Floor({12, 12})), Material::Opaque({0.75f, 0.75f, 0.75f}, 0, 0.4f),
       {0, -0.5f, 0});
  const Color paints[] = {{0.85f, 0.12f, 0.1f}, {0.95f, 0.65f, 0.05f}, {0.1f, 0.35f, 0.7f}, {0.9f, 0.9f, 0.9f}};
  const Color metals[] = {{0.77f, 0.78f, 0.78f}, {0.91f, 0.78f, 0.42f}, {0.95f, 0.64f, 0.54f}, {0.5f, 0.5f, 0.52f}};
  // Smoothness rises from left to right, from 0.2 to 0.86 for the paints in front and from 0.5 to
  // 0.95 for the metals behind them. Both rows use the same x, from -1.8 to 1.8.
  for (int i = 0; i < 4; ++i) {
    Show(shapes::SharedSphere(), Material::Opaque(paints[i], 0, 0.2f + 0.22f * i), {i * 1.2f - 1.8f, 0, 0});
    Show(shapes::SharedSphere(), Material::Opaque(metals[i], 1, 0.5f + 0.15f * i), {i * 1.2f - 1.8f, 0, 1.3f});
  }
  const auto steel = Material::Opaque({0.77f, 0.78f, 0.78f}, 1, 0.72f);
  Show(std::make_shared<Mesh>("Cylinder", shapes::Cylinder(0.3f, 1.0f, 48)), steel, {-2.7f, 0, -0.7f});
  Show(std::make_shared<Mesh>("Torus", shapes::Torus(0.35f, 0.12f)), Material::Opaque({0.91f, 0.78f, 0.42f}, 1, 0.8f),
       {0, -0.35f, -1.3f});
  Show(shapes::SharedBox(), Material::SeeThrough({0.3f, 0.6f, 0.8f, 0.3f}), {2.3f, 0, -0.6f});
  LookFrom({0.5f, 1.7f, -4.6f}, {0, 0, 0.2f});
  ExpectPicture(camera->TakePicture(kSize), "paint-and-metal");
}

// Left to right: all, visible, hidden, with silhouette, silhouette only; a wall hides the lower halves.
TEST_F(Studio, Outlines) {
  const struct {
    int mask, fill;
    float width;
  } modes[] = {{8, 8, 6}, {8, 4, 6}, {8, 5, 6}, {4, 8, 6}, {4, 5, 0}};
  const Color orange{1, 0.5f, 0};
  for (int i = 0; i < 5; ++i) {
    MeshRenderer* part = Show(shapes::SharedSphere(), Material::Opaque({0.6f, 0.62f, 0.65f}), {i * 1.25f - 2.5f, 0, 0});
    // Made anew for each sphere, because the depth tests and widths differ and a shared material
    // would show the last values on all five.
    auto mask = std::make_shared<Material>("Outline Mask"), fill = std::make_shared<Material>("Outline Fill");
    mask->SetInt("_ZTest", modes[i].mask);
    fill->SetInt("_ZTest", modes[i].fill);
    fill->SetFloat("_OutlineWidth", modes[i].width);
    fill->SetColor("_OutlineColor", orange);
    // The sphere's own material stays first, followed by the mask and then the fill.
    part->SetSharedMaterials({part->SharedMaterial(), mask, fill});
  }
  MeshRenderer* wall = Show(shapes::SharedBox(), Material::Opaque({0.35f, 0.4f, 0.45f}), {0, -0.5f, -0.9f});
  // The wall is 1 high around y = -0.5, so its top edge lies at y = 0, level with the camera and
  // the spheres' centres. From -3.5 to 3.5 it is wider than the row of spheres, which ends at 3.
  wall->Owner().SetLocalScale({7, 1, 0.1f});
  LookFrom({0, 0, -5.5f}, {0, 0, 0});
  ExpectPicture(camera->TakePicture(kSize), "outlines");
}

TEST_F(Studio, SectionsCutMarkedMaterialsOnly) {
  auto cut = Material::Opaque({0.8f, 0.3f, 0.1f});
  // The box below is not marked, so it has to stay whole in all three pictures.
  cut->SetInt("_PerformSectioning", 1);
  // Without culling, the inside of a cut sphere can be seen.
  cut->SetInt("_Cull", 0);
  for (int i = 0; i < 3; ++i) Show(shapes::SharedSphere(), cut, {i * 1.3f - 1.3f, 0, 0});
  Show(shapes::SharedBox(), Material::Opaque({0.5f, 0.6f, 0.7f}), {0, -1.1f, 0});
  // A keyword holds for all shaders, so it is switched off before the next kind of cut. That
  // happens after a failed comparison too: a fatal failure in ExpectPicture returns from that
  // function only.
  const auto picture = [&](const char* keyword, const char* name) {
    ShaderGlobals::EnableKeyword(keyword);
    ExpectPicture(camera->TakePicture({300, 200}), name);
    ShaderGlobals::DisableKeyword(keyword);
  };
  // These vectors keep their values after the first picture; the later ones only add what is set
  // before them.
  ShaderGlobals::SetVector("_SectionCentre", {0, 0, 0.3f, 0});
  ShaderGlobals::SetVector("_SectionDirX", {1, 0, 0, 0});
  ShaderGlobals::SetVector("_SectionDirY", {0, 1, 0, 0});
  ShaderGlobals::SetVector("_SectionDirZ", {0, 0, 1, 0});
  ShaderGlobals::SetVector("_SectionScale", {3, 0.7f, 0.6f, 0});
  picture("CLIP_BOX", "section-box");
  ShaderGlobals::SetVector("_SectionPoint", {0, 0, -0.1f, 0});
  ShaderGlobals::SetVector("_SectionPlane", Vec4(-glm::normalize(Vec3(0.3f, 0, 1)), 0));
  picture("CLIP_PLANE", "section-plane");
  ShaderGlobals::SetFloat("_Radius", 1.2f);
  picture("CLIP_SPHERE", "section-sphere");
}

TEST_F(Studio, LinesPointsAndGrid) {
  auto grid = std::make_shared<Material>("Grid");
  grid->SetMainColor({0.35f, 0.4f, 0.45f});
  grid->SetColor("_BackColor", {0.86f, 0.87f, 0.88f});
  grid->SetFloat("_GridSize", 0.5f);
  Show(std::make_shared<Mesh>("Floor", shapes::Floor({40, 40})), grid, {0, -0.8f, 0});

  auto* line = world.Create("Line")->Add<LineRenderer>();
  line->SetSharedMaterial(std::make_shared<Material>("Line"));
  std::vector<Vec3> wave;
  // 61 points from x = -1.5 to 1.5, swinging 0.3 up and down around y = 0.6.
  for (int i = 0; i <= 60; ++i) wave.push_back({i * 0.05f - 1.5f, std::sin(i * 0.3f) * 0.3f + 0.6f, 0});
  line->SetPoints(wave);
  line->SetWidths(0.01f, 0.15f);
  line->SetColors({0.1f, 0.3f, 0.9f}, {0.9f, 0.1f, 0.2f, 0.4f});

  std::vector<Vertex> points;
  std::vector<uint32_t> indices;
  for (uint32_t i = 0; i < 600; ++i) {
    // Spreads the points over a sphere of radius 0.4: each is one step higher and 2.4 radians
    // further round, close to the golden angle, so they form no columns. Point 0 is the lower pole
    // with out = 0, and point 300 lies on the equator with out = 0.4. The height stays from -1 to
    // just below 1, so the root never gets a negative number.
    const float angle = i * 2.4f, height = i / 300.0f - 1;
    const float out = std::sqrt(1 - height * height) * 0.4f;
    points.push_back({Vec3(std::cos(angle) * out - 0.9f, height * 0.4f - 0.3f, std::sin(angle) * out),
                      {},
                      {},
                      {},
                      {static_cast<uint8_t>(i * 255 / 600), 120, 200, 255}});
    indices.push_back(i);
  }
  auto cloud = std::make_shared<Material>("Point Cloud");
  cloud->SetFloat("_Size", 0.03f);
  // The part has to name its topology, as indices without a part are taken as triangles.
  Show(std::make_shared<Mesh>("Cloud", MeshData::Take(points, indices, {{0, 600, Topology::Points}})), cloud);

  const Vec3 path[] = {{0.2f, -0.6f, 0}, {0.2f, 0, 0}, {0.9f, 0, 0}, {0.9f, -0.5f, 0.5f}, {1.6f, -0.5f, 0.5f}};
  Show(std::make_shared<Mesh>("Pipe", shapes::Tube(path, 0.07f, 20)), Material::Opaque({0.77f, 0.78f, 0.78f}, 1, 0.7f));
  world.RunFrame(0.02);
  LookFrom({0, 0.7f, -3}, {0, 0, 0});
  ExpectPicture(camera->TakePicture(kSize), "lines-points-grid");
}

// A mark on the steps below it, a trail, sparks, a pulsing ghost and an arrow bent by a blend shape.
TEST_F(Studio, MarksAndMotion) {
  // Each step is 0.4 wide and 0.4 further right, so they touch without a gap, and each is 0.1
  // higher than the last.
  for (int step = 0; step < 4; ++step)
    Show(shapes::SharedBox(), Material::Opaque({0.75f, 0.76f, 0.78f}), {-1.6f + step * 0.4f, -0.8f + step * 0.1f, 0})
        ->Owner()
        .SetLocalScale({0.4f, 0.4f, 1});
  Image ring(64, 64);
  for (int y = 0; y < 64; ++y)
    for (int x = 0; x < 64; ++x) {
      // 31.5 is the middle of the pixels 0 to 63. The ring lies between 19.2 and 30.4 pixels from
      // it: pixel (57, 31) is about 25.5 away, which gives 0.8 and is painted.
      const float out = glm::length(Vec2(x, y) - 31.5f) / 32;
      if (out > 0.6f && out < 0.95f) ring.At(x, y) = {255, 110, 0, 255};
    }
  auto mark = std::make_shared<Material>("Projection");
  mark->SetMainTexture(std::make_shared<Texture>("Ring", ring));
  // The box reaches from y = -1 to 0 and so encloses the tops of the steps, which lie between -0.6
  // and -0.3.
  Show(shapes::SharedBox(), mark, {-1, -0.5f, 0})->Owner().SetLocalScale({0.9f, 1, 0.9f});

  auto ghost = std::make_shared<Material>("Ghost");
  ghost->SetMainColor({0.1f, 0.8f, 0.9f, 0.3f});
  Show(shapes::SharedSphere(), ghost, {0.3f, -0.5f, 0});

  // A straight rod, but with points between its ends, since only vertices along its length can
  // turn it into a curve.
  const std::vector<Vec3> path = {{0, 0, 0}, {0, 0.2f, 0}, {0, 0.4f, 0}, {0, 0.6f, 0}, {0, 0.8f, 0}};
  auto rod = std::make_shared<Mesh>("Rod", shapes::Tube(path, 0.06f));
  auto skin = std::make_shared<Skin>();
  skin->shapes.push_back({"Bend", {}});
  // One move for each vertex, in the mesh's order. The shift grows with the square of the height,
  // 0.16 at y = 0.4 and 0.64 at y = 0.8, so the rod curves instead of leaning.
  for (const Vertex& vertex : rod->Vertices())
    skin->shapes[0].moves.push_back({vertex.position.y * vertex.position.y, 0, 0});
  auto* bent = world.Create("Rod")->Add<SkinnedMeshRenderer>();
  bent->Owner().SetPosition({1.1f, -0.9f, 0});
  bent->SetMesh(rod, skin);
  bent->SetSharedMaterial(Material::Opaque({0.9f, 0.2f, 0.1f}));
  bent->SetShapeWeight(bent->FindShape("Bend"), 80);

  SceneObject* runner = world.Create("Runner");
  auto* trail = runner->Add<TrailRenderer>();
  trail->SetSharedMaterial(std::make_shared<Material>("Line"));
  trail->SetWidths(0.08f, 0);
  trail->SetColors({0, 0.4f, 1}, {0, 0.9f, 1, 0});
  SceneObject* fountain = world.Create("Fountain");
  fountain->SetPosition({1.9f, -0.8f, 0});
  // Sparks fly forwards, so forwards has to be up.
  fountain->SetForward(kUp);
  auto* sparks = fountain->Add<ParticleSystem>();
  sparks->SetSharedMaterial(std::make_shared<Material>("Particle"));
  sparks->SetSettings(
      {.rate = 100, .speed = 1.2f, .startSize = 0.06f, .startColor = {1, 0.5f, 0}, .endColor = {1, 0, 0, 0}});
  // Trail and sparks need time to build up: 31 frames of 0.03 s, while the runner goes from x =
  // -1.5 to 1.5. It is moved before each frame, so that the frame sees its new place.
  for (int i = 0; i <= 30; ++i) {
    runner->SetPosition({i * 0.1f - 1.5f, 0.6f + 0.2f * std::sin(i * 0.4f), 0});
    world.RunFrame(0.03);
  }
  LookFrom({0, 0.6f, -3}, {0, -0.1f, 0});
  ExpectPicture(camera->TakePicture(kSize), "marks-and-motion");
}

TEST_F(Studio, PanoramaTurnsAndIsMirrored) {
  // Four upright bands of 64 columns, red, green, blue and yellow, above a brown ground. The
  // middle, column 128, is the border of green and blue.
  Image picture(256, 128);
  for (int y = 0; y < 128; ++y)
    for (int x = 0; x < 256; ++x)
      picture.At(x, y) = y > 64    ? Color32{90, 80, 70, 255}
                         : x < 64  ? Color32{200, 40, 40, 255}
                         : x < 128 ? Color32{40, 160, 60, 255}
                         : x < 192 ? Color32{40, 80, 200, 255}
                                   : Color32{230, 200, 60, 255};
  auto sky = std::make_shared<Material>("Skybox/Panoramic");
  sky->SetTexture("_Tex", std::make_shared<Texture>("Sky", picture));
  Surroundings::Active().sky = sky;
  Show(shapes::SharedSphere(), Material::Opaque({0.95f, 0.95f, 0.95f}, 1, 1));
  LookFrom({0, 0, -2}, {0, 0, 0});
  const Image ahead = camera->TakePicture({200, 120});
  ExpectPicture(ahead, "panorama");
  EXPECT_GT(ahead.At(20, 20).g, ahead.At(20, 20).b) << "left of the picture's middle lies to the left";
  EXPECT_GT(ahead.At(180, 20).b, ahead.At(180, 20).g);
  sky->SetFloat("_Rotation", 90);
  const Image turned = camera->TakePicture({200, 120});
  // A quarter turn shifts the sky by one band: the border of red and green is now ahead, and green
  // is on the right, where blue was.
  EXPECT_GT(turned.At(180, 20).g, turned.At(180, 20).b);
  // The surroundings are global, so the sky would otherwise show up in later tests.
  Surroundings::Active() = {};
}

TEST_F(Studio, Canvases) {
  UiDrawList flat, bent;
  // A box passes the index of its style, and halfSize repeats the half size given to that box. A
  // radius of 50 with a half height of 50 makes the ends of the rows fully round.
  const UiStyle styles[] = {
      {},
      {.shape = UiShape::Box, .edgeColor = {255, 255, 255, 255}, .edge = 8, .halfSize = {400, 250}, .radius = 60},
      {.shape = UiShape::Box, .edgeColor = {20, 30, 40, 255}, .edge = 4, .halfSize = {300, 50}, .radius = 50}};
  std::vector<UiVertex> vertices;
  std::vector<uint32_t> indices;
  // Builds a strip of upright columns, since a single quad could not follow a bent canvas. Every
  // step adds a lower and an upper vertex, and from the second step on two triangles join them to
  // the pair before. 16 columns thus take 16 * 6 = 96 indices, the number that the commands below
  // count on.
  const auto box = [&](Vec2 centre, Vec2 half, Color32 color, uint32_t style, int columns) {
    for (int i = 0; i <= columns; ++i) {
      for (float y : {-1.0f, 1.0f}) {
        const Vec2 at(half.x * (2.0f * i / columns - 1), half.y * y);
        vertices.push_back({Vec3(centre + at, 0), at, color, style});
      }
      const auto last = static_cast<uint32_t>(vertices.size());
      if (i > 0) indices.insert(indices.end(), {last - 4, last - 3, last - 2, last - 2, last - 3, last - 1});
    }
  };
  box({0, 0}, {400, 250}, {40, 60, 90, 230}, 1, 16);
  // The rows are centred at 150, 20, -110 and -240. The last one reaches from -290 to -190, so the
  // clip rectangle, ending at -200, leaves only its top 10 units.
  for (int row = 0; row < 4; ++row) box({0, 150 - row * 130}, {300, 50}, {90, 180, 220, 255}, 2, 16);
  // 1000 canvas units become one metre, so the panel is 0.8 by 0.5 m.
  const Mat4 scale = glm::scale(Mat4(1), Vec3(0.001f));
  for (UiDrawList* list : {&flat, &bent}) {
    list->SetShapes(vertices, indices, styles);
    // The first command draws the panel unclipped and the second the four rows, clipped. The
    // ranges rely on the order of the box calls above.
    list->SetCommands(
        {{.indexCount = 96},
         {.firstIndex = 96, .indexCount = 96 * 4, .clipMin = {-350, -200}, .clipMax = {350, 200}, .clipRadius = 30}});
  }
  flat.SetWorld(glm::translate(Mat4(1), Vec3(-0.5f, 0, 0)) * scale);
  bent.SetWorld(glm::translate(Mat4(1), Vec3(0.5f, 0, 0)) * scale);
  bent.SetBendRadius(350);
  Show(shapes::SharedSphere(), Material::Opaque({0.8f, 0.3f, 0.1f}), {-0.6f, -0.55f, 0})
      ->Owner()
      .SetLocalScale(Vec3(0.5f));
  LookFrom({0, 0, -1.2f}, {0, 0, 0});
  ExpectPicture(camera->TakePicture(kSize), "canvases");
}

}  // namespace engine
