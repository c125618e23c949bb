#include "Login/LoginServer.h"

#include "Setting.h"
#include "proto/Login.pb.h"

LoginServer::LoginServer(const msg::msgserver& info)
    : m_id(info.id()),
      m_port(info.port()),
      m_group(isDesktop() || info.groupid() <= 0 ? kLoginDefaultGroupId : info.groupid()),
      m_serverGroup(info.groupid()),
      m_state(static_cast<ServerState>(info.state())),
      m_name(info.name()),
      m_ip(info.ip()) {
    for (const msg::msguserrole& role : info.role_list()) m_roles.push_back({role.role_id(), role.role_name()});
}

int64_t LoginServer::getRoleId(int index) const {
    return index < 1 || index > static_cast<int>(m_roles.size()) ? 0 : m_roles[static_cast<size_t>(index - 1)].id;
}

std::string LoginServer::getTag() const {
    constexpr std::string_view kLetters = "VDQK";
    const size_t group = static_cast<size_t>(m_serverGroup);
    return std::string(group < kLetters.size() ? kLetters.substr(group, 1) : "");
}

std::string LoginServer::getAreaName(bool haveServerName) const {
    const std::string number = std::to_string(std::max(1, m_indexInGroup));
    return haveServerName ? getTag() + number + "-" + m_name : getTag() + "-" + number;
}
