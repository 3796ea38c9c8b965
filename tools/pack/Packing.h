#pragma once

#include <set>

#include "engine/drawing/Image.h"
#include "json/Value.h"

// What is wrong with one file of the content, whoever has needed it.
struct FileProblem : std::runtime_error {
  FileProblem(std::string name, const std::string& problem)
      : std::runtime_error(problem), file(std::move(name)) {}
  const std::string file;  // with the line, if it has one
};

// Turns the content folder into what the game loads. Each stage has a file of its own and names what it makes
// and from what; only what has changed since the last time is made again. It is a new package each time,
// which takes over from the last one what a stage still names: whatever else lies there, nobody finds it any
// more.
class Packing {
 public:
  Packing(std::string content, std::string package);

  // Files below a folder of the content, as paths from the content folder, sorted.
  std::vector<std::string> Files(const std::string& folder) const;
  // Each throws: that there is no such file is the mistake of who asks for it, anything else a FileProblem.
  std::string Read(const std::string& file) const;
  Json::Value Parse(const std::string& file) const;

  using Outputs = std::vector<std::pair<std::string, std::string>>;  // path in the package, bytes
  // Makes one or more files of the package from files of the content. What `make` throws is reported with the
  // first source's name, and everything else goes on; what stood there before then stays. It also depends on
  // `settings`, if there are any.
  void Make(const std::string& name, const std::vector<std::string>& sources,
            const std::function<Outputs()>& make, const std::string& settings = "");
  void Copy(const std::string& source, const std::string& target);
  void Link(const std::string& name, const std::string& made);     // a second name for a file of the package
  void Problem(const std::string& file, const std::string& text);  // the same is told once
  void Problem(const std::string& file, const std::exception& problem);

  const std::string& Content() const { return _content; }
  const std::string& Package() const { return _package; }  // the new one, as far as it goes

  // Puts the new package in the place of the last one. True when there was no problem.
  bool Finish();

 private:
  std::string HashOf(const std::vector<std::string>& sources) const;
  bool TakeOver(const Json::Value& outputs) const;

  std::string _content, _last, _package;
  Json::Value _before, _now = Json::Value::Object();
  int32_t _made = 0, _problems = 0;
  std::set<std::string> _told;
};

// The stages, in their order.
void PackResources(Packing& packing);
void PackSprites(Packing& packing);
void PackProps(Packing& packing);
void PackFigures(Packing& packing);
void PackIcons(Packing& packing);
void PackViews(Packing& packing);
void PackTimelines(Packing& packing);
void PackSounds(Packing& packing);
void PackSchemas(Packing& packing);
void PackData(Packing& packing);
void PackLands(Packing& packing);
void PackBundles(Packing& packing);

// A picture with two pixels for each unit of its own size.
Image DrawSvg(const std::string& svg);
