#pragma once

#include <memory>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// The dialog "重置槽位". It closes the open slots of a hero that contain no skill, and gives back items for them. The
// dialog shows the slots before and after the reset.
class PsvResetPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit PsvResetPanel(Args args) : m_heroId(args.heroId) { fileName = "MenuScene/NodeUI/PassvieReset"; }
    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }

protected:
    void initNode() override;

private:
    void refresh();
    void reset();

    int m_heroId;
    bool m_canBeReset = false;
    RewardList m_returns;
    std::unique_ptr<Hero> m_after;
};

// Asks for confirmation: shows the returned items and the price of the reset.
class PsvResetConfirmPanel : public Dialog {
public:
    struct Args {
        int64_t heroUid = 0;
        RewardList returnItems;
        int needYuanBaoCount = 0;
        FIELDS(heroUid, needYuanBaoCount);
    };
    explicit PsvResetConfirmPanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/PassvieResetPreview";
    }

protected:
    void initNode() override;

private:
    const Args m_args;
};
