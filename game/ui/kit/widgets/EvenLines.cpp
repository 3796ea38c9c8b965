#include "game/ui/kit/widgets/EvenLines.h"

#include "engine/toolkit/Label.h"

void EvenOutLines(Label& label, int32_t narrowest, int32_t lines) {
  const auto count = [&label] { return std::ranges::count(label.WrappedText(), '\n') + 1; };
  const auto most = std::max<int64_t>(count(), lines);
  int32_t enough = std::max(static_cast<int32_t>(std::ceil(label.TextSize().x)) + 1, narrowest);
  for (int32_t little = narrowest; little < enough;) {
    const int32_t width = (little + enough) / 2;
    label.SetWidth(width);
    count() <= most ? enough = width : little = width + 1;
  }
  label.SetWidth(enough);
}
