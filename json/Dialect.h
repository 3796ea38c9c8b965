#pragma once

#include "json/Value.h"

// Internal code that both JSON libraries share. Only for their own files.
namespace Json {

enum class Dialect { Json, Local, Written };  // Written is for files that people write, with stricter rules

// How deeply arrays and objects may be nested in what is read.
constexpr int deepest = 512;

Value ParseText(std::string_view text, Dialect dialect);
std::string WriteText(const Value& value, bool pretty, std::string_view tab, int32_t capacity,
                      Dialect dialect);
Value ParseCompiled(std::shared_ptr<const std::string> file, uint32_t fileVersion, Dialect dialect);

}  // namespace Json
