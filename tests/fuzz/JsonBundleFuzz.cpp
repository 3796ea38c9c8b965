#include "json/Compiler.h"
#include "json/JsonBundle.h"
#include "json/LZFCompression.h"
#include "json/Parser.h"

// The first bytes say where a file lies in a bundle. The rest becomes the chunks of that bundle.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
  using Json::Value;
  int32_t place[4];
  if (size < sizeof place + 1) return 0;
  std::memcpy(place, data, sizeof place);
  const std::string_view rest(data + sizeof place + 1, size - sizeof place - 1);
  const Value file = Value::Array({0, place[0], place[1], place[2], place[3], data[sizeof place] % 2 != 0});
  const Value chunks =
      Value::Array({Value::Data(rest.substr(0, rest.size() / 2)), Value::Data(rest.substr(rest.size() / 2))});
  try {
    Json::JsonBundle(Value::Array({"bundle", 0, Value::Object({{"file", file}}), chunks})).GetFile("file");
  } catch (const std::exception&) {
  }

  std::string back(rest.size(), '\0');
  if (Json::LZFCompression::Expand(Json::LZFCompression::Compress(rest), back) != rest.size() || back != rest)
    std::abort();
  return 0;
}
