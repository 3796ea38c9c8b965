#include "game/common/Managers.h"

#include "engine/base/Bin.h"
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
  using namespace ManagerOrder;
  const std::vector<Order> orders[] = {
      {preSetUp, analytics, setUpBeforeScene, setUp, withEnvironment, {&ui, 1}},
      {loadData},
      {update},
      {lateUpdate},
      {unloadData},
      {tearDownFirst, tearDown, tearDownLast}};
  constexpr const char* steps[] = {"be set up",       "load its data",   "be updated",
                                   "be updated late", "let its data go", "be torn down"};
  const std::string where = ": see game/common/ManagerOrder.h";
  std::vector<std::string> mismatches;
  for (const std::vector<Order>& lists : orders) {
    for (const Order order : lists) {
      for (const std::string_view name : order) {
        if (!PlaceOf(name)) mismatches.push_back(std::string(name) + " has a turn and is not there" + where);
      }
    }
  }
  for (const Entry& entry : TheRoll().entries) {
    for (size_t step = 0; step < entry.steps.size(); ++step) {
      const auto lists = [&](Order order) { return std::ranges::count(order, entry.name) > 0; };
      const bool needsTurn =
          entry.steps[step] || (entry.madeAnew && step == static_cast<size_t>(Step::SetUp));
      if (needsTurn && std::ranges::none_of(orders[step], lists)) {
        mismatches.push_back(entry.name + " has no turn to " + steps[step] + where);
      }
    }
  }
  return mismatches;
}

Managers::Managers(OstrelApp& app) : _app(app), _managers(TheRoll().entries.size()) {
  for (const std::string& mismatch : Mismatches()) LoggingManager::LogError(mismatch);
}

// Who was made later may lean on who was there before.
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
  for (const std::string_view name : order) {
    const std::optional<size_t> place = PlaceOf(name);
    if (!place) continue;
    const Entry& entry = TheRoll().entries[*place];
    if (step == Step::SetUp && entry.madeAnew) {
      // The old one may be what is running right now.
      Bin::Add(std::make_unique<std::shared_ptr<void>>(std::exchange(_managers[*place], entry.make(_app))));
    }
    const Call& call = entry.steps[static_cast<size_t>(step)];
    if (void* manager = call ? Find(*place) : nullptr) call(manager, _app);
  }
}

std::vector<std::string_view> Managers::StillLoading(Order order) {
  std::vector<std::string_view> names;
  for (const std::string_view name : order) {
    const std::optional<size_t> place = PlaceOf(name);
    const Entry* entry = place ? &TheRoll().entries[*place] : nullptr;
    if (entry && entry->isLoaded && !entry->isLoaded(At(*place))) names.push_back(name);
  }
  return names;
}
