#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/scene/Issues.h"

namespace engine {

struct FlatField;

// An object with all below it, authored in a file below assets/templates, to be copied any number of
// times. The file is read once, when first needed. Main thread. Components hold templates as
// std::shared_ptr<Template>, which scenes fill by name.
class Template : public Object {
 public:
  // By its file's name without folders and ending. None, with a message in the log, when there is no such file.
  static std::shared_ptr<Template> Get(std::string_view name);

  // The copy wakes inside this call, after `prepare` has seen it. Of a file that can't be read it is an
  // empty object; the log says why.
  SceneObject* Make(SceneObject* parent = nullptr, const std::function<void(SceneObject&)>& prepare = {});

  const std::string& Name() const { return name_; }

 private:
  friend class SceneBuilder;
  friend class TemplateStore;
  friend class AssetCheck;

  // An inner field or event that users of the template set by an attribute of its element.
  struct Parameter {
    std::string name;
    Ref<Component> component;
    const FlatField* field;
  };
  struct Slot {
    std::string name;
    Ref<SceneObject> object;
  };

  // False when the file can't be read, or is being read: a template can't hold itself.
  bool Read(Issues& issues, ScenePurpose purpose);

  std::string name_;
  std::filesystem::path file_;
  bool isBeingRead_ = false;
  bool hasFailed_ = false;
  Ref<SceneObject> root_;  // in the world's store, never active
  std::vector<Parameter> parameters_;
  std::vector<Slot> slots_;
};

}  // namespace engine
