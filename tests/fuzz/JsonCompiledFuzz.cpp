#include "json/CompiledWriter.h"
#include "json/Compiler.h"
#include "json/Writer.h"

// A file can contain anything, even if its hash is correct.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size) {
  std::string file(data, size);
  if (size > Json::headerSize) {
    file.replace(0, Json::saltPosition, std::string(Json::compiledMagic) + std::string(4, '\0'));
    uint32_t root;
    std::memcpy(&root, file.data() + Json::rootPosition, sizeof root);
    if (root >= Json::headerSize && root < size) {
      const uint32_t hash = Json::HashCompiled(file, 0);
      std::memcpy(file.data() + Json::hashPosition, &hash, sizeof hash);
    }
  }
  try {
    const Json::Value value = Json::Compiler::Parse(file);
    Json::Writer::Write(Json::Factory::Clone(value));
    for (const std::string& name : value.MemberNames()) value[name].AsString();
    Json::Compiler::Compile(value);
  } catch (const Json::Compiler::CompilerException&) {
  } catch (const std::out_of_range&) {
  }
  return 0;
}
