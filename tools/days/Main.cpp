#include <iomanip>
#include <iostream>

#include "tools/days/OrdinaryPlayer.h"

// days [--days N] [--seed N] [--diary]
//
// Simulates an ordinary player, day by day, with the real server and real battles, and prints what he has
// reached each day. The diary lists everything that he does.
namespace {

std::string TeamOf(const OrdinaryPlayer& player) {
  std::string team;
  for (const Json::Value& hero : player.Heroes().Team())
    team += (team.empty() ? "" : " ") + hero["Level"].Text() + "/" + hero["Rank"].Text() + "/" +
            hero["GearLevel"].Text();
  return team;
}

void Print(const OrdinaryPlayer& player, const OrdinaryPlayer::Day& day) {
  std::string news;
  for (const std::string& one : day.news) news += (news.empty() ? "" : ", ") + one;
  std::cout << std::setw(3) << day.number << std::setw(5) << std::lround(day.minutes) << std::setw(5)
            << std::lround(day.waited) << std::setw(5) << day.won << std::setw(5) << day.lost << std::setw(5)
            << day.swept << std::setw(8) << day.threats << std::setw(11) << player.LastBattle()
            << std::setw(6) << player.Level() << std::setw(7) << player.Heroes().Heroes().Size() << "  "
            << std::left << std::setw(34) << TeamOf(player) << std::right << std::setw(7)
            << player.Held("HeroPoints") << std::setw(7) << player.Held("Tempus") << std::setw(7)
            << player.Held("Energy") << "  " << news << std::endl;
}

}  // namespace

int main(int count, char** arguments) {
  int32_t days = 7;
  uint32_t seed = 1;
  bool diary = false;
  try {
    for (int i = 1; i < count; ++i) {
      const std::string_view name = arguments[i];
      if (name == "--diary") {
        diary = true;
      } else if (name == "--days" && i + 1 < count) {
        days = std::stoi(arguments[++i]);
      } else if (name == "--seed" && i + 1 < count) {
        seed = static_cast<uint32_t>(std::stoi(arguments[++i]));
      } else {
        throw std::invalid_argument("days [--days N] [--seed N] [--diary]");
      }
    }
    const BattleContent battles;
    OrdinaryPlayer player(battles, seed);
    if (diary) player.WriteDiary(&std::cout);
    std::cout << "day  min idle  won lost swept threats   battle level heroes  "
                 "team: level/rank/gear                gold stones energy  new"
              << std::endl;
    for (int32_t day = 0; day < days; ++day) Print(player, player.PlayDay());
    return 0;
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << std::endl;
    return 1;
  }
}
