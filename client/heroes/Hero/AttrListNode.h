#pragma once

#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

class Button;

// All attributes of a hero, in the size of his card: what his stars give, then what he fights with.
class AttrListNode : public NodeView, public HeroObserver, public EquipObserver {
public:
    struct Args {
        int heroId = 0;
    };
    explicit AttrListNode(Args args);
    void onEnter() override;
    void setModel(int heroId);
    void refresh();
    // Shows the attributes in place of a card of the holder, or the card again; the button names what is hidden. The
    // list is made at the first call.
    static void turnCard(AttrListNode*& list, Node& holder, const char* card, Button& button, int heroId);

    void onUpgradeStarLv(int heroId) override { refreshFor(heroId); }
    void onUpgradeLevel(int heroId) override { refreshFor(heroId); }
    void onUpgradeQuality(int heroId) override { refreshFor(heroId); }
    void onDeputyChanged(int heroId) override { refreshFor(heroId); }
    void onEquipChanged(int heroId) override { refreshFor(heroId); }
    void onStrengthLevel(int64_t uid, bool) override { refreshForEquip(uid); }
    void onEquipUpLevel(int64_t uid) override { refreshForEquip(uid); }

protected:
    void refreshNode() override { refresh(); }

private:
    void refreshFor(int heroId);
    void refreshForEquip(int64_t uid);

    int m_heroId;
};
