#include "game/ui/kit/badges/BadgeInput.h"

#include "engine/base/Bin.h"
#include "game/app/OstrelApp.h"
#include "game/cellar/EventManager.h"

// The bus refuses a listener that has left in this very frame, and a refresh leaves and comes back at once:
// so each set-up listens through a new one of these.
class BadgeInput::Subscription final : public Tracked, public IEventListener {
 public:
  Subscription(BadgeInput& input, EventManager& events, std::initializer_list<std::string_view> names)
      : _input(&input), _events(&events), _names(names.begin(), names.end()) {
    for (const std::string& name : _names) events.AddListener(this, name);
  }

  void End() {
    _input = nullptr;
    if (!_events) return;
    for (const std::string& name : _names) _events->DetachListener(this, name);
  }

  bool HandleEvent(const IEvent& event) override {
    if (_input) _input->OnEvent(event);
    return false;
  }

 private:
  Ref<BadgeInput> _input;
  Ref<EventManager> _events;
  std::vector<std::string> _names;
};

BadgeInput::BadgeInput(const Json::Value& args) : _args(args.IsObject() ? args : Json::Value::Object()) {}
BadgeInput::~BadgeInput() = default;

void BadgeInput::Setup(const BadgeContext&, Action<int32_t> onValueChanged) {
  _onValueChanged = std::move(onValueChanged);
}

void BadgeInput::Teardown() {
  if (_subscription) _subscription->End();
  Bin::Add(std::move(_subscription));
}

void BadgeInput::ListenTo(std::initializer_list<std::string_view> eventNames) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _subscription = std::make_unique<Subscription>(*this, app->GetEventManager(), eventNames);
}

BadgeDefinition::Range BadgeInput::Range() const {
  const Json::Value written = _args["range"];
  BadgeDefinition::Range range;
  if (written["min"].IsInt()) range.min = written["min"].AsInt();
  if (written["max"].IsInt()) range.max = written["max"].AsInt();
  return range;
}

int32_t BadgeInput::Clamp(int64_t value, BadgeDefinition::Range range) {
  const auto [low, high] = std::minmax(range.min, range.max);
  return static_cast<int32_t>(std::clamp<int64_t>(value, low, high));
}
