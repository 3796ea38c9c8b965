#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class CurrencyButton;
class Label;

struct PrestigeConfirmPopupData final : IPopupData {
  std::string characterProtoId;
  Action<> CBconfirm, CBcancel;
};

// Asks for confirmation before a legend's new beginning. Closing it in any other way means no.
class PrestigeConfirmPopupController final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "prestigeAccept";
  static void Describe(Type<PrestigeConfirmPopupController>& type);

  static void ShowPopup(const std::string& characterProtoId, Action<> onConfirm, Action<> onCancel);

  void ConfirmPrestige();
  void Cancel();

  void OnBack() override { Cancel(); }
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  Ref<Label> text;
  std::shared_ptr<PrestigeConfirmPopupData> _data;
};

struct SkinChangeConfirmControllerData final : IPopupData {
  std::string characterProtoId;
};

// Sells the right to choose a hero's look.
class SkinChangeConfirmController final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "skinChangeAccept";
  static void Describe(Type<SkinChangeConfirmController>& type);

  static void ShowPopup(const std::string& characterProtoId);

  void ConfirmActivateSkinChange();
  void Cancel() { Close(); }

  void Setup(const PopupData& shown, bool permanent) override;

 private:
  Ref<CurrencyButton> acceptButton;
  std::shared_ptr<SkinChangeConfirmControllerData> _data;
};
