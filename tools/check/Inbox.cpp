#include "game/data/records/Reward.h"
#include "tools/check/DataSource.h"

namespace {

void CheckMessage(ContentReading& content, const Json::Value& message) {
  const Json::Value ids = message["localization"];
  for (const char* key : {"from", "subject", "header", "body", "buttonLabel"}) {
    if (ids.IsObject() ? ids[key].AsBoolean() : ids.AsBoolean()) content.NamesIn(message, key, "text");
  }
}

const DataSource sources[] = {
    {"Letter",
     "server/Letters.json",
     "*/message",
     {ValidateRecord<std::vector<Reward>>("rewards", Nullable),
      ValidateAssetManifestElement("image", Nullable),
      {"", false, &CheckMessage}}},
    {"DailySpin",
     "server/DailySpin.json",
     "",
     {ValidateCost("cost"), ValidateRecord<std::vector<Reward>>("rewards")}},
};

// Every month of every year has the same days.
const Check loginRewards([](ContentReading& content) {
  const Json::Value years = content.Open("LoginRewards");
  if (years.IsEmpty()) return;
  content.In(years, years.MemberNames().front(), [&](const Json::Value& months) {
    content.Each(months[0],
                 [&](const Json::Value& day) { content.NamesIn(day, "Reward", day["Type"].View()); });
  });
});

}  // namespace
