/*
 * Shows a list of the treasures in MagicWeaponShowConfig beside a page on the selected one. A tap
 * on a row calls selectFabao, which shows the rows again with the new selection and then fills the
 * page. The figures come from the config tables through highestOf, so they don't depend on what
 * the player owns.
 */
#include <ranges>

#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Pictures/ThemeCards.h"
#include "Treasures/FabaoDisplay.h"
#include "Treasures/FabaoItemView.h"
#include "Treasures/FabaoSkillView.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "shared/heroes/FabaoUtil.h"

namespace {

// Returns the treasure with its highest level, degree and star.
FabaoItemView::Info highestOf(int itemId) {
    // The fields are filled by position and are all of type int, so the order must match
    // FabaoItemView::Info: item, refinement degree, level, stars. Swapped values would still
    // compile.
    return {itemId, FabaoUtil::getFabaoMaxRefineDegree(itemId), FabaoUtil::getFabaoMaxLevel(itemId),
            FabaoUtil::getFabaoMaxStarLevel(itemId)};
}

class FabaoHandbookItemView : public NodeView {
public:
    struct Info {
        // Points into the config table and isn't owned. setModel reads it without a check, so it
        // must be set.
        const MagicWeaponShowConfig* row = nullptr;
        bool isSelected = false;
    };
    explicit FabaoHandbookItemView(std::function<void(int place)> onTap) : m_onTap(std::move(onTap)) {
        fileName = "GameScene/NodeUI/TreasureBookItem";
    }
    // The icon takes no touches of its own; the tap is handled by the row as a whole.
    void initNode() override { need<FabaoItemView>("item").setTouchEnable(false); }
    void setModel(const Info& info) {
        need<ThemeBox>("bg").setLook(info.isSelected ? Look::ListRowSelected : Look::ListRow);
        need<FabaoItemView>("item").setData(highestOf(info.row->fabao));
        showItemName(need<Label>("name"), info.row->fabao);
        need<Label>("type").setString(info.row->fabao_type);
        // The handler copies the row's id because info is only a reference for the length of this
        // call, while the tap comes later.
        setTouch({.onEnded = [this, place = info.row->id](const Touch&) { m_onTap(place); }, .isScale = false});
    }

private:
    const std::function<void(int place)> m_onTap;
};

}  // namespace

// The dialog "法宝图鉴": a catalogue of treasures at their highest level.
class FabaoHandbookPanel : public Dialog {
public:
    FabaoHandbookPanel() { fileName = "GameScene/NodeUI/TreasureBook"; }

protected:
    void initNode() override {
        need("name").setAnchorPoint({0.5f, 1});  // the name is vertical and begins at the top
        // Opens with the row whose id is 1. This is an id in the show table, not the item id of a
        // treasure.
        selectFabao(1);
    }

private:
    void selectFabao(int place);
    void setRightFabaoInfo(int itemId);
};
REGISTER_DIALOG(FabaoHandbookPanel, "Fabao.FabaoHandbookPanel");

// All rows are given their data again, since the old selection has to lose its look and the new
// one has to gain it. If the table has no row with this id, no row is marked and the page keeps
// its content.
void FabaoHandbookPanel::selectFabao(int place) {
    const auto infoOf = [place](const MagicWeaponShowConfig& row) {
        return FabaoHandbookItemView::Info{&row, row.id == place};
    };
    showRows<FabaoHandbookItemView>(need("scrollView"), MagicWeaponShowConfig::rows() | std::views::transform(infoOf),
                                    [this](int tapped) { selectFabao(tapped); });
    if (const auto row = MagicWeaponShowConfig::find(place)) setRightFabaoInfo(row->fabao);
}

void FabaoHandbookPanel::setRightFabaoInfo(int itemId) {
    constexpr float kSilk = 0.8f, kLarge = 2.4f;  // scale of the name, and of the treasure's picture
    const int quality = ItemUtil::getQuality(itemId);
    const FabaoItemView::Info highest = highestOf(itemId);
    need<Art>("art").setArt({"fabao-" + std::to_string(itemId), "", kLarge});
    need<Sprite>("name").setTexture(inscription(ItemUtil::getName(itemId), quality, kSilk));
    need<Label>("des").setString(ItemUtil::getComment(itemId));
    need<FabaoItemView>("item").setData(highest);
    auto& skill = need<FabaoSkillView>("skill");
    // The page describes a kind of treasure and not one that somebody wears, so whether the skill
    // is active has no meaning here.
    skill.hideActivationState();
    skill.setFabaoData(itemId, highest.starCount);
    need<Label>("skillname").setString(FabaoUtil::getSkillName(FabaoUtil::getFabaoSkillId(itemId, highest.starCount)));
    showAttributeLines(need("level"), FabaoUtil::getLevelAttributeList(itemId, highest.level, highest.starCount));
    showAttributeLines(need("refine"),
                       FabaoUtil::getJinglianAttributeList(itemId, highest.jinglianDegree, highest.starCount));
    // Without a reached star, getStarLines puts no colour tag in front of the lines.
    resetTexts(need("stars"), getStarLines(itemId));
}
