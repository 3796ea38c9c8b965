#pragma once

#include "engine/objects/References.h"

// What happens on an event, such as a click or the end of a tween, in order. Layouts fill this list:
//   "onClick": [{"on": ":InboxTabGroup", "do": "OnClickTab", "with": "Tabs/News:InboxTab"}]
// and code can add to it, replace it or run it. The list may change while it runs.
class Handlers {
 public:
  void Add(Action<> action) { _entries.push_back({std::move(action)}); }
  void AddOnce(Action<> action) { _entries.push_back({std::move(action), true}); }
  void Set(Action<> action) {
    Clear();
    Add(std::move(action));
  }
  void Remove(const Action<>& action);
  void Clear() { _entries.clear(); }
  bool IsEmpty() const { return _entries.empty(); }
  size_t Count() const { return _entries.size(); }
  // Runs the present entries, in order. Those that were added by AddOnce are removed from the list first.
  void Run();

 private:
  friend struct Json::FieldOf<Handlers>;
  struct Entry {
    Action<> action;
    bool once = false;
    // From a layout: an operation of a component.
    Ref<Component> on;
    std::string operation;
    std::any argument;  // nothing, a Ref<Component>, a Ref<Object> or a Json::Value
  };
  static void RunEntry(const Entry& entry);

  std::vector<Entry> _entries;
};

template <>
struct Json::FieldOf<Handlers> {
  static void Read(Handlers& field, const Value& value, Reading& reading);
  static Value Write(const Handlers&) { return Value(); }
  static void Copy(Handlers& to, const Handlers& from, Copying& copying);
};
