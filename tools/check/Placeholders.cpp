#include <regex>

#include "tools/check/Quotes.h"

// A text asks only for what the code hands it: T("greeting", {{"name", player}}) fills "Hello {name}".
namespace {

// Up to the bracket that closes this one.
std::string_view Inside(std::string_view code) {
  size_t end = 1;
  for (int32_t depth = 1; end < code.size() && depth > 0; ++end) {
    if (code[end] == '{') ++depth;
    if (code[end] == '}') --depth;
  }
  return code.substr(0, end);
}

std::set<std::string> Found(std::string_view text, const std::regex& pattern) {
  std::set<std::string> names;
  for (std::cregex_iterator found(text.begin(), text.end(), pattern), end; found != end; ++found)
    names.insert(found->str(1));
  return names;
}

const Check check([](ContentReading& content) {
  static const std::regex call(R"x(\bT\("(\w+)",\s*(?=\{\{"))x"), given(R"x(\{"(\w+)",)x"),
      asked(R"(\{(\w+)\})");
  const Json::Value texts = content.Table("Text_English");
  ForEachSource(content, "game", [&](const std::string& path, const std::string& source) {
    for (std::sregex_iterator found(source.begin(), source.end(), call), end; found != end; ++found) {
      const std::set<std::string> values =
          Found(Inside(std::string_view(source).substr(found->position() + found->length())), given);
      content.Blame(path);
      for (const std::string& name : Found(texts[found->str(1)].View(), asked)) {
        content.Expect(values.contains(name),
                       "nothing fills the {" + name + "} of the text \"" + found->str(1) + "\"");
      }
    }
  });
});

}  // namespace
