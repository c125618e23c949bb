#pragma once

#include <google/protobuf/text_format.h>

#include <string>

#include "Server.h"

// Plays a lord without a client: sends the requests that a client would send, and receives the replies. The rules of
// the server apply to it as they do to a player.
//
//   Actor lord(role);
//   while (lord.does<msg::msgc12118>("type: 1")) {  // donates to his legion until the server refuses
//   }
class Actor : public Peer {
public:
    explicit Actor(std::shared_ptr<Role> role) { enter(std::move(role)); }

    void send(const google::protobuf::Message& message) override {
        if (message.GetDescriptor()->name() != m_awaited) return;
        const auto* code = message.GetDescriptor()->FindFieldByName("err_code");
        m_isRefused = code && message.GetReflection()->HasField(message, code);
        if (m_reply) m_reply->CopyFrom(message);
    }

    // Sends a request. `fields` is in protobuf's text format. Returns false if the server refuses the request.
    template <class Request>
    bool does(const std::string& fields, google::protobuf::Message* reply = nullptr) {
        Request request;
        if (!google::protobuf::TextFormat::ParseFromString(fields, &request)) throw std::logic_error(fields);
        const std::string number = request.GetTypeName().substr(8);
        m_awaited = "msgs" + number;
        m_reply = reply;
        m_isRefused = false;
        Rules::handle(*this, std::stoi(number), request.SerializePartialAsString());
        m_awaited.clear();
        return !m_isRefused;
    }

private:
    std::string m_awaited;
    google::protobuf::Message* m_reply = nullptr;
    bool m_isRefused = false;
};
