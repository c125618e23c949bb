#pragma once

#include <memory>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"

// Gives what one hero has learned to another, slot by slot.
class PsvTransPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int sourceId = 0, targetId = 0;
        FIELDS(sourceId, targetId);

        const Hero* getSource() const { return HeroManager::instance().getHero(sourceId); }  // null for nobody yet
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
    // The skills that would move, and the places of those for which the other one has no open slot.
    struct Way {
        int skills = 0;
        std::vector<int> locked;
    };
    Way getWay() const;
    void openPreviewDialog();

    Args m_heroes;
};

// The hero who takes the skills, as he will be, what he loses, and the price.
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
    bool m_isRunning = false;  // the skills have gone over: the card turns up, and the panel goes by itself
};
