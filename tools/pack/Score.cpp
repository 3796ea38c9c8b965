#include "tools/pack/Score.h"

#include <sstream>

#include "json/Text.h"

namespace {

using Key = int32_t;  // half tones above the middle C

struct Chord {
  double end;  // in beats from the beginning of its section
  std::array<Key, 8> tones;
};

std::vector<std::string> WordsOf(const Json::Value& lines) {
  std::string text = lines.IsString() ? lines.Text() : "";
  for (const Json::Value row : lines.Elements()) text += row.Text() + " ";
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; stream >> word;) {
    if (word != "|") words.push_back(word);
  }
  return words;
}

double NumberAfter(char mark, const std::string& word, double usual) {
  const size_t begin = word.find(mark);
  if (begin == word.npos) return usual;
  const std::string text = word.substr(begin + 1, word.find_first_of(":@", begin + 1) - begin - 1);
  const std::optional<float> number = Json::ParseFloat(text);
  if (!number || *number <= 0) throw std::runtime_error("\"" + word + "\" needs a number above 0");
  return *number;
}

bool Take(std::string_view& text, char sign) {
  const bool found = text.starts_with(sign);
  text.remove_prefix(found);
  return found;
}

// Takes "A", "F#" or "Bb" from the front of the text.
std::optional<Key> TakeName(std::string_view& text) {
  const size_t step = text.empty() ? text.npos : std::string_view("C D EF G A B").find(text.front());
  if (step == text.npos) return std::nullopt;
  text.remove_prefix(1);
  return static_cast<Key>(step) + (Take(text, '#') ? 1 : Take(text, 'b') ? -1 : 0);
}

// "A4", "F#5", "Bb3"
Key KeyOf(const std::string& pitch) {
  std::string_view rest = pitch;
  const std::optional<Key> name = TakeName(rest);
  if (!name || rest.size() != 1 || rest[0] < '1' || rest[0] > '7')
    throw std::runtime_error("\"" + pitch + "\" is no pitch");
  return *name + 12 * (rest[0] - '4');
}

// The same tone in the octave that begins with the lowest key.
Key From(Key lowest, Key tone) {
  return lowest + ((tone - lowest) % 12 + 12) % 12;
}

// "D", "F#m", "A4" with a fourth instead of the third, "Bm/A" with another bass. All tones are within one
// octave, so that each voice moves only a little from chord to chord.
std::array<Key, 8> TonesOf(const std::string& chord) {
  std::string_view rest = chord;
  const std::optional<Key> root = TakeName(rest);
  const Key third = Take(rest, 'm') ? 3 : Take(rest, '4') ? 5 : 4;
  const std::optional<Key> below = Take(rest, '/') ? TakeName(rest) : root;
  if (!root || !below || !rest.empty()) throw std::runtime_error("\"" + chord + "\" is no chord");

  const Key bass = From(KeyOf("E2"), *below), lowest = KeyOf("G3");
  std::array close = {From(lowest, *root), From(lowest, *root + third), From(lowest, *root + 7)};
  std::ranges::sort(close);
  const Key overBass = From(bass + 3, below == root ? *root + 7 : *root);
  return {bass, overBass, close[0], close[1], close[2], close[0] + 12, close[1] + 12, close[2] + 12};
}

std::vector<Chord> ChordsOf(const Json::Value& lines, double bar) {
  std::vector<Chord> chords;
  double end = 0;
  for (const std::string& word : WordsOf(lines))
    chords.push_back({end += NumberAfter(':', word, bar), TonesOf(word.substr(0, word.find(':')))});
  return chords;
}

Key KeyAt(const std::string& pitch, const std::vector<Chord>& chords, double beat) {
  if (pitch.size() != 1 || pitch[0] < '1' || pitch[0] > '8') return KeyOf(pitch);
  const auto chord = std::ranges::upper_bound(chords, beat + 1e-3, {}, &Chord::end);
  if (chord == chords.end()) throw std::runtime_error("there is no chord for the tone " + pitch);
  return chord->tones[pitch[0] - '1'];
}

// Adds notes at the end of the line.
void Append(ScoreLine& line, const Json::Value& part, const Json::Value& notes,
            const std::vector<Chord>& chords) {
  const double usualBeats = part.Has("beats") ? part["beats"].AsFloat() : 1;
  const double level = part.Has("level") ? part["level"].AsFloat() : 1;
  for (const std::string& word : WordsOf(notes)) {
    const double beats = NumberAfter(':', word, usualBeats);
    std::istringstream pitches(word.substr(0, word.find_first_of(":@")));
    for (std::string pitch; std::getline(pitches, pitch, '+') && pitch != "-";) {
      const Key key = KeyAt(pitch, chords, line.beats) + 12 * part["octave"].AsInt();
      line.notes.push_back(
          {line.beats, beats, 440 * std::exp2((key - 9) / 12.0), level * NumberAfter('@', word, 1)});
    }
    line.beats += beats;
  }
}

Json::Value OfSection(const Json::Value& sections, const std::string& name) {
  const Json::Value own = sections[sections.Has(name) ? name : name.substr(0, 1)];
  return own.IsString() && sections.Has(own.View()) ? sections[own.View()] : own;
}

ScoreLine ReadSection(const Json::Value& score, const Json::Value& part, const std::string& name) {
  const std::vector<Chord> chords = ChordsOf(OfSection(score["chords"], name), score["bar"].AsFloat());
  if (chords.empty()) throw std::runtime_error("the section " + name + " has no chords");
  const double beats = chords.back().end;
  const Json::Value notes = OfSection(part["notes"], name);
  if (WordsOf(notes).empty()) return {.beats = beats};

  ScoreLine line;
  while (line.beats < beats - 1e-3) Append(line, part, notes, chords);
  if (line.beats > beats + 1e-3)
    throw std::runtime_error("the notes of the " + part["voice"].Text() + " do not go into the section " +
                             name);
  return line;
}

}  // namespace

ScoreLine ReadPart(const Json::Value& score, const Json::Value& part) {
  ScoreLine line;
  if (!score.Has("form")) Append(line, part, part["notes"], {});
  for (const std::string& name : WordsOf(score["form"])) {
    const ScoreLine section = ReadSection(score, part, name);
    for (const ScoreNote& note : section.notes) line.notes.emplace_back(note).start += line.beats;
    line.beats += section.beats;
  }
  if (line.notes.empty()) throw std::runtime_error("a part has no notes");
  return line;
}
