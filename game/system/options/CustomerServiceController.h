#pragma once

#include "game/cellar/DataLoader.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "json/OrderedMap.h"

class PopupList;
class TextInput;

// A form with which players can ask for help. The help desk has its own ids for languages, countries and
// questions.
class CustomerServiceController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "customerservice";
  static void Describe(Type<CustomerServiceController>& type);

  static void Show(PopupImportance importance, const std::string& uiGroupIdentifier = "");

  void Setup(const PopupData& data, bool permanent) override;
  void OnEnter(int32_t direction, const std::any& param) override;
  using PopupBehaviour::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;
  void OnSubmitClicked();

  std::string GetLanguageParatureID() const;
  std::string GetQuestionTypeParatureID() const;
  std::string GetCountryParatureID() const;

 private:
  struct Data;

  void OnIDsLoaded(const DataFile& file);
  void OnSent(const Json::Value& result);
  void OnRefused(const Json::Value& refusal);
  void Tell(const std::string& titleId, const std::string& textId, bool closesForm) const;

  Ref<TextInput> EmailInputText, DescriptionInputText;
  Ref<PopupList> DropdownList;

  std::shared_ptr<Data> _data;
  std::optional<Json::OrderedMap<std::string>> _paratureIDs;  // empty until they have loaded
};
