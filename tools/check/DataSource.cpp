#include "tools/check/DataSource.h"

#include <sstream>

#include "game/data/records/Reward.h"

namespace {

std::deque<DataSource>& Sources() {
  static std::deque<DataSource> sources;
  return sources;
}

std::string Quoted(const std::string& text) {
  return "\"" + text + "\"";
}

bool IsTable(const std::string& file) {
  return file.find('/') == file.npos;
}

std::vector<std::string> FilesOf(const ContentReading& content, const std::string& file) {
  if (!file.ends_with('*')) return {file};
  const std::string_view start = std::string_view(file).substr(0, file.size() - 1);
  std::vector<std::string> files = IsTable(file) ? content.TableNames() : content.Files();
  std::erase_if(files, [start](const std::string& name) { return !name.starts_with(start); });
  return files;
}

Json::Value Open(ContentReading& content, const std::string& file) {
  return IsTable(file) ? content.Open(file) : content.OpenFile(file);
}

// If a source has no elements, its data has been moved, and would no longer be checked.
void ValidateData(ContentReading& content, const DataSource& source) {
  bool isEmpty = true;
  for (const std::string& file : FilesOf(content, source.file)) {
    const Json::Value root = Open(content, file);
    content.Select(root, source.elements, [&](const Json::Value& element) {
      isEmpty = false;
      content.Validate(source.sourceName, [&] {
        for (const ValidateElement& rule : source.rules) rule.Validate(content, element);
      });
    });
  }
  content.Expect(!isEmpty, "there is no " + source.sourceName + " at \"" + source.elements + "\"");
}

// The parts of the rules' paths that still lie ahead, on the way to a value.
using Paths = std::vector<std::string_view>;

// The rest of all paths that go on with this name, or with "=>".
Paths Behind(const Paths& paths, std::string_view name) {
  Paths rest;
  for (std::string_view path : paths) {
    if (path.starts_with('/')) path.remove_prefix(1);
    const bool isList = path.starts_with("=>");
    const size_t end = isList ? 2 : std::min({path.find('/'), path.find("=>"), path.size()});
    const std::string_view next = path.substr(0, end);
    const bool isMeant =
        next.ends_with('*') && name != "=>" ? name.starts_with(next.substr(0, end - 1)) : name == next;
    if (isMeant) rest.push_back(path.substr(end));
  }
  return rest;
}

constexpr std::string_view everything = "/**";

// If no rule leads to a member, nothing reads it.
void FindUnknown(ContentReading& content, const Json::Value& value, const Paths& paths) {
  const bool leadsOn = std::ranges::any_of(paths, [](std::string_view path) { return !path.empty(); });
  if (!leadsOn || std::ranges::count(paths, everything) > 0) return;
  content.Each(value, [&](const Json::Value& part) {
    const Paths inside = Behind(paths, value.IsArray() ? "=>" : content.Key());
    if (inside.empty()) return content.Problem("nobody reads this, or tools/check does not know it yet");
    FindUnknown(content, part, inside);
  });
}

// For each file, the paths of all rules of its sources.
std::map<std::string, std::vector<std::string>> KnownPaths(const ContentReading& content) {
  std::map<std::string, std::vector<std::string>> paths;
  for (const DataSource& source : Sources()) {
    for (const std::string& file : FilesOf(content, source.file)) {
      std::vector<std::string>& known = paths[file];
      for (const ValidateElement& rule : source.rules) {
        if (!rule.readsAll && rule.elementPath.empty()) continue;
        std::string path = source.elements + (rule.elementPath.empty() ? "" : "/") + rule.elementPath;
        if (rule.readsAll) path += everything;
        known.push_back(std::move(path));
      }
    }
  }
  return paths;
}

const Check check([](ContentReading& content) {
  for (const DataSource& source : Sources()) ValidateData(content, source);
  for (const auto& [file, paths] : KnownPaths(content)) {
    if (!content.IsReadByClass(file)) FindUnknown(content, Open(content, file), {paths.begin(), paths.end()});
  }
});

}  // namespace

