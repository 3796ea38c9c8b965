#include "game/system/messages/GenericServerMessageHandler.h"

#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/system/messages/ServerMessageManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"

static const Managed<GenericServerMessageHandler> handler(
    {.setUp = &GenericServerMessageHandler::Setup, .tearDown = &GenericServerMessageHandler::Teardown});

GenericServerMessageHandler& OstrelApp::GetGenericServerMessageHandler() const {
  return handler.Of(*this);
}

void GenericServerMessageHandler::Setup(OstrelApp& app) {
  app.GetServerMessageManager().RegisterDefault({this, &GenericServerMessageHandler::OnGenericMessage});
}

void GenericServerMessageHandler::Teardown(OstrelApp& app) {
  _messages.clear();
  app.GetServerMessageManager().UnregisterDefault();
}

void GenericServerMessageHandler::OnGenericMessage(const ServerMessage& message) {
  _messages.push_back({message.extraData["Title"].Text(), message.extraData["Message"].Text()});
  LoggingManager::Log("Generic Message Title: " + _messages.back().title +
                      " message: " + _messages.back().message + " link: " + message.extraData["Link"].Text());
}

void GenericServerMessageHandler::QueueMessagePopups() {
  for (const GenericMessage& message : std::exchange(_messages, {}))
    Helpers::QueueImportantPopup(T(message.title), T(message.message), T("tf_continue"), {});
}
