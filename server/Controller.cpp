#include "server/Controller.h"

#include "server/Text.h"

namespace {

using Actions = std::vector<Controller::Action>;

std::map<std::string_view, Actions>& Controllers() {
  static std::map<std::string_view, Actions> controllers;
  return controllers;
}

}  // namespace

Controller::Controller(std::string_view name, std::initializer_list<Action> actions) {
  Actions& known = Controllers()[name];
  for (const Action& action : actions) {
    if (std::ranges::count(known, action.name, &Action::name) > 0)
      throw std::logic_error(std::string(name) + " has two actions " + std::string(action.name));
    known.push_back(action);
  }
}

const Controller::Action& Controller::Find(std::string_view controller, std::string_view action,
                                           bool withDebug) {
  const auto found = Controllers().find(controller);
  if (found == Controllers().end() || (controller == debug && !withDebug))
    throw Refusal("There is no controller \"" + Printable(controller) + "\"");
  const auto known = std::ranges::find(found->second, action, &Action::name);
  if (known == found->second.end())
    throw Refusal(std::string(controller) + " has no action \"" + Printable(action) + "\"");
  return *known;
}

void Call::Pay(const Json::Value& price, std::string_view shownAs) const {
  constexpr int32_t mostCurrencies = 50;
  // A currency that the body does not name costs nothing.
  const Input shown = body[shownAs];
  const auto agrees = [&](std::string_view currency) {
    return shown[currency].Or(0).Number(INT64_MIN, INT64_MAX) == price[currency].AsLong();
  };
  bool same = true;
  for (const auto& [currency, amount] : price.Members()) same &= agrees(currency);
  for (const auto& [currency, amount] : shown.Members(mostCurrencies)) same &= agrees(currency);
  if (!same) throw Refusal("The price has changed");
  player.Pay(price);
}
