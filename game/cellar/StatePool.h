#pragma once

#include "engine/base/Action.h"
#include "game/cellar/OptionsManager.h"
#include "json/Parser.h"
#include "json/Writer.h"

// A value for each key, stored on the device as one JSON object. Default values are not stored.
template <class T>
class StatePool {
 public:
  using ToJson = std::function<Json::Value(const T&)>;
  using FromJson = std::function<T(const Json::Value&)>;  // turns null into the default
  using OnChanged = Action<const std::string&, const T&>;

  StatePool(OptionsManager& options, std::string prefsKey, T defaultValue, ToJson toJsonValue,
            FromJson fromJsonValue, OnChanged onItemStateChanged = {})
      : _optionsManager(&options),
        _prefsKey(std::move(prefsKey)),
        _defaultValue(std::move(defaultValue)),
        _toJsonValue(std::move(toJsonValue)),
        _fromJsonValue(std::move(fromJsonValue)),
        _onItemStateChanged(std::move(onItemStateChanged)),
        _data(LoadData()) {}

  T Get(std::string_view key) const { return _fromJsonValue(_data[key]); }

  void Set(const std::string& key, const T& value) {
    const bool changes = Get(key) != value;
    if (value == _defaultValue) {
      _data.Remove(key);
    } else {
      _data.SetItem(key, _toJsonValue(value));
    }
    Save();
    if (changes) _onItemStateChanged(key, value);
  }

  // Removes all other keys.
  void GarbageCollect(const std::vector<std::string>& liveKeys) {
    const Json::Value kept = Json::Value::Object();
    for (const std::string& key : liveKeys) {
      if (_data.Has(key) && Get(key) != _defaultValue) kept.SetItem(key, _data[key]);
    }
    _data = kept;
    Save();
  }

 private:
  Json::Value LoadData() const {
    try {
      const Json::Value stored = Json::Parser::Parse(_optionsManager->GetStringSlow(_prefsKey, "{}"));
      if (stored.IsObject()) return stored;
    } catch (const std::exception&) {
      // The next save replaces what cannot be read.
    }
    return Json::Value::Object();
  }
  void Save() { _optionsManager->SetStringSlow(_prefsKey, Json::Writer::Write(_data, false)); }

  Ref<OptionsManager> _optionsManager;
  std::string _prefsKey;
  T _defaultValue;
  ToJson _toJsonValue;
  FromJson _fromJsonValue;
  OnChanged _onItemStateChanged;
  Json::Value _data;
};
