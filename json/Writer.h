#pragma once

#include "json/Value.h"

namespace Json {

class TypeInfo;
enum class ParseObjectFlag : int32_t;

// Every text and member name is escaped and reads back as it was, whoever typed it. Data becomes <Base64>,
// which the parser does not read.
class Writer {
 public:
  static std::string Write(const Value& value, bool prettyPrint = true, std::string_view tab = "    ",
                           int32_t startingCapacity = 1024);
  // Throws std::ios_base::failure if not all of it arrives.
  static void Write(const Value& value, std::ostream& stream, bool prettyPrint = true,
                    std::string_view tab = "    ", int32_t startingCapacity = 1024);

  // Writes on another thread and calls back there. The tree may change meanwhile. A failure waits in the
  // future, whose end waits for the writing.
  [[nodiscard]] static std::future<void> WriteAsync(const Value& value,
                                                    std::function<void(std::string)> callback,
                                                    bool prettyPrint = true, std::string tab = "    ",
                                                    int32_t startingCapacity = 1024);
  // The stream must last until then.
  [[nodiscard]] static std::future<void> WriteAsync(const Value& value, std::ostream& stream,
                                                    std::function<void()> callback, bool prettyPrint = true,
                                                    std::string tab = "    ",
                                                    int32_t startingCapacity = 1024);

  // Fills an object from a tree; whoever calls it includes json/Reflection.h. A member that is missing or
  // null keeps its value. Throws std::invalid_argument for a name that is no member of an enum or no key of a
  // map.
  template <class T>
  static void WriteToReflection(const Value& value, T& object, ParseObjectFlag flags);
  // The same for an object whose class is known only at run time.
  static void WriteToObjectReflection(const Value& value, void* object, ParseObjectFlag flags,
                                      const TypeInfo& type);
};

}  // namespace Json
