/*
 * Checks the authored XML in three passes, templates, scenes and then the rest, and gathers the
 * issues in one list sorted by file and line. In the last two, EachXml parses each file and turns
 * a DataError into an issue, so the run goes on. The rest must come last: it leaves out loader
 * faults of files already in the list.
 */
#include "engine/scene/AssetCheck.h"

#include "engine/data/File.h"
#include "engine/data/XmlReader.h"
#include "engine/scene/Assets.h"
#include "engine/scene/SceneBuilder.h"
#include "engine/scene/TemplateStore.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// All XML files in or below a folder of assets/; of assets/ itself, those that are no scenes or templates.
std::vector<fs::path> XmlFiles(const fs::path& folder) {
  std::vector<fs::path> files;
  std::error_code error;
  for (const auto& entry : fs::recursive_directory_iterator(Assets::Folder() / folder, error)) {
    // For scenes/a.xml this is "scenes", so a search through all of assets/ leaves that file to
    // CheckScenes.
    const std::string first = entry.path().lexically_relative(Assets::Folder()).begin()->string();
    const bool isOther = folder.empty() && (first == "scenes" || first == "templates");
    if (entry.path().extension() == ".xml" && !isOther) files.push_back(entry.path());
  }
  // Directories are listed in no fixed order.
  std::ranges::sort(files);
  return files;
}

template <class Check>
void EachXml(const fs::path& folder, Issues& issues, Check&& check) {
  for (const fs::path& file : XmlFiles(folder)) {
    const std::string name = file.lexically_relative(Assets::Folder()).string();
    try {
      const std::string text = ReadFile(file);
      check(XmlDocument(text, name));
    } catch (const DataError& error) {
      issues.push_back(IssueOf(name, error));
    }
  }
}

}  // namespace

Issues AssetCheck::Run() {
  Issues issues;
  TemplateStore::Get().Forget();
  CheckTemplates(issues);
  CheckScenes(issues);
  CheckOtherFiles(issues);
  TemplateStore::Get().Forget();  // read without their assets
  // Stable, so that issues on the same line stay in the order in which they were found.
  std::ranges::stable_sort(issues, {}, [](const Issue& issue) { return std::tie(issue.file, issue.line); });
  return issues;
}

void AssetCheck::CheckTemplates(Issues& issues) {
  const auto& templates = TemplateStore::Get().All();
  issues.insert(issues.end(), TemplateStore::Get().DoubleNames().begin(), TemplateStore::Get().DoubleNames().end());
  for (const auto& [name, made] : templates) {
    if (ComponentClass::Find(name))
      issues.push_back({made->file_.lexically_relative(Assets::Folder()).string(), 0, "has the name of a component"});
    made->Read(issues, ScenePurpose::Check);
  }
}

void AssetCheck::CheckScenes(Issues& issues) {
  EachXml("scenes", issues, [&](const XmlDocument& document) {
    if (std::string_view(document.Root().name()) != "Scene") document.Fail(document.Root(), "the root is no <Scene>");
    // Active only while it is built and emptied. The loop below ends only if DestroyNow takes the
    // root out of Roots() at once.
    World& world = World::Get();
    Scene* const before = world.ActiveScene();
    Scene* const scene = world.CreateScene("Check");
    world.SetActiveScene(scene);
    SceneBuilder(document, issues, ScenePurpose::Check).BuildScene();
    while (!scene->Roots().empty()) world.DestroyNow(scene->Roots().back());
    world.SetActiveScene(before);
    world.Unload(scene);
  });
}

void AssetCheck::CheckOtherFiles(Issues& issues) {
  // The check is empty because parsing alone brings out the faults wanted here.
  EachXml("", issues, [](const XmlDocument&) {});
  // Both names are relative to Assets::Folder(), so they can be compared.
  for (auto& [file, fault] : Assets::FaultsInFolders())
    if (std::ranges::find(issues, file, &Issue::file) == issues.end()) issues.push_back({file, 0, std::move(fault)});
}

}  // namespace engine
