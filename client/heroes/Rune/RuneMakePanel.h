#pragma once

#include "Bag/BagSlots.h"
#include "Dialog.h"
#include "Rune/RuneManager.h"

// Makes one rune of up to five of one quality. More of them make it likelier.
class RuneMakePanel : public Dialog, public RuneObserver, public DepotObserver {
public:
    RuneMakePanel() { fileName = "GameScene/NodeUI/HeroSkillRuneSynthesis"; }
    void onRuneMake(const msg::msgs10462& made) override;
    void onGetRuneMakeValueReward() override { refreshMelting(); }
    void itemUpdate(const RewardList&) override { refreshAuto(); }

protected:
    void initNode() override;

private:
    int getQuality() const;  // of the runes that lie in the slots, 0 without any
    int getResult() const;   // the kind that they become
    bool canTake(const BaseItemModel& item) const;
    void refresh();
    void refreshAuto();
    void refreshMelting();
    void flow(size_t slot);
    void autoFill();
    void make();
    void finish(bool succeeded, const RewardList& returned);
    BagSlots m_slots;
};
