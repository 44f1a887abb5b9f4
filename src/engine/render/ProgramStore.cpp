/*
 * Builds shader programs from text files and keeps them in arrays, so that a request after the
 * first is a lookup. ForDraws and ForShadows turn a DrawKey into a small variant number, and For
 * takes a fixed program; on a miss they pass file names and words to Make or MakeCompute. The
 * words become #define lines ahead of the text. Note records the handles for the destructor and
 * keeps the first failure in fault_.
 */
#include "engine/render/ProgramStore.h"

#include <fstream>
#include <iterator>

#include "engine/core/Log.h"
#include "engine/scene/Assets.h"

namespace engine {

namespace {

// Lit has no word of its own: it is what the shader text gives when no kind is defined.
const char* WordsFor(ShaderKind kind) {
  switch (kind) {
    case ShaderKind::Lit:
      return "";
    case ShaderKind::VertexColors:
      return "VERTEX_COLORS";
    case ShaderKind::Unlit:
      return "UNLIT";
    case ShaderKind::PointCloud:
      return "POINTS";
    case ShaderKind::Line:
      return "LINE";
    case ShaderKind::Particle:
      return "PARTICLE";
    case ShaderKind::Ghost:
      return "GHOST";
    case ShaderKind::Grid:
      return "GRID";
    case ShaderKind::OutlineMask:
      return "MASK";
    case ShaderKind::OutlineFill:
      return "OUTLINE";
    case ShaderKind::Projection:
      return "PROJECTION";
    default:
      return "FAULT";
  }
}

bool IsLit(ShaderKind kind) {
  return kind == ShaderKind::Lit || kind == ShaderKind::VertexColors;
}

// The same bits, in the same order, as the variant number in ForDraws.
enum Need { kTextured = 1, kDiscards = 2, kSeeThrough = 4 };
constexpr std::pair<ShaderKind, int> kCommonVariants[] = {
    {ShaderKind::OutlineMask, 0},
    {ShaderKind::OutlineFill, kSeeThrough},
    {ShaderKind::Lit, kSeeThrough},
    {ShaderKind::Lit, kDiscards},
    {ShaderKind::Lit, kDiscards | kSeeThrough},
    {ShaderKind::Lit, kTextured},
    {ShaderKind::Lit, kTextured | kSeeThrough},
    {ShaderKind::Lit, kTextured | kDiscards},
    {ShaderKind::Lit, kTextured | kDiscards | kSeeThrough},
    {ShaderKind::Unlit, 0},
    {ShaderKind::Unlit, kSeeThrough},
    {ShaderKind::Unlit, kTextured},
    {ShaderKind::Unlit, kTextured | kSeeThrough},
    {ShaderKind::Line, kSeeThrough},
    {ShaderKind::Grid, kSeeThrough},
    {ShaderKind::Ghost, kSeeThrough},
    {ShaderKind::VertexColors, 0},
    {ShaderKind::VertexColors, kDiscards},
    {ShaderKind::PointCloud, 0},
    {ShaderKind::PointCloud, kDiscards},
    {ShaderKind::Line, kDiscards | kSeeThrough},
};

}  // namespace

ProgramStore::ProgramStore(gpu::Device& device) : device_(device), folder_(Assets::Folder() / "shaders") {}

ProgramStore::~ProgramStore() {
  for (gpu::Handle program : programs_) device_.DeleteProgram(program);
}

const std::string& ProgramStore::Text(const std::string& file) {
  // This reference survives the nested calls of Text below, since an unordered_map doesn't move
  // its elements when it grows. An empty text counts as not loaded.
  std::string& text = texts_[file];
  if (!text.empty()) return text;
  std::ifstream stream(folder_ / file, std::ios::binary);
  text.assign(std::istreambuf_iterator<char>(stream), {});
  constexpr std::string_view kInclude = "#include \"";
  // Replaces each include, up to its closing quote, by that file's text. The nested call has
  // already expanded the includes of the included file.
  for (size_t start; (start = text.find(kInclude)) != std::string::npos;) {
    const size_t name = start + kInclude.size(), end = text.find('"', name);
    const std::string included = Text(text.substr(name, end - name));
    text.replace(start, end + 1 - start, included);
  }
  // A missing file is noted here before the driver sees the incomplete shader, so fault_ names the
  // cause and not the compile error that follows from it.
  if (text.empty() && fault_.empty())
    fault_ = fmt::format("The shader file {} can't be read: the program's \"assets\" folder is missing or cut short.",
                         (folder_ / file).string());
  return text;
}

std::string ProgramStore::Source(const std::string& file, const std::string& words) {
  // GLSL wants #version before anything else, so the defines come after it, and the files after
  // the defines that they test.
  std::string source = "#version 450 core\n";
  for (size_t start = 0; start < words.size();) {
    // The last word has no space after it, so npos is cut to the size. Empty words are skipped:
    // Lit with a texture gives " TEXTURED", which starts with a space, and yields just one define.
    const size_t end = std::min(words.find(' ', start), words.size());
    if (end > start) source += "#define " + words.substr(start, end - start) + "\n";
    start = end + 1;
  }
  return source + Text("common.glsl") + Text(file);
}

gpu::Handle ProgramStore::Make(const std::string& vertexFile, const std::string& fragmentFile,
                               const std::string& words) {
  std::string fault;
  const gpu::Handle program = device_.CreateProgram(Source(vertexFile, words), Source(fragmentFile, words), fault);
  Note(program, fmt::format("{} {} {}", vertexFile, fragmentFile, words), fault);
  return program;
}

gpu::Handle ProgramStore::MakeCompute(const std::string& file) {
  std::string fault;
  // Compute shaders get neither words nor common.glsl.
  const gpu::Handle program = device_.CreateComputeProgram("#version 450 core\n" + Text(file), fault);
  Note(program, file, fault);
  return program;
}

void ProgramStore::Note(gpu::Handle program, const std::string& name, const std::string& fault) {
  programs_.push_back(program);
  // Each refusal is logged, but fault_ keeps the first, as later ones are often its consequence.
  if (program) return;
  const std::string text = fmt::format("The graphics driver refuses the shader {}: {}", name, fault);
  Log::Error("[Render] {}", text);
  if (fault_.empty()) fault_ = text;
}

gpu::Handle ProgramStore::For(Fixed fixed) {
  // A reference into the array, so that the assignments below fill the cache. A handle of 0 means
  // that the program isn't there yet.
  gpu::Handle& program = fixed_[static_cast<size_t>(fixed)];
  if (program) return program;
  switch (fixed) {
    case Fixed::Panorama:
      return program = Make("screen.vert", "sky.frag", "PANORAMA");
    case Fixed::Gradient:
      return program = Make("screen.vert", "sky.frag");
    case Fixed::Copy:
      return program = Make("screen.vert", "copy.frag");
    case Fixed::Video:
      return program = Make("screen.vert", "video.frag");
    case Fixed::Canvas:
      return program = Make("canvas.vert", "canvas.frag");
    case Fixed::Scatter:
      return program = MakeCompute("scatter.comp");
    case Fixed::Occlusion:
      return program = Make("screen.vert", "occlusion.frag");
    case Fixed::OcclusionBlend:
      return program = Make("screen.vert", "occlusion.frag", "BLEND");
    case Fixed::Probe:
      return program = Make("screen.vert", "probe.frag");
    case Fixed::Count:
      break;
  }
  return 0;
}

gpu::Handle ProgramStore::ForDraws(const DrawKey& key) {
  // One bit for each need: textured is 1, discarding 2, blending 4. A textured material that
  // discards but doesn't blend gets variant 3. Any blend mode other than Off leads to the same
  // program. A fourth need would take 16 places a shader in forDraws_.
  const int variant = key.HasTextures() | key.discards << 1 | (key.state.blend != gpu::Blend::Off) << 2;
  gpu::Handle& program = forDraws_[static_cast<size_t>(key.shader)][variant];
  if (program) return program;
  std::string words = WordsFor(key.shader);
  if (key.HasTextures()) words += " TEXTURED";
  if (key.discards) words += " DISCARDS";
  if (key.state.blend != gpu::Blend::Off) words += " SEE_THROUGH";
  // The lit kinds share one fragment file, the others another; the words tell them apart within
  // it.
  return program = Make("mesh.vert", IsLit(key.shader) ? "surface.frag" : "plain.frag", words);
}

void ProgramStore::WarmUp() {
  // Goes through ForDraws and ForShadows themselves, so the programs land where later requests
  // look for them.
  for (const auto& [shader, needs] : kCommonVariants) {
    DrawKey key;
    key.shader = shader;
    key.discards = needs & kDiscards;
    // Index 0 stands for any texture: the variant depends on whether there is one, not on which.
    if (needs & kTextured) key.textures[kBaseMap] = 0;
    if (needs & kSeeThrough) key.state.blend = gpu::Blend::Premultiplied;
    ForDraws(key);
    ForShadows(key);
  }
}

gpu::Handle ProgramStore::ForShadows(const DrawKey& key) {
  // A shadow needs the texture only to decide which pixels to discard, so the shader kind and the
  // textures of other materials are ignored. That leaves the variants 0, 1 and 3; 2 can't occur.
  const bool isTextured = key.discards && key.textures[kBaseMap] != UINT32_MAX;
  gpu::Handle& program = forShadows_[key.discards | isTextured << 1];
  if (program) return program;
  std::string words = key.discards ? "DISCARDS" : "";
  if (isTextured) words += " TEXTURED";
  return program = Make("mesh.vert", "shadow.frag", words);
}

}  // namespace engine
