#pragma once

#include "json/Value.h"

namespace Json {

class TypeInfo;
enum class ParseObjectFlag : int32_t;

// All texts and member names are escaped, and can be read back unchanged, whatever they contain. Data becomes
// <Base64>, which the parser does not read.
class Writer {
 public:
  static std::string Write(const Value& value, bool prettyPrint = true, std::string_view tab = "    ",
                           int32_t startingCapacity = 1024);
  // Throws std::ios_base::failure if it cannot write everything.
  static void Write(const Value& value, std::ostream& stream, bool prettyPrint = true,
                    std::string_view tab = "    ", int32_t startingCapacity = 1024);

  // Writes on another thread, and calls the callback there. The tree may change meanwhile. The future reports
  // errors, and its destructor waits until the writing has ended.
  [[nodiscard]] static std::future<void> WriteAsync(const Value& value,
                                                    std::function<void(std::string)> callback,
                                                    bool prettyPrint = true, std::string tab = "    ",
                                                    int32_t startingCapacity = 1024);
  // The stream must exist until then.
  [[nodiscard]] static std::future<void> WriteAsync(const Value& value, std::ostream& stream,
                                                    std::function<void()> callback, bool prettyPrint = true,
                                                    std::string tab = "    ",
                                                    int32_t startingCapacity = 1024);

  // Fills an object from a tree. To call this, include json/Reflection.h. Members that are missing or null
  // keep their values. Throws std::invalid_argument for a name that does not exist in an enum, or does not
  // fit the keys of a map.
  template <class T>
  static void WriteToReflection(const Value& value, T& object, ParseObjectFlag flags);
  // The same for an object whose class is known only at run time.
  static void WriteToObjectReflection(const Value& value, void* object, ParseObjectFlag flags,
                                      const TypeInfo& type);
};

}  // namespace Json
