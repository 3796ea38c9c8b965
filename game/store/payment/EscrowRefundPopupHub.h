#pragma once

#include "game/profile/EscrowManager.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;
class Label;
class ScrollView;
class UIButton;
class Widget;

// Gives back what the player has paid for something that did not take place, such as a battle.
class EscrowRefundPopupHub final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "popup.escrow.refund";
  struct PopupData final : IPopupData {
    std::string escrowEntryId;
  };
  static void Describe(Type<EscrowRefundPopupHub>& type);
  static void Show(const std::string& escrowEntryId, Action<> onClosed);

  void OnClickButton();

  using PopupBehaviour::OnEnterWithLayer;
  void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) override;
  void OnBack() override {}  // it closes only when the refund is taken
  void Setup(const ::PopupData& shown, bool permanent) override;

 private:
  std::string TextOf(const char* customKey, const char* part) const;
  void ListFunds();
  void ClaimRefund(bool blocking);
  void OnClaimed(bool success);
  void AskToRetry();

  Ref<Label> title, content, buttonLabel;
  Ref<UIButton> actionButton;
  Ref<Widget> refundsWell;
  Ref<ScrollView> refundsScrollView;
  Ref<Grid> refundsGrid;

  std::shared_ptr<const EscrowManager::EscrowEntry> _escrowEntry;
};
