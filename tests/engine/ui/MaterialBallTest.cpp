/*
 * Draws a material ball without a screen and checks the colours of its picture, which have to
 * follow the material's texture and emission.
 */
#include "Desk.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiMaterialBall.h"
#include "engine/ui/UiPainter.h"

namespace engine {
namespace {

using MaterialBallTest = Desk;

TEST_F(MaterialBallTest, ShowsTheMaterialsMapAndEmission) {
  auto* ball = Make("Ball", top, {0, 0}, {100, 100}).Add<UiMaterialBall>();
  const auto material = std::make_shared<Material>(*Shader::Find("Lit"));
  // Draws the ball anew and reads one pixel of the middle row, with x as a fraction of the width.
  // The pixel is returned as a copy, since the picture is reached through the local painter.
  const auto shownAt = [&](float x) {
    ball->SetMaterial(material);
    UiPainter painter;
    ball->Draw(painter, {{0, 0}, {100, 100}});
    const Image& picture = painter.Runs().front().texture->Picture();
    return picture.At(static_cast<int>(x * static_cast<float>(picture.Width())), picture.Height() / 2);
  };
  material->SetMainTexture(std::make_shared<Texture>("Red and green", Image(2, 1, {{255, 0, 0}, {0, 255, 0}})));
  // Compares channels with each other instead of exact colours, because light and shade also
  // change them.
  const Color32 left = shownAt(0.3f), right = shownAt(0.7f);
  EXPECT_GT(left.r, left.g + 60);
  EXPECT_GT(right.g, right.r + 60);

  material->SetColor("_EmissionColor", {0, 0, 1, 1});
  EXPECT_GT(shownAt(0.3f).b, left.b + 150);
}

}  // namespace
}  // namespace engine
