#pragma once

#include "Bag/ItemModel.h"
#include "Dialog.h"
#include "RewardItem.h"
#include "Rune/RuneManager.h"

// Casts a rune anew. What comes of it stands beside what it is, until the player saves it or casts again.
class RuneResetPanel : public Dialog, public RuneObserver {
public:
    struct Args {
        int64_t uid = 0;
        FIELDS(uid);
    };
    explicit RuneResetPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroSkillRuneRemanufacturing"; }
    void onRuneReset(const std::shared_ptr<RuneItemModel>& result) override;
    void onRuneSave(int64_t uid) override;

protected:
    void initNode() override;

private:
    void refresh();
    void cast();
    void save();
    Args m_args;
    std::shared_ptr<RuneItemModel> m_after;  // not saved yet
};
