#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Metadatas/TableRows.h"

// Constants for some offices. OfficialPositionConfig contains all offices. The first three have a second name. Use it.
namespace OfficialType {
enum : int {
    kType0 = 0,
    kType1 = 1,
    kType3 = 3,
    kNone = kType0,
    kEmperor = kType1,
    kEmpress = kType3,
    // The prince of war (武亲王) and the prince of letters (文亲王). They win their offices in the legion war. The
    // emperor can't confer these offices.
    kWuWang = 8,
    kWenWang = 9
};
}  // namespace OfficialType

// The offices at court (官职), numbered from 1 without gaps.
struct OfficialPositionConfig : Table<OfficialPositionConfig> {
    int id = 0, sort = 0;  // `sort`: place in the list of salaries
    std::string name, desc, profit_desc;
    // How often the office can be conferred during an emperor's reign. In the emperor's row: how often the throne can
    // be handed over.
    int appointment_times = 0;
    std::vector<std::pair<int, int64_t>> wages;          // per day
    std::vector<std::pair<int, int64_t>> emperor_award;  // items that the holder can give to others, and their number
    std::vector<int> demise_cost;  // prices for handing over the throne the first time, the second time and so on
    // Rows of BubbleConfig. Emperor: lines for the opening of OfficialWorshipPanel, then lines for a bow. Princes:
    // lines for a bow.
    std::vector<std::vector<int>> worship_bubble;
    FIELDS(id, sort, name, desc, profit_desc, appointment_times, wages, emperor_award, demise_cost, worship_bubble);
};

// The cells of the prison (牢狱).
struct PrisonConfig : Table<PrisonConfig> {
    int id = 0;
    // Name of the prison, short and long text of the accusation, penalty.
    std::string type_name, accusation, desc, debuff_desc;
    std::vector<int> talk;  // what a prisoner says when he is beaten
    FIELDS(id, type_name, accusation, desc, debuff_desc, talk);
};

// Lines for the speech bubbles at court.
struct BubbleConfig : Table<BubbleConfig> {
    int id = 0;
    std::string desc;
    FIELDS(id, desc);
};

// The price of each new name for the country.
struct CountryNameConfig : Table<CountryNameConfig> {
    int id = 0, cost = 0;
    FIELDS(named("times", id), cost);
};

// The price for beating a prisoner. It depends on how often the player has done so today.
struct HitPrisonerConfig : Table<HitPrisonerConfig> {
    int id = 0, price = 0;
    std::pair<int, int> times;  // the first and the last beating with this price
    static int freeTimes() { return rows().empty() ? 0 : rows().front().times.second; }  // per day
    FIELDS(id, times, price);
};

// The gifts of the court (御礼). OfficialBoxPanel lists those of the prince of war.
struct TreasureConfig : Table<TreasureConfig> {
    int id = 0, official_id = 0, prop_id = 0, number = 0;
    bool precious_prop = false;  // the number of items is shown
    FIELDS(id, official_id, prop_id, precious_prop, number);
};
