#pragma once

#include <google/protobuf/text_format.h>

#include <string>

#include "Server.h"

// Plays a lord by the requests that a client sends, without one, and hears the answers in its place. So whatever a
// player is refused it is refused, too.
//
//   Actor lord(role);
//   while (lord.does<msg::msgc12118>("type: 1")) {  // gives to his legion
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

    // The fields as protobuf writes them. Gives whether the server does it.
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
