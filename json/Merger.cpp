#include "json/Merger.h"

namespace Json {

void Merger::Merge(Value& target, const Value& options) {
  if (options.IsNull()) return;
  if (options.IsObject()) {
    for (const auto& [key, option] : options.Members()) {
      Value item = target[key];
      Merge(item, option);
      target.SetItem(key, item);
    }
  } else if (options.IsArray()) {
    for (int32_t i = 0; i < options.Size(); ++i) {
      Value item = target[i];
      Merge(item, options[i]);
      target.SetItem(i, item);
    }
  } else {
    target = options;
  }
}

}  // namespace Json
