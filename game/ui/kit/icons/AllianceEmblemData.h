#pragma once

#include "engine/base/Math.h"
#include "json/Enum.h"

JSON_ENUM(AllianceEmblemIconType, Symbol, Shield, Mantle);

// The emblem of an alliance: up to three parts, each with a picture and a color.
class AllianceEmblemData {
 public:
  AllianceEmblemData() = default;
  explicit AllianceEmblemData(const Json::Value& emblem);
  Json::Value ConvertToJson() const;

  bool isPredefined = false;

  // If a part is missing, these use the one from the configuration, and log a warning.
  std::string GetEmblemImage(AllianceEmblemIconType type) const { return Part(type, "images").emblemImage; }
  Color GetEmblemColor(AllianceEmblemIconType type) const { return Part(type, "colors").emblemColor; }
  void SetEmblemImage(AllianceEmblemIconType type, std::string image) {
    _data[type].emblemImage = std::move(image);
  }
  void SetEmblemColor(AllianceEmblemIconType type, Color color) { _data[type].emblemColor = color; }

 private:
  struct AllianceSingleEmblemData {
    AllianceSingleEmblemData();  // from the configuration
    std::string emblemImage;
    Color emblemColor;
  };
  AllianceSingleEmblemData Part(AllianceEmblemIconType type, const std::string& what) const;

  std::map<AllianceEmblemIconType, AllianceSingleEmblemData> _data;
};
