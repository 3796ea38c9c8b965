#pragma once

#include "game/ui/framework/UIElement.h"

// The data of a pop-up; each kind has a record of its own.
struct IPopupData {
  virtual ~IPopupData() = default;
};
using PopupData = std::shared_ptr<IPopupData>;

// The usual levels of importance. Other numbers are possible, too; a larger one is more important.
enum class PopupImportance : int32_t {
  Unimportant = 0,
  Normal = 10,
  Alert = 25,
  Action = 50,
  LoginBonuses = 60,
  PurchaseAction = 80,
  FTUEHighlightAction = 90,
  Notification = 100,
  Error = 200,
  Important = 99999,
};

// The base of every pop-up. It gets its data every time it is made, and closes on the back key.
class PopupBehaviour : public UIElement {
 public:
  static void Describe(Type<PopupBehaviour>& type);

  // The parameter of every pop-up.
  struct Param {
    PopupData popupData;
    std::string guid;
    bool permanent = false;
  };

  std::string Guid;  // of the pop-up that it shows

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override { Close(); }
  void SetNiceNameForSceneObject(const std::string& label);

  virtual void Setup(const PopupData& /*data*/, bool /*permanent*/) {}
  virtual void Teardown() {}

 protected:
  // Runs a button's action, which may close the pop-up. If the action's owner is gone, this closes it.
  void Run(const Action<PopupBehaviour&>& action) { action.FellSilent() ? Close() : action(*this); }

  // Returns the data as the record that this class expects. If it is something else, logs an error and
  // returns null.
  template <class T>
  std::shared_ptr<T> Expect(const PopupData& data) const {
    if (data && typeid(*data) == typeid(T)) return std::static_pointer_cast<T>(data);
    ReportInvalidData(data);
    return nullptr;
  }

 private:
  void ReportInvalidData(const PopupData& data) const;
};
