#pragma once

#include <array>

#include "LegionWar/LegionCityDialog.h"

class LegionTroopsAddHpItemView;

// The dialog for refilling a formation in a barracks (补兵). The player chooses the number of new soldiers for each
// hero. The hero's maximum, the store of the barracks and the player's silver limit the number. When one of them
// changes, the chosen numbers are only reduced if necessary.
class LegionTroopsAddHpPanel : public LegionCityDialog {
public:
    struct Args {
        int city = 0, biandui = 0;
        FIELDS(city, biandui);
    };
    explicit LegionTroopsAddHpPanel(Args args);
    void onAddBianDuiRes(int biandui) override;

protected:
    static constexpr size_t kPlaces = 6;
    using Amounts = std::array<int64_t, kPlaces>;  // by position

    void initNode() override;
    void refresh() override;
    const LegionBianDui* getTeam() const { return legionWar().getBianDui(m_biandui); }
    const Amounts& getPlan() const { return m_plan; }

    // --- functions that derived dialogs override
    struct Load {
        int64_t now = 0, max = 0;
    };
    virtual const LegionCard* getCard(size_t place) const;
    virtual Load getLoad(const LegionCard& card) const;
    virtual int64_t getStore() const;
    virtual int64_t getTaken(int64_t amount) const;  // how much of the store this amount uses up
    virtual int64_t getPrice(int64_t amount, int heroId) const;
    virtual void refreshTexts();
    virtual void onRightButton();

    int64_t getAmount(size_t place) const;
    int64_t getPlanned() const;
    int64_t getPlannedPrice() const;
    const int m_biandui;

private:
    bool isAddingHp() const;
    int64_t getMax(size_t place) const;
    void fit(const Amounts& wanted);
    void fillAll();
    void plan(int64_t amount);
    void select(size_t place);
    void refreshTime();
    void onLeftButton();

    Amounts m_plan{};
    std::array<LegionTroopsAddHpItemView*, kPlaces> m_cards{};
    size_t m_selected = 0;
    bool m_wasAdding = false, m_isGuarded = false;
};
