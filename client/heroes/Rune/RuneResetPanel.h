#pragma once

#include "Bag/ItemModel.h"
#include "Dialog.h"
#include "RewardItem.h"
#include "Rune/RuneManager.h"

// The dialog that gives a rune new attributes and skills (符石重铸). It shows the new version beside the current one.
// The rune changes when the player saves the new version.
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
    std::shared_ptr<RuneItemModel> m_after;  // the new version, which isn't saved yet
};
