#include "game/cellar/URLHandler.h"
#include "game/hub/SkyholmDoor.h"
#include "tools/check/ContentReading.h"

// Follows every link like the game does, up to the point where a player would see something.
namespace {

class Destinations : public Tracked {
 public:
  explicit Destinations(const ContentReading& content) : _content(content) {
    _handler.AddURLConfig("vorsk", "skyholm",
                          {this, [this](const auto&, const auto& query, bool&) {
                             _isThere = SkyholmDoor::TakesLinks(URLHandler::FirstValue(query, "room"));
                           }});
    _handler.AddURLConfig("vorsk", "focuson", {this, [this](const auto&, const auto& query, bool&) {
                                                 _isThere =
                                                     _content.IsThere("Map or ScriptedBattle",
                                                                      URLHandler::FirstValue(query, "id"));
                                               }});
    _handler.AddURLConfig("ui", "show", {this, [this](const auto&, const auto& query, bool&) {
                                           _isThere = _content.IsThere(
                                               "screen", URLHandler::FirstValue(query, "uikey"));
                                         }});
    for (const char* outside : {"http", "https"})
      _handler.AddURLConfig(outside, URLHandler::ALL_RESOURCES,
                            {this, [this](const auto&, const auto&, bool&) { _isThere = true; }});
  }

  bool Has(const std::string& link) {
    _isThere = false;
    _handler.HandleURL(link);
    return _isThere;
  }

 private:
  const ContentReading& _content;
  URLHandler _handler;
  bool _isThere = false;
};

const NameTest links("place for the link", [](const ContentReading& content, const std::string& link) {
  return Destinations(content).Has(link);
});

// Links in plain texts are checked, too.
const Check check([](ContentReading& content) {
  const auto follow = [&](const Json::Value& part) {
    content.EachText(part, [&](const Json::Value& text) {
      if (text.View().starts_with("vorsk://") || text.View().starts_with("ui://"))
        content.Names("place for the link", text.Text());
    });
  };
  for (const std::string& table : content.TableNames()) follow(content.Open(table));
  follow(content.OpenFile("server/Letters.json"));
});

}  // namespace
