#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/Writer.h"

// Any text that can be parsed can also be written, compiled and copied, without changing its value.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
  try {
    const Json::Value value = Json::Parser::Parse({data, size});
    const std::string text = Json::Writer::Write(value, size % 2);
    const Json::Value copy = Json::Factory::Clone(value);
    if (Json::Writer::Write(copy, size % 2) != text) std::abort();
    if (Json::Compiler::Compile(copy) != Json::Compiler::Compile(value)) std::abort();
    Json::Compiler::Parse(Json::Compiler::Compile(value));
  } catch (const Json::ParseException&) {
  }
  return 0;
}
