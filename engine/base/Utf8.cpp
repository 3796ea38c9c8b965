#include "engine/base/Utf8.h"

#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utf8.h>

#include "json/Text.h"

namespace {

// ICU ends a letter before invisible signs, and old versions also between consonants that are written as one.
bool GoesOn(std::string_view text, size_t at) {
  const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
  auto before = static_cast<int32_t>(at), after = before;
  UChar32 next = 0, last = 0;
  U8_NEXT(bytes, after, static_cast<int32_t>(text.size()), next);
  U8_PREV(bytes, 0, before, last);
  if (last < ' ') return false;
  if (u_hasBinaryProperty(next, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) return true;
  constexpr char32_t joiner = 0x200D;
  if (last == joiner && before > 0) U8_PREV(bytes, 0, before, last);
  constexpr std::u32string_view joining = U"\u094D\u09CD\u0ACD\u0B4D\u0C4D\u0D4D";
  const auto kindOf = [](UChar32 code) { return u_getIntPropertyValue(code, UCHAR_INDIC_SYLLABIC_CATEGORY); };
  return kindOf(next) == U_INSC_CONSONANT && (kindOf(last) == U_INSC_INVISIBLE_STACKER ||
                                              joining.find(static_cast<char32_t>(last)) != joining.npos);
}

// In most scripts, a letter is typed in several steps. But letters of alphabets, Korean syllables and emoji
// are typed as one, however they are encoded.
bool IsTypedByItself(UChar32 sign) {
  UErrorCode problem = U_ZERO_ERROR;
  switch (uscript_getScript(sign, &problem)) {
    case USCRIPT_COMMON:
    case USCRIPT_LATIN:
    case USCRIPT_GREEK:
    case USCRIPT_CYRILLIC:
    case USCRIPT_HANGUL:
      return false;
    case USCRIPT_INHERITED:
      return uscript_hasScript(sign, USCRIPT_ARABIC);
    default:
      return true;
  }
}

// Whether this is a letter that is read from the right, or a mark that begins or ends a direction.
bool TurnsTheOrder(char32_t code) {
  const UCharDirection direction = u_charDirection(static_cast<UChar32>(code));
  return direction == U_RIGHT_TO_LEFT ||
         (direction >= U_LEFT_TO_RIGHT_EMBEDDING && direction != U_DIR_NON_SPACING_MARK &&
          direction != U_BOUNDARY_NEUTRAL);
}

}  // namespace

std::u32string DecodeUtf8(std::string_view text) {
  std::u32string characters;
  for (int32_t i = 0, length = static_cast<int32_t>(text.size()); i < length;) {
    UChar32 code = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), i, length, code);
    characters.push_back(static_cast<char32_t>(code));
  }
  return characters;
}

std::vector<size_t> LetterBounds(std::string_view text) {
  UErrorCode problem = U_ZERO_ERROR;
  static const std::unique_ptr<icu::BreakIterator> letters(
      icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), problem));
  std::vector<size_t> bounds{0};
  const icu::LocalUTextPointer opened(
      utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &problem));
  letters->setText(opened.getAlias(), problem);
  for (int32_t at = letters->next(); at != icu::BreakIterator::DONE; at = letters->next()) {
    if (static_cast<size_t>(at) == text.size() || !GoesOn(text, at)) bounds.push_back(at);
  }
  return bounds;
}

size_t PreviousLetter(std::string_view text, size_t place) {
  const std::vector<size_t> bounds = LetterBounds(text);
  const auto here = std::ranges::lower_bound(bounds, place);
  return here == bounds.begin() ? 0 : *std::prev(here);
}

size_t NextLetter(std::string_view text, size_t place) {
  const std::vector<size_t> bounds = LetterBounds(text);
  const auto next = std::ranges::upper_bound(bounds, place);
  return next == bounds.end() ? text.size() : *next;
}

size_t PreviousStep(std::string_view text, size_t place) {
  const size_t letter = PreviousLetter(text, place);
  auto at = static_cast<int32_t>(place);
  UChar32 sign = 0;
  while (static_cast<size_t>(at) > letter) {
    U8_PREV(reinterpret_cast<const uint8_t*>(text.data()), 0, at, sign);
    if (!u_hasBinaryProperty(sign, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) break;
  }
  return IsTypedByItself(sign) ? at : letter;
}

std::string FirstLetters(const std::string& text, int32_t count) {
  size_t end = 0;
  for (const size_t bound : LetterBounds(text)) {
    count -= Json::CountCharacters(std::string_view(text).substr(end, bound - end));
    if (count < 0) break;
    end = bound;
  }
  return text.substr(0, end);
}

bool IsFromRight(const std::string& text) {
  const icu::UnicodeString wide = icu::UnicodeString::fromUTF8(text);
  return ubidi_getBaseDirection(wide.getBuffer(), wide.length()) == UBIDI_RTL;
}

std::string KeptApart(const std::string& text, bool amongFromRight) {
  if (!amongFromRight && std::ranges::none_of(DecodeUtf8(text), &TurnsTheOrder)) return text;
  constexpr std::string_view begin = "\u2068", end = "\u2069";
  std::string apart(begin);
  int32_t open = 1;
  for (size_t at = 0; at < text.size(); ++at) {
    const std::string_view sign = std::string_view(text).substr(at, end.size());
    open += sign == begin || sign == "\u2066" || sign == "\u2067";
    if (sign == end && open == 1) {
      at += end.size() - 1;  // it would end the part that begins here
      continue;
    }
    open -= sign == end;
    apart += text[at];
  }
  while (open-- > 0) apart += end;
  return apart;
}
