#pragma once

#include "WarWeek/WarRulePanel.h"

// As the table of their pages numbers the wars.
enum class RulesType {
    kKing = 1,   // the emperor's
    kLegion = 2  // legion against legion
};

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
