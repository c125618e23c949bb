/*
 * Builds the dialog with the rules of the emperor war or the legion war. Each matching row of
 * LegionWarRuleConfig becomes a page of text, and a page with rewards follows at the end. The
 * numbers in the texts aren't written there but filled in from the game's configuration when a
 * page is created, so rules and settings can't drift apart. The reward pages read their tables
 * directly.
 */
#include "WarWeek/RulesPanel.h"

#include <cmath>
#include <map>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Serialize.h"
#include "shared/war/LegionMapTables.h"

REGISTER_DIALOG(RulesPanel, "LegionEntrant.RulesPanel");

// One page of rules. The type decides which of the two dialogs shows it, and paging_text can
// contain placeholders for withFigures().
struct LegionWarRuleConfig : Table<LegionWarRuleConfig> {
    int id = 0;
    RulesType type = RulesType::kKing;
    int paging_id = 0;  // number of the tab; not used, because the tabs have the order of the table
    std::string button_name, paging_name, paging_text;
    FIELDS(id, type, paging_id, button_name, paging_name, paging_text);
};
REGISTER_TABLE(LegionWarRuleConfig);

namespace {

// The texts of the rules contain placeholders such as {legions} or {decisive}. This function returns their values.
std::map<std::string, int64_t> figures() {
    constexpr int kMinute = 60, kPercent = 100;
    const auto arg = [](const char* name, size_t index = 0) { return ArgConfig::getNumber(name, index); };
    // Rounds instead of truncating, because a share such as 0.29 times 100 is slightly below 29 in
    // floating point.
    const auto percent = [&arg](const char* name) { return std::llround(arg(name) * kPercent); };
    const double layout = arg("legion_city_propect_time");
    std::map<std::string, int64_t> all{
        {"layout", std::llround(layout / kMinute)},
        {"decisive", std::llround((arg("legion_war_decisive_victory_time") - layout) / kMinute)},
        {"march", percent("legion_war_decisive_victory_march_proportion")},
        {"refill", percent("legion_war_decisive_victory_mending_proportion")},
        {"undone", percent("legion_war_mending_cancel_coefficient")},
        {"morale", percent("legion_war_capital_morale")},
        {"bags", std::llround(arg("legion_war_silkbag_initial_max"))},
        {"bagsMost", std::llround(arg("legion_war_silkbag_initial_max", 1))},
        {"bagMinutes", std::llround(arg("legion_war_silkbag_add") / kMinute)},
        {"bagsAdded", std::llround(arg("legion_war_silkbag_add", 1))},
        {"first", LegionPoints::kFirst},
        {"minute", LegionPoints::kEachMinute},
        {"city", LegionPoints::kForCity},
    };
    for (const LegionWarRewardConfig& row : LegionWarRewardConfig::rows())
        all["legions"] = std::max<int64_t>(all["legions"], row.condition_list);
    for (const LegionWarPlanConfig& row : LegionWarPlanConfig::rows()) {
        // With a layout time of 300, a row with 0 is "early", one with 300 "middle" and one with
        // 301 "late". If several rows fall into the same group, the last one sets the cost.
        const char* phase = row.can_use_time <= 0 ? "early" : row.can_use_time <= layout ? "middle" : "late";
        all[phase] = row.cost;
    }
    // The table needs a room for (1, 1), since the result is dereferenced at once.
    const LegionMapRoomConfig& smallest = *LegionMapRoomConfig::of(1, 1);
    for (const auto& [name, source] : {std::pair("ore", 1), {"works", 2}, {"killed", 3}, {"lost", 7}}) {
        const auto row = LegionWarPrestigeIntegralConfig::of(smallest, static_cast<LegionIntegralType>(source));
        all[name] = row ? row->ratio : 0;
        // Each source gives two placeholders, such as {ore} for the ratio and {oreMost} for the
        // maximum. Both are 0 if the table has no row for it.
        all[name + std::string("Most")] = row ? row->integral_max : 0;
    }
    return all;
}

std::string withFigures(std::string text) {
    for (const auto& [name, value] : figures()) {
        // The braces are part of the mark, so {bags} doesn't match inside {bagsMost}. A
        // placeholder without a figure stays in the text.
        const std::string mark = "{" + name + "}";
        // The search continues at the inserted number, which contains no brace and so can't match
        // again.
        for (size_t at = 0; (at = text.find(mark, at)) != std::string::npos;)
            text.replace(at, mark.size(), std::to_string(value));
    }
    return text;
}

class KingWarRuleRewardNode : public WarRuleNode {
protected:
    void initNode() override {
        // Goes through the table twice, so that the leader's rewards form one section and the
        // members' rewards the next, however the rows are mixed.
        for (const bool isMaster : {true, false}) {
            addTitle(Serialize::text(isMaster ? "WarRule_kingMaster" : "WarRule_kingMember"));
            for (const auto& row : LegionMapKingRuleRewardConfig::rows()) {
                if (row.master == isMaster) addRewards(row);
            }
        }
    }
};

class LegionWarRuleRewardNode : public WarRuleNode {
protected:
    void initNode() override {
        addTitle(Serialize::text("WarRule_legions"));
        for (const auto& row : LegionMapRuleRewardConfig::rows()) {
            addText("<A2>" + Serialize::format("WarRule_needs", getPlaces(row), row.personal_score));
            addRewards(row, false);
        }
        addTitle(Serialize::text("WarRule_persons"));
        for (const auto& row : LegionMapPersonRuleRewardConfig::rows()) addRewards(row);
        // The section on personal points is left out if row 1 is missing.
        if (const auto row = LegionMapGuarRuleRewardConfig::find(1)) {
            addTitle(Serialize::text("WarRule_score"));
            addText("<A2>" + Serialize::format("WarRule_share", row->personal_score, row->condition_list));
            addRewards(row->reward_list);
        }
    }
};

}  // namespace
REGISTER_VIEW(KingWarRuleRewardNode, "LegionEntrant.KingWarRuleRewardNode");
REGISTER_VIEW(LegionWarRuleRewardNode, "LegionEntrant.LegionWarRuleRewardNode");

void RulesPanel::initNode() {
    const bool isKing = m_args.rulesType == RulesType::kKing;
    setTitle(Serialize::text(isKing ? "WarRule_kingTitle" : "WarRule_legionTitle"));
    for (const LegionWarRuleConfig& row : LegionWarRuleConfig::rows()) {
        if (row.type == m_args.rulesType)
            addPage(row.button_name,
                    [&row] { return create<WarRuleTextNode>(row.paging_name, withFigures(row.paging_text)); });
    }
    // The return type is spelled out because the two branches create different node types, from
    // which a lambda can't deduce a common one.
    addPage(Serialize::text("WarRule_rewards"), [isKing]() -> std::shared_ptr<Node> {
        if (isKing) return create<KingWarRuleRewardNode>();
        return create<LegionWarRuleRewardNode>();
    });
}
