#include <regex>

#include "json/Text.h"
#include "tools/check/Quotes.h"

// The code must fill all placeholders of a text: T("greeting", {{"name", player}}) fills "Hello {name}".
namespace {

// The next argument of a call, up to the comma or bracket that ends it.
std::string_view Argument(std::string_view code) {
  size_t end = 0;
  for (int32_t depth = 0; end < code.size(); ++end) {
    const char c = code[end];
    if (depth == 0 && (c == ',' || c == ')')) break;
    if (c == '"') end = EndOfQuote(code, end);
    if (c == '(' || c == '{') ++depth;
    if (c == ')' || c == '}') --depth;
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
  static const std::regex call(R"(\bT\()"), quoted(R"x("(\w+)")x"), given(R"x(\{"(\w+)",)x"),
      asked(R"(\{(\w+)\})");
  const Json::Value texts = content.Table("Text_English");
  ForEachSource(content, "game", [&](const std::string& path, const std::string& source) {
    content.Blame(path);
    for (std::sregex_iterator found(source.begin(), source.end(), call), end; found != end; ++found) {
      const std::string_view code = std::string_view(source).substr(found->position() + found->length());
      const std::string_view ids = Argument(code), rest = code.substr(ids.size());
      const std::string_view list = rest.starts_with(',') ? Json::Trim(Argument(rest.substr(1))) : "{{";
      if (!list.starts_with("{{")) continue;  // the contents of a variable are unknown
      const std::set<std::string> values = Found(list, given);
      for (const std::string& id : Found(ids, quoted)) {
        for (const std::string& name : Found(texts[id].View(), asked))
          content.Expect(values.contains(name),
                         "nothing fills the {" + name + "} of the text \"" + id + "\"");
      }
    }
  });
});

}  // namespace
