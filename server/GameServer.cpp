#include "server/GameServer.h"

#include <httplib.h>

#include <iostream>

#include "server/Text.h"

namespace {

using Handled = httplib::Server::HandlerResponse;

constexpr const char* loopback = "127.0.0.1";
constexpr size_t longestBody = 4 << 20;
constexpr size_t longestHeader = 200;
constexpr size_t mostConnections = 64;  // an open connection keeps its thread busy

void Answer(httplib::Response& response, const std::string& json) {
  response.set_content(json, "application/json");
}

int ObjectionTo(const httplib::Request& request) {
  if (request.ranges.size() > 1) return 416;  // each range would get its own copy of the reply
  if (request.method == "GET" || request.method == "HEAD") return 0;
  if (request.method != "POST") return 405;
  // The limit works only if the request says beforehand how long its body is.
  if (!request.has_header("Content-Length") || request.has_header("Transfer-Encoding")) return 411;
  return request.has_header("Content-Encoding") ? 415 : 0;
}

std::string ReasonFor(int status, const std::string& path) {
  if (status == 404) return "There is nothing at " + Printable(path);
  if (status == 413) return "The body is too long";
  return status >= 500 ? "The server has failed" : "The server does not take such a request";
}

}  // namespace

GameServer::GameServer(const ServerOptions& options)
    : _services(options), _events(options), _http(std::make_unique<httplib::Server>()) {
  SetLimits();
  AddRoutes(options.delivery);
  const bool isPort = options.port <= 65535;  // the library would silently accept other numbers
  _port = options.port == 0                                       ? _http->bind_to_any_port(loopback)
          : isPort && _http->bind_to_port(loopback, options.port) ? options.port
                                                                  : -1;
  if (_port < 0) throw std::runtime_error("Port " + std::to_string(options.port) + " is not available");
}

GameServer::~GameServer() = default;

void GameServer::Run() {
  _http->listen_after_bind();
}

void GameServer::Stop() {
  _http->stop();
}

void GameServer::SetLimits() {
  _http->set_payload_max_length(longestBody);
  _http->set_tcp_nodelay(true);
  _http->new_task_queue = [] { return new httplib::ThreadPool(mostConnections); };
  // By default the library shares its port, and a second server would get every other request.
  _http->set_socket_options([](int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });
  _http->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
    const int objection = ObjectionTo(request);
    if (objection == 0) return Handled::Unhandled;
    response.status = objection;
    return Handled::Handled;
  });
  _http->set_error_handler([](const httplib::Request& request, httplib::Response& response) {
    Answer(response, Services::Failure(response.status, ReasonFor(response.status, request.path)));
  });
}

void GameServer::AddRoutes(const std::string& delivery) {
  const auto environment = [this](const httplib::Request&, httplib::Response& response) {
    Answer(response, _services.Environment(_port));
  };
  _http->Post("//?api/v1/getenvironmentconfig", environment);
  _http->Get("/", environment);

  const auto route = [this](const char* path, std::string (Services::*service)(const Services::Request&)) {
    _http->Post(path, [this, service](const httplib::Request& request, httplib::Response& response) {
      const auto header = [&request](const char* name) {
        const std::string value = request.get_header_value(name);
        return value.size() <= longestHeader ? value : Sha256(value);
      };
      Answer(response, (_services.*service)({request.body, header("auth-user-key"), header("auth-token"),
                                             header("x-vantor-transaction-id")}));
    });
  };
  route("/", &Services::LogIn);
  route("/transaction", &Services::Transact);
  route("/registerDevice", &Services::RegisterDevice);
  _http->Post("/brimmel/v1/event", [this](const httplib::Request& request, httplib::Response& response) {
    const EventService::Reply reply = _events.Take(request.get_header_value("x-swarm-ticket"),
                                                   request.get_header_value("Content-Type"), request.body);
    response.status = reply.status;
    Answer(response, reply.body);
  });

  if (!delivery.empty() && !_http->set_mount_point("/", delivery))
    throw std::runtime_error("There is no folder " + delivery);
  // Runs before the first byte is sent, so that a client that has the file finds its line in the log.
  _http->set_file_request_handler([](const httplib::Request& request, httplib::Response&) {
    std::cout << "download " + Printable(request.path, 200) + "\n" << std::flush;
  });
}
