#pragma once

#include "Dialog.h"
#include "Hero/HeroManager.h"

// The dialog that resets a hero (武将重置). It shows the items that the player gets back.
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
