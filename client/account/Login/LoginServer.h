#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Login/LoginUtil.h"
#include "proto/Login.names.h"

// A game server from the list of the login server, with the roles that the account has on this server.
class LoginServer {
public:
    struct Role {
        int64_t id = 0;
        std::string name;
    };
    explicit LoginServer(const msg::msgserver& info);

    int getId() const { return m_id; }
    ServerState getState() const { return m_state; }
    const std::string& getName() const { return m_name; }
    const std::string& getIp() const { return m_ip; }
    int getPort() const { return m_port; }
    int getGroup() const { return m_group; }

    // Positions in the list of all servers (sorted by id) and within the server's group. They count from 1; 0 means not
    // set yet.
    int getIndex() const { return m_index; }
    void setIndex(int index) { m_index = index; }
    int getIndexInGroup() const { return m_indexInGroup; }
    void setGroupIndex(int index) { m_indexInGroup = index; }
    bool isRecommand() const { return m_isRecommand; }
    void setIsRecommand(bool isRecommand) { m_isRecommand = isRecommand; }

    bool hasRole() const { return !m_roles.empty(); }
    void addRole(Role role) { m_roles.push_back(std::move(role)); }
    int64_t getRoleId(int index = 1) const;  // returns 0 if there is no such role
    const std::vector<Role>& getRoleList() const { return m_roles; }

    std::string getTag() const;  // the letter of the server's group; "" if the group has none
    // Returns a short name of the server: "D-3", or "D3-" followed by the server's own name.
    std::string getAreaName(bool haveServerName) const;

private:
    int m_id = 0, m_port = 0, m_group = 0, m_serverGroup = 0;
    int m_index = 0, m_indexInGroup = 0;
    ServerState m_state = ServerState::kFree;
    bool m_isRecommand = false;
    std::string m_name, m_ip;
    std::vector<Role> m_roles;
};
