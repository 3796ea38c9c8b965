#include "engine/base/Log.h"
#include "engine/content/Bundle.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/ui/framework/LocalizedText.h"
#include "json/Parser.h"
#include "tools/check/ContentReading.h"

// Builds every layout and scene like the game does, and loads all other written assets.
namespace {

// "Effects/Spark" of "assets/Effects/Spark.layout.json".
std::string AssetPathOf(const std::string& file) {
  const size_t begin = file.find('/') + 1;
  return file.substr(begin, file.find('.', file.rfind('/')) - begin);
}

// Checks the toolkit's own fields, because their types do not say what they name. Only names that are written
// in this layout count. Mistakes in a piece that it uses are reported for that piece.
class WidgetCheck {
 public:
  WidgetCheck(ContentReading& content, const Json::Value& layout) : _content(content) {
    content.EachText(layout, [this](const Json::Value& text) { _written.insert(text.Text()); });
  }

  void Visit(const Object& object) {
    _content.Enter(object.Name());
    for (const std::unique_ptr<Component>& component : object.Components()) {
      if (const auto* label = dynamic_cast<const Label*>(component.get())) CheckText(*label);
      if (const auto* sprite = dynamic_cast<const Sprite*>(component.get())) CheckSprite(*sprite);
      if (const auto* button = dynamic_cast<const Button*>(component.get())) CheckButton(*button);
    }
    for (const std::unique_ptr<Object>& child : object.Children()) Visit(*child);
    _content.Leave();
  }

 private:
  bool IsWritten(const std::string& name) const { return !name.empty() && _written.contains(name); }

  void CheckText(const Label& label) {
    const std::string& text = label.Text();
    if (!IsWritten(text) || !LocalizedText::IsTextId(text)) return;
    _content.Names("text", text);
    _content.Expect(label.Owner().Get<LocalizedText>() != nullptr,
                    "players read the id: there is no LocalizedText beside the label");
  }

  void CheckSprite(const Sprite& sprite) {
    const std::string& name = sprite.SpriteName();
    if (IsWritten(name))
      _content.Expect(sprite.UsedAtlas()->Has(name), "there is no sprite \"" + name + "\"");
  }

  void CheckButton(const Button& button) {
    for (const std::string& name : {button.hoverSprite, button.pressedSprite, button.disabledSprite}) {
      if (IsWritten(name)) _content.Names("sprite", name);
    }
  }

  ContentReading& _content;
  std::unordered_set<std::string> _written;
};

class AssetCheck final : public Tracked {
 public:
  explicit AssetCheck(ContentReading& content) : _content(content) {
    Resources::SetPackage(content.Package());
    Resources::AddLoader(typeid(Texture), ".png", [](const std::string&, std::string) {
      return std::make_unique<Texture>(Image(1, 1));  // the packer has drawn it, and nobody looks at it here
    });
    Log::SetPrinted(false);
    Log::Listen({this, &AssetCheck::Hear});
  }

  // Everything that ships with the game must work without bundles.
  void Run() {
    CheckFolder("resources/");
    CheckMadeLayouts("props/", "Props/");
    CheckMadeLayouts("figures/", "Figures/");
    CheckScreenLists();
    OpenBundles();
    CheckFolder("assets/");
    CheckVistas();
  }

 private:
  static bool IsLayout(const std::string& file) {
    return file.ends_with(".layout.json") ||
           (file.ends_with(".json") && AssetPathOf(file).starts_with("Scenes/"));
  }

  static bool IsShader(const std::string& file) {
    return file.ends_with(".glsl") && !AssetPathOf(file).starts_with("Shaders/Include/");
  }

  // Mistakes in an asset are reported for its own file, so assets come before the layouts that use them.
  void CheckFolder(std::string_view folder) {
    std::vector<std::string> layouts;
    for (const std::string& file : _content.Files()) {
      if (!file.starts_with(folder)) continue;
      if (IsLayout(file)) {
        layouts.push_back(file);
      } else if (file.ends_with(".json") || IsShader(file)) {
        Load(file);
      }
    }
    for (const std::string& file : layouts) CheckLayout(_content.OpenFile(file), AssetPathOf(file));
  }

  void Load(const std::string& file) {
    _content.Blame("content/" + file);
    _hearsLog = true;
    Resources::Load(AssetPathOf(file), typeid(Asset));
    _hearsLog = false;
  }

  void Hear(const std::string& text, const std::string&, LogKind kind) {
    const bool isError = kind == LogKind::Error || kind == LogKind::Exception;
    const bool isCircle = text.ends_with("needs itself");  // which no single file shows
    if (isError && (_hearsLog || isCircle)) _content.Problem(text);
  }

  void CheckLayout(const Json::Value& layout, const std::string& name) {
    try {
      const std::unique_ptr<Object> root = Layout::Read(layout, name, &_content);
      WidgetCheck(_content, layout).Visit(*root);
    } catch (const std::exception& problem) {
      _content.Problem(problem.what());
    }
  }

  void CheckMadeLayouts(std::string_view folder, const std::string& madeIn) {
    const Folder resources(_content.Package() + "/Resources");
    for (const std::string& file : _content.Files()) {
      if (!file.starts_with(folder)) continue;
      const std::string name = madeIn + AssetPathOf(file);
      _content.Blame("content/" + file);
      if (const auto text = resources.Read(name + ".layout.json"))
        CheckLayout(Json::Parser::Parse(*text), name);
    }
  }

  void CheckScreenLists() {
    for (const std::string& file : _content.Files()) {
      if (!file.starts_with("resources/") || !file.ends_with("/Screens.json")) continue;
      const std::string folder = file.substr(0, file.rfind('/') + 1);
      _content.Each(_content.OpenFile(file), [&](const Json::Value& layout) {
        _content.Expect(bool(Resources::Load<Template>(AssetPathOf(folder + layout.Text()))),
                        "there is no layout \"" + layout.Text() + "\"");
      });
    }
  }

  // If an arena does not have the view that a battle names, the game would silently use any other.
  void CheckVistas() {
    std::map<std::string, std::set<std::string>> vistas;
    for (const auto& [id, arena] : _content.Records("Arena").Members()) {
      const std::string scene = "Scenes/" + arena["SceneAsset"].Text();
      const std::unique_ptr<Object> root = Layout::Read(_content.File("resources/" + scene + ".json"), scene);
      for (const Ref<TacticalEncounterLayout>& vista : root->GetAllInTree<TacticalEncounterLayout>(true))
        vistas[std::string(id)].insert(vista->Name());
    }
    _content.In(_content.Open("ProtoDB"), "ScriptedBattle", [&](const Json::Value& battles) {
      _content.Each(battles, [&](const Json::Value& battle) {
        const std::string room = battle["Room"].Text();
        _content.Expect(room.empty() || vistas[battle["Arena"].Text()].contains(room),
                        "its arena has no vista \"" + room + "\"");
      });
    });
  }

  void OpenBundles() {
    const std::string folder = _content.Package() + "/Delivery/Assets/VersionedBundles/";
    for (const std::string& file : Folder(folder).Names()) _bundles.push_back(Bundle::Open(folder + file));
  }

  ContentReading& _content;
  std::vector<std::unique_ptr<Bundle>> _bundles;
  bool _hearsLog = false;
};

const Check check([](ContentReading& content) { AssetCheck(content).Run(); });

}  // namespace
