#pragma once

#include <map>
#include <string>

#include "shared/court/OfficialTables.h"

class Node;
class ScrollView;

// Reads the tables about offices and prison cells, and computes what the player's next action at court costs, in
// diamonds. kOwn stands for the office that was given to the constructor. OfficialManager::getPowerData() returns the
// object for the player's office. The texts of an unknown office or cell are empty.
class GameOfficialPosition {
public:
    static constexpr int kOwn = -1;

    explicit GameOfficialPosition(int office = OfficialType::kNone) : m_id(office) {}

    int getId() const { return m_id; }
    static Found<OfficialPositionConfig> getOfficialConfig(int office) { return OfficialPositionConfig::find(office); }
    static Found<PrisonConfig> getPrisonConfig(int cell) { return PrisonConfig::find(cell); }
    const std::string& getName(int office = kOwn) const { return rowOf(office).name; }
    const std::string& getOfficialDesc(int office = kOwn) const { return rowOf(office).desc; }
    const std::string& getPowerDesc(int office = kOwn) const { return rowOf(office).profit_desc; }
    const std::vector<std::pair<int, int64_t>>& getWage(int office = kOwn) const { return rowOf(office).wages; }
    // The items that the emperor can give. The list is empty if the constructor got another office.
    std::vector<int> getEmperorAward() const;

    struct CountryCost {
        int price = 0, times = 0;  // price of the next new name for the country, and how many new names are left
    };
    CountryCost getCouuntryCost() const;
    struct HitCost {
        int price = 0;           // price of the next beating
        bool isLimited = false;  // the player can't beat anybody again today
        int free = 0;            // number of free beatings per day
    };
    HitCost getHitCost() const;
    int getDemiseCost(int times) const;  // price for handing over the throne; `times`: how often this is still possible

    // Lines for speech bubbles: the text of a line, a random one of several lines, and the lines of a prisoner and of a
    // lord before whom players bow.
    static std::string getBubbleDesc(int bubble);
    static std::string getRandTalk(const std::vector<int>& bubbles);
    static std::vector<int> getPrisonTalks(int cell);
    static std::vector<std::vector<int>> getWorshipTalkWithOfficial(int office = OfficialType::kEmperor);

    static std::string getFamilyTitel(int post);
    static std::string getPrisonDesc(int cell);
    static std::map<int, int> getOfficialIds();  // offices by their place in the list of salaries
    static int getOfficialCount() { return static_cast<int>(OfficialPositionConfig::rows().size()); }

    // Show the first three items of an office's salary in the slots item1 to item3 of `holder`, the privileges of an
    // office, and the penalties of a prison cell.
    void refreshOfficialPawerAttr(Node& holder, int office, bool isNamed = true) const;
    void refreshOfficialRewards(ScrollView& view, int office) const;
    static void refreshPrisonRewards(ScrollView& view, int cell);

private:
    const OfficialPositionConfig& rowOf(int office) const;

    int m_id;
};
