#pragma once

#include "Dialog.h"
#include "NodeView.h"

class RuneItemModel;

// The dialog in which the player selects a rune for a hero's slot (选择符石). It offers the runes that no hero wears.
class RuneWearPanel : public Dialog {
public:
    struct Args {
        int heroId = 0, solt = 0;
        FIELDS(heroId, solt);
    };
    explicit RuneWearPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroSkillRuneChoose"; }

protected:
    void initNode() override;

private:
    void wear(int64_t uid);
    Args m_args;
};

// A row of RuneWearPanel: a rune with its attributes, and a button that puts it into the slot.
class RuneWearItemView : public NodeView {
public:
    explicit RuneWearItemView(std::function<void(int64_t uid)> wear) : m_wear(std::move(wear)) {
        fileName = "GameScene/NodeUI/HeroSkillRuneChooseList";
    }
    void setModel(const std::shared_ptr<RuneItemModel>& rune);

private:
    std::function<void(int64_t uid)> m_wear;
};
