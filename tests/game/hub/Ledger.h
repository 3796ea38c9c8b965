#pragma once

#include "engine/objects/Object.h"

// Holds what the screens say against what the player then has: a price that is tapped against what the purse
// loses, rewards that a card offers or a screen hands over against what has come in, and what a victory in
// the arena or at a threat is to bring against what it brought.
class Ledger {
 public:
  void Close() { _isClosed = true; }  // for a test that makes rewards up
  void Watch();                       // every frame
  void OnTap(Vec2 pixel);             // before the finger comes down
  std::vector<std::string> Check();   // once everything has settled: what has not come as it was said

 private:
  using Amounts = std::map<std::string, int64_t>;  // by the id of a record, or the name of a currency

  struct Promise {
    Amounts amounts;
    size_t madeAt = 0;  // so many changes had been seen
    bool isMet = false;
    std::string trophies;  // of a victory: "+13-19"
  };

  static Amounts Holdings();
  static Amounts SaidBelow(const Object& object);
  static Amounts With(Amounts amounts, const std::optional<Promise>& price);
  // Whether some replies that came one after the other have brought just that.
  bool HaveCome(const Amounts& amounts, size_t since) const;
  void ReadOfferOfFight();
  void CheckPrice(std::vector<std::string>& complaints);
  void CheckPromise(std::vector<std::string>& complaints);
  void CheckShelves(std::vector<std::string>& complaints);
  void CheckFight(std::vector<std::string>& complaints);

  bool _isClosed = false;
  Amounts _held;
  std::vector<Amounts> _changes;         // one for each reply that brought or took something
  std::optional<Promise> _price;         // that has been tapped last
  std::vector<Promise> _cards;           // one after the other: who is quick taps the next before the reply
  std::optional<Promise> _fight;         // that is about to begin
  std::vector<Ref<Object>> _seen;        // shelves
  std::vector<std::string> _complaints;  // since the last check
};
