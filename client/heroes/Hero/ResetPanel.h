#pragma once

#include "Dialog.h"
#include "Hero/HeroManager.h"

// Takes a hero back to his beginning, and gives back what he has cost.
class ResetPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
    };
    explicit ResetPanel(Args args);
    void onHeroReset(int heroId) override;

protected:
    void initNode() override;

private:
    void confirm();
    Args m_args;
    RewardList m_returns;
};
void from_json(const nlohmann::json& json, ResetPanel::Args& args);
