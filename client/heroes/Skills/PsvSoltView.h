#pragma once

#include <array>
#include <vector>

#include "platform/Node.h"

class Hero;
class PsvSkillSolt;

// A hero's slot for a passive skill or a rune: shows its content, or whether the slot can be opened. In layouts:
//   <PsvSolt name="skill" w="72" h="72"/>
class PsvSoltView : public Node {
public:
    // What a tap on the slot does. Except with kNone, a tap on a closed slot opens the dialog for unlocking it, or
    // shows a tip with the missing requirement.
    enum class Use {
        kFull,      // opens a dialog with the content of an open slot, or for filling the slot
        kLearn,     // for PsvLearnPanel: opens a dialog in which the player can lock the skill
        kOnlyOpen,  // shows a tooltip if the slot contains a skill
        kNone
    };
    enum class Mark {
        kNone,
        kLost,     // the slot will lose its skill
        kChanged,  // the slot will be closed
        kNew       // the slot has a new skill
    };
    void init() override;
    void setContentSize(Size size) override;

    // The view stores the pointer, so the slot must exist as long as the view shows it.
    void setModel(const PsvSkillSolt* solt, Use use = Use::kFull);
    const PsvSkillSolt* getModel() const { return m_solt; }
    void refresh();
    void setMark(Mark mark);  // until the next call of setModel()

    void showAction();        // fades in a new skill
    void showChosenEffect();  // lets the slot blink

private:
    void open();
    void useOpened();

    const PsvSkillSolt* m_solt = nullptr;
    Use m_use = Use::kFull;
    Mark m_mark = Mark::kNone;
};

// A hero's six slots for passive skills, named `skill1` to `skill6`. The line between two neighbours lights up when
// both have a skill. In layouts:
//   <PsvSolts name="solts" columns="3" size="76" gap="9" rowGap="6"/>
class PsvSoltsView : public Node {
public:
    struct Style {
        int columns = 6;
        float size = 76, gap = 9, rowGap = 6;
    };
    explicit PsvSoltsView(Style style) : m_style(style) {}
    void init() override;

    void show(const Hero* hero, PsvSoltView::Use use = PsvSoltView::Use::kFull);
    PsvSoltView& getSolt(int pos) const;
    const std::vector<PsvSoltView*>& getSolts() const { return m_solts; }

private:
    struct Vein {
        Node *lit, *dark;
        size_t left;  // index of the slot to the left of the line
    };
    const Style m_style;
    std::vector<PsvSoltView*> m_solts;
    std::vector<Vein> m_veins;
};
