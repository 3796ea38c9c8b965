#pragma once

#include "json/Value.h"

// What the two JSON libraries share behind their faces. Only they look in here.
namespace Json {

enum class Dialect { Json, Local, Written };  // the last is Json as people should write it

// So many arrays and objects may lie inside each other in what is read.
constexpr int deepest = 512;

Value ParseText(std::string_view text, Dialect dialect);
std::string WriteText(const Value& value, bool pretty, std::string_view tab, int32_t capacity,
                      Dialect dialect);
Value ParseCompiled(std::shared_ptr<const std::string> file, uint32_t fileVersion, Dialect dialect);

}  // namespace Json
