#include "game/common/Managers.h"

#include "engine/base/Bin.h"
#include "engine/base/Log.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/ManagerOrder.h"
#include "game/common/OstrelApp.h"

namespace {

struct Roll {
  std::vector<Managers::Entry> entries;
  std::map<std::string, size_t, std::less<>> places;
};

Roll& TheRoll() {
  static Roll roll;
  return roll;
}

std::optional<size_t> PlaceOf(std::string_view name) {
  const auto found = TheRoll().places.find(name);
  return found == TheRoll().places.end() ? std::nullopt : std::optional(found->second);
}

// For each step.
const std::vector<std::vector<Managers::Order>>& AllOrders() {
  using namespace ManagerOrder;
  static const std::vector<std::vector<Managers::Order>> orders = {
      {preSetUp, analytics, setUpBeforeScene, setUp, withEnvironment, {&ui, 1}},
      {loadData},
      {update},
      {lateUpdate},
      {unloadData},
      {tearDownFirst, tearDown, tearDownLast}};
  return orders;
}

using Places = std::vector<size_t>;

// The places of the managers that have this step, but are named in none of its lists.
const Places& Others(Managers::Step step) {
  static const std::vector<Places> others = [] {
    std::vector<Places> found(AllOrders().size());
    for (const auto& [name, place] : TheRoll().places) {
      const Managers::Entry& entry = TheRoll().entries[place];
      const auto lists = [&name](Managers::Order order) { return std::ranges::count(order, name) > 0; };
      for (size_t each = 0; each < found.size(); ++each) {
        const bool isMade = entry.madeAnew && each == static_cast<size_t>(Managers::Step::SetUp);
        const bool needsTurn = entry.steps[each] || isMade;
        if (needsTurn && std::ranges::none_of(AllOrders()[each], lists)) found[each].push_back(place);
      }
    }
    return found;
  }();
  return others[static_cast<size_t>(step)];
}

Places PlacesIn(Managers::Step step, Managers::Order order) {
  Places places;
  for (const std::string_view name : order) {
    if (const std::optional<size_t> place = PlaceOf(name)) places.push_back(*place);
    if (name == ManagerOrder::others) places.insert(places.end(), Others(step).begin(), Others(step).end());
  }
  return places;
}

}  // namespace

size_t Managers::Enlist(Entry entry) {
  Roll& roll = TheRoll();
  roll.places[entry.name] = roll.entries.size();
  roll.entries.push_back(std::move(entry));
  return roll.entries.size() - 1;
}

DataLoader Managers::DataOf(OstrelApp& app) {
  return app.GetDataManager().TextLoader();
}

std::vector<std::string> Managers::Mismatches() {
  std::vector<std::string> mismatches;
  for (const std::vector<Order>& lists : AllOrders()) {
    for (const Order order : lists) {
      for (const std::string_view name : order) {
        if (name == ManagerOrder::others || PlaceOf(name)) continue;
        mismatches.push_back(std::string(name) +
                             " has a turn and is not there: see game/common/ManagerOrder.h");
      }
    }
  }
  return mismatches;
}

Managers::Managers(OstrelApp& app) : _app(app), _managers(TheRoll().entries.size()) {
  for (const std::string& mismatch : Mismatches()) LoggingManager::LogError(mismatch);
}

// The newest first, because a manager may use those that were made before it.
Managers::~Managers() {
  for (size_t place = 0; place < _managers.size(); ++place) {
    if (TheRoll().entries[place].madeAnew) _managers[place].reset();
  }
  for (; !_made.empty(); _made.pop_back()) _managers[_made.back()].reset();
}

void* Managers::Find(size_t place) {
  const Entry& entry = TheRoll().entries[place];
  if (!_managers[place] && !entry.madeAnew) {
    _managers[place] = entry.make(_app);
    _made.push_back(place);
  }
  return _managers[place].get();
}

void* Managers::At(size_t place) {
  void* manager = Find(place);
  if (!manager) throw EmptyReference(*TheRoll().entries[place].type);
  return manager;
}

void Managers::Run(Step step, Order order) {
  for (const size_t place : PlacesIn(step, order)) {
    const Entry& entry = TheRoll().entries[place];
    if (step == Step::SetUp && entry.madeAnew) {
      // Code of the old manager may be running right now.
      Bin::Add(std::make_unique<std::shared_ptr<void>>(std::exchange(_managers[place], entry.make(_app))));
    }
    const Call& call = entry.steps[static_cast<size_t>(step)];
    void* manager = call ? Find(place) : nullptr;
    if (!manager) continue;
    // If one throws in every frame, the others go on. Otherwise the pop-up about it would never appear.
    const bool isFrame = step == Step::Update || step == Step::LateUpdate;
    const auto run = [&] { call(manager, _app); };
    isFrame ? Guarded(run, [&] { return entry.name; }) : run();
  }
}

std::vector<std::string_view> Managers::StillLoading(Order order) {
  std::vector<std::string_view> names;
  for (const size_t place : PlacesIn(Step::LoadData, order)) {
    const Entry& entry = TheRoll().entries[place];
    if (entry.isLoaded && !entry.isLoaded(At(place))) names.push_back(entry.name);
  }
  return names;
}
