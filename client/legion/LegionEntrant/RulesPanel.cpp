/*
 * Fills the rules dialog of the king war or the legion war, whichever the arguments name. Each
 * matching row of LegionWarRuleConfig becomes a text page, in table order, and a rewards page
 * follows them. Pages are handed over as functions that make a node, and the two reward nodes fill
 * themselves from their own reward tables.
 */
#include "LegionEntrant/RulesPanel.h"

#include <nlohmann/json.hpp>

#include "Metadatas/Table.h"
#include "Serialize.h"

REGISTER_DIALOG(RulesPanel, "LegionEntrant.RulesPanel");

// Without the key, args keeps the type it came with. value() throws if json isn't an object.
void from_json(const nlohmann::json& json, RulesPanel::Args& args) {
    args.rulesType = json.value("rulesType", args.rulesType);
}

struct LegionWarRuleConfig : Table<LegionWarRuleConfig> {
    int id = 0;
    RulesType type = RulesType::kKing;
    int paging_id = 0;  // the ids follow it
    std::string button_name, paging_name, paging_text;
    FIELDS(id, type, paging_id, button_name, paging_name, paging_text);
};
REGISTER_TABLE(LegionWarRuleConfig);

namespace {

class KingWarRuleRewardNode : public WarRuleNode {
protected:
    void initNode() override {
        // Two passes over one table, masters first, so each row lands under the right title
        // whatever the order of the rows.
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
        // The title is added only with the row, so no heading is left standing over nothing.
        if (const auto* row = LegionMapGuarRuleRewardConfig::find(1)) {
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
        // The page keeps a reference to the row, so the table's rows must stay in place as long as
        // pages can be made.
        if (row.type == m_args.rulesType)
            addPage(row.button_name, [&row] { return create<WarRuleTextNode>(row.paging_name, row.paging_text); });
    }
    // The branches create different node types, so the common return type is spelled out.
    addPage(Serialize::text("WarRule_rewards"), [isKing]() -> std::shared_ptr<Node> {
        if (isKing) return create<KingWarRuleRewardNode>();
        return create<LegionWarRuleRewardNode>();
    });
}
