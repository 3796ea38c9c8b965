#pragma once

#include "game/devtools/measure/TimeValuePair.h"

class HardwareStatsTool;
struct ProfilerData;

// Turns the measured data into one text. Each list has a tag that says where it comes from.
class IProfilerDataConverter {
 public:
  using Records = std::vector<std::shared_ptr<ProfilerData>>;
  using Readings = std::vector<TimeValuePair<float>>;
  using Events = std::vector<TimeValuePair<std::string>>;

  virtual ~IProfilerDataConverter() = default;
  virtual void AddData(const std::string& tag, const Records& profilerData) = 0;
  virtual void AddData(const std::string& tag, const Readings& profilerData) = 0;
  virtual void AddData(const std::string& tag, const Events& profilerData) = 0;
  void AddData(const HardwareStatsTool& stats);  // the instruments by their names, then "App Event"
  virtual std::string Convert() const = 0;       // everything that was added so far
};

// A line with the tag, and then one for each item. Nothing is quoted.
class CSVProfilerDataConverter final : public IProfilerDataConverter {
 public:
  using IProfilerDataConverter::AddData;
  void AddData(const std::string& tag, const Records& profilerData) override;
  void AddData(const std::string& tag, const Readings& profilerData) override;
  void AddData(const std::string& tag, const Events& profilerData) override;
  std::string Convert() const override { return _builder; }

 private:
  std::string _builder;
};

// One list for each call. Its items contain the tag as their "source".
class JsonProfilerDataConverter final : public IProfilerDataConverter {
 public:
  using IProfilerDataConverter::AddData;
  void AddData(const std::string& tag, const Records& profilerData) override;
  void AddData(const std::string& tag, const Readings& profilerData) override;
  void AddData(const std::string& tag, const Events& profilerData) override;
  std::string Convert() const override;

 private:
  const Json::Value _root = Json::Value::Object(
      {{"version", "1.0"}, {"contentProfile", Json::Value()}, {"hardwareProfile", Json::Value()}});
};
