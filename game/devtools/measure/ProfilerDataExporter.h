#pragma once

#include "engine/objects/Routine.h"
#include "game/devtools/measure/ProfilerDataConverter.h"

// Exports the current results of its converters.
class IProfilerDataExporter {
 public:
  virtual ~IProfilerDataExporter() = default;
  void AddData(const IProfilerDataConverter& data) { _data.push_back(&data); }  // must exist until then
  virtual void Export() = 0;

 protected:
  std::vector<std::string> Texts() const;

 private:
  std::vector<const IProfilerDataConverter*> _data;
};

// Writes to a file. Throws std::runtime_error if that fails.
class PlainTextProfilerDataExporter final : public IProfilerDataExporter {
 public:
  explicit PlainTextProfilerDataExporter(std::string filePath) : _filePath(std::move(filePath)) {}
  void Export() override;

 private:
  std::string _filePath;
};

// Sends everything to a server, one after the other, while the game goes on.
class NetEndpointProfilerDataExporter final : public IProfilerDataExporter {
 public:
  explicit NetEndpointProfilerDataExporter(std::string remoteServer)
      : _remoteServer(std::move(remoteServer)) {}
  void Export() override;

 private:
  static Routine Send(std::string remoteServer, std::vector<std::string> texts);

  std::string _remoteServer;
};
