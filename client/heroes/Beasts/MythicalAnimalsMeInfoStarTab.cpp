/*
 * Shows what the next star brings and what it costs, and sends the request for it. show() fills
 * the current values and switches between the preview and the nodes for the top star. showNext()
 * runs only if there is a next star. The preview comes from the next star, but the price and the
 * needed level come from the current one.
 */
#include <fmt/format.h>

#include "Beasts/BeastGrowthTab.h"
#include "Figures/SkillCell.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Registry.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// The tab for the stars of a beast: the bonuses and the price of the next star.
class MythicalAnimalsMeInfoStarTab : public BeastGrowthTab {
public:
    MythicalAnimalsMeInfoStarTab() { fileName = "MenuScene/NodeUI/MythicalAnimalsMeInfoStar"; }
    void celebrate() override {
        // The two rows are "item1", the number of stars, and "item2", the share of the attributes.
        constexpr int kRows = 2;
        constexpr float kRow = 58;
        createAttrEffect(find("xiangqing.anim"), kRows, kRow);
    }

protected:
    void show(const GameBeast& beast) override;

private:
    void showNext(const GameBeast& beast, const GameBeastStar& now, const GameBeastStar& next);
};
REGISTER_VIEW(MythicalAnimalsMeInfoStarTab, "GodBeast.MythicalAnimalsMeInfoStarTab");

namespace {
// Fourteen significant digits hide the rounding errors of doubles: 0.07 * 100 is 7.000000000000001
// and becomes "7%". Real fractions stay, so 0.125 becomes "12.5%".
std::string shareOf(const GameBeastStar& star) { return fmt::format("{:.14g}%", star.getAttrParameter() * 100); }
}  // namespace

void MythicalAnimalsMeInfoStarTab::show(const GameBeast& beast) {
    const GameBeastStar *now = beast.getStar(), *next = beast.getStar(beast.getStarLv() + 1);
    // Without data for the current star there is nothing to compare, and the tab keeps what it
    // showed before.
    if (!now) return;
    need<Label>("xiangqing.item1.curent").setString(std::to_string(now->getStar()));
    need<Label>("xiangqing.item2.curent").setString(shareOf(*now));
    // These four nodes are visible exactly when the two below, "all" and "shangxian", are hidden.
    // So the tab has either a preview with a price or the marks of the top star.
    for (const char* child :
         {"xiangqing.item1.coming", "xiangqing.item2.coming", "xiangqing.star_node.coming", "cailiao.shengxing"})
        need(child).setVisible(next != nullptr);
    need("xiangqing.star_node.all").setVisible(!next);
    need("cailiao.shangxian").setVisible(!next);
    if (next) showNext(beast, *now, *next);
}

void MythicalAnimalsMeInfoStarTab::showNext(const GameBeast& beast, const GameBeastStar& now,
                                            const GameBeastStar& next) {
    need<Label>("xiangqing.item1.coming.next").setString(std::to_string(next.getStar()));
    need<Label>("xiangqing.item2.coming.next").setString(shareOf(next));
    const Node& gain = need("xiangqing.star_node.coming");
    gain.need<SkillCell>("icon").show(next.getSkillDes().first, beast.getQuality(), next.getSkillIcon());
    gain.need<Label>("jihuo").setString(Serialize::format("GodBeast_activate", next.getStar()));
    gain.need<Label>("xiaoguo").setRichText(next.getCustomDesc());

    const Node& costs = need("cailiao.shengxing");
    // For a beast with 2 stars, the price is in the entry for star 2, while the preview above is
    // from the entry for star 3.
    showCosts(costs, rewardsOf(now.getUpNeed()));
    auto& level = costs.need<Label>("num1");
    level.setString(std::to_string(beast.getLv()) + "/" + std::to_string(now.getNeedLv()));
    // The needed level itself is enough: with a need of 30, "30/30" gets G2 and "29/30" gets R0.
    level.setColorId(beast.getLv() >= now.getNeedLv() ? "G2" : "R0");
    // Looks up the beast again at the tap instead of capturing `beast` or `now`, since its level
    // and stars may have changed by then. At level 29 with a need of 30 the player gets the text
    // with 30. From level 30 on, the text is empty and the request goes out. Without a beast or
    // star data the text is empty too.
    const auto getRefusal = [this] {
        const GameBeast* shown = getBeast();
        const int needed = shown && shown->getStar() ? shown->getStar()->getNeedLv() : 0;
        return shown && shown->getLv() < needed ? Serialize::format("GodBeast_beastLevel", needed) : std::string();
    };
    onTapIf(costs.need<Button>("button1"), getRefusal,
            [this] { GodBeastManager::instance().onGetUpStarRequest(m_beastId); });
}
