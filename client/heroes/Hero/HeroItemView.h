#pragma once

#include <functional>

#include "Equip/EquipManager.h"
#include "Fabao/FabaoManager.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// A card of the hero list. It follows its hero and his deputies.
class HeroItemView : public NodeView, public HeroObserver, public EquipObserver, public FabaoObserver {
public:
    explicit HeroItemView(std::function<void(int heroId)> onSelect = nullptr);
    void onEnter() override;
    void setModel(int heroId);
    int getHeroId() const { return m_heroId; }

    void onHeroInfoChanged(int heroId) override { refreshFor(heroId); }
    void onUpgradeLevel(int heroId) override { refreshFor(heroId); }
    void onUpgradeStarLv(int heroId) override { refreshFor(heroId); }
    void onUpgradeQuality(int heroId) override { refreshFor(heroId); }
    void onDeputyChanged(int heroId) override { refreshFor(heroId); }
    void onEquipChanged(int heroId) override { refreshFor(heroId); }
    void onHeroReset(int heroId) override { refreshFor(heroId); }
    void onEquipPsvSkill(int heroId, int) override { refreshFor(heroId); }
    void onTransPsvSkill(int sourceId, int targetId) override;
    void onAddAttrPoint(int heroId) override { refreshFor(heroId); }
    void onClearAttrPoint(int heroId) override { refreshFor(heroId); }
    void onUpgradeSaintLev() override { refresh(); }
    void onRefineChanged() override { refresh(); }
    void onTacticsChanged() override { refresh(); }
    void onStrengthLevel(int64_t uid, bool) override { refreshForEquip(uid); }
    void onEquipUpLevel(int64_t uid) override { refreshForEquip(uid); }
    void onFabaoDataChanged(int64_t uid) override;

protected:
    void initTouchEvent() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    void refreshFor(int heroId);
    void refreshForEquip(int64_t uid);
    void showEquipment(const Hero& hero);
    void showPlace(const Hero& hero);

    std::function<void(int)> m_onSelect;
    int m_heroId = 0;
};
