/*
 * Turns boxes, pictures, gradients and glyphs into shared lists of vertices, indices and styles,
 * cut into runs that need at most one texture each. The shape calls end in Quad, which hands
 * partial shapes to Wedge and wide ones to Columns, writes the others in canvas coordinates and
 * reports them to Extend. Place, tint, column width, wedge and area are state that holds for the
 * shapes that follow, so they have to be set first. A patch is drawn onto the tail of the same
 * lists, copied over an earlier range if it fits, and then cut off.
 */
#include "engine/ui/UiPainter.h"

#include "engine/render/Texture.h"

namespace engine {
namespace {

// Boxes reach this far over their edge, so that its smoothing has room.
constexpr float kEdgeRoom = 2;
// Scrolled shapes are left out in pieces of this many indices when they lie outside of the clip area.
constexpr uint32_t kPieceIndices = 1536;

// FNV-1a, taken a 32-bit word at a time. The size of UiStyle must be a multiple of 4, or the copy
// would overrun the array.
uint64_t HashOf(const UiStyle& style) {
  uint64_t hash = 14695981039346656037ull;
  uint32_t words[sizeof(UiStyle) / 4];
  std::memcpy(words, &style, sizeof(UiStyle));
  for (uint32_t word : words) hash = (hash ^ word) * 1099511628211ull;
  return hash;
}

}  // namespace

// Place, tint, column width and wedge stay as they were. So does lastStyle_, which may now lie
// beyond the table; Style checks for that.
void UiPainter::Clear() {
  vertices_.clear();
  indices_.clear();
  styles_.clear();
  styleIndex_.clear();
  runs_.clear();
  area_ = 0;
}

void UiPainter::SetPlace(const Mat4& toCanvas, const Color& tint) {
  toCanvas_ = toCanvas;
  // An exact comparison: with the slightest turn or scale Quad goes through the whole matrix
  // instead of just adding the offset.
  isMovedOnly_ = Mat3(toCanvas) == Mat3(1);
  tint_ = tint;
}

Color32 UiPainter::Tinted(const Color& color) const {
  return ToColor32({color.r * tint_.r, color.g * tint_.g, color.b * tint_.b, color.a * tint_.a});
}

// Gives the style's index in the table, adding it if it is new. Neighbouring shapes often share a
// style, so the last one is tried before the hash. Equal hashes prove nothing, hence the
// comparison of bytes.
uint32_t UiPainter::Style(const UiStyle& style) {
  if (lastStyle_ < styles_.size() && std::memcmp(&styles_[lastStyle_], &style, sizeof(UiStyle)) == 0) return lastStyle_;
  const uint64_t hash = HashOf(style);
  for (auto [it, end] = styleIndex_.equal_range(hash); it != end; ++it)
    if (std::memcmp(&styles_[it->second], &style, sizeof(UiStyle)) == 0) return lastStyle_ = it->second;
  const auto index = static_cast<uint32_t>(styles_.size());
  styles_.push_back(style);
  styleIndex_.emplace(hash, index);
  return lastStyle_ = index;
}

// The shape's indices must already be in the list, since a new run's start is counted back from
// its end: with 12 indices there, a quad of 6 starts at 6.
void UiPainter::Extend(const std::shared_ptr<Texture>& texture, uint32_t indexCount, const Rect& bounds) {
  if (patching_) {
    // Runs are left alone during a patch, because its indices are dropped at the end. A shape
    // without a texture fits any patch.
    if (texture && texture != patchTexture_) patchFits_ = false;
    return;
  }
  // Plain shapes read no texture, so they join any run.
  Run* run = runs_.empty() ? nullptr : &runs_.back();
  // Only the last run is considered, which keeps the drawing order. Inside an area a run takes no
  // more once it holds 1536 indices, which is 256 quads; area 0 has no such limit.
  const bool joins = run && run->area == area_ && (!texture || !run->texture || run->texture == texture) &&
                     (area_ == 0 || run->indexCount < kPieceIndices);
  if (!joins) {
    runs_.push_back({texture, static_cast<uint32_t>(indices_.size()) - indexCount, 0, area_, bounds});
    run = &runs_.back();
  }
  // A run begun by plain shapes takes on the first texture that comes along.
  if (texture && !run->texture) run->texture = texture;
  run->indexCount += indexCount;
  run->bounds.Grow(bounds);
}

void UiPainter::Quad(const Rect& rect, const Rect& uv, const Color32 (&corners)[4], uint32_t style,
                     const std::shared_ptr<Texture>& texture) {
  // A wedge is tested first, so it is not split into columns, and it takes the first corner's
  // colour for the whole shape.
  if (wedge_ < 1) return Wedge(rect, uv, corners[0], style, texture);
  if (columnWidth_ > 0 && rect.Width() > columnWidth_) return Columns(rect, uv, corners, style, texture);
  const auto first = static_cast<uint32_t>(vertices_.size());
  Vec3 places[4] = {{rect.min, 0}, {rect.min.x, rect.max.y, 0}, {rect.max, 0}, {rect.max.x, rect.min.y, 0}};
  for (Vec3& place : places) place = isMovedOnly_ ? place + Vec3(toCanvas_[3]) : Vec3(toCanvas_ * Vec4(place, 1));
  vertices_.insert(vertices_.end(), {{places[0], uv.min, corners[0], style},
                                     {places[1], {uv.min.x, uv.max.y}, corners[1], style},
                                     {places[2], uv.max, corners[2], style},
                                     {places[3], {uv.max.x, uv.min.y}, corners[3], style}});
  indices_.insert(indices_.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
  // Two opposite corners are enough while the quad is merely moved; otherwise the four are taken
  // in.
  Rect bounds{Vec2(places[0]), Vec2(places[2])};
  if (!isMovedOnly_)
    for (const Vec3& place : places) bounds.Grow({Vec2(place), Vec2(place)});
  Extend(texture, 6, bounds);
}

// On a bent canvas wide shapes follow the bend.
void UiPainter::Columns(const Rect& rect, const Rect& uv, const Color32 (&corners)[4], uint32_t style,
                        const std::shared_ptr<Texture>& texture) {
  // A width of 250 with a limit of 100 gives 3 columns of about 83.
  const int columns = static_cast<int>(std::ceil(rect.Width() / columnWidth_));
  auto blend = [](Color32 a, Color32 b, float t) {
    auto mix = [t](uint8_t x, uint8_t y) { return static_cast<uint8_t>(static_cast<float>(x) + (y - x) * t + 0.5f); };
    return Color32{mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
  };
  // Quad is called again for each part. With the limit still set, a part that rounding made a
  // little too wide would be split once more.
  const float width = std::exchange(columnWidth_, 0.0f);
  for (int column = 0; column < columns; ++column) {
    const float from = static_cast<float>(column) / static_cast<float>(columns);
    const float to = static_cast<float>(column + 1) / static_cast<float>(columns);
    const Color32 own[4] = {blend(corners[0], corners[3], from), blend(corners[1], corners[2], from),
                            blend(corners[1], corners[2], to), blend(corners[0], corners[3], to)};
    auto part = [&](const Rect& whole) {
      return Rect{{glm::mix(whole.min.x, whole.max.x, from), whole.min.y},
                  {glm::mix(whole.min.x, whole.max.x, to), whole.max.y}};
    };
    Quad(part(rect), part(uv), own, style, texture);
  }
  columnWidth_ = width;
}

void UiPainter::Wedge(const Rect& rect, const Rect& uv, Color32 color, uint32_t style,
                      const std::shared_ptr<Texture>& texture) {
  // A fan about the centre, always of as many points so that a moving one is changed in place.
  constexpr float kPi = glm::pi<float>();
  const Vec2 half = rect.Size() * 0.5f;
  // The angle from straight up, clockwise to the upper right corner; 45 degrees for a square. The
  // other corners follow by symmetry.
  const float corner = std::atan2(half.x, half.y);
  const float end = std::max(wedge_, 0.0f) * 2 * kPi;
  const float angles[] = {0, corner, kPi - corner, kPi + corner, 2 * kPi - corner, 2 * kPi};
  const auto first = static_cast<uint32_t>(vertices_.size());
  auto add = [&](Vec2 place) {
    const Vec2 part = place / glm::max(rect.Size(), Vec2(1e-6f)) + 0.5f;
    vertices_.push_back(
        {Vec3(toCanvas_ * Vec4(rect.Centre() + place, 0, 1)), glm::mix(uv.min, uv.max, part), color, style});
  };
  add(Vec2(0));
  for (float angle : angles) {
    // Points past the end collapse onto it, and their triangles lose their area. A quarter of a
    // square ends at 90 degrees: the angles become 0, 45 and four times 90, so two of the five
    // triangles show.
    const Vec2 direction(std::sin(std::min(angle, end)), std::cos(std::min(angle, end)));
    // The distances along the ray to the upright and the level sides; the nearer one is where it
    // leaves the rectangle. The floor avoids dividing by zero when the ray runs along an axis.
    const Vec2 reach = half / glm::max(glm::abs(direction), Vec2(1e-6f));
    add(direction * std::min(reach.x, reach.y));
  }
  for (uint32_t i = 1; i < std::size(angles); ++i) indices_.insert(indices_.end(), {first, first + i, first + i + 1});
  const Vec2 a(toCanvas_ * Vec4(rect.min, 0, 1)), b(toCanvas_ * Vec4(rect.max, 0, 1));
  Extend(texture, static_cast<uint32_t>(std::size(angles) - 1) * 3, {glm::min(a, b), glm::max(a, b)});
}

void UiPainter::Box(const Rect& rect, const BoxLook& look) {
  UiStyle style;
  style.shape = UiShape::Box;
  style.halfSize = rect.Size() * 0.5f;
  // A box of 100 by 40 with radius 30 gets 20, so that opposite corners never overlap.
  style.radius = std::min(look.radius, std::min(style.halfSize.x, style.halfSize.y));
  style.edge = look.border;
  style.softness = look.softness;
  // The vertices' alpha fades filling and border together; the tint colours the filling alone.
  Color fill = look.fill;
  if (look.border > 0) {
    // The vertices carry the larger alpha and the style the ratios to it. Filling 0.25 and border
    // 0.5 give 0.5, weight 0.5 and an edge alpha of 1. The 0.001 keeps the divisions valid when
    // both are clear.
    fill.a = std::max({look.fill.a, look.borderColor.a, 0.001f});
    style.weight = 1 - look.fill.a / fill.a;
    const Color& edge = look.borderColor;
    style.edgeColor = ToColor32({edge.r, edge.g, edge.b, edge.a / fill.a});
  }
  const float room = kEdgeRoom + look.softness;
  const Color32 color = Tinted(fill);
  // The texture coordinates hold the distance from the box's centre: without softness, 100 by 40
  // runs from (-52, -22) to (52, 22).
  Quad(rect.Inset(-room), {-style.halfSize - room, style.halfSize + room}, {color, color, color, color}, Style(style),
       nullptr);
}

void UiPainter::Picture(const Rect& rect, const Rect& uv, const Color& color, std::shared_ptr<Texture> texture) {
  if (!texture) return Box(rect, {.fill = color});
  const Color32 tinted = Tinted(color);
  Quad(rect, uv, {tinted, tinted, tinted, tinted}, Style({}), texture);
}

void UiPainter::Gradient(const Rect& rect, const Color (&corners)[4]) {
  // Vertex colours only: a run of its own, since the Image shape reads the run's texture.
  static const auto& white = *new std::shared_ptr<Texture>(  // outlives the renderer
      std::make_shared<Texture>("White", Image(1, 1, Color32{255, 255, 255, 255}), TextureOptions{.mipmaps = false}));
  Quad(rect, {{0, 0}, {1, 1}}, {Tinted(corners[0]), Tinted(corners[1]), Tinted(corners[2]), Tinted(corners[3])},
       Style({}), white);
}

void UiPainter::Glyph(const Rect& rect, const Rect& uv, const Color& color, const std::shared_ptr<Texture>& texture,
                      float weight) {
  UiStyle style;
  style.shape = UiShape::Text;
  style.weight = weight;
  const Color32 tinted = Tinted(color);
  Quad(rect, uv, {tinted, tinted, tinted, tinted}, Style(style), texture);
}

void UiPainter::BeginPatch(std::shared_ptr<Texture> texture) {
  patching_ = true;
  patchFits_ = true;
  patchTexture_ = std::move(texture);
  patchVertex_ = vertices_.size();
  patchIndex_ = indices_.size();
}

// Only vertices are copied. The earlier indices stay and must describe the same shapes, so both
// counts have to match: three glyphs, 12 vertices and 18 indices, cannot become four. Styles added
// by the patch remain in the table, as the copied vertices refer to them. With no vertices
// `bounds` is left untouched.
bool UiPainter::EndPatch(uint32_t firstVertex, uint32_t vertexCount, uint32_t firstIndex, uint32_t indexCount,
                         Rect& bounds) {
  patching_ = false;
  const bool fits =
      patchFits_ && vertices_.size() - patchVertex_ == vertexCount && indices_.size() - patchIndex_ == indexCount;
  if (fits && vertexCount > 0) {
    bounds = {Vec2(vertices_[patchVertex_].position), Vec2(vertices_[patchVertex_].position)};
    for (uint32_t i = 0; i < vertexCount; ++i) {
      const UiVertex& vertex = vertices_[patchVertex_ + i];
      bounds.Grow({Vec2(vertex.position), Vec2(vertex.position)});
      vertices_[firstVertex + i] = vertex;
    }
    // Touches the runs whose index range overlaps the patched one. Their bounds grow and do not
    // shrink back when a shape moves away.
    for (Run& run : runs_)
      if (run.firstIndex < firstIndex + indexCount && firstIndex < run.firstIndex + run.indexCount)
        run.bounds.Grow(bounds);
  }
  vertices_.resize(patchVertex_);
  indices_.resize(patchIndex_);
  return fits;
}

}  // namespace engine
