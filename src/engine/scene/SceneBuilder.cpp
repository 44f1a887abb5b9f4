/*
 * Turns an XML document into scene objects, either the roots of a scene or the single object of a
 * template. BuildObject creates a plain object or copies a template, and ReadContent hands each
 * child element on to components, changes, slots or further objects. Work that needs the finished
 * tree waits in late_, and required fields are checked after it. For a template, parameters_ and
 * slots_ gather what its users may set and fill; they point into the template, and the Copier of
 * each use translates them to the copy at hand. Problems are added to issues_ while reading goes
 * on with the rest.
 */
#include "engine/scene/SceneBuilder.h"

#include <ranges>

#include "engine/core/Layers.h"
#include "engine/data/Text.h"
#include "engine/data/Values.h"
#include "engine/scene/TemplateStore.h"

namespace engine {

void SceneBuilder::Note(pugi::xml_node place, std::string_view what) {
  issues_.push_back({document_.Source(), document_.Line(place), std::string(what)});
}

// Files ---------------------------------------------------------------------------------------

Template* SceneBuilder::InnermostUnread(const std::vector<std::string>& names) {
  // Goes depth first, so that a template is read after those it uses: if A uses B and B uses C,
  // the answer is C, then B, then A. The isBeingRead_ mark lies on the path walked at the moment,
  // so templates that use each other end the search instead of recursing forever.
  for (const std::string& name : names) {
    Template* made = TemplateStore::Get().Find(name).get();
    if (!made || made->root_ || made->hasFailed_ || made->isBeingRead_) continue;
    made->isBeingRead_ = true;
    Template* inner = InnermostUnread(TemplateStore::Get().UsedBy(*made));
    made->isBeingRead_ = false;
    return inner ? inner : made;
  }
  return nullptr;
}

// Counted in components rather than in time, so that a load lasts the same number of frames on every machine.
bool SceneBuilder::ReadSomeTemplates() {
  // A file with two assets costs 60 + 300 = 360, and 150 components bring it to 510. If the next
  // one needs one asset, 510 + 150 = 660 exceeds 600 and it waits for another call. The first file
  // is read whatever it costs, or a large one would never get its turn. False means that nothing
  // was left to read.
  constexpr size_t kComponentsPerFrame = 600, kCostOfAFile = 60, kCostOfAnAsset = 150;
  const std::vector<std::string> names = TemplateStore::Get().UsedIn(document_.Root());
  size_t work = 0;
  while (Template* next = work < kComponentsPerFrame ? InnermostUnread(names) : nullptr) {
    const size_t assetWork = kCostOfAnAsset * TemplateStore::CountAssetFiles(*next);
    if (work > 0 && work + assetWork > kComponentsPerFrame) break;
    work += kCostOfAFile + assetWork;
    if (next->Read(issues_, purpose_)) work += next->root_->GetAllBelow<Component>(Reach::InactiveToo).size();
  }
  return work > 0;
}

std::vector<SceneObject*> SceneBuilder::BuildScene() {
  for (const pugi::xml_node node : document_.Root()) {
    if (!IsElement(node)) continue;
    if (const SceneSettings::Kind* settings = SceneSettings::Find(node.name()))
      ReadSettings(*settings, node);
    else if (SceneObject* object = BuildObject(node, nullptr))
      roots_.push_back(object);
  }
  // A root enters roots_ only when its content has been read, so paths from the top can be
  // resolved from here on. Required fields are checked after these late reads, which may still
  // fill them, and components are told last.
  for (const auto& read : late_) read();
  for (SceneObject* root : roots_) CheckRequired(*root, document_.Root());
  for (SceneObject* root : roots_) TellFieldsWereSet(*root);
  return startActive_;
}

void SceneBuilder::BuildTemplate(Template& made, SceneObject& holder) {
  isTemplate_ = true;
  const pugi::xml_node file = document_.Root();
  for (const pugi::xml_node node : file) {
    if (!IsElement(node)) continue;
    // Only the first element is built; a second one is noted and ends the loop.
    if (!roots_.empty()) {
      Note(node, "a template holds one object");
      break;
    }
    if (SceneObject* object = BuildObject(node, &holder)) roots_.push_back(object);
  }
  // Without an object root_ stays unset, and nothing else is handed to the template.
  if (roots_.empty()) return Note(file, "a template without an object");
  for (const auto& read : late_) read();
  // Parameters come before the check, because a required field may stay empty if it is offered as
  // a parameter.
  ReadParameters(file);
  CheckRequired(*roots_.front(), file);
  made.root_ = roots_.front();
  made.parameters_ = std::move(parameters_);
  made.slots_.clear();
  for (const auto& [name, object] : slots_) made.slots_.push_back({name, object});
}

// <Template text="Label#Text.text">: users write text="Save" to set the field of that component.
void SceneBuilder::ReadParameters(pugi::xml_node file) {
  for (const pugi::xml_attribute attribute : file.attributes())
    for (const std::string_view piece : Split(attribute.value(), ';')) {
      // The last dot parts the field from the path: "Label#Text.text" gives the path "Label#Text"
      // and the field "text". Several targets, separated by semicolons, can share one parameter
      // name.
      const std::string_view path = Trim(piece);
      const size_t dot = path.rfind('.');
      const auto target = Resolve(path.substr(0, dot), roots_.front(), file);
      if (!target) continue;
      const std::string_view fieldName = dot == path.npos ? std::string_view() : path.substr(dot + 1);
      const FlatField* field = nullptr;
      // The test also stores the field it finds, so `field` belongs to the component returned: the
      // first of the fitting class that has a field of this name.
      Component* component = FindComponent(*target, [&](Component& candidate) {
        const FlatRecord* fields = FieldsOf(candidate.Class());
        return fields && (field = fields->Find(fieldName));
      });
      if (component)
        parameters_.push_back({attribute.name(), component, field});
      else
        Note(file, fmt::format("\"{}\" leads to no field", path));
    }
}

void SceneBuilder::ReadSettings(const SceneSettings::Kind& settings, pugi::xml_node node) {
  // The address is taken now, from the scene active during the build, while the values are read
  // later, when paths can be resolved. Paths in settings have no object to start from, hence the
  // null at the end.
  void* const values = settings.of(*World::Get().ActiveScene());
  late_.push_back([this, &settings, values, node] { ReadRecord(Flat(*settings.record), values, {node, {}}, nullptr); });
}

// Objects -------------------------------------------------------------------------------------

SceneObject* SceneBuilder::BuildObject(pugi::xml_node node, SceneObject* parent) {
  // Any element not called "Object" is taken for the name of a template.
  if (std::string_view(node.name()) != "Object") return UseTemplate(node, parent);
  SceneObject* object = World::Get().CreateInactive(node.attribute("name").value(), parent);
  Place(*object, node, true);
  ReadObject(*object, node, {});
  return object;
}

SceneObject* SceneBuilder::UseTemplate(pugi::xml_node node, SceneObject* parent) {
  const auto made = TemplateStore::Get().Find(node.name());
  if (!made) {
    Note(node, fmt::format("<{}> is no object, component or template", node.name()));
    return nullptr;
  }
  // A template still being read further up the call chain is using itself, directly or through
  // others; the mark tells this apart from other failures.
  if (!made->Read(issues_, purpose_)) {
    Note(node, fmt::format("the template {} {}", made->Name(), made->isBeingRead_ ? "holds itself" : "can't be read"));
    return nullptr;
  }
  // The template's parameters and slots point at its own objects. This copier knows their
  // counterparts in the new copy, so it has to live until the attributes and content of this
  // element are read.
  Copier copier(Copier::Source::Template);
  SceneObject* object = copier.CopyInactive(*made->root_, parent);
  if (const pugi::xml_attribute name = node.attribute("name")) object->SetName(name.value());
  Place(*object, node, made->root_->IsActive());
  if (isTemplate_ && node.parent() == document_.Root()) {  // what the varied template offers, this one does
    for (const Template::Parameter& parameter : made->parameters_)
      parameters_.push_back(
          {parameter.name, static_cast<Component*>(copier.CopyOf(parameter.component)), parameter.field});
    for (const Template::Slot& slot : made->slots_)
      slots_.emplace_back(slot.name, static_cast<SceneObject*>(copier.CopyOf(slot.object)));
  }
  ReadObject(*object, node, {made.get(), &copier});
  return object;
}

// Roots of scenes wait, to be activated together.
void SceneBuilder::Place(SceneObject& object, pugi::xml_node node, bool isActive) {
  // The attribute wins over the given default, which is true for a plain object and the template
  // root's own flag for a template. Anything but "false" counts as active here;
  // ReadObjectAttribute notes values other than "true" and "false".
  if (const pugi::xml_attribute active = node.attribute("active"))
    isActive = std::string_view(active.value()) != "false";
  if (!isActive) return;
  if (object.Parent())
    object.SetActive(true);
  else
    startActive_.push_back(&object);
}

void SceneBuilder::ReadObject(SceneObject& object, pugi::xml_node node, const Use& use) {
  places_[&object] = node;
  for (const pugi::xml_attribute attribute : node.attributes()) {
    const std::string_view name = attribute.name();
    // When the element itself uses a template, the slot offered is the inner template's "content"
    // slot, so that fillings land where that template wants them. Outside templates the name gets
    // no special treatment.
    if (name == "slot" && isTemplate_)
      slots_.emplace_back(attribute.value(), use.made ? SlotOf(use, "content") : &object);
    else if (!ReadObjectAttribute(object, node, name, attribute.value()) &&
             !ReadParameter(node, name, attribute.value(), use))
      Note(node, fmt::format("<{}> has no attribute \"{}\"", node.name(), name));
  }
  ReadContent(object, node, use);
}

bool SceneBuilder::ReadObjectAttribute(SceneObject& object, pugi::xml_node node, std::string_view name,
                                       std::string_view value) {
  // The result tells whether the name is known, not whether the value was good: a bad value is
  // noted here and still gives true, which keeps the caller from also reporting an unknown
  // attribute.
  Vec3 vector;
  bool fits = true;
  // These two are only checked here. The callers apply them, since a new object, a template's copy
  // and a changed object each treat them differently.
  if (name == "name" || name == "active") {
    fits = name == "name" || value == "true" || value == "false";
  } else if (name == "position") {
    if ((fits = ReadText(detail::kFieldType<Vec3>, &vector, value))) object.SetLocalPosition(vector);
  } else if (name == "angles") {
    if ((fits = ReadText(detail::kFieldType<Vec3>, &vector, value))) object.SetLocalAngles(vector);
  } else if (name == "scale") {
    // A single number scales evenly: "2" gives 2 on all three axes. Other text is read as a
    // vector.
    const auto even = ParseFloat(value);
    if (even) vector = Vec3(*even);
    if ((fits = even || ReadText(detail::kFieldType<Vec3>, &vector, value))) object.SetLocalScale(vector);
  } else if (name == "layer") {
    // A number is taken as it is, other text as a layer's name. Only 0 to 31 are accepted, so "32"
    // is noted and the layer stays as it was.
    const int layer = ParseInt(value).value_or(LayerNumber(value));
    if ((fits = layer >= 0 && layer < 32)) object.SetLayer(layer);
  } else if (name == "tag") {
    object.SetTag(value);
  } else {
    return false;
  }
  if (!fits) Note(node, fmt::format("{}=\"{}\" can't be read", name, value));
  return true;
}

bool SceneBuilder::ReadParameter(pugi::xml_node node, std::string_view name, std::string_view value, const Use& use) {
  if (!use.made) return false;
  // The loop doesn't stop at the first match, because one name may stand for several fields and
  // all of them take the value.
  bool found = false;
  for (const Template::Parameter& parameter : use.made->parameters_) {
    if (parameter.name != name) continue;
    found = true;
    SetField(*static_cast<Component*>(use.copier->CopyOf(parameter.component)), *parameter.field, {node, value});
  }
  return found;
}

void SceneBuilder::ReadContent(SceneObject& object, pugi::xml_node node, const Use& use) {
  // Lists the components already matched with an element in this content, so that two elements of
  // one class set two components instead of the same one twice.
  std::vector<Component*> claimed;
  for (const pugi::xml_node child : node) {
    if (!IsElement(child)) continue;
    const std::string_view kind = child.name();
    // The order decides between equal names: a component class hides a template called the same.
    // "Fill" has its meaning only directly inside a template's use; elsewhere it is looked up like
    // any other name.
    if (kind == "Change")
      ReadChange(object, child);
    else if (kind == "Fill" && use.made)
      ReadFill(child, use);
    else if (ComponentClass::Find(kind))
      ReadComponent(object, child, claimed);
    else
      BuildObject(child, use.made ? SlotOf(use, "content") : &object);
  }
}

// <Change object="Row/Label" active="false"><Text size="30"/></Change>
void SceneBuilder::ReadChange(SceneObject& object, pugi::xml_node node) {
  const std::string_view path = node.attribute("object").value();
  SceneObject* changed = object.FindChild(path);
  if (!changed) return Note(node, fmt::format("there is no \"{}\" to change", path));
  for (const pugi::xml_attribute attribute : node.attributes()) {
    const std::string_view name = attribute.name(), value = attribute.value();
    if (name == "object") continue;
    if (!ReadObjectAttribute(*changed, node, name, value)) Note(node, fmt::format("objects have no \"{}\"", name));
    // ReadObjectAttribute has only checked these two values, so they are applied here, to an
    // object that already exists.
    if (name == "active") changed->SetActive(value == "true");
    if (name == "name") changed->SetName(std::string(value));
  }
  // No use is passed on, so objects added here become children of the changed object itself and
  // not of a template's slot.
  ReadContent(*changed, node, {});
}

void SceneBuilder::ReadFill(pugi::xml_node node, const Use& use) {
  const std::string_view name = node.attribute("slot").value();
  const auto hasName = [&](const Template::Slot& slot) { return slot.name == name; };
  // SlotOf falls back to the template's own object for an unknown name, so a misspelt slot has to
  // be caught before it is called.
  if (std::ranges::none_of(use.made->slots_, hasName))
    return Note(node, fmt::format("{} has no slot \"{}\"", use.made->Name(), name));
  for (const pugi::xml_node child : node)
    if (IsElement(child)) BuildObject(child, SlotOf(use, name));
}

// Without a slot of that name, the template's own object takes what is added.
SceneObject* SceneBuilder::SlotOf(const Use& use, std::string_view name) const {
  for (const Template::Slot& slot : std::views::reverse(use.made->slots_))  // a variation's own come last
    if (slot.name == name) return static_cast<SceneObject*>(use.copier->CopyOf(slot.object));
  return static_cast<SceneObject*>(use.copier->CopyOf(use.made->root_));
}

// An element sets the fields of an existing component, from a template or as the companion of another, and adds one
// otherwise.
void SceneBuilder::ReadComponent(SceneObject& object, pugi::xml_node node, std::vector<Component*>& claimed) {
  const ComponentClass& componentClass = *ComponentClass::Find(node.name());
  const auto isFree = [&](Component* component) {
    return &component->Class() == &componentClass && std::ranges::find(claimed, component) == claimed.end();
  };
  // With one Text from the template and two Text elements, the first element sets the existing
  // component; the second finds it claimed and adds another.
  const auto existing = std::ranges::find_if(object.Components(), isFree);
  Component* component = existing != object.Components().end() ? *existing : object.Add(componentClass);
  claimed.push_back(component);
  // Later messages about this component point at the element that touched it last.
  places_[component] = node;

  const FlatRecord* fields = FieldsOf(componentClass);
  const auto set = [&](std::string_view name, const Source& source) {
    const FlatField* field = fields ? fields->Find(name) : nullptr;
    if (field)
      SetField(*component, *field, source);
    else
      Note(source.element, fmt::format("{} has no field \"{}\"", componentClass.Name(), name));
  };
  for (const pugi::xml_attribute attribute : node.attributes()) {
    // A class with its own field "enabled" gets the attribute as that field; for other classes it
    // switches the component on or off.
    if (std::string_view(attribute.name()) == "enabled" && !(fields && fields->Find("enabled")))
      component->SetEnabled(std::string_view(attribute.value()) != "false");
    else
      set(attribute.name(), {node, attribute.value()});
  }
  // A child element stands for a field too. It is passed as the source with no text, so that the
  // value comes from the element itself.
  for (const pugi::xml_node child : node)
    if (IsElement(child)) set(child.name(), {child, {}});
}

void SceneBuilder::CheckRequired(SceneObject& object, pugi::xml_node place) {
  // Parts copied from a template have no element in this document. They take the place of the
  // nearest object above that has one, so the message leads to where the template is used.
  if (const auto own = places_.find(&object); own != places_.end()) place = own->second;
  for (Component* component : object.Components()) {
    const auto own = places_.find(component);
    const pugi::xml_node here = own != places_.end() ? own->second : place;
    const FlatRecord* fields = FieldsOf(component->Class());
    if (!fields) continue;
    // Component and field must both match, as two components of one class share the same field
    // table.
    const auto isOffered = [&](const FlatField& field) {  // for the template's users to set
      return std::ranges::any_of(parameters_, [&](const Template::Parameter& parameter) {
        return parameter.component == component && parameter.field == &field;
      });
    };
    const auto isAsset = [](const FieldType& type) {
      return type.kind == FieldKind::Reference && type.Ops<ReferenceOps>().target == ReferenceOps::Target::Asset;
    };
    for (const FlatField& field : fields->fields) {
      if (purpose_ == ScenePurpose::Check && isAsset(*field.type)) continue;  // the check loads none
      // The element is noted once for each field left empty, so one pass shows everything that is
      // missing.
      if (field.field->required && IsEmpty(*field.type, field.At(SelfOf(*component))) && !isOffered(field))
        Note(here, fmt::format("{} of \"{}\" needs its field \"{}\"", component->Class().Name(), object.Name(),
                               field.field->name));
    }
  }
  for (SceneObject* child : object.Children()) CheckRequired(*child, place);
}

// Paths ---------------------------------------------------------------------------------------

std::optional<SceneBuilder::Target> SceneBuilder::Resolve(std::string_view path, SceneObject* self,
                                                          pugi::xml_node place) {
  // "Row/Label#Text" splits into the object path "Row/Label" and the class "Text". Without a "#"
  // the whole text is the path and the class is empty, which HasClass accepts for every component.
  const size_t hash = path.find('#');
  const std::string_view componentClass = hash == path.npos ? std::string_view() : path.substr(hash + 1);
  if (SceneObject* object = FindObject(path.substr(0, hash), self, componentClass))
    return Target{object, componentClass};
  Note(place, fmt::format("\"{}\" leads nowhere", path));
  return std::nullopt;
}

namespace {

SceneObject* FindBelow(SceneObject& object, std::string_view name, std::string_view rest) {
  // A matching name isn't enough: for "//Row/Label", a Row without a Label below is passed over
  // and the search goes on among its children.
  if (object.Name() == name)
    if (SceneObject* found = rest.empty() ? &object : object.FindChild(rest)) return found;
  for (SceneObject* child : object.Children())
    if (SceneObject* found = FindBelow(*child, name, rest)) return found;
  return nullptr;
}

bool HasClass(const Component& component, std::string_view name) {
  // The name of a base class fits too, if the class has a record to ask.
  if (name.empty() || component.Class().Name() == name) return true;
  const RecordClass* record = component.Class().Record();
  return record && record->IsA(name);
}

}  // namespace

SceneObject* SceneBuilder::FindObject(std::string_view path, SceneObject* self, std::string_view componentClass) const {
  if (path.starts_with("//")) {
    path.remove_prefix(2);
    const size_t slash = path.find('/');
    const std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    // Roots are searched in the order they were built, and the first match wins, however deep it
    // lies.
    for (SceneObject* root : roots_)
      if (SceneObject* found = FindBelow(*root, path.substr(0, slash), rest)) return found;
    return nullptr;
  }
  if (path.starts_with('/')) {
    path.remove_prefix(1);
    for (SceneObject* root : roots_) {
      const auto fits = [&](const Component* component) { return HasClass(*component, componentClass); };
      // A bare "/" means the template's object or, in a scene, the first root with a component of
      // the wanted class.
      if (path.empty() && (isTemplate_ || std::ranges::any_of(root->Components(), fits))) return root;
      if (path.empty()) continue;
      // A template has one root, so its name is left out: "/Title" is looked up below it. In a
      // scene the first part names the root, so "/Menu/Title" is Title below Menu.
      if (isTemplate_) return root->FindChild(path);
      const size_t slash = path.find('/');
      if (root->Name() != path.substr(0, slash)) continue;
      SceneObject* found = slash == path.npos ? root : root->FindChild(path.substr(slash + 1));
      // Roots may share a name; if the rest of the path fails below one, the next is tried.
      if (found) return found;
    }
    return nullptr;
  }
  SceneObject* object = self;
  // Each turn climbs one level and drops "../", three characters, or just the two of a final "..".
  // So "../../Label" goes up twice and leaves "Label". Climbing past the top gives null.
  while (object && (path == ".." || path.starts_with("../"))) {
    const bool isTemplateRoot = isTemplate_ && !roots_.empty() && object == roots_.front();
    object = isTemplateRoot ? nullptr : object->Parent();  // beyond are the other templates
    path.remove_prefix(std::min<size_t>(3, path.size()));
  }
  // An empty path or "." means the object reached so far.
  return object && !path.empty() && path != "." ? object->FindChild(path) : object;
}

Component* SceneBuilder::FindComponent(const Target& target, const std::function<bool(Component&)>& fits) const {
  // Components are tried in the object's own order, and `fits` is asked only about those of the
  // wanted class.
  for (Component* component : target.object->Components())
    if (HasClass(*component, target.componentClass) && fits(*component)) return component;
  return nullptr;
}

}  // namespace engine
