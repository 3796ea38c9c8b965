#include "game/cellar/Parameter.h"

#include <cxxabi.h>

#include <filesystem>

#include "game/cellar/LoggingManager.h"
#include "json/Value.h"

namespace {

std::string NameOf(const std::type_info& type) {
  const std::unique_ptr<char, decltype(&std::free)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
  return name ? name.get() : type.name();
}

}  // namespace

bool Parameter::IsNothing(const std::any& param) {
  const Json::Value* json = If<Json::Value>(param);
  if (json) return json->IsNull() || (json->IsObject() && json->IsEmpty());
  return !param.has_value() || If<std::nullptr_t>(param);
}

std::string Parameter::Complaint(const std::any& param, const std::type_info& wanted, const char* reader) {
  return "Invalid data type " + (param.has_value() ? NameOf(param.type()) : "<null>") + " passed to " +
         std::filesystem::path(reader).stem().string() + ", which reads " + NameOf(wanted);
}

void Parameter::Report(const std::any& param, const std::type_info& wanted, const char* reader) {
  LoggingManager::LogError(Complaint(param, wanted, reader));
}
