#include <charconv>
#include <iostream>

#include "json/Writer.h"
#include "tools/simulate/BattleContent.h"
#include "tools/simulate/Simulator.h"

// simulate --battle RECORD.json [--content DIR] [--seed N] [--times K] [--hand] [--log]
//
// Fights the battle of a record, and prints one JSON object: its "result" as the game would upload it, its
// "turns", and the "log" with a line for each turn. The AI plays both sides, or with --hand an attentive
// player plays the heroes. DIR has the data files; without it, the game's own are used. With --times, each
// battle gets the next seed, and the object has the totals.
namespace {

struct Options {
  std::string battle;
  std::string content;
  int32_t seed = 1;
  int32_t times = 1;
  bool hand = false;
  bool log = false;
};

int32_t NumberOf(std::string_view option, std::string_view text, int32_t least) {
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  if (error == std::errc() && end == text.end() && number >= least) return number;
  throw std::invalid_argument(std::string(option) + " wants a whole number from " + std::to_string(least));
}

Options Parse(std::span<char*> arguments) {
  Options options;
  for (size_t i = 1; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    const auto value = [&] {
      if (++i == arguments.size()) throw std::invalid_argument(std::string(name) + " wants a value");
      return arguments[i];
    };
    if (name == "--battle") {
      options.battle = value();
    } else if (name == "--content") {
      options.content = value();
    } else if (name == "--seed") {
      options.seed = NumberOf(name, value(), 0);
    } else if (name == "--times") {
      options.times = NumberOf(name, value(), 1);
    } else if (name == "--hand") {
      options.hand = true;
    } else if (name == "--log") {
      options.log = true;
    } else {
      throw std::invalid_argument("There is no option " + std::string(name));
    }
  }
  if (options.battle.empty()) throw std::invalid_argument("--battle is missing");
  if (options.log && options.times > 1) throw std::invalid_argument("--log is for one battle");
  return options;
}

void PrintOne(Simulator& simulator, const Options& options) {
  std::vector<std::string> log;
  const Tally tally = simulator.Fight(options.seed, options.log ? &log : nullptr);
  std::cout << R"({"result":)" << Json::Writer::Write(simulator.Result().Store(), false) << R"(,"turns":)"
            << tally.turns;
  if (options.log) {
    std::cout << R"(,"log":[)";
    for (const std::string& line : log)
      std::cout << (&line == &log.front() ? "\n" : ",\n") << Json::Writer::Write(line, false);
    std::cout << "\n]";
  }
  std::cout << "}" << std::endl;
}

void PrintMany(Simulator& simulator, const Options& options) {
  const Tally tally = simulator.FightOnAllCores(options.seed, options.times);
  const auto mean = [&](int64_t sum) { return static_cast<float>(sum) / static_cast<float>(tally.battles); };
  Json::Builder printed;
  printed["battles"] = tally.battles;
  printed["conquered"] = tally.conquered;
  const auto& [lost, one, two, three] = tally.stars;
  printed["stars"] = Json::Value::Array({lost, one, two, three});
  printed["turns"] = mean(tally.turns);
  printed["fewestTurns"] = tally.fewestTurns;
  printed["mostTurns"] = tally.mostTurns;
  printed["deaths"] = mean(tally.deaths);
  std::cout << Json::Writer::Write(printed, false) << std::endl;
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = Parse({arguments, static_cast<size_t>(count)});
    const BattleContent content(options.content);
    std::cerr << content.Complaints();
    Simulator simulator(content, content.ReadBattle(options.battle), options.hand);
    (options.times == 1 ? PrintOne : PrintMany)(simulator, options);
    return 0;
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
  }
}
