/*
 * Turns the XML files below assets/templates into live copies in the world. TemplateStore scans
 * the folder and keeps one Template for each file stem; scanning parses nothing. Template::Read
 * builds the authored objects once, below the store's inactive holder, and Template::Make copies
 * them from there. A changed assets folder or a call of Forget makes the next lookup scan again.
 */
#include "engine/scene/Template.h"

#include "engine/core/Log.h"
#include "engine/data/File.h"
#include "engine/data/XmlReader.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Copier.h"
#include "engine/scene/SceneBuilder.h"
#include "engine/scene/TemplateStore.h"

namespace engine {

namespace fs = std::filesystem;

ASSET(
    Template, [](const std::string& name) { return Template::Get(name); },
    [](const std::string& name) { return TemplateStore::Get().Find(name) ? "" : "there is no such template"; });

std::shared_ptr<Template> Template::Get(std::string_view name) {
  auto found = TemplateStore::Get().Find(name);
  if (!found) Log::Error("[Scene] there is no template \"{}\"", name);
  return found;
}

// Success is judged by the root alone: issues may be added although the template can be used. A
// failure is remembered, so later calls return false without adding the issue again. While the
// builder runs, isBeingRead_ makes a nested Read of the same template fail instead of recursing
// without end.
bool Template::Read(Issues& issues, ScenePurpose purpose) {
  if (root_) return true;
  if (isBeingRead_ || hasFailed_) return false;
  isBeingRead_ = true;
  const std::string name = file_.lexically_relative(Assets::Folder()).string();
  try {
    const std::string text = ReadFile(file_);
    const XmlDocument document(text, name);
    if (std::string_view(document.Root().name()) != "Template")
      document.Fail(document.Root(), "the root is no <Template>");
    SceneBuilder(document, issues, purpose).BuildTemplate(*this, TemplateStore::Get().Holder());
  } catch (const DataError& error) {
    issues.push_back(IssueOf(name, error));
  }
  isBeingRead_ = false;
  hasFailed_ = !root_;
  return !hasFailed_;
}

// The copy is made inactive, so that its fields are set and `prepare` has run before anything in
// it wakes; SetActive must stay last. A root that is not marked active gives a copy that stays
// inactive. After a failed Read the caller still gets an object with the template's name.
SceneObject* Template::Make(SceneObject* parent, const std::function<void(SceneObject&)>& prepare) {
  Issues issues;
  const bool isRead = Read(issues, ScenePurpose::Use);
  for (const Issue& issue : issues) Log::Error("[Scene] {}", issue.ToText());
  if (!isRead) return World::Get().Create(name_, parent);
  SceneObject* made = Copier(Copier::Source::Template).CopyInactive(*root_, parent);
  TellFieldsWereSet(*made);
  if (prepare) prepare(*made);
  if (root_->IsActive()) made->SetActive(true);
  return made;
}

TemplateStore& TemplateStore::Get() {
  static TemplateStore store;
  return store;
}

const TemplateStore::Templates& TemplateStore::All() {
  const fs::path folder = Assets::Folder() / "templates";
  if (folder == folder_) return templates_;
  folder_ = folder;
  templates_.clear();
  uses_.clear();
  doubleNames_.clear();
  std::error_code error;
  // With the error code, a missing folder is an empty range instead of an exception.
  for (const auto& entry : fs::recursive_directory_iterator(folder, error)) {
    if (entry.path().extension() != ".xml") continue;
    auto made = std::make_shared<Template>();
    made->name_ = entry.path().stem().string();
    made->file_ = entry.path();
    // emplace keeps the first file of a name. With a/Tree.xml found before b/Tree.xml, "Tree"
    // stays the former, and templates/b/Tree.xml is noted as a double. The file system decides
    // which comes first.
    const auto [known, isNew] = templates_.emplace(made->name_, made);
    if (!isNew)
      doubleNames_.push_back({made->file_.lexically_relative(Assets::Folder()).string(), 0,
                              "has the name of " + known->second->file_.lexically_relative(folder).string()});
  }
  return templates_;
}

std::shared_ptr<Template> TemplateStore::Find(std::string_view name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : found->second;
}

std::vector<std::string> TemplateStore::UsedIn(pugi::xml_node file) {
  std::vector<std::string> names;
  file.find_node([&](pugi::xml_node node) {
    // A component class wins over a template of the same name. The visitor returns false so that
    // the search goes through the whole tree; a template used twice is listed twice.
    if (IsElement(node) && !ComponentClass::Find(node.name()) && Find(node.name())) names.emplace_back(node.name());
    return false;
  });
  return names;
}

const std::vector<std::string>& TemplateStore::UsedBy(const Template& user) {
  if (const auto known = uses_.find(user.name_); known != uses_.end()) return known->second;
  pugi::xml_document file;
  file.load_file(user.file_.c_str());  // errors are reported when the template is read
  return uses_[user.name_] = UsedIn(file);
}

size_t TemplateStore::CountAssetFiles(const Template& user) {
  pugi::xml_document file;
  file.load_file(user.file_.c_str());
  size_t count = 0;
  file.find_node([&](pugi::xml_node node) {
    for (const pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view value = attribute.value();
      count += value.ends_with(".png") || value.ends_with(".obj") || value.ends_with(".glb");
    }
    return false;
  });
  return count;
}

void TemplateStore::Forget() {
  // An empty folder_ differs from the real one, so the next All() fills the maps anew.
  folder_.clear();
  if (holder_) World::Get().DestroyNow(holder_);
}

SceneObject& TemplateStore::Holder() {
  if (!holder_) {
    World& world = World::Get();
    // The holder is created in whichever scene is active, so the store's scene takes that place
    // for a moment and the former one is put back.
    Scene* const active = world.ActiveScene();
    world.SetActiveScene(world.CreateStore("Templates"));
    holder_ = world.CreateInactive("Templates");
    world.SetActiveScene(active);
  }
  return *holder_;
}

}  // namespace engine
