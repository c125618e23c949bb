#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "shared/heroes/AttributeMap.h"
#include "shared/heroes/BeastTables.h"

// A star level of a beast: its skill, and the requirements of the next star.
class GameBeastStar {
public:
    explicit GameBeastStar(const MythicalAnimalsStarConfig& config) : m_config(config) {}
    int getStar() const { return m_config.star; }
    double getAttrParameter() const { return m_config.attribute; }
    int getSkillId() const { return m_config.skill_id; }
    std::string getSkillIcon() const;
    std::pair<std::string, std::string> getSkillDes() const;  // name and description; empty for an unknown skill
    const std::vector<std::pair<int, int>>& getUpNeed() const { return m_config.star_up_cost; }
    int getNeedLv() const { return m_config.need_level; }  // beast level that the next star requires
    const std::string& getCustomDesc() const { return m_config.characteristic; }
    // The description once the beast has this star.
    const std::string& getCustomDesc1() const { return m_config.characteristic1; }
    bool isCanUp() const;

private:
    const MythicalAnimalsStarConfig& m_config;
};

// A kind of mythical beast (神兽), with the level and the stars of the player's beast.
class GameBeast {
public:
    explicit GameBeast(const MythicalAnimalsAttributeConfig& config);

    int getId() const { return m_config.id; }
    int getLv() const { return m_lv; }  // 0 if the player doesn't own the beast
    int getStarLv() const { return m_starLv; }
    int getExp() const { return m_exp; }
    void setInfo(int level, int starLv, int exp);
    static constexpr int getMaxStarLv() { return 5; }
    // Null if the table has no such row.
    const GameBeastStar* getStar(int starLv) const;
    const GameBeastStar* getStar() const { return getStar(m_starLv); }

    const std::string& getName() const { return m_config.name; }
    const std::string& getDesc() const { return m_config.introduction; }
    std::string getAnim() const { return figureOf(getId(), m_config.path); }
    // Colours of the beast's background, see BeastLeaf.
    std::string getTones() const { return "Beast" + std::to_string(getId()); }
    // Returns `shared`, the name of a figure in the table. If its file doesn't exist, returns the name of a figure that
    // only this kind of beast uses.
    static std::string figureOf(int beastId, const std::string& shared);
    std::string getNamePic() const { return "Icons/Animals/" + m_config.name_picture + ".png"; }
    int getQuality() const;
    int getMadeNeedNum() const { return m_config.need_item.second; }  // fragments that make a beast
    int getSpeed() const { return m_config.speed + m_config.star_up * m_starLv; }
    int getAnger() const { return m_config.anger; }

    // The attributes with the beast's own level and stars, or with others. The speed always depends on its own stars.
    // `notOtherAttr` leaves out speed and anger.
    AttributeMap getAttr(std::optional<int> level = {}, std::optional<int> starLv = {},
                         bool notOtherAttr = false) const;
    AttributeMap getConverAttr() const;  // what each hero gets while the beast is deployed
    // The attributes as lines of text with aligned values. `withAnger` adds the anger as the last line.
    std::vector<std::string> getAttrStr(std::optional<int> level = {}, std::optional<int> starLv = {},
                                        bool withAnger = true) const;
    std::string getCustomDescs() const;  // a line for each star with its bonus

    int64_t getMaxExp() const;  // the experience that fills the progress bar
    bool isCanUpLv() const;
    bool isCanUpStar() const;

private:
    const MythicalAnimalsAttributeConfig& m_config;
    std::map<int, GameBeastStar> m_starData;
    int m_lv = 0, m_starLv = 0, m_exp = 0;
};
