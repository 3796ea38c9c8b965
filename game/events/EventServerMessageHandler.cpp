#include "game/events/EventServerMessageHandler.h"

#include "game/cellar/LoggingManager.h"
#include "game/common/Managed.h"
#include "game/system/messages/ServerMessageManager.h"

static const Managed<EventServerMessageHandler> managed({.setUp = &EventServerMessageHandler::Setup,
                                                         .tearDown = &EventServerMessageHandler::Teardown});

EventServerMessageHandler& OstrelApp::GetEventServerMessageHandler() const {
  return managed.Of(*this);
}

static constexpr const char* types[] = {"EventTeaser", "EventStart", "EventEnd"};

void EventMessage::Load(const ServerMessage& serverMessage) {
  const Json::Value& extra = serverMessage.extraData;
  *this = {.id = serverMessage.id,
           .type = serverMessage.type,
           .title = extra["Title"].Text(),
           .message = extra["Message"].Text(),
           .link = extra["Link"].Text(),
           .image = extra["Image"].Text(),
           .endTime = extra["Time"].AsLong()};
}

void EventServerMessageHandler::Setup(OstrelApp& app) {
  ClearMessageList();
  for (const char* type : types)
    app.GetServerMessageManager().Register(type, {this, &EventServerMessageHandler::OnEventMessage});
}

void EventServerMessageHandler::Teardown(OstrelApp& app) {
  ClearMessageList();
  for (const char* type : types)
    app.GetServerMessageManager().Unregister(type, {this, &EventServerMessageHandler::OnEventMessage});
}

void EventServerMessageHandler::OnEventMessage(const ServerMessage& message) {
  _messages.emplace_back().Load(message);
  const EventMessage& event = _messages.back();
  LoggingManager::Log("Event Message Title: " + event.title + " message: " + event.message +
                      " link: " + event.link);
}
