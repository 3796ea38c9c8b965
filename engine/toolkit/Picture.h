#pragma once

#include "engine/toolkit/Widget.h"

// How a picture covers its widget: stretched; with borders that keep their size; repeated; or partly, by the
// fill amount.
JSON_ENUM(PictureType, Simple, Sliced, Tiled, Filled);
JSON_ENUM(FillDirection, Horizontal, Vertical, Radial90, Radial180, Radial360);
JSON_ENUM(PictureFlip, None, Horizontally, Vertically, Both);

// A widget that shows a picture. Derived classes say where it comes from.
class Picture : public Widget {
 public:
  static void Describe(Type<Picture>& type);

  PictureType Style() const { return _type; }
  void SetStyle(PictureType type);
  float FillAmount() const { return _fillAmount; }
  virtual void SetFillAmount(float amount);
  void SetFillsInverted(bool invert);  // from the right, from the top, the other way round
  PictureFlip Flip() const { return _flip; }
  void SetFlip(PictureFlip flip);
  bool Desaturated() const { return _desaturated; }
  void SetDesaturated(bool desaturated);
  void MakePixelPerfect();  // takes the picture's own size

  bool DrawnGray() const override { return _desaturated; }
  void Fill(Geometry& geometry) override;

 protected:
  struct Source {
    Rect uv{0, 0, 1, 1};
    Vec2 size = Vec2(0);    // in units, to repeat it
    Vec4 border = Vec4(0);  // left, bottom, right, top, in units
  };
  virtual std::optional<Source> PictureNow() const = 0;  // if there is none, nothing is drawn

 private:
  void FillSliced(Geometry& geometry, const Rect& where, const Source& source, Color32 color) const;
  void FillTiled(Geometry& geometry, const Rect& where, const Source& source, Color32 color) const;
  void FillPart(Geometry& geometry, const Rect& where, const Rect& uv, Color32 color) const;

  PictureType _type = PictureType::Simple;
  FillDirection _direction = FillDirection::Horizontal;
  float _fillAmount = 1;
  bool _invert = false;
  PictureFlip _flip = PictureFlip::None;
  bool _desaturated = false;
};
