#include "engine/scene/Scenes.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/File.h"
#include "engine/data/XmlReader.h"
#include "engine/scene/Assets.h"
#include "engine/scene/SceneBuilder.h"

namespace engine {
namespace {

struct ParsedScene {
  std::string text;  // which the document points into
  std::unique_ptr<XmlDocument> document;
};

std::shared_ptr<ParsedScene> Parse(const std::filesystem::path& folder, const std::string& name) {
  auto parsed = std::make_shared<ParsedScene>();
  const std::string file = "scenes/" + name + ".xml";
  parsed->text = ReadFile(folder / file);
  parsed->document = std::make_unique<XmlDocument>(parsed->text, file);
  const pugi::xml_node root = parsed->document->Root();
  if (std::string_view(root.name()) != "Scene") parsed->document->Fail(root, "the root is no <Scene>");
  return parsed;
}

}  // namespace

// The loads that have been requested and are not done yet.
class SceneQueue {
 public:
  struct Request {
    std::string name;
    bool isAlone;
    std::function<void(Scene*)> done;
    std::optional<Job<std::shared_ptr<ParsedScene>>> job;
    std::shared_ptr<ParsedScene> parsed;  // by the job
    Ref<Scene> built;
    std::vector<Ref<SceneObject>> roots;  // to be activated
  };

  static void Add(Request request) {
    static SceneQueue queue;
    World& world = World::Get();
    if (!queue.world_) {  // another world than last time, if any
      queue.world_ = world.KeptScene();
      queue.requests_.clear();
      world.AddStep(Phase::Clean, nullptr, [] { queue.Run(); });
    }
    queue.requests_.push_back(std::move(request));
  }

 private:
  // Those that a load asks for come in the next frame.
  void Run() {
    const auto isReady = [this] {
      return !requests_.empty() && (!requests_.front().job || requests_.front().job->IsComplete());
    };
    for (size_t left = requests_.size(); left > 0 && isReady(); --left) {
      Request request = std::move(requests_.front());
      requests_.pop_front();
      Scene* scene = nullptr;
      try {
        if (!request.parsed)
          request.parsed = request.job ? request.job->Result() : Parse(Assets::Folder(), request.name);
        // In the background, templates, building and waking each have frames of their own. But a scene that takes
        // the others' place wakes at once: no frame is without one.
        if (!request.built) {
          if (request.job && ReadSomeTemplates(*request.parsed->document))
            return requests_.push_front(std::move(request));
          if (request.isAlone) DropAdditions();
          Build(request);
          if (request.job && !request.isAlone) return requests_.push_front(std::move(request));
        }
        Activate(request);
        scene = request.built;
      } catch (const std::exception& error) {
        Log::Error("[Scene] {} can't be loaded: {}", request.name, error.what());
      }
      request.done(scene);
      if (scene) Scenes::Loaded()(scene);
    }
  }

  // Whoever asked for one in the background, to go on with it there, goes with the scene that is replaced now.
  void DropAdditions() {
    std::erase_if(requests_, [](const Request& request) {
      const bool lapses = request.job && !request.isAlone;
      if (lapses) request.done(nullptr);
      return lapses;
    });
  }

  static bool ReadSomeTemplates(const XmlDocument& document) {
    Issues issues;
    const bool hasRead = SceneBuilder(document, issues, ScenePurpose::Use).ReadSomeTemplates();
    for (const Issue& issue : issues) Log::Error("[Scene] {}", issue.ToText());
    return hasRead;
  }

  static void Build(Request& request) {
    World& world = World::Get();
    if (request.isAlone) Clear();
    Scene* const before = world.ActiveScene();
    Scene* const scene = world.CreateScene(request.name);
    world.SetActiveScene(scene);
    Issues issues;
    const std::vector<SceneObject*> roots =
        SceneBuilder(*request.parsed->document, issues, ScenePurpose::Use).BuildScene();
    for (const Issue& issue : issues) Log::Error("[Scene] {}", issue.ToText());
    if (!request.isAlone) world.SetActiveScene(before);
    request.built = scene;
    request.roots.assign(roots.begin(), roots.end());
  }

  static void Activate(Request& request) {
    std::erase(request.roots, nullptr);
    World::Get().Activate(std::vector<SceneObject*>(request.roots.begin(), request.roots.end()));
  }

  // At once, so that the old objects are gone before the new ones wake.
  static void Clear() {
    World& world = World::Get();
    const std::vector<Scene*> scenes(world.Scenes().begin(), world.Scenes().end());
    for (Scene* scene : scenes) {
      if (scene == world.KeptScene()) continue;
      while (!scene->Roots().empty()) world.DestroyNow(scene->Roots().back());
      world.Unload(scene);
    }
  }

  std::deque<Request> requests_;
  Ref<Scene> world_;  // the world's first scene: expires with the world
};

SceneLoad Scenes::Ask(std::string name, bool isAlone, bool inBackground) {
  SceneLoad load;
  load.state_ = std::make_shared<SceneLoad::State>();
  SceneQueue::Request request{name, isAlone};
  request.done = [state = load.state_](Scene* scene) {
    state->scene = scene;
    state->hasFailed = !scene;
    state->isDone = true;
  };
  if (inBackground) request.job = StartJob([folder = Assets::Folder(), name] { return Parse(folder, name); });
  SceneQueue::Add(std::move(request));
  return load;
}

SceneLoad Scenes::Load(std::string name) {
  return Ask(std::move(name), true, false);
}
SceneLoad Scenes::Add(std::string name) {
  return Ask(std::move(name), false, false);
}
SceneLoad Scenes::LoadInBackground(std::string name) {
  return Ask(std::move(name), true, true);
}
SceneLoad Scenes::AddInBackground(std::string name) {
  return Ask(std::move(name), false, true);
}

Scene* Scenes::Find(std::string_view name) {
  const auto scenes = World::Get().Scenes();
  const auto found =
      std::find_if(scenes.rbegin(), scenes.rend(), [&](const Scene* scene) { return scene->Name() == name; });
  return found == scenes.rend() ? nullptr : *found;
}

void Scenes::Unload(std::string_view name) {
  World::Get().Unload(Find(name));
}

Event<Scene*>& Scenes::Loaded() {
  static Event<Scene*> loaded;
  return loaded;
}

}  // namespace engine
