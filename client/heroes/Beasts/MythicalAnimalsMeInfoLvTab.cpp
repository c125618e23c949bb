/*
 * Compares the attributes of the current level with those of the next one, and sends the request
 * to raise the level. show() fills the tab for a beast, lists the items that give experience and
 * binds the button again through offer(). On a tap, getRefusal() decides between the request and a
 * text that tells the player why not. show() also keeps the number of attribute rows, which
 * celebrate() uses later.
 */
#include "Beasts/BeastGrowthTab.h"
#include "Hero/AttributeGains.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// The tab for the level of a beast: the attributes of the next level, and the items that lead to it.
class MythicalAnimalsMeInfoLvTab : public BeastGrowthTab {
public:
    MythicalAnimalsMeInfoLvTab() { fileName = "MenuScene/NodeUI/MythicalAnimalsMeInfoLv"; }
    // m_rows comes from the last show(), so the effect fits the list that is on the screen. Before
    // the first show() it is 0.
    void celebrate() override {
        constexpr float kRow = 44;
        createAttrEffect(find("xiangqing.anim"), m_rows, kRow);
    }

protected:
    // Binds the button already here, so that it has its handler before a beast is shown.
    void initNode() override { offer(); }
    void show(const GameBeast& beast) override;

private:
    void showFruits();
    void offer();
    std::string getRefusal() const;
    int m_rows = 0;
};
REGISTER_VIEW(MythicalAnimalsMeInfoLvTab, "GodBeast.MythicalAnimalsMeInfoLvTab");

void MythicalAnimalsMeInfoLvTab::show(const GameBeast& beast) {
    const int level = beast.getLv();
    // The top level is the one without a following row in the table. If the last row is for level
    // 100, a beast at level 100 is at the top, because there is no row 101.
    const bool isTop = !MythicalAnimalsExpConfig::find(level + 1);
    need<Label>("xiangqing.curent").setString(std::to_string(level));
    need<Label>("xiangqing.next")
        .setString(isTop ? Serialize::text("Awake_OverviewTab_5_c") : std::to_string(level + 1));
    const AttributeMap next = beast.getAttr(level + 1, {}, true);
    // At the top level, the null pointer in place of `next` leaves the list without a next level
    // to compare with.
    m_rows = showAttributeGains(need("xiangqing.scrollView1"), beast.getAttr(level, {}, true), isTop ? nullptr : &next);
    need("xiangqing.jiantou").setVisible(!isTop);
    need("cailiao.shengxing").setVisible(!isTop);
    need("cailiao.shangxian").setVisible(isTop);
    showFruits();
    offer();
}

void MythicalAnimalsMeInfoLvTab::offer() {
    onTapIf(
        need<Button>("cailiao.shengxing.button1"), [this] { return getRefusal(); },
        [this] { GodBeastManager::instance().onGetUpLvRequest(m_beastId); });
}

void MythicalAnimalsMeInfoLvTab::showFruits() {
    int place = 0;
    // The first item goes into "item1" and "jingyan1", the second into "item2" and "jingyan2". The
    // loop ends at the first cell that the layout lacks, so items after it aren't shown.
    for (const auto& [itemId, exp] : GodBeastManager::getLvUpNeed()) {
        const std::string number = std::to_string(++place);
        Node& fruits = need("cailiao.shengxing");
        auto* cell = fruits.find<ItemNode>("item" + number);
        if (!cell) return;
        cell->initItem(itemId);
        cell->setCustomCount(ItemUtil::formatItemCount(cell->getItemCount()));
        fruits.need<Label>("jingyan" + number).setString(Serialize::fill(Serialize::text("GodBeast_exp"), exp));
    }
}

// An empty text means that the player may raise the level. The lord level is tested before the
// experience, so if both are too low, the player reads about the lord level.
std::string MythicalAnimalsMeInfoLvTab::getRefusal() const {
    const GameBeast* beast = getBeast();
    // `next` is null without a beast and also at the top level. The test of the lord level is
    // skipped then.
    const auto next = beast ? MythicalAnimalsExpConfig::find(beast->getLv() + 1) : nullptr;
    if (next && GamePlayer::instance().getLevel() < next->need_level)
        return Serialize::format("GodBeast_lordLevel", next->need_level);
    // The items don't have to be enough for a whole level. With 80 of 100 experience and items
    // worth 5, the request is allowed. With no items, it is allowed only if the beast's own
    // experience has reached the maximum.
    const bool canEat = beast && (beast->getExp() >= beast->getMaxExp() || GodBeastManager::getMyAllExp() > 0);
    return canEat ? "" : Serialize::text("activity_AssassinsPanel_1_c");
}
