#pragma once

#include <map>
#include <string>

#include "Offices/OfficialTables.h"

class Node;
class ScrollView;

// Offices that the code knows by their number; the others are rows of OfficialPositionConfig.
namespace OfficialType {
enum : int {
    kType0 = 0,  // none
    kType1 = 1,  // emperor
    kType3 = 3,  // empress
    kWuWang = 8,
    kWenWang = 9  // the martial and the civil prince: both win their rank in war, nobody confers it
};
}  // namespace OfficialType

// What the court's tables say of offices and cells, and what its acts cost the player now, in diamonds. Where no office
// is named, the player's own is meant; what a table doesn't know is empty.
class GameOfficialPosition {
public:
    static constexpr int kOwn = -1;

    explicit GameOfficialPosition(int office = OfficialType::kType0) : m_id(office) {}

    int getId() const { return m_id; }
    static const OfficialPositionConfig* getOfficialConfig(int office) { return OfficialPositionConfig::find(office); }
    static const PrisonConfig* getPrisonConfig(int cell) { return PrisonConfig::find(cell); }
    const std::string& getName(int office = kOwn) const { return rowOf(office).name; }
    const std::string& getOfficialDesc(int office = kOwn) const { return rowOf(office).desc; }
    const std::string& getPowerDesc(int office = kOwn) const { return rowOf(office).profit_desc; }
    const std::vector<std::pair<int, int64_t>>& getWage(int office = kOwn) const { return rowOf(office).wages; }
    std::vector<int> getEmperorAward() const;  // the items that the emperor may give; nothing for others

    struct CountryCost {
        int price = 0, times = 0;  // of the next name; how many may still come
    };
    CountryCost getCouuntryCost() const;
    struct HitCost {
        int price = 0;           // of the next blow
        bool isLimited = false;  // there is none today any more
        int free = 0;            // how many a day cost nothing
    };
    HitCost getHitCost() const;
    int getDemiseCost(int times) const;  // of handing over the throne, by how often that is still possible

    // What is said: a line by its number, one of several, and which ones a prisoner or a worshipped lord may say.
    static std::string getBubbleDesc(int bubble);
    static std::string getRandTalk(const std::vector<int>& bubbles);
    static std::vector<int> getPrisonTalks(int cell);
    static std::vector<std::vector<int>> getWorshipTalkWithOfficial(int office = OfficialType::kType1);

    static std::string getFamilyTitel(int post);
    static std::string getPrisonDesc(int cell);
    static std::map<int, int> getOfficialIds();  // offices by their place in the list of salaries
    static int getOfficialCount() { return static_cast<int>(OfficialPositionConfig::rows().size()); }

    // What an office pays, in the holder's slots item1 to item3, and what it allows; what a cell's prisoner suffers.
    void refreshOfficialPawerAttr(Node& holder, int office, bool isNamed = true) const;
    void refreshOfficialRewards(ScrollView& view, int office) const;
    static void refreshPrisonRewards(ScrollView& view, int cell);

private:
    const OfficialPositionConfig& rowOf(int office) const;

    int m_id;
};
