/*
 * Chooses a font for each character and turns text into placed glyphs with HarfBuzz. The
 * constructor reads the lists of fonts and icons and finds the files; a font is loaded when
 * FontFor first considers it. Shape cuts the text into runs of one font and shapes them one after
 * another; Icon shapes a single character from the icon list. A font's index in the list is the
 * number its glyphs carry, and FileOf gives the file for that number to whoever draws them.
 */
#include "engine/ui/Fonts.h"

#include <charconv>

#include <hb-ot.h>
#include <hb.h>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/data/Xml.h"
#include "engine/scene/Assets.h"

namespace engine {

struct FontList {
  RECORD(FontList, "Fonts");
  std::vector<std::string> folders;
  std::vector<FontFile> files;  // by preference
};

FIELDS(FontFile, FIELD(role).Attr(), FIELD(file).Attr(), FIELD(optional).Attr())
FIELDS(FontList, FIELD(folders).Items("Folder"), FIELD(files))

struct Fonts::Font {
  FontRole role;
  std::string name;
  std::string path;  // empty when it is missing
  // Set by the first attempt, even if it fails. The shaper stays null then, so a damaged file is
  // tried and logged once.
  bool isLoaded = false;
  std::unique_ptr<hb_font_t, void (*)(hb_font_t*)> shaper{nullptr, hb_font_destroy};
  float unit = 0;  // part of the font size
  // Answers FontFor has already had from this font, also the negative ones.
  std::unordered_map<char32_t, bool> has;
};

namespace {

// Written once, before any worker asks.
std::vector<std::string>& Files() {
  static std::vector<std::string> files;
  return files;
}

// Combining marks, the zero width joiner and variation selectors. They must stay in the run of the
// character before them, or the shaper couldn't join the two.
bool JoinsPrevious(char32_t character) {
  return (character >= 0x300 && character < 0x370) || character == 0x200D ||
         (character >= 0xFE00 && character < 0xFE10);
}

std::string FindFile(const std::string& name, const std::vector<std::string>& folders) {
  // With an error code, a folder that can't be read counts as one without the file, instead of
  // throwing.
  std::error_code fault;
  if (const auto own = Assets::Folder() / "fonts" / name; std::filesystem::exists(own, fault)) return own.string();
  for (const std::string& folder : folders)
    if (const auto file = std::filesystem::path(folder) / name; std::filesystem::exists(file, fault))
      return file.string();
  return {};
}

}  // namespace

Fonts& Fonts::Get() {
  // Never deleted, so it can still be used while other statics are destroyed at exit.
  static auto& fonts = *new Fonts;
  return fonts;
}

Fonts::Fonts() {
  FontList list;
  try {
    list = ReadXmlFile<FontList>(Assets::Folder() / "fonts/Fonts.xml");
  } catch (const std::exception& fault) {
    Log::Error("[Interface] The list of fonts can't be read: {}", fault.what());
  }
  for (const FontFile& file : list.files) {
    std::string path = FindFile(file.file, list.folders);
    if (path.empty()) {
      if (!file.optional) Log::Warning("[Interface] The font {} is missing, another one stands in", file.file);
      continue;
    }
    fonts_.push_back(std::make_unique<Font>(Font{.role = file.role, .name = file.file, .path = std::move(path)}));
    // Added together with fonts_, so that one index fits both. Files that weren't found take no
    // number.
    Files().push_back(fonts_.back()->path);
  }
  if (fonts_.empty()) Log::Error("[Interface] No font was found: texts show as boxes. Install the package fonts-inter");

  try {
    const std::string icons = ReadFile(Assets::Folder() / "icons/Icons.txt");
    for (std::string_view line : Split(icons, '\n')) {
      const size_t space = line.find(' ');
      char32_t code = 0;
      // A line holds a name, a space and a code in hexadecimal without prefix: "star 2605" gives
      // U+2605. The first line with a name wins, since emplace doesn't overwrite.
      if (space == line.npos || line.starts_with('#')) continue;
      std::from_chars(line.data() + space + 1, line.data() + line.size(), reinterpret_cast<uint32_t&>(code), 16);
      icons_.emplace(line.substr(0, space), code);
    }
  } catch (const std::exception& fault) {
    Log::Error("[Interface] The list of icons can't be read: {}", fault.what());
  }
}

Fonts::~Fonts() = default;

std::string Fonts::FileOf(uint16_t font) {
  // An unknown number gives an empty name, as does number 0 when no font was found; GlyphAtlas
  // draws a box for a file it can't open.
  return font < Files().size() ? Files()[font] : std::string();
}

Fonts::Font* Fonts::Load(size_t index) {
  Font& font = *fonts_[index];
  if (!font.isLoaded) {
    font.isLoaded = true;
    // HarfBuzz counts references: the font keeps its face and the face its blob, so both may be
    // released here at the end of the block.
    const std::unique_ptr<hb_blob_t, void (*)(hb_blob_t*)> blob(hb_blob_create_from_file_or_fail(font.path.c_str()),
                                                                hb_blob_destroy);
    const std::unique_ptr<hb_face_t, void (*)(hb_face_t*)> face(blob ? hb_face_create(blob.get(), 0) : nullptr,
                                                                hb_face_destroy);
    // HarfBuzz returns an empty face rather than null for data that is no font, so the number of
    // glyphs tells whether it is usable.
    if (face && hb_face_get_glyph_count(face.get()) > 0) {
      font.shaper.reset(hb_font_create(face.get()));
      // HarfBuzz measures in units of the face by default: with 1000 units to the em, an advance
      // of 500 becomes 0.5 of the font size.
      font.unit = 1.0f / static_cast<float>(hb_face_get_upem(face.get()));
    } else {
      Log::Warning("[Interface] The font {} is damaged, another one stands in", font.path);
    }
  }
  return font.shaper ? &font : nullptr;
}

int Fonts::FontFor(char32_t character, FontRole role) {
  // First the role's own fonts, then any: a regular letter is better than a box.
  for (const bool own : {true, false})
    for (size_t i = 0; i < fonts_.size(); ++i) {
      // The first pass takes just the role's fonts, the second just the others. Icon fonts don't
      // stand in for text.
      if ((fonts_[i]->role == role) != own || (fonts_[i]->role == FontRole::Icons && role != FontRole::Icons)) continue;
      Font* font = Load(i);
      if (!font) continue;
      // Each font is asked once for a character; later calls use the stored answer.
      const auto [known, isNew] = font->has.try_emplace(character, false);
      hb_codepoint_t glyph = 0;
      if (isNew) known->second = hb_font_get_nominal_glyph(font->shaper.get(), character, &glyph);
      if (known->second) return static_cast<int>(i);
    }
  for (size_t i = 0; i < fonts_.size(); ++i)  // its box for unknown characters
    if (fonts_[i]->role == role && Load(i)) return static_cast<int>(i);
  // No loaded font has the character, and none of this role could be loaded to show its box.
  return -1;
}

void Fonts::Shape(std::u32string_view text, FontRole role, std::vector<ShapedGlyph>& glyphs) {
  static const hb_feature_t kFeatures[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, UINT_MAX},  // so that carets fit between
                                           {HB_TAG('c', 'a', 'l', 't'), 0, 0, UINT_MAX}};
  // Shared by all calls and reset for each run, so two threads must not shape at once.
  static const std::unique_ptr<hb_buffer_t, void (*)(hb_buffer_t*)> buffer(hb_buffer_create(), hb_buffer_destroy);
  for (size_t begin = 0; begin < text.size();) {
    const int font = FontFor(text[begin], role);
    size_t end = begin + 1;
    // Spaces stay in the run, whatever font would serve them, so that words aren't shaped apart.
    // If font 0 serves Latin and font 3 serves 中, "ab 中c" becomes the runs "ab ", "中" and "c".
    while (end < text.size() && (JoinsPrevious(text[end]) || text[end] == ' ' || FontFor(text[end], role) == font))
      ++end;
    if (font < 0) {
      // Without a font each character still gets a glyph, half the font size wide, so that the
      // text keeps its length and its indices.
      for (size_t i = begin; i < end; ++i) glyphs.push_back({.character = static_cast<int>(i), .advance = 0.5f});
      begin = end;
      continue;
    }
    hb_buffer_reset(buffer.get());
    // HarfBuzz gets the whole text and the range of the run. So the clusters count from the start
    // of the text and can be used as character indices as they are.
    hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(text.data()), static_cast<int>(text.size()),
                        static_cast<unsigned>(begin), static_cast<int>(end - begin));
    hb_buffer_guess_segment_properties(buffer.get());
    const Font& used = *fonts_[font];
    hb_shape(used.shaper.get(), buffer.get(), kFeatures, std::size(kFeatures));
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer.get(), &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer.get(), &count);
    for (unsigned i = 0; i < count; ++i)
      glyphs.push_back({static_cast<uint16_t>(font), infos[i].codepoint, static_cast<int>(infos[i].cluster),
                        static_cast<float>(places[i].x_advance) * used.unit,
                        Vec2(places[i].x_offset, places[i].y_offset) * used.unit});
    begin = end;
  }
}

bool Fonts::HasIcon(std::string_view name) const {
  return icons_.contains(name);
}

ShapedGlyph Fonts::Icon(std::string_view name) {
  const auto found = icons_.find(name);
  std::vector<ShapedGlyph> glyphs;
  if (found != icons_.end()) {
    Shape({&found->second, 1}, FontRole::Icons, glyphs);
  } else {
    Log::Warning("[Interface] There is no icon '{}'", name);
    Shape(U"?", FontRole::Bold, glyphs);
  }
  return glyphs.empty() ? ShapedGlyph{} : glyphs.front();
}

}  // namespace engine
