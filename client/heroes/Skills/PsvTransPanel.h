#pragma once

#include <memory>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"

// The dialog "转移技能". It moves all passive skills of one hero to the same slots of another hero.
class PsvTransPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int sourceId = 0, targetId = 0;
        FIELDS(sourceId, targetId);

        // Null if no hero is chosen.
        const Hero* getSource() const { return HeroManager::instance().getHero(sourceId); }
        const Hero* getTarget() const { return HeroManager::instance().getHero(targetId); }
    };
    explicit PsvTransPanel(Args args) : m_heroes(args) { fileName = "MenuScene/NodeUI/PassiveSkillTransfer"; }

    void onTransPsvSkill(int sourceId, int targetId) override;
    void onValuesChanged(int heroId) override;

protected:
    void initNode() override;

private:
    void letChoose(const char* side, int Args::* heroId);
    void refresh();
    // The number of skills that would move, and the slots that the target hero has to open first.
    struct Way {
        int skills = 0;
        std::vector<int> locked;
    };
    Way getWay() const;
    void openPreviewDialog();

    Args m_heroes;
};

// The dialog "转移预览": the target hero after the transfer, the skills that he loses, and the price.
class PsvTransResultPreviewPanel : public Dialog, public HeroObserver, public DepotObserver {
public:
    using Args = PsvTransPanel::Args;
    explicit PsvTransResultPreviewPanel(Args args) : m_heroes(args) {
        fileName = "MenuScene/NodeUI/PassiveTransferTips";
    }

    void onTransPsvSkill(int sourceId, int targetId) override;
    void onClearHeroResetTime() override { refreshPrice(); }
    void itemUpdate(const RewardList&) override { refreshPrice(); }

protected:
    void initNode() override;
    void onTouchMask(const Touch& touch) override;

private:
    void showResult(const Hero& source, const Hero& target);
    void refreshPrice();
    void confirm();
    void showCard();

    const Args m_heroes;
    std::unique_ptr<Hero> m_result;
    bool m_isRunning = false;  // the transfer is done; the dialog shows the result and closes by itself
};
