#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <pugixml.hpp>

#include "engine/core/World.h"
#include "engine/data/XmlReader.h"
#include "engine/scene/Copier.h"
#include "engine/scene/SceneSettings.h"
#include "engine/scene/Template.h"

namespace engine {

// Makes objects from the elements of one scene or template file. What is wrong is noted and left out.
class SceneBuilder {
 public:
  SceneBuilder(const XmlDocument& document, Issues& issues, ScenePurpose purpose)
      : document_(document), issues_(issues), purpose_(purpose) {}

  // Where assets come from in place of assets/. Throws DataError for a name that it doesn't have.
  using AssetSource = std::function<std::shared_ptr<Object>(const std::type_info& type, const std::string& name)>;
  void SetAssetSource(AssetSource source) { assetSource_ = std::move(source); }

  // Reads a frame's worth of the templates that the file uses, the innermost first, so that building has less to do.
  // False when all had been read.
  bool ReadSomeTemplates();
  // All roots are inactive; the result lists those to activate together.
  std::vector<SceneObject*> BuildScene();
  // Below `holder`, which is inactive.
  void BuildTemplate(Template& made, SceneObject& holder);

 private:
  // Where a value stands: in an attribute, or in an element of its own.
  struct Source {
    pugi::xml_node element;
    std::optional<std::string_view> text;
  };

  // A template that is being used, and what became of its parts.
  struct Use {
    const Template* made = nullptr;
    Copier* copier = nullptr;
  };

  // Files ---------------------------------------------------------------------------------------
  static Template* InnermostUnread(const std::vector<std::string>& names);

  // Objects -------------------------------------------------------------------------------------
  SceneObject* BuildObject(pugi::xml_node node, SceneObject* parent);
  SceneObject* UseTemplate(pugi::xml_node node, SceneObject* parent);
  void Place(SceneObject& object, pugi::xml_node node, bool isActive);
  void ReadObject(SceneObject& object, pugi::xml_node node, const Use& use);
  bool ReadObjectAttribute(SceneObject& object, pugi::xml_node node, std::string_view name, std::string_view value);
  bool ReadParameter(pugi::xml_node node, std::string_view name, std::string_view value, const Use& use);
  void ReadContent(SceneObject& object, pugi::xml_node node, const Use& use);
  void ReadChange(SceneObject& object, pugi::xml_node node);
  void ReadFill(pugi::xml_node node, const Use& use);
  SceneObject* SlotOf(const Use& use, std::string_view name) const;
  void ReadComponent(SceneObject& object, pugi::xml_node node, std::vector<Component*>& claimed);
  void ReadParameters(pugi::xml_node file);
  void ReadSettings(const SceneSettings::Kind& settings, pugi::xml_node node);

  // Fields --------------------------------------------------------------------------------------
  void SetField(Component& component, const FlatField& field, const Source& source);
  void ReadValue(const FieldType& type, void* value, const Source& source, std::string_view name, SceneObject* self);
  void ReadRecord(const FlatRecord& record, void* value, const Source& source, SceneObject* self);
  void ReadList(const FieldType& type, void* list, const Source& source, std::string_view name, SceneObject* self);
  void ReadHolder(const FieldType& type, void* holder, const Source& source, std::string_view name, SceneObject* self);
  void ReadReference(const FieldType& type, void* reference, const Source& source, std::string_view name,
                     SceneObject* self);
  void CheckRequired(SceneObject& object, pugi::xml_node place);

  // Paths: "Row/Ok", "../Title", "/Menu/Row", "//Ok", each with "#Class" or without -------------
  struct Target {
    SceneObject* object = nullptr;
    std::string_view componentClass;  // empty: any
  };
  std::optional<Target> Resolve(std::string_view path, SceneObject* self, pugi::xml_node place);
  SceneObject* FindObject(std::string_view path, SceneObject* self, std::string_view componentClass) const;
  Component* FindComponent(const Target& target, const std::function<bool(Component&)>& fits) const;

  // Bindings: "/Menu#Panel.Pick(3)" --------------------------------------------------------------
  void ReadBindings(Component& component, const FlatField& event, const Source& source);
  void Bind(Component& component, const FlatField& event, std::string_view target, std::string_view method,
            std::optional<std::string_view> argument, pugi::xml_node place);

  void Note(pugi::xml_node place, std::string_view what);

  const XmlDocument& document_;
  Issues& issues_;
  const ScenePurpose purpose_;
  AssetSource assetSource_;
  std::vector<SceneObject*> roots_;
  std::vector<SceneObject*> startActive_;  // of the roots
  bool isTemplate_ = false;
  std::vector<std::function<void()>> late_;         // steps that need all objects to exist, in the file's order
  std::map<const Object*, pugi::xml_node> places_;  // of objects and components that have an element of their own
  std::vector<std::pair<std::string, SceneObject*>> slots_;
  std::vector<Template::Parameter> parameters_;
};

}  // namespace engine
