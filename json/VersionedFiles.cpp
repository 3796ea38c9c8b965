#include "json/VersionedFiles.h"

#include "json/Compiler.h"
#include "json/File.h"
#include "json/Writer.h"

void VersionedFileTask::Load(const Json::Value& task) {
  taskName = task["taskName"].Text();
  versionFile = task["versionFile"].Text();
  dataFile = task["dataFile"].Text();
  compiledFile = task["compiledFile"].Text();
  complete = false;
}

std::vector<VersionedFileTask> VersionedFiles::ReadVersionFileConfig(const Json::Value& config) {
  std::vector<VersionedFileTask> tasks;
  for (const Json::Value& task : config.Elements()) tasks.emplace_back().Load(task);
  return tasks;
}

const VersionedFileTask* VersionedFiles::GetTaskByName(const std::vector<VersionedFileTask>& tasks,
                                                       std::string_view name) {
  const auto found = std::ranges::find(tasks, name, &VersionedFileTask::taskName);
  return found == tasks.end() ? nullptr : &*found;
}

bool VersionedFiles::IsFileVersioned(const std::vector<VersionedFileTask>& tasks, std::string_view fileName) {
  return std::ranges::any_of(tasks, [fileName](const VersionedFileTask& task) {
    return task.dataFile == fileName || task.compiledFile == fileName;
  });
}

void VersionedFiles::WriteVersionedFile(const std::string& folder, const std::string& versionFile,
                                        const std::string& dataFile, std::string_view contents,
                                        uint32_t version, bool pretty) {
  Json::WriteFile(folder + "/" + dataFile, contents);
  const Json::Value list = Json::Value::Array({int64_t{version}});
  Json::WriteFile(folder + "/" + versionFile, Json::Writer::Write(list, pretty, " "));
}

void VersionedFiles::WriteTask(const std::string& folder, const VersionedFileTask& task,
                               const Json::Value& contents, std::optional<uint32_t> version, bool pretty) {
  const std::string text = Json::Writer::Write(contents, pretty);
  WriteVersionedFile(folder, task.versionFile, task.dataFile, text,
                     version.value_or(Json::Compiler::FnvHash32String(text, 0)), pretty);
  if (!task.compiledFile.empty()) {
    Json::WriteFile(folder + "/" + task.compiledFile, Json::Compiler::Compile(contents));
  }
}
