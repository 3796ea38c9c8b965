#pragma once

#include <ranges>

#include "json/Standard.h"

// Adds the known names to a message about an unknown one: "; there are bow, cast, sword".
template <std::ranges::input_range Names, class NameOf = std::identity>
std::string ThereAre(const Names& names, NameOf nameOf = {}) {
  std::string text;
  for (const auto& known : names)
    text.append(text.empty() ? "; there are " : ", ").append(std::invoke(nameOf, known));
  return text;
}
