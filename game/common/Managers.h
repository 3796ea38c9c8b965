#pragma once

#include "game/cellar/DataLoader.h"

class OstrelApp;

// Everything that the application owns, by the names of the classes. It knows none of them: each has enlisted
// itself with a Managed.
class Managers {
 public:
  enum class Step { SetUp, LoadData, Update, LateUpdate, UnloadData, TearDown, Count };
  using Call = std::function<void(void* manager, OstrelApp& app)>;
  using Order = std::span<const std::string_view>;

  struct Entry {
    std::string name;
    const std::type_info* type;
    bool madeAnew;
    std::function<std::shared_ptr<void>(OstrelApp&)> make;
    std::array<Call, static_cast<size_t>(Step::Count)> steps;
    std::function<bool(const void* manager)> isLoaded;
  };

  static size_t Enlist(Entry entry);  // gives its place
  static DataLoader DataOf(OstrelApp& app);
  // The turns in ManagerOrder.h that nobody takes.
  static std::vector<std::string> Mismatches();

  explicit Managers(OstrelApp& app);
  ~Managers();

  // One that is as old as the application is made when it is first asked for.
  void* Find(size_t place);
  void* At(size_t place);

  void Run(Step step, Order order);
  std::vector<std::string_view> StillLoading(Order order);

 private:
  OstrelApp& _app;
  std::vector<std::shared_ptr<void>> _managers;  // by place
  std::vector<size_t> _made;                     // the places of the lasting ones, the oldest first
};
