#include "engine/objects/Handlers.h"

#include "engine/base/Log.h"

void Handlers::Remove(const Action<>& action) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.action == action; });
}

void Handlers::Run() {
  const std::vector<Entry> now = _entries;
  std::erase_if(_entries, [](const Entry& entry) { return entry.once; });
  for (const Entry& entry : now) {
    Guarded([&] { RunEntry(entry); },
            [&] { return entry.operation.empty() ? "a handler" : "handler " + entry.operation; });
  }
}

void Handlers::RunEntry(const Entry& entry) {
  if (entry.operation.empty()) return entry.action();
  if (!entry.on) return;
  const Json::Operation* operation = entry.on->Class().FindOperation(entry.operation);
  operation->Call(entry.on->Whole(), entry.argument);
}

void Json::FieldOf<Handlers>::Read(Handlers& field, const Value& value, Reading& reading) {
  if (!value.IsArray()) return reading.Problem("a list of handlers is expected");
  field._entries.clear();
  for (const Value item : value.Elements()) {
    if (!item["on"].IsString() || item.Size() != 2 + item.Has("with")) {
      reading.Problem("a handler has \"on\", \"do\" and perhaps \"with\"");
      continue;
    }
    Handlers::Entry entry;
    FieldOf<Ref<Component>>::Read(entry.on, item["on"], reading);
    entry.operation = item["do"].Text();
    if (!entry.on) continue;  // already reported
    if (!entry.on->Class().FindOperation(entry.operation)) {
      reading.Problem(entry.on->Class().Name() + " has no operation \"" + entry.operation + "\"");
      continue;
    }
    const Value with = item["with"];
    auto* layout = dynamic_cast<LayoutReading*>(&reading);
    if (with.IsString() && with.View().find(':') != std::string_view::npos) {
      Ref<Component> component;
      FieldOf<Ref<Component>>::Read(component, with, reading);
      entry.argument = component;
    } else if (Ref<Object> object = with.IsString() ? layout->FindObject(with.View()) : nullptr) {
      entry.argument = object;
    } else if (!with.IsNull()) {
      entry.argument = with;
    }
    field._entries.push_back(std::move(entry));
  }
}

void Json::FieldOf<Handlers>::Copy(Handlers& to, const Handlers& from, Copying& copying) {
  to._entries = from._entries;
  for (Handlers::Entry& entry : to._entries) {
    const Ref<Component> on = entry.on;
    FieldOf<Ref<Component>>::Copy(entry.on, on, copying);
    if (const auto* component = std::any_cast<Ref<Component>>(&entry.argument)) {
      Ref<Component> copied;
      FieldOf<Ref<Component>>::Copy(copied, *component, copying);
      entry.argument = copied;
    } else if (const auto* object = std::any_cast<Ref<Object>>(&entry.argument)) {
      Ref<Object> copied;
      FieldOf<Ref<Object>>::Copy(copied, *object, copying);
      entry.argument = copied;
    }
  }
}
