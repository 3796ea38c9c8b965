#pragma once

#include "engine/objects/Handlers.h"

class Grid;

// Shows what screens are made of, a page for each family. A page is a layout in "Prefabs/Gallery", made anew
// whenever its tab is chosen.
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

// On a page of the gallery: what is done as the page opens, to show a widget in another state than its first.
//   {"class": "GalleryCue", "onOpen": [{"on": "Fight:Button", "do": "OnHover", "with": true}]}
class GalleryCue final : public Component {
 public:
  static void Describe(Type<GalleryCue>& type);

  void OnFirstFrame() override { onOpen.Run(); }

 private:
  Handlers onOpen;
};
