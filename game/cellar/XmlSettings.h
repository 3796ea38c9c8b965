#pragma once

#include "json/Standard.h"

class INamedSetting {
 public:
  virtual ~INamedSetting() = default;
  virtual const std::string& Name() const = 0;
};

class Setting final : public INamedSetting {
 public:
  Setting(std::string name, std::string value) : _name(std::move(name)), _value(std::move(value)) {}
  const std::string& Name() const override { return _name; }
  const std::string& Value() const { return _value; }

 private:
  std::string _name;
  std::string _value;
};

using SettingList = std::vector<std::shared_ptr<const INamedSetting>>;

class ListSetting final : public INamedSetting {
 public:
  explicit ListSetting(std::string name, SettingList items = {})
      : _name(std::move(name)), _settings(std::move(items)) {}
  const std::string& Name() const override { return _name; }
  const SettingList& Items() const { return _settings; }

 private:
  std::string _name;
  SettingList _settings;
};

// Named settings. Their names may be looked up in upper or lower case.
class Settings {
 public:
  explicit Settings(SettingList settings = {}) : _settings(std::move(settings)) {}

  // The first one of that name; null when there is none or when it is of another class.
  template <class T>
  std::shared_ptr<const T> Get(std::string_view name) const {
    return std::dynamic_pointer_cast<const T>(Find(name));
  }
  Setting Get(std::string_view name, std::string_view absent) const;
  const SettingList& All() const { return _settings; }

 private:
  std::shared_ptr<const INamedSetting> Find(std::string_view name) const;

  SettingList _settings;
};

// Reads <value Name="..." Value="..."/> anywhere in a document. <values Name="..."> makes a list of all
// settings that follow it.
class XmlSettings {
 public:
  static Settings Load(const std::string& path);  // throws std::runtime_error if the file cannot be read
};