DataSource::DataSource(const char* sourceName, const char* file, const char* elements,
                       std::vector<ValidateElement> rules)
    : sourceName(sourceName), file(file), elements(elements), rules(std::move(rules)) {
  Sources().push_back(*this);
}

void ValidateElement::Validate(ContentReading& content, const Json::Value& element) const {
  content.Select(element, elementPath, [&](const Json::Value& value) {
    if (!value.IsEmpty()) {
      if (test) test(content, value);
    } else if (!nullable) {
      content.Problem(ValidationErrorType::NullValue, "Null Value at " + Quoted(elementPath));
    }
  });
}

ValidateElement ValidateBoolean(const char* elementPath, bool nullable) {
  return {elementPath, nullable, [elementPath](ContentReading& content, const Json::Value& value) {
            if (value.IsBoolean()) return;
            content.Problem(
                ValidationErrorType::InvalidBoolean,
                "Invalid boolean value " + Quoted(value.Text()) + " at path " + Quoted(elementPath));
          }};
}

ValidateElement ValidateEnum(const Json::EnumTable& enumeration, const char* elementPath, bool nullable) {
  return {
      elementPath, nullable, [&enumeration](ContentReading& content, const Json::Value& value) {
        const std::string text = value.Text();
        if (enumeration.Find(text)) return;
        const auto isMember = [&text](const auto& member) { return std::to_string(member.value) == text; };
        if (std::ranges::any_of(enumeration.Members(), isMember)) return;
        content.Problem(ValidationErrorType::InvalidEnumeration, "Invalid enumeration value " + Quoted(text) +
                                                                     " of type " +
                                                                     Quoted(std::string(enumeration.Name())));
      }};
}

ValidateElement ValidateStringArrayElement(std::vector<std::string> allowed, const char* elementPath,
                                           bool nullable) {
  return {elementPath, nullable,
          [allowed = std::move(allowed), elementPath](ContentReading& content, const Json::Value& value) {
            if (std::ranges::find(allowed, value.Text()) != allowed.end()) return;
            std::string list;
            for (const std::string& text : allowed) list += (list.empty() ? "" : ",") + text;
            content.Problem(ValidationErrorType::InvalidStringArrayValue,
                            "Invalid string array value " + Quoted(value.Text()) + " at path " +
                                Quoted(elementPath) + " of array [" + list + "]");
          }};
}

ValidateElement ValidateNumber(const char* elementPath, Range range, bool nullable) {
  return {elementPath, nullable, [range](ContentReading& content, const Json::Value& value) {
            const auto number =
                value.IsReal() ? double{value.AsFloat()} : static_cast<double>(value.AsLong());
            const bool isNumber = value.IsNumber() && !value.IsBoolean();
            if (isNumber && number >= range.least && number <= range.most) return;
            std::ostringstream expected;
            expected << "a number";
            if (std::isfinite(range.least)) expected << " from " << range.least;
            if (std::isfinite(range.most)) expected << " to " << range.most;
            content.Problem(expected.str() + " is expected");
          }};
}

ValidateElement ValidateLocStringElement(const char* elementPath, bool nullable) {
  return ValidateDataSourceReference("text", elementPath, nullable);
}

ValidateElement ValidateAssetManifestElement(const char* elementPath, bool nullable) {
  return ValidateDataSourceReference("asset", elementPath, nullable);
}

ValidateElement ValidateDataSourceReference(const char* dataSourceTypes, const char* elementPath,
                                            bool nullable) {
  return {elementPath, nullable, [dataSourceTypes](ContentReading& content, const Json::Value& value) {
            if (!value.IsArray() && !value.IsObject()) return content.Names(dataSourceTypes, value.Text());
            content.EachText(value,
                             [&](const Json::Value& name) { content.Names(dataSourceTypes, name.Text()); });
          }};
}

ValidateElement ValidateCost(const char* elementPath, bool nullable) {
  return {elementPath, nullable,
          [](ContentReading& content, const Json::Value& value) { content.Costs(value); }, ReadsAll};
}

ValidateElement ValidateRewards(const char* elementPath, bool nullable) {
  return ValidateRecord<std::vector<Reward>>(elementPath, nullable);
}
