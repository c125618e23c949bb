#pragma once

#include <array>
#include <functional>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// Values for strength, intelligence, command and defence, in this order.
using AttrSplit = std::array<int, 4>;

// The dialog in which the player distributes a hero's attribute points (加点) or takes all of them back (洗点).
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
    int left() const;                // points that aren't distributed yet
    void plan(int row, int points);  // changes the planned points of a row, as far as there are free points
    void recommend();
    void confirm();
    void wash();
    void onDone(int heroId, const char* text);
    void refresh();

    Args m_args;
    AttrSplit m_pending{};  // distributed in the dialog, but not confirmed yet
    AttrSplit m_weights{};  // the recommended distribution of four points
    bool m_isAsking = false;
};

// Changes the recommended distribution (推荐加点设置) until AllotAttrPointPanel closes.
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
    int m_free = 0;  // points that were taken from a row and aren't distributed again yet
};
