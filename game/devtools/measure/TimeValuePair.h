#pragma once

#include "engine/base/Clock.h"
#include "json/Value.h"

// A value, and the time when it was recorded.
template <class T>
class TimeValuePair {
 public:
  explicit TimeValuePair(T value)
      : _time(static_cast<float>(Clock::SinceStart())), _value(std::move(value)) {}

  float TimeSeconds() const { return _time; }
  float TimeMinutes() const { return _time / 60; }
  const T& Value() const { return _value; }

  std::string ToCSV() const { return Json::Value(_time).Text() + "," + Json::Value(_value).Text(); }
  Json::Value ToJson() const {
    return Json::Value::Object({{"time", _time}, {"value", Json::Value(_value).Text()}});
  }

 private:
  float _time;
  T _value;
};
