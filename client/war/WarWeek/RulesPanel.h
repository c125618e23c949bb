#pragma once

#include "WarWeek/WarRulePanel.h"

// Column `type` of LegionWarRuleConfig.
enum class RulesType {
    kKing = 1,   // emperor war
    kLegion = 2  // legion war
};

// The rules of the emperor war (皇帝战规则) and of the legion war (军团战规则).
class RulesPanel : public WarRulePanel {
public:
    struct Args {
        RulesType rulesType = RulesType::kKing;
        FIELDS(rulesType);
    };
    explicit RulesPanel(Args args) : m_args(args) {}

protected:
    void initNode() override;

private:
    const Args m_args;
};
