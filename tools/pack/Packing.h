#pragma once

#include <set>

#include "engine/drawing/Image.h"
#include "json/Value.h"

// A mistake in one file of the content. It is reported for this file, whichever stage has read it.
struct FileProblem : std::runtime_error {
  FileProblem(std::string name, const std::string& problem)
      : std::runtime_error(problem), file(std::move(name)) {}
  const std::string file;  // with the line, if it has one
};

// Turns the content folder into the package that the game loads. Each stage has a source file of its own, and
// names its outputs and what they are made from. Only outputs whose sources have changed are made again.
// Every run writes a new package, and takes over what is still needed from the last one.
class Packing {
 public:
  Packing(std::string content, std::string package);

  // Files below a folder of the content, as paths from the content folder, sorted.
  std::vector<std::string> Files(const std::string& folder) const;
  // Both throw. A missing file is the mistake of the file that names it; anything else is a FileProblem.
  std::string Read(const std::string& file) const;
  Json::Value Parse(const std::string& file) const;

  using Outputs = std::vector<std::pair<std::string, std::string>>;  // path in the package, bytes
  // Makes one or more files of the package from files of the content. If `make` throws, the problem is
  // reported for the first source, the old files stay, and everything else goes on. The files also depend on
  // `settings`, if there are any.
  void Make(const std::string& name, const std::vector<std::string>& sources,
            const std::function<Outputs()>& make, const std::string& settings = "");
  void Copy(const std::string& source, const std::string& target);
  void Link(const std::string& name, const std::string& made);     // a second name for a file of the package
  void Problem(const std::string& file, const std::string& text);  // reports each problem only once
  void Problem(const std::string& file, const std::exception& problem);

  const std::string& Content() const { return _content; }
  const std::string& Package() const { return _package; }  // the new one, as far as it is made

  // Replaces the last package with the new one. True if there was no problem.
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

// Draws a picture with two pixels for each unit of its size.
Image DrawSvg(const std::string& svg);
