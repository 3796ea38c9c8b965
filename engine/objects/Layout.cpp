#include "engine/objects/Layout.h"

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/objects/DescribedAsset.h"
#include "engine/objects/Layers.h"
#include "json/Parser.h"

namespace {

// The members that an object in a layout may have, and those that "set" may change.
constexpr std::string_view structureKeys[] = {"use", "into", "components", "children", "set"};
constexpr std::string_view placeKeys[] = {"name", "tag", "active", "position", "rotation", "scale", "layer"};

}  // namespace

// Builds all objects first and sets their fields afterwards, so that a reference may lead anywhere in the
// tree.
class TreeReader final : public OutsideReading {
 public:
  explicit TreeReader(std::string name, Json::Reading* listener = nullptr)
      : _name(std::move(name)), _listener(listener) {}

  std::unique_ptr<Object> Read(const Json::Value& layout);
  void Build(Object& object, const Json::Value& node);
  void SetFields();

  void Problem(const std::string& text) override {
    if (!_listener) return Log::Error("Layout " + _name + ", " + _place + ": " + text);
    _listener->Enter(_place);
    _listener->Problem(text);
    _listener->Leave();
  }

  void Names(std::string_view what, const std::string& name) override {
    if (!_listener) return;
    _listener->Enter(_place);
    _listener->Names(what, name);
    _listener->Leave();
  }

  Ref<Object> FindObject(std::string_view path) override {
    if (const Ref<Object> outside = OutsideReading::FindObject(path)) return outside;
    return path.empty() ? Ref<Object>(_root) : _root->FindChild(path);
  }

 private:
  struct Pending {
    std::string place;
    Component* component;
    const Json::Field* field;
    Json::Value value;
  };

  std::unique_ptr<Object> Make(const Json::Value& node);
  void RefuseUnknownKeys(const Json::Value& node, std::span<const std::string_view> besidesPlace);
  void BuildComponent(Object& object, const Json::Value& node);
  void Override(Object& object, std::string_view target, const Json::Value& value);
  void Await(Component& component, std::string_view name, const Json::Value& value);

  std::string _name;
  Json::Reading* _listener;
  std::string _place;
  Object* _root = nullptr;
  std::vector<Pending> _pending;
};

std::unique_ptr<Object> TreeReader::Read(const Json::Value& layout) {
  _place = _name.substr(_name.rfind('/') + 1);
  std::unique_ptr<Object> root = Make(layout);
  root->SetName(_place);
  _root = root.get();
  Build(*root, layout);
  SetFields();
  return root;
}

// A new object, or a copy of the layout that is used.
std::unique_ptr<Object> TreeReader::Make(const Json::Value& node) {
  if (const std::string piece = node["use"].Text(); !piece.empty()) {
    if (const Ref<Template> used = Resources::Load<Template>(piece)) return TreeCopying::Copy(used->Root());
    Problem("there is no layout \"" + piece + "\" to use");
  }
  return std::unique_ptr<Object>(new Object("Object"));
}

void TreeReader::Build(Object& object, const Json::Value& node) {
  if (node.Has("name")) object.SetName(node["name"].Text());
  _place = object.Path();
  if (!node.IsObject()) return Problem("an object is expected");
  RefuseUnknownKeys(node, structureKeys);
  Layout::Place(object, node, *this);
  for (const Json::Value component : node["components"].Elements()) BuildComponent(object, component);
  for (const Json::Value child : node["children"].Elements()) {
    _place = object.Path();
    std::unique_ptr<Object> made = Make(child);
    Object& below = *made;
    Ref<Object> parent = &object;
    if (const std::string inside = child["into"].Text(); !inside.empty()) {
      parent = object.FindChild(inside);
      if (!parent) Problem("\"into\" names no object \"" + inside + "\"");
    }
    if (!parent) parent = &object;
    if (child["use"].IsNull()) below.SetLayer(parent->Layer());  // unless it names its own
    parent->Attach(std::move(made));
    Build(below, child);
  }
  for (const auto [target, value] : node["set"].Members()) Override(object, target, value);
}

void TreeReader::RefuseUnknownKeys(const Json::Value& node, std::span<const std::string_view> besidesPlace) {
  for (const auto [key, value] : node.Members()) {
    if (std::ranges::count(placeKeys, key) + std::ranges::count(besidesPlace, key) == 0)
      Problem("an object has no \"" + std::string(key) + "\"");
  }
}

