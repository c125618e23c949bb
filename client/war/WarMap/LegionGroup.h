#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "proto/legiontype.names.h"

class LegionCity;
class WarMap;

// A lord on the map of a war: a player or a computer-controlled lord.
class LegionMapRole {
public:
    void updateInfo(const msg::legionrole& info);

    int64_t getId() const { return m_id; }
    const std::string& getName() const { return m_name; }
    int getIcon() const { return m_icon; }
    int getRankLv() const { return m_rankLevel; }  // his tier in the ranked match
    int64_t getLegionId() const { return m_legionId; }
    int getLegionOffice() const { return m_legionOffice; }  // his post in the legion; 1 is the leader
    int64_t getJiFen() const { return m_jifen; }

private:
    int64_t m_id = 0, m_legionId = 0, m_jifen = 0;
    std::string m_name;
    int m_icon = 0, m_rankLevel = 0, m_legionOffice = 0;
};

// A legion that takes part in a war. WarMap removes defeated legions.
class LegionGroup {
public:
    explicit LegionGroup(WarMap& map) : m_map(map) {}
    void updateInfo(const msg::legiongroup& info);

    int64_t getId() const { return m_id; }
    const std::string& getName() const { return m_name; }
    const std::string& getTitle() const { return m_title; }
    int64_t getJiFen() const { return m_jifen; }
    void setJiFen(int64_t jifen) { m_jifen = jifen; }
    int getSilkBagNum() const { return m_silkBagNum; }  // silk bags (锦囊), which pay for legion strategies
    void setSilkBagNum(int count) { m_silkBagNum = count; }

    const std::map<int64_t, LegionMapRole>& getAllRoles() const { return m_roles; }
    const LegionMapRole* getRole(int64_t id) const;
    void updateRole(const msg::legionrole& role);
    int getRoleCount(const std::function<bool(const LegionMapRole&)>& filter = nullptr) const;

    std::vector<const LegionCity*> getCityOwned() const;
    // Returns the main city, or null if the legion hasn't owned it since the map was loaded.
    const LegionCity* getMainCity() const;
    void addCity(int cityId) { m_hasMainCity = m_hasMainCity || cityId == m_mainCityId; }

private:
    WarMap& m_map;
    int64_t m_id = 0, m_jifen = 0;
    std::string m_name, m_title;
    int m_mainCityId = 0, m_silkBagNum = 0;
    bool m_hasMainCity = false;
    std::map<int64_t, LegionMapRole> m_roles;
};
