/*
 * Paints an image in one of four ways: a box when it has no sprite, a glyph for an icon, nine
 * pieces for a sprite with borders, or else a single picture. Draw chooses the way and works out
 * the rectangles, with FitInto for the aspect and Filled for the part to show. Setters mark the
 * graphic as changed when there is something new to draw. UiTexture stretches a whole texture over
 * its rectangle.
 */
#include "engine/ui/UiImage.h"

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/UiPainter.h"

namespace engine {

COMPONENT(UiImage, BASE(UiGraphic), FIELD(sprite_), FIELD(keepsAspect_), FIELD(corners_), FIELD(radius_),
          FIELD(border_), FIELD(borderTone_), FIELD(softness_), FIELD(fill_), FIELD(fillAmount_), METHOD(SetFillAmount))
COMPONENT(UiTexture, BASE(UiGraphic), FIELD(texture_))

namespace {
// The largest rectangle of the size's proportions in the middle of the room. A size of 50 x 50 in
// a room of 200 x 100 could grow 4 or 2 times; the smaller factor counts and gives 100 x 100. The
// lower bound keeps a size of zero from dividing by zero.
Rect FitInto(const Rect& room, Vec2 size) {
  const Vec2 each = room.Size() / glm::max(size, Vec2(1e-6f));
  const Vec2 half = size * std::min(each.x, each.y) * 0.5f;
  return {room.Centre() - half, room.Centre() + half};
}
}  // namespace

void UiImage::SetSprite(std::shared_ptr<engine::Sprite> sprite) {
  if (sprite == sprite_) return;
  sprite_ = std::move(sprite);
  MarkChanged();
  // SizeAlong takes its size from the sprite, so the layout may change with it.
  Layout::Mark(Owner());
}
float UiImage::RadiusIn(const Rect& rect) const {
  switch (corners_) {
    case Corners::Own:
      return radius_;
    case Corners::Control:
      return Theme::Get().controlRadius;
    case Corners::Panel:
      return Theme::Get().radius;
    case Corners::Round:
      // Half the shorter side: a box of 200 x 40 gets 20, which makes its ends half circles.
      return std::min(rect.Width(), rect.Height()) * 0.5f;
  }
  return radius_;
}
void UiImage::SetRadius(float units) {
  corners_ = Corners::Own;
  radius_ = units;
  MarkChanged();
}
void UiImage::SetFillAmount(float amount) {
  // Clamped before the comparison, so 1.5 on a full image changes nothing.
  amount = glm::clamp(amount, 0.0f, 1.0f);
  if (std::exchange(fillAmount_, amount) != amount) MarkChanged();
}

LayoutSize UiImage::SizeAlong(Axis axis) const {
  if (!sprite_ || sprite_->IsIcon()) return {-1, -1, -1};
  return {-1, sprite_->Size()[static_cast<int>(axis)], -1};
}

Rect UiImage::Filled(const Rect& whole) const {
  Rect part = whole;
  switch (fill_) {
    case ImageFill::FromLeft:
      part.max.x = glm::mix(whole.min.x, whole.max.x, fillAmount_);
      break;
    case ImageFill::FromRight:
      // Mixes from the right edge: with x from 0 to 200 and an amount of 0.25, the part runs from
      // 150 to 200.
      part.min.x = glm::mix(whole.max.x, whole.min.x, fillAmount_);
      break;
    case ImageFill::FromBottom:
      part.max.y = glm::mix(whole.min.y, whole.max.y, fillAmount_);
      break;
    case ImageFill::FromTop:
      part.min.y = glm::mix(whole.max.y, whole.min.y, fillAmount_);
      break;
    case ImageFill::Whole:
    // A ring keeps its whole rectangle; the painter's wedge cuts it in Draw.
    case ImageFill::Clockwise:
      break;
  }
  return part;
}

void UiImage::Draw(UiPainter& painter, const Rect& rect) {
  if (fill_ != ImageFill::Whole && fillAmount_ <= 0) return;  // not even its soft edge
  const engine::Color color = Color();
  // The wedge stays set in the painter, so it is put back to 1 at the end; what is painted next
  // would be cut otherwise.
  painter.SetWedge(fill_ == ImageFill::Clockwise ? fillAmount_ : 1);
  if (!sprite_) {
    painter.Box(Filled(rect), {.fill = color,
                               .radius = RadiusIn(rect),
                               .border = border_,
                               .borderColor = Theme::Get().Color(borderTone_),
                               .softness = softness_});
  } else if (sprite_->IsIcon()) {
    const Rect place = FitInto(rect, Vec2(1));
    const GlyphPicture& glyph = GlyphAtlas::Get().Find(sprite_->Glyph().font, sprite_->Glyph().glyph);
    if (!glyph.isReady) GlyphAtlas::Get().Await(*this);
    // Icons fill their em square from 1/8 below the baseline upwards.
    const Vec2 origin = place.min + Vec2(0, place.Height() * 0.125f);
    // The glyph's box is in parts of the em square. In a place 64 high the baseline lies 8 above
    // the bottom, and a box from -0.125 to 0.875 fills the height exactly.
    painter.Glyph({origin + glyph.box.min * place.Height(), origin + glyph.box.max * place.Height()}, glyph.uv, color,
                  glyph.texture);
  } else if (sprite_->Borders() != Vec4(0)) {
    // Nine pieces: corners keep their size, smaller only when they would not fit.
    const Vec4 borders = sprite_->Borders();
    const Vec2 pixels = sprite_->Size();
    const Rect& part = sprite_->Part();
    const Vec2 room = rect.Size() / glm::max(Vec2(borders.x + borders.z, borders.y + borders.w), Vec2(1e-6f));
    // Borders of 20 + 20 in a rectangle 30 wide give 0.75: both corners shrink to 15 and the
    // middle has no width left.
    const float scale = std::min({1.0f, room.x, room.y});
    const Vec2 at[] = {rect.min, rect.min + Vec2(borders.x, borders.y) * scale,
                       rect.max - Vec2(borders.z, borders.w) * scale, rect.max};
    // Borders are in pixels of the sprite and aren't scaled here, so a shrunken corner still shows
    // its whole picture. 16 of 64 pixels, in a part 0.5 wide, are 0.125.
    const Vec2 uv[] = {part.min, part.min + Vec2(borders.x, borders.y) / pixels * part.Size(),
                       part.max - Vec2(borders.z, borders.w) / pixels * part.Size(), part.max};
    for (int y = 0; y < 3; ++y)
      for (int x = 0; x < 3; ++x)
        painter.Picture({{at[x].x, at[y].y}, {at[x + 1].x, at[y + 1].y}},
                        {{uv[x].x, uv[y].y}, {uv[x + 1].x, uv[y + 1].y}}, color, sprite_->Texture());
  } else {
    const Rect whole = keepsAspect_ ? FitInto(rect, sprite_->Size()) : rect;
    // Rectangle and texture part are cut by the same share, so the picture is cropped and not
    // squeezed.
    painter.Picture(Filled(whole), Filled(sprite_->Part()), color, sprite_->Texture());
  }
  painter.SetWedge(1);
}

void UiTexture::SetTexture(std::shared_ptr<engine::Texture> texture) {
  if (texture == texture_) return;
  texture_ = std::move(texture);
  MarkChanged();
}
void UiTexture::Draw(UiPainter& painter, const Rect& rect) {
  painter.Picture(rect, {{0, 0}, {1, 1}}, Color(), texture_);
}

}  // namespace engine
