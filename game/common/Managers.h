#pragma once

#include "game/cellar/DataLoader.h"

class OstrelApp;

// Everything that the application owns, by class name. This class does not know the managers: each registers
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

  static size_t Enlist(Entry entry);  // returns its place
  static DataLoader DataOf(OstrelApp& app);
  // The names in ManagerOrder.h that belong to no manager.
  static std::vector<std::string> Mismatches();

  explicit Managers(OstrelApp& app);
  ~Managers();

  // A manager that lives as long as the application is made when it is first needed.
  void* Find(size_t place);
  void* At(size_t place);

  void Run(Step step, Order order);
  std::vector<std::string_view> StillLoading(Order order);

 private:
  OstrelApp& _app;
  std::vector<std::shared_ptr<void>> _managers;  // by place
  std::vector<size_t> _made;                     // the lasting ones, the oldest first
};
