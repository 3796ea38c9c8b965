#include "game/ui/kit/badges/BadgeWrapper.h"

#include "engine/base/Bin.h"
#include "game/ui/kit/badges/BadgeInputFactory.h"

BadgeWrapper::BadgeWrapper(const std::vector<BadgeDefinition::Input>& inputDefinitions,
                           const BadgeContext& context, OnChanged onChanged)
    : _onChanged(std::move(onChanged)) {
  for (const BadgeDefinition::Input& definition : inputDefinitions) {
    std::unique_ptr<BadgeInput> input = BadgeInputFactory::CreateBadgeInput(definition);
    input->Setup(context, {this, &BadgeWrapper::UpdateBadge});
    _inputs.push_back(std::move(input));
  }
  _onChanged(*this);
}

int32_t BadgeWrapper::Value() const {
  int64_t sum = 0;
  for (const std::unique_ptr<BadgeInput>& input : _inputs) sum += input->Value();
  return BadgeInput::Clamp(sum, {});
}

// Goes by index, because a callback may tear the badge down.
void BadgeWrapper::Refresh(const BadgeContext& context) {
  for (size_t i = 0; i < _inputs.size(); ++i) {
    _inputs[i]->Teardown();
    _inputs[i]->Setup(context, {this, &BadgeWrapper::UpdateBadge});
  }
  _onChanged(*this);
}

void BadgeWrapper::Teardown() {
  _onChanged = nullptr;
  for (std::unique_ptr<BadgeInput>& input : std::exchange(_inputs, {})) {
    input->Teardown();
    Bin::Add(std::move(input));
  }
}
