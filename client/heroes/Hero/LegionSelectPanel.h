#pragma once

#include "Dialog.h"

// Whom a hero can take as a deputy: those who are recommended for him, then all others who can come.
class LegionSelectPanel : public Dialog {
public:
    struct Args {
        int heroId = 0, pos = 1;
    };
    explicit LegionSelectPanel(Args args);

protected:
    void initNode() override;

private:
    void select(int deputyId);
    Args m_args;
};
void from_json(const nlohmann::json& json, LegionSelectPanel::Args& args);
