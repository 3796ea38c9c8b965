#include "tools/check/DataSource.h"

#include "json/Text.h"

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

// A source without elements is one that has moved, and nobody would look at it any more.
void ValidateData(ContentReading& content, const DataSource& source) {
  bool isEmpty = true;
  for (const std::string& file : FilesOf(content, source.file)) {
    const Json::Value root = IsTable(file) ? content.Open(file) : content.OpenFile(file);
    content.Select(root, source.elements, [&](const Json::Value& element) {
      isEmpty = false;
      content.Validate(source.sourceName, [&] {
        for (const ValidateElement& rule : source.rules) rule.Validate(content, element);
      });
    });
  }
  content.Expect(!isEmpty, "there is no " + source.sourceName + " at \"" + source.elements + "\"");
}

const Check check([](ContentReading& content) {
  for (const DataSource& source : Sources()) ValidateData(content, source);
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
          [](ContentReading& content, const Json::Value& value) { content.Costs(value); }};
}
