#pragma once

#include "engine/objects/Object.h"

// Compares what the screens say with what the player gets: the price on a button with what is paid, the
// rewards on a card or a screen with what is received, and the rewards announced before a fight in the arena
// or against a threat with those of the victory.
class Ledger {
 public:
  void Close() { _isClosed = true; }  // for tests with invented rewards
  void Watch();                       // in every frame
  void OnTap(Vec2 pixel);             // before the tap
  std::vector<std::string> Check();   // when everything has settled; returns what did not match

 private:
  using Amounts = std::map<std::string, int64_t>;  // by the id of a record, or the name of a currency

  struct Promise {
    Amounts amounts;
    size_t madeAt = 0;  // how many changes there were before it
    bool isMet = false;
    std::string trophies;  // for a victory, such as "+13-19"
  };

  static Amounts Holdings();
  static Amounts SaidBelow(const Object& object);
  static Amounts With(Amounts amounts, const std::optional<Promise>& price);
  // Whether some consecutive replies add up to exactly these amounts.
  bool HaveCome(const Amounts& amounts, size_t since) const;
  void ReadOfferOfFight();
  void CheckPrice(std::vector<std::string>& complaints);
  void CheckPromise(std::vector<std::string>& complaints);
  void CheckShelves(std::vector<std::string>& complaints);
  void CheckFight(std::vector<std::string>& complaints);

  bool _isClosed = false;
  Amounts _held;
  std::vector<Amounts> _changes;         // one for each reply that gave or took something
  std::optional<Promise> _price;         // on the button that was tapped last
  std::vector<Promise> _cards;           // several, if the player taps faster than the server replies
  std::optional<Promise> _fight;         // the one that is about to begin
  std::vector<Ref<Object>> _seen;        // shelves that were checked already
  std::vector<std::string> _complaints;  // since the last check
};
