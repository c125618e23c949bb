#pragma once

#include <array>
#include <functional>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// For strength, intelligence, command and defence, in this order.
using AttrSplit = std::array<int, 4>;

// Gives a hero's free points to his four base attributes, or takes all of them back.
class AllotAttrPointPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit AllotAttrPointPanel(Args args);
    void onAddAttrPoint(int heroId) override { onDone(heroId, "Allot_done"); }
    void onClearAttrPoint(int heroId) override { onDone(heroId, "Allot_washed"); }
    void onClearHeroResetTime() override { refresh(); }

protected:
    void initNode() override;

private:
    const Hero* hero() const;
    int left() const;                // what can still be given
    void plan(int row, int points);  // as many of them as there are
    void recommend();
    void confirm();
    void wash();
    void onDone(int heroId, const char* text);
    void refresh();

    Args m_args;
    AttrSplit m_pending{};  // planned here, not confirmed yet
    AttrSplit m_weights{};  // of the recommended split, for every four points
    bool m_isAsking = false;
};

// Changes the recommended split.
class HeroSetCollocationPanel : public Dialog {
public:
    struct Args {
        AttrSplit weights{}, defaults{};
        std::function<void(const AttrSplit&)> saveHandler;
    };
    explicit HeroSetCollocationPanel(Args args);

protected:
    void initNode() override;

private:
    void move(int row, int points);
    void refresh();
    Args m_args;
    int m_free = 0;  // taken from a row and not given to another yet
};
