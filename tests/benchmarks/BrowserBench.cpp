/*
 * Measures the longest frame while the model browser lists, refreshes, pages, sorts and searches
 * 20,000 models. A generated site is written to a temporary folder, a platform process serves it,
 * and the program is steered through its user interface by scripts. The site must be complete
 * before the platform starts, and the address must be set before signing in.
 */
#include <fstream>

#include "engine/data/Guid.h"
#include "engine/render/Image.h"
#include "MeasuredProgram.h"

namespace {

constexpr int kModels = 20000, kFolders = 40, kPictures = 400;

// A platform's data: models in no order, with thumbnails of the usual size, a tenth of them with a layout.
void WriteLargeSite(const std::filesystem::path& folder) {
  for (const char* file : {"settings.json", "software.json", "users.json"})
    std::filesystem::copy(std::filesystem::path(SOURCE_FOLDER "/servers/platform/data") / file, folder / file);
  // All models and layouts name this one file as their content, as the benchmark only lists them.
  std::ofstream(folder / "file.bin") << "never opened";
  for (int i = 0; i < kPictures; ++i)
    engine::Image(320, 320, {static_cast<uint8_t>(i), static_cast<uint8_t>(i / 2), 128, 255})
        .SavePng(folder / fmt::format("{}.png", i));

  // Kind and number give a fixed, unique id: (2, 17) becomes 00000002-0000-4000-8000-000000000017.
  // The kind keeps folders, models and layouts apart.
  const auto id = [](int kind, int number) { return fmt::format("{:08}-0000-4000-8000-{:012}", kind, number); };
  std::vector<std::string> folders, models, experiences;
  for (int i = 0; i < kFolders; ++i)
    folders.push_back(fmt::format(R"({{"Id":"{}","Name":"Project {}"}})", id(1, i), i));
  constexpr const char* kKinds[] = {"Pump", "Gear unit", "Förderband", "Robot cell", "Valve block"};
  for (int i = 0; i < kModels; ++i) {
    // 7919 shares no factor with 20,000, so each number appears once but out of order: 0, 7919,
    // 15838, 3757. Pictures repeat after 397, which shares no factor with the 40 folders; with
    // 400, each folder would show the same ten pictures. The day stays within 1 to 28 and the
    // minute within 0 to 58.
    models.push_back(fmt::format(
        R"({{"Id":"{}","Name":"{} {}","Path":"file.bin","Image":"{}.png","FolderId":"{}","ModifiedDate":"2026-01-{:02}T10:{:02}:00Z"}})",
        id(2, i), kKinds[i % 5], i * 7919 % kModels, i % (kPictures - 3), id(1, i % kFolders), 1 + i % 28, i % 59));
    if (i % 10 == 0)
      experiences.push_back(fmt::format(
          R"({{"Id":"{}","ModelId":"{}","Name":"Layout {}","File":"a.exp","Type":"FactoryLayout","Path":"file.bin"}})",
          id(3, i), id(2, i), i));
  }
  std::ofstream(folder / "folders.json") << fmt::format("[{}]", fmt::join(folders, ","));
  std::ofstream(folder / "models.json") << fmt::format("[{}]", fmt::join(models, ","));
  std::ofstream(folder / "experiences.json") << fmt::format("[{}]", fmt::join(experiences, ","));
}

}  // namespace

FIGURES(Browser, {"browser.first", "ms", 11}, {"browser.page", "ms", 11}) {
  const TempFolder site;
  WriteLargeSite(site.Path());
  const PlatformProcess platform({}, site.Path());
  bench::MeasuredProgram program;
  brindlow::SetDefaultPlatform(platform.Address());
  program.Play("setting GroupByProject False");
  program.SignIn();

  // The platform holds its answers back until the viewer's scene has loaded, which is not measured here.
  platform.SetSwitch("delay", "2000");
  program.Play("click \"Work on your own\"\nwait for \"Downloading Model Data...\" 60");
  platform.SetSwitch("delay", "0");
  // Shows that the whole list has come: 20,000 models at 12 a page make 1667 pages.
  const std::string arrived = "expect text \"Page number\" \"1 of 1667\"\nwait until idle\n";
  const double first = program.LongestFrame(arrived);
  const double again = program.LongestFrame("click \"ModelBrowser > Refresh\"\nwait until idle\n" + arrived);
  // The slower of the first listing and a refresh counts, so neither can hide behind the other.
  bench::Report("browser.first", std::max(first, again));

  std::string browse;
  for (const char* order : {"By date", "By date", "By size", "By name", "By name"})
    browse += fmt::format("click \"Next page\"\nclick \"Next page\"\nclick \"ModelBrowser > {}\"\n", order);
  // Every fifth model is a "Förderband", so the search finds 4000, which fill 334 pages. The
  // search text is in lower case, so the match has to ignore case.
  browse += R"(fill "ModelBrowser > Search" "förder"
               key Enter
               expect text "Page number" "1 of 334"
               click "Clear search"
               )";
  // Ends with the full list again, which proves that clearing the search worked.
  bench::Report("browser.page", program.LongestFrame(browse + arrived));
}
