#include "game/net/client/InfoService.h"

#include "engine/web/WebRequest.h"
#include "game/net/client/NimbralLogger.h"
#include "json/Parser.h"

namespace {

constexpr std::string_view productionEnvironmentNames[] = {
    "Production", "Production_Tevrinde", "Production_Morquell",
    "Staging",    "Staging_Ixtarra",     "Staging_Korzath",
    "Demo"};
constexpr std::string_view externalEnvironmentNames[] = {"Production", "Production_Tevrinde",
                                                         "Production_Morquell"};

bool IsOneOf(std::span<const std::string_view> names, std::string_view name) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::ranges::any_of(
      names, [&](std::string_view one) { return std::ranges::equal(one, name, {}, lower, lower); });
}

}  // namespace

Routine InfoService::GetEnvironmentConfiguration(Caller caller, std::string address,
                                                 Action<const std::string&> callback, bool appendAPISuffix,
                                                 bool usePost, Ref<EventManager> events) {
  NimbralLogger::Info("Using BuildID: " + caller.buildId);
  std::vector<std::pair<std::string, std::string>> fields = {
      {"gameId", "VORSK"}, {"buildId", caller.buildId}, {"uuid", caller.uuid}, {"playerId", ""}};
#ifndef NDEBUG
  fields.emplace_back("debug", "true");
#endif
  if (appendAPISuffix) address += kEnvConfigEndpoint;
  NimbralLogger::Info("Attempting to communicate with info-service at " + address);
  std::string data = "Data: ";
  for (const auto& [name, value] : fields)  // hide the UUID, which is enough to log in
    data += "- Key: " + name + " Value: " + (name == "uuid" && !value.empty() ? "***" : value) + " ";
  NimbralLogger::Info(data);

  WebRequest request(address);
  if (usePost) request.SetForm(fields);
  request.SetHeader("Content-Type", "application/x-www-form-urlencoded");
  request.Send();
  while (!request.Done()) co_await NextFrame();

  if (request.Failed()) {
    callback(request.Error() + " : " + request.Body());
    co_return;
  }
  std::string problem;
  try {
    Read(request.Body(), events);
    callback("");
    co_return;
  } catch (const std::exception& exception) {
    problem = exception.what();
  }
  callback("Error parsing Environment Configuration Data: " + gameserverEnvData + " : " + problem);
}

void InfoService::Read(const std::string& reply, const Ref<EventManager>& events) {
  gameserverEnvData = reply;
  environmentConfiguration = Json::Parser::Parse(reply);
  if (!environmentConfiguration["name"].IsString())
    throw std::invalid_argument("the reply does not name an environment");
  gameServerEnvName = environmentConfiguration["name"].Text();
  NimbralLogger::Info("Using Environment Configuration: " + gameServerEnvName);

  isValidProductionEnvironment = IsOneOf(productionEnvironmentNames, gameServerEnvName);
  if (isValidProductionEnvironment)
    NimbralLogger::Info("Confirmed this is a production environment: " + gameServerEnvName);
  isExternalEnvironment = IsOneOf(externalEnvironmentNames, gameServerEnvName);
  if (isExternalEnvironment)
    NimbralLogger::Info("Confirmed this is an external environment: " + gameServerEnvName);
  if (events) events->QueueEvent(InfoServiceInitEvent, gameServerEnvName);
}
