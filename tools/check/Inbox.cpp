#include "game/data/records/Reward.h"
#include "tools/check/ContentReading.h"

namespace {

void CheckMessage(ContentReading& content, const Json::Value& message) {
  if (message.Has("rewards")) content.Read<std::vector<Reward>>(message, "rewards");
  const Json::Value ids = message["localization"];
  for (const char* key : {"from", "subject", "header", "body", "buttonLabel"}) {
    if (ids.IsObject() ? ids[key].AsBoolean() : ids.AsBoolean()) content.NamesIn(message, key, "text");
  }
  if (message.Has("image")) content.NamesIn(message, "image", "asset");
}

void CheckLetters(ContentReading& content) {
  content.Each(content.OpenFile("server/Letters.json"), [&](const Json::Value& letter) {
    content.In(letter, "message", [&](const Json::Value& message) { CheckMessage(content, message); });
  });
}

void CheckDailySpin(ContentReading& content) {
  const Json::Value spin = content.OpenFile("server/DailySpin.json");
  content.Costs(spin, "cost");
  content.Read<std::vector<Reward>>(spin, "rewards");
}

// Every month of every year has the same days.
void CheckLoginRewards(ContentReading& content) {
  const Json::Value years = content.Open("LoginRewards");
  if (years.IsEmpty()) return;
  content.In(years, years.MemberNames().front(), [&](const Json::Value& months) {
    content.Each(months[0],
                 [&](const Json::Value& day) { content.NamesIn(day, "Reward", day["Type"].View()); });
  });
}

const Check checks[] = {Check(&CheckLetters), Check(&CheckDailySpin), Check(&CheckLoginRewards)};

}  // namespace
