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
  Controllers()[name] = actions;
}

const Controller::Action& Controller::Find(std::string_view controller, std::string_view action) {
  const auto found = Controllers().find(controller);
  if (found == Controllers().end()) throw Refusal("There is no controller \"" + Printable(controller) + "\"");
  const auto known = std::ranges::find(found->second, action, &Action::name);
  if (known == found->second.end())
    throw Refusal(std::string(controller) + " has no action \"" + Printable(action) + "\"");
  return *known;
}

std::string Call::Text(std::string_view name, size_t longest) const {
  const Json::Value value = body[name];
  if (!value.IsString() || value.View().size() > longest)
    throw Refusal("\"" + std::string(name) + "\" must be a text of at most " + std::to_string(longest) +
                  " bytes");
  return value.Text();
}

int64_t Call::Number(std::string_view name, int64_t lowest, int64_t highest) const {
  const Json::Value value = body[name];
  if (!value.IsInteger() || value.AsLong() < lowest || value.AsLong() > highest)
    throw Refusal("\"" + std::string(name) + "\" must be a number from " + std::to_string(lowest) + " to " +
                  std::to_string(highest));
  return value.AsLong();
}

void Call::Pay(const Json::Value& price) const {
  // A currency that is not named costs nothing.
  const Json::Value shown = body["Cost"];
  bool same = true;
  for (const auto& [currency, amount] : price.Members()) same &= shown[currency].AsLong() == amount.AsLong();
  for (const auto& [currency, amount] : shown.Members()) same &= price[currency].AsLong() == amount.AsLong();
  if (!same) throw Refusal("The price has changed");
  player.Pay(price);
}
