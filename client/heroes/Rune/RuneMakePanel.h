#pragma once

#include "Bag/BagSlots.h"
#include "Dialog.h"
#include "Rune/RuneManager.h"

// The dialog that makes one rune from up to five runes of the same quality (符石合成). More runes give a better chance.
class RuneMakePanel : public Dialog, public RuneObserver, public DepotObserver {
public:
    RuneMakePanel() { fileName = "GameScene/NodeUI/HeroSkillRuneSynthesis"; }
    void onRuneMake(const msg::msgs10462& made) override;
    void onGetRuneMakeValueReward() override { refreshMelting(); }
    void itemUpdate(const RewardList&) override { refreshAuto(); }

protected:
    void initNode() override;

private:
    int getQuality() const;  // quality of the runes in the slots; 0 if they are empty
    int getResult() const;   // item id of the new rune; 0 if the slots are empty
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
