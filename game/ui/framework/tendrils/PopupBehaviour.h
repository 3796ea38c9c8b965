#pragma once

#include "game/ui/framework/UIElement.h"

// The data of a pop-up; each kind has a record of its own.
struct IPopupData {
  virtual ~IPopupData() = default;
};
using PopupData = std::shared_ptr<IPopupData>;

// The usual importances. Any other number will do; larger is more important.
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

// The base of every pop-up: it gets its data when it is shown, each time it is made anew, and closes on the
// back key.
class PopupBehaviour : public UIElement {
 public:
  static void Describe(Type<PopupBehaviour>& type);

  // What a pop-up is entered with.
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
  // A button's action, which closes the pop-up if it wants to. For one that has fallen silent, this does.
  void Run(const Action<PopupBehaviour&>& action) { action.FellSilent() ? Close() : action(*this); }

  // The data as the record that this class wants; null, with an error in the log, when they are something
  // else.
  template <class T>
  std::shared_ptr<T> Expect(const PopupData& data) const {
    if (data && typeid(*data) == typeid(T)) return std::static_pointer_cast<T>(data);
    ReportInvalidData(data);
    return nullptr;
  }

 private:
  void ReportInvalidData(const PopupData& data) const;
};
