#pragma once

#include "Dialog.h"
#include "Hero/HeroManager.h"

// Takes a hero back to his beginning, and gives back what he has cost.
class ResetPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit ResetPanel(Args args);
    void onHeroReset(int heroId) override;
    void onClearHeroResetTime() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void confirm();
    Args m_args;
};
