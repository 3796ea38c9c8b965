#pragma once

#include "game/cellar/Fields.h"

// A table of the game's design, which is refilled whenever its file is loaded.
class IStaticData {
 public:
  virtual ~IStaticData() = default;
  // Throws if something is wrong with the file.
  virtual void ReloadData(const Json::Value& root) = 0;
  virtual void Teardown() = 0;
};

// Tolerates wrong fields. Only the file as a whole must have the right type.
class TableReading final : public Json::Reading {
 public:
  void Problem(const std::string& text) override {
    if (_depth == 0) throw std::invalid_argument(text);
  }
  bool Converts(const char* expected) override {
    Problem(expected);
    return true;
  }
  void Enter(std::string_view) override { ++_depth; }
  void Leave() override { --_depth; }

 private:
  int _depth = 0;
};

// A table with the same structure as its file. Everything that it has returned stays valid and unchanged when
// the table is loaded again.
template <class Content>
class StaticTable : public IStaticData {
 public:
  using Shape = Content;

  void ReloadData(const Json::Value& root) override {
    Teardown();
    Content content{};
    TableReading reading;
    Json::FieldOf<Content>::Read(content, root, reading);
    Complete(content);
    _content = std::make_shared<const Content>(std::move(content));
  }
  void Teardown() override { _content = std::make_shared<const Content>(); }

 protected:
  const Content& Rows() const { return *_content; }

  template <class Row>
  std::shared_ptr<const Row> Share(const Row& row) const {
    return {_content, &row};
  }
  // Adds data that is not in the file.
  virtual void Complete(Content&) const {}

  template <class Row>
  static std::vector<std::string> KeysOf(const Json::OrderedMap<Row>& rows) {
    std::vector<std::string> keys;
    for (const auto& [key, row] : rows) keys.push_back(key);
    return keys;
  }

  // Null if the list has no such index.
  template <class Row>
  std::shared_ptr<const Row> ShareAt(const std::vector<Row>& rows, int64_t place) const {
    if (place < 0 || place >= std::ssize(rows)) return nullptr;
    return Share(rows[place]);
  }

 private:
  std::shared_ptr<const Content> _content = std::make_shared<const Content>();
};
