#pragma once

#include "engine/objects/Handlers.h"

class Grid;

// Shows the parts of which screens are made, with a page for each family. A page is a layout in
// "Prefabs/Gallery". It is made again whenever its tab is chosen.
class Gallery final : public Component {
 public:
  static void Describe(Type<Gallery>& type);

  const std::vector<std::string>& Pages() const { return pages; }
  Ref<Object> Open(const std::string& page);

  void OnCreated() override;

 private:
  void AddTab(const std::string& page);

  std::vector<std::string> pages;
  Ref<Grid> tabs;
  Ref<Object> tabTemplate, stage;

  std::string _page;
  Ref<Object> _shown;
};

// On a page of the gallery: runs actions as the page opens, to show a widget in a state other than its first.
//   {"class": "GalleryCue", "onOpen": [{"on": "Fight:Button", "do": "OnHover", "with": true}]}
class GalleryCue final : public Component {
 public:
  static void Describe(Type<GalleryCue>& type);

  void OnFirstFrame() override { onOpen.Run(); }

 private:
  Handlers onOpen;
};
