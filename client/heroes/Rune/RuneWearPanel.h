#pragma once

#include "Dialog.h"
#include "NodeView.h"

class RuneItemModel;

// Picks a rune that nobody wears for a slot of a hero.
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

// A rune with what it gives, and the button that puts it on.
class RuneWearItemView : public NodeView {
public:
    explicit RuneWearItemView(std::function<void(int64_t uid)> wear) : m_wear(std::move(wear)) {
        fileName = "GameScene/NodeUI/HeroSkillRuneChooseList";
    }
    void setModel(const std::shared_ptr<RuneItemModel>& rune);

private:
    std::function<void(int64_t uid)> m_wear;
};
