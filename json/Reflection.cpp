#include "json/Reflection.h"

namespace Json {

void Writer::WriteToObjectReflection(const Value& value, void* object, ParseObjectFlag flags,
                                     const TypeInfo& type) {
  ObjectReading reading(flags);
  type.Read(object, value, reading);
}

}  // namespace Json
