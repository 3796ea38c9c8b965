#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class Widget;

struct PackRewardData final : IPopupData {
  std::string Title, Description1, Description2, Description3;  // as the player reads them
  std::string LinkURL;                                          // "" for no link
  Action<PopupBehaviour&> OkButtonCallback;                     // must close the pop-up
  std::string OkButtonText;                                     // "" for the text in the layout
};

// Explains in three lines how random rewards work, with a link to more about it.
class PackRewardPopupController final : public PopupBehaviour {
 public:
  static constexpr const char* PackRewardUIKey = "packRewardPopup";
  static void Describe(Type<PackRewardPopupController>& type);

  // Returns the pop-up's id.
  static std::string ShowPackRewardPopup(const std::string& title, const std::string& description1,
                                         const std::string& description2, const std::string& description3,
                                         const std::string& linkURL, Action<PopupBehaviour&> okButtonCallback,
                                         const std::string& okButtonText, LayerIndex layer,
                                         PopupImportance importance,
                                         const std::string& uiGroupIdentifier = "");

  void HandleOk();
  void HandleLinkClick();

  using PopupBehaviour::OnEnterWithLayer;
  void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) override;
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  Ref<Label> title, description1, description2, description3, okButtonText;
  Ref<Widget> link;
  std::shared_ptr<PackRewardData> data;
};
