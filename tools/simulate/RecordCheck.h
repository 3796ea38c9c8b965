#pragma once

#include "json/Type.h"

class CharacterInstance;
struct DesignData;

// Finds mistakes that the game would ignore or misread. Each check throws at the first mistake, with the file
// and the place in it.
class RecordCheck final : private Json::Reading {
 public:
  RecordCheck(std::string file, const DesignData& design) : _file(std::move(file)), _design(design) {}

  void CheckBattle(const Json::Value& record);
  // Returns a line for each problem that the rules report, but that does not keep a move from being played.
  std::string CheckMoves(const Json::Value& records);
  void CheckHeroStats(const Json::Value& table);

 private:
  using Ids = std::unordered_set<std::string>;

  void Problem(const std::string& text) override;
  void Names(std::string_view what, const std::string& name) override;
  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }

  template <class T>
  T Read(const Json::Value& record);
  void ForEach(const Json::Value& list, const std::function<void(const Json::Value&)>& check);
  Ids CheckCharacters(const Json::Value& record, const std::string& key, const Ids& taken);
  void CheckCharacter(const CharacterInstance& character, const std::string& aiProfile) const;
  void CheckSide(const Json::Value& record, const std::string& side, const Ids& members);
  void CheckEncounters(const Json::Value& encounters, const Ids& defenders);
  std::string AtPlace(const std::string& text) const;
  [[noreturn]] void Fail(const std::string& text) const { throw std::runtime_error(AtPlace(text)); }

  std::string _file;
  const DesignData& _design;
  std::vector<std::string> _place;
};
