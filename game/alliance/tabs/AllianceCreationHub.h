#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class AllianceEmblemHub;
class CurrencyButton;
class Label;
class TextInput;
class Toggle;

// The form for a new alliance. The screen around it keeps what the player has typed.
class AllianceCreationHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceCreationHub>& type);

  void OnChangeInputAllianceName();
  void OnChangeInputAllianceDescription();
  void OnChangePrivacy();
  void OnEmblemPickerClick();
  void OnCreateAllianceClicked();
  void OnInformationButtonClicked();

  void Setup(const Json::Value& data) override;

 private:
  void ShowRequirement();
  void ShowForm(const AllianceInfoData& form);
  void ShowWhetherReady();
  void SetEmblem(const std::string& emblemName);
  void OnCreateAlliance();
  void OnCreateAllianceCallBack();
  void OnCreateAllianceFailCallback(const AllianceCreateFailData& data);

  Ref<Label> AllianceHeaderInfo, AllianceNameCharacterLimit, AllianceDescriptionCharacterLimit,
      DoNotMeetReqLabel;
  Ref<Widget> EmblemTexture;
  Ref<CurrencyButton> CreateAllianceButton;
  Ref<TextInput> AllianceNameInputText, AllianceDescriptionInputText;
  Ref<Toggle> AlliancePrivacy;
  Ref<Object> DoNotMeetReqPanel;

  AllianceEmblemData allianceEmblem;
  Ref<AllianceEmblemHub> icon;
  bool creationInProgress = false;
};
