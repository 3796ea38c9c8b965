#include "tools/check/Quotes.h"

// Checks the names that the code has in quotes: all "tf_" texts, everything that it passes directly to one of
// these functions, and the members that the server reads.
namespace {

constexpr std::pair<std::string_view, std::string_view> takers[] = {
    {"T(", "text"},
    {"SetSpriteName(", "sprite"},
    {"UISoundManager::Play(", "UI sound"},
    {"GetUISoundManager().PlaySound(", "UI sound"},
    {"PlayUISoundEventName, ", "UI sound"},
    {"GetSoundManager().PlaySound(", "sound"},
};

std::string_view WhatIsNamed(std::string_view before, std::string_view name) {
  if (name.starts_with("tf_")) return "text";
  for (const auto& [taker, what] : takers) {
    if (!before.ends_with(taker)) continue;
    before.remove_suffix(taker.size());
    return before.empty() || !std::isalnum(static_cast<uint8_t>(before.back())) ? what : "";
  }
  return "";
}

// If a name is put together, only its beginning can be checked: "tf_rank_" + rank, "tf_page_{0}".
void CheckName(ContentReading& content, std::string_view what, std::string_view name,
               std::string_view after) {
  const std::string_view start = name.substr(0, name.find_first_of("{%"));
  if (start == name && !name.ends_with('_') && !after.starts_with(" +"))
    return content.Names(what, std::string(name));
  const auto next = content.All(what).lower_bound(start);
  content.Expect(next != content.All(what).end() && next->starts_with(start),
                 "no " + std::string(what) + " begins with \"" + std::string(start) + "\"");
}

const Check check([](ContentReading& content) {
  ForEachLine(content, "", [&](const std::string& path, int32_t number, std::string_view line) {
    content.Blame(path + ":" + std::to_string(number));
    ForEachQuote(line, [&](std::string_view before, std::string_view name, std::string_view after) {
      // If nothing ever writes a member, json["Name"] silently gives the server null.
      const bool isRead = path.starts_with("server/") && IsMember(before, after);
      const std::string_view what = isRead ? "member that anybody writes" : WhatIsNamed(before, name);
      if (!what.empty() && !name.empty()) CheckName(content, what, name, after);
    });
  });
});

}  // namespace