void TreeReader::BuildComponent(Object& object, const Json::Value& node) {
  _place = object.Path();
  const std::string name = node.IsString() ? node.Text() : node["class"].Text();
  const Json::TypeInfo* type = Json::TypeInfo::Find(name);
  if (!type) return Problem("there is no class \"" + name + "\"");
  if (!type->Is(Json::TypeInfo::Of<Component>())) return Problem(name + " is no component");
  Component& component = object.Add(*type);
  for (const auto [field, value] : node.Members()) {
    if (field != "class") Await(component, field, value);
  }
}

// "path:Class.field" from the used piece's root, or "path:Class" with an object of several fields.
void TreeReader::Override(Object& object, std::string_view target, const Json::Value& value) {
  _place = object.Path();
  const size_t colon = target.find(':');
  const size_t dot = target.rfind('.');
  const std::string_view path = target.substr(0, colon);
  const Ref<Object> found = path.empty() ? Ref<Object>(&object) : object.FindChild(path);
  if (!found) return Problem("\"set\" names no object \"" + std::string(path) + "\"");
  if (colon == target.npos) {
    RefuseUnknownKeys(value, {});
    return Layout::Place(*found, value, *this);
  }
  const bool namesField = dot != target.npos && dot > colon;
  if (!namesField && !value.IsObject()) return Problem("\"" + std::string(target) + "\" names no field");
  const std::string_view className = target.substr(colon + 1, namesField ? dot - colon - 1 : target.npos);
  const Ref<Component> component = found->Get(className);
  if (!component)
    return Problem("\"set\" finds no " + std::string(className) + " at \"" + std::string(path) + "\"");
  if (namesField) return Await(*component, target.substr(dot + 1), value);
  for (const auto [field, each] : value.Members()) Await(*component, field, each);
}

void TreeReader::Await(Component& component, std::string_view name, const Json::Value& value) {
  const Json::Field* field = component.Class().FindField(name);
  if (!field) return Problem(component.Class().Name() + " has no field \"" + std::string(name) + "\"");
  _pending.push_back({_place, &component, field, value});
}

void TreeReader::SetFields() {
  for (const Pending& pending : _pending) {
    _place = pending.place + ":" + pending.component->Class().Name() + "." + std::string(pending.field->name);
    pending.field->kind->read(pending.field->In(pending.component->Whole()), pending.value, *this);
  }
}

void Layout::Place(Object& object, const Json::Value& node, Json::Reading& reading) {
  for (const auto [key, value] : node.Members()) {
    if (key == "name") object._name = value.Text();
    if (key == "tag") object._tag = value.Text();
    if (key == "active") object._activeSelf = value.AsBoolean();
    if (key == "position") Json::FieldOf<Vec3>::Read(object._position, value, reading);
    if (key == "rotation") {
      Vec3 degrees;
      Json::FieldOf<Vec3>::Read(degrees, value, reading);
      object._rotation = FromEuler(degrees);
    }
    if (key == "scale" && value.IsNumber()) object._scale = Vec3(value.AsFloat());
    if (key == "scale" && !value.IsNumber()) Json::FieldOf<Vec3>::Read(object._scale, value, reading);
    if (key == "layer") {
      const std::optional<int32_t> layer = value.IsInt() ? value.AsInt() : Layers::Find(value.View());
      if (!layer) reading.Problem("there is no layer \"" + value.Text() + "\"");
      object.SetLayerOfTree(layer.value_or(0));
    }
  }
}

std::unique_ptr<Object> Layout::Read(const Json::Value& layout, const std::string& name,
                                     Json::Reading* listener) {
  return TreeReader(name, listener).Read(layout);
}

std::unique_ptr<Object> Layout::ReadScene(const std::string& name) {
  const Ref<TextAsset> text = Resources::Load<TextAsset>("Scenes/" + name);
  if (!text) {
    Log::Error("There is no scene \"" + name + "\"");
    return nullptr;
  }
  std::unique_ptr<Object> root;
  Guarded([&] { root = Read(Json::Parser::Parse(text->Text()), "Scenes/" + name); },
          [&] { return "scene " + name; });
  Resources::Unload(text);
  return root;
}

Ref<Object> Layout::Show(const std::string& path, Ref<Object> parent) {
  const Ref<Template> found = Resources::Load<Template>(path);
  return found ? Object::Copy(found->Root(), std::move(parent)) : nullptr;
}

static const ResourceLoader loader(typeid(Template), ".layout.json",
                                   [](const std::string& path, std::string bytes) {
                                     return std::make_unique<Template>(
                                         Layout::Read(Json::Parser::Parse(bytes), path));
                                   });
