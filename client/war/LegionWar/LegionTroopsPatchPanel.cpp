/*
 * Replays the refill dialog on local copies of a formation's heroes. The overrides feed these
 * copies to the inherited planning, and confirming adds the plan to them and starts a local
 * countdown that hides the button until it ends.
 */
#include "LegionWar/LegionTroopsAddHpPanel.h"
#include "Player/SecondsUntil.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TimeText.h"
#include "platform/Widgets.h"

// A simulation of a refill. It changes only copies of the heroes and sends no requests. No other screen opens this
// dialog.
class LegionTroopsPatchPanel : public LegionTroopsAddHpPanel {
public:
    struct Args {
        int biandui = 0;
        FIELDS(biandui);
    };
    explicit LegionTroopsPatchPanel(Args args)
        : LegionTroopsAddHpPanel({.city = legionWar().getMyLegionCityId(), .biandui = args.biandui}) {
        if (getTeam()) m_cards = getTeam()->getCardList();
    }

protected:
    void initNode() override {
        LegionTroopsAddHpPanel::initNode();
        need("left").setVisible(false);  // a simulated refill can't be cancelled
        setTimer(1, [this] { refreshLeft(); }, "left", Timer::kForever);
    }
    // Places count from 0 but card positions from 1, so place 0 finds the card at position 1.
    const LegionCard* getCard(size_t place) const override {
        return findIn(m_cards, static_cast<int>(place) + 1, &LegionCard::getPos);
    }
    // The store is exactly what a full refill uses up, so it never limits the plan. Heroes with
    // 400 and 900 of 1000 miss 700, which getTaken converts.
    int64_t getStore() const override {
        int64_t missing = 0;
        for (const LegionCard& card : m_cards) missing += card.getMaxHp() - card.getHp();
        return getTaken(missing);
    }
    void refreshTexts() override {
        int64_t total = getPlanned();
        for (const LegionCard& card : m_cards) total += card.getHp();
        need<Label>("total").setString(std::to_string(total));
        refreshLeft();
    }
    void onRightButton() override {
        if (getPlanned() <= 0) return g_scene->showTipByKey("LegionTroops_refillFirst");
        // The duration and the new HP both need the plan, so they are worked out before the
        // inherited reply handler runs.
        m_end = serverTime() + legionWar().getAddHpCostTime(getPlanned(), m_cityId);
        for (LegionCard& card : m_cards)
            card.setHp(card.getHp() + getPlan().at(static_cast<size_t>(card.getPos()) - 1));
        onAddBianDuiRes(m_biandui);
    }

private:
    void refreshLeft() {
        const int64_t left = secondsUntil(m_end);
        need("right").setVisible(left == 0);
        if (left > 0) need<Label>("times.time").setString(formatTime("H:M:S", left));
    }

    std::vector<LegionCard> m_cards;
    int64_t m_end = 0;
};
REGISTER_DIALOG(LegionTroopsPatchPanel, "Map.LegionTroopsPatchPanel");
