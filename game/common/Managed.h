#pragma once

#include "game/common/Managers.h"
#include "game/common/OstrelApp.h"

// Registers a manager with the application: one static object in its .cpp file, and its getter beside it.
//
//   static const Managed<VFXManager> managed({.setUp = &VFXManager::Setup});
//   VFXManager& VFXManager::Current() { return managed.Of(*OstrelApp::Instance()); }
//
// ManagerOrder.h says when each step runs.
template <class T>
class Managed {
 public:
  // A method or a function of the manager, which may also take the application or the loader of data files.
  struct Step {
    Step() = default;
    template <class F>
    Step(F function)
        : call([function](void* manager, OstrelApp& app) {
            T& self = *static_cast<T*>(manager);
            if constexpr (std::is_invocable_v<F, T&>) {
              std::invoke(function, self);
            } else if constexpr (std::is_invocable_v<F, T&, OstrelApp&>) {
              std::invoke(function, self, app);
            } else {
              std::invoke(function, self, Managers::DataOf(app));
            }
          }) {}

    Managers::Call call;
  };

  struct Steps {
    bool madeAnew = false;  // by every set-up; otherwise the manager lives as long as the application
    std::unique_ptr<T> (*make)(OstrelApp&) = nullptr;  // for constructors with a parameter
    Step setUp, loadData;
    bool (T::*isLoaded)() const = nullptr;  // the boot waits for it
    Step update, lateUpdate, unloadData, tearDown;
  };

  explicit Managed(const Steps& steps = {}) {
    Managers::Entry entry{.name = Json::ClassName(typeid(T)), .type = &typeid(T), .madeAnew = steps.madeAnew};
    entry.make = [make = steps.make](OstrelApp& app) -> std::shared_ptr<void> {
      if constexpr (std::is_default_constructible_v<T>) {
        if (!make) return std::make_unique<T>();
      }
      return make(app);
    };
    entry.steps = {steps.setUp.call,      steps.loadData.call,   steps.update.call,
                   steps.lateUpdate.call, steps.unloadData.call, steps.tearDown.call};
    if (const auto isLoaded = steps.isLoaded) {
      entry.isLoaded = [isLoaded](const void* manager) {
        return (static_cast<const T*>(manager)->*isLoaded)();
      };
    }
    _place = Managers::Enlist(std::move(entry));
  }

  // Throws if the set-up makes the manager and has not run yet. In that case, Find returns null.
  T& Of(const OstrelApp& app) const { return *static_cast<T*>(app.GetManagers().At(_place)); }
  T* Find(const OstrelApp& app) const { return static_cast<T*>(app.GetManagers().Find(_place)); }

 private:
  size_t _place;
};
