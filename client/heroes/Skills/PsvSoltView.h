#pragma once

#include <array>
#include <vector>

#include "platform/Node.h"

class Hero;
class PsvSkillSolt;

// A slot of a hero for a passive skill or a rune: what lies in it, or whether it can be opened. In layouts:
//   <PsvSolt name="skill" w="72" h="72"/>
class PsvSoltView : public Node {
public:
    // What a tap does.
    enum class Use {
        kFull,      // all that can be done with the slot
        kLearn,     // the same where skills are learned, with what the lucky lock keeps
        kOnlyOpen,  // a locked one can be opened
        kNone
    };
    enum class Mark {
        kNone,
        kLost,     // what lies here goes
        kChanged,  // the slot itself becomes another
        kNew
    };
    void init() override;
    void setContentSize(Size size) override;

    // The slot must outlive the view: those of the player's heroes do.
    void setModel(const PsvSkillSolt* solt, Use use = Use::kFull);
    const PsvSkillSolt* getModel() const { return m_solt; }
    void refresh();
    void setMark(Mark mark);  // until the next one

    void showAction();        // a new skill comes up
    void showChosenEffect();  // it is this slot that matters

private:
    void open();
    void useOpened();

    const PsvSkillSolt* m_solt = nullptr;
    Use m_use = Use::kFull;
    Mark m_mark = Mark::kNone;
};

// The six slots for passive skills, `skill1` to `skill6`, joined by jade where neighbours are filled. In layouts:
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
        size_t left;  // the index of the slot at its left
    };
    const Style m_style;
    std::vector<PsvSoltView*> m_solts;
    std::vector<Vein> m_veins;
};
