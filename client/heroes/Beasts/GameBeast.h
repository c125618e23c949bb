#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Beasts/BeastTables.h"
#include "Hero/AttributeMap.h"

// What a beast is like with so many stars, and what the next one asks for.
class GameBeastStar {
public:
    explicit GameBeastStar(const MythicalAnimalsStarConfig& config) : m_config(config) {}
    int getStar() const { return m_config.star; }
    double getAttrParameter() const { return m_config.attribute; }
    int getSkillId() const { return m_config.skill_id; }
    std::string getSkillIcon() const;
    std::pair<std::string, std::string> getSkillDes() const;  // its name and what it does; empty for an unknown one
    const std::vector<std::pair<int, int>>& getUpNeed() const { return m_config.star_up_cost; }
    int getNeedLv() const { return m_config.need_level; }  // of the beast
    const std::string& getCustomDesc() const { return m_config.characteristic; }
    const std::string& getCustomDesc1() const { return m_config.characteristic1; }  // once it is there
    bool isCanUp() const;

private:
    const MythicalAnimalsStarConfig& m_config;
};

// A kind of mythical beasts, and what the player has made of his.
class GameBeast {
public:
    explicit GameBeast(const MythicalAnimalsAttributeConfig& config);

    int getId() const { return m_config.id; }
    int getLv() const { return m_lv; }  // 0 before the player has it
    int getStarLv() const { return m_starLv; }
    int getExp() const { return m_exp; }
    void setInfo(int level, int starLv, int exp);
    static constexpr int getMaxStarLv() { return 5; }
    // Null when there is no such row.
    const GameBeastStar* getStar(int starLv) const;
    const GameBeastStar* getStar() const { return getStar(m_starLv); }

    const std::string& getName() const { return m_config.name; }
    const std::string& getDesc() const { return m_config.introduction; }
    std::string getAnim() const { return figureOf(getId(), m_config.path); }
    std::string getTones() const { return "Beast" + std::to_string(getId()); }  // of its silk
    // Several kinds share a figure. Until there is one, each is painted as itself.
    static std::string figureOf(int beastId, const std::string& shared);
    std::string getNamePic() const { return "Icons/Animals/" + m_config.name_picture + ".png"; }
    int getQuality() const;
    int getMadeNeedNum() const { return m_config.need_item.second; }  // how many pieces make one
    int getSpeed() const { return m_config.speed + m_config.star_up * m_starLv; }
    int getAnger() const { return m_config.anger; }

    // Its own by default, else those of a level and stars that it might have. Speed is that of its own stars always.
    AttributeMap getAttr(std::optional<int> level = {}, std::optional<int> starLv = {},
                         bool notOtherAttr = false) const;
    AttributeMap getConverAttr() const;  // what every hero has of it while it is deployed
    // Its attributes as lines whose values stand in a column, its anger last.
    std::vector<std::string> getAttrStr(std::optional<int> level = {}, std::optional<int> starLv = {},
                                        bool withAnger = true) const;
    std::string getCustomDescs() const;  // what each star brings, a line each

    int64_t getMaxExp() const;  // that fills the bar
    bool isCanUpLv() const;
    bool isCanUpStar() const;

private:
    const MythicalAnimalsAttributeConfig& m_config;
    std::map<int, GameBeastStar> m_starData;
    int m_lv = 0, m_starLv = 0, m_exp = 0;
};
