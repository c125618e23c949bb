/*
 * Compares a treasure at its present star with the same treasure one star higher, and collects the
 * treasures that pay for the step. setFabao draws the comparison and then lets showSlots bring the
 * material slots in line with the treasure. The slots take only what isMaterial accepts, whether
 * the player picks it or it is already there. upgrade checks the limits and the slots again before
 * it sends the uids to FabaoManager.
 */
#include "Treasures/FabaoCultivateUpgradeStarView.h"

#include <tuple>

#include "Elements/Backgrounds.h"
#include "Elements/Rows.h"
#include "Equip/EquipChoosePanel.h"
#include "Figures/SkillCell.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/TableAdd.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/battle/SkillConfig.h"

namespace {
// The layout nodes are numbered from need1 to need5, and showSlots limits the price to this
// number.
constexpr size_t kSlots = 5;

bool hasAllStars(const Fabao& fabao) {
    return fabao.getStarLevel() >= FabaoUtil::getFabaoMaxStarLevel(fabao.getItemId());
}

// Returns the attributes from level and refinement with this number of stars.
AttributeMap attributesOf(const Fabao& fabao, int star) {
    // Both parts use the star that is passed in, not the treasure's own, so the same function
    // gives the present values and the preview for the next star.
    AttributeMap sum;
    tableAdd(sum, FabaoUtil::getLevelAttributeList(fabao.getItemId(), fabao.getLevel(), star));
    tableAdd(sum, FabaoUtil::getJinglianAttributeList(fabao.getItemId(), fabao.getJinglianDegree(), star));
    return sum;
}

void showSheet(Node& sheet, const AttributeMap& attributes, const char* color) {
    constexpr float kLine = 26;
    auto& list = sheet.need<ScrollView>("scrollView");
    list.clear();
    for (const AttrText& text : getAttrTexts(attributes)) {
        auto line = std::make_shared<Fact>(Fact::Kind::Line, text.name, text.value);
        line->setValueColor(color);
        line->setContentSize({list.getContentSize().width, kLine});
        list.pushNode(line);
    }
}
}  // namespace

void FabaoCultivateUpgradeStarView::initNode() {
    // Treasures that have grown least come first as material.
    const auto order = [](const BaseItemModel& a, const BaseItemModel& b) {
        // The refinement degree counts first, then the level, then the progress within the degree.
        // A treasure of degree 0 and level 30 is therefore offered before one of degree 1 and
        // level 1. The uid makes the order definite when all else is equal.
        const auto growthOf = [](const BaseItemModel& item) {
            const Fabao& fabao = mustExist(FabaoManager::instance().getFabao(item.getUid()));
            return std::tuple(fabao.getJinglianDegree(), fabao.getLevel(), fabao.getJinglianProgress(), item.getUid());
        };
        return growthOf(a) < growthOf(b);
    };
    // The check of the size keeps the button from looking enabled when the treasure has no slots
    // to fill.
    m_slots.init(
        *this, kSlots,
        {.accepts = [this](const BaseItemModel& item, size_t) { return isMaterial(item.getUid()); },
         .choose = [this](size_t slot) { onAddNeededItem(slot); },
         .changed = [this] { need<Button>("ascendbotton").setEnabledLook(m_slots.size() > 0 && m_slots.isFull()); },
         .order = order,
         .path = "itemtipslist.need"});
    need("ascendbotton").onTap([this] { upgrade(); });
}

// With no treasure chosen, nothing is accepted. The chosen treasure can't be its own material, and
// a worn one must be taken off first.
bool FabaoCultivateUpgradeStarView::isMaterial(int64_t uid) const {
    const Fabao *fabao = getFabao(), *other = FabaoManager::instance().getFabao(uid);
    return fabao && other && other != fabao && !other->isEquipped() && other->getItemId() == fabao->getItemId() &&
           other->getStarLevel() == fabao->getStarLevel();
}

FabaoTabNode::Figure FabaoCultivateUpgradeStarView::setFabao(const Fabao& fabao) {
    const int star = fabao.getStarLevel();
    const bool isLast = hasAllStars(fabao);
    const AttributeMap now = attributesOf(fabao, star);
    need<Shine>("ground").setQuality(ItemUtil::getQuality(fabao.getItemId()));
    need<Label>("level.text").setString(std::to_string(star));
    need<Label>("level2.text").setString(isLast ? Serialize::text("equip_AscendNode_2_c") : std::to_string(star + 1));
    need("level2.star").setVisible(!isLast);
    showSheet(need("before"), now, "A0");
    // At the last star there is nothing to compare with, so the second sheet is cleared by an
    // empty map.
    showSheet(need("after"), isLast ? AttributeMap() : attributesOf(fabao, star + 1), "GreenAttr");
    need("xiaoguobg").setVisible(!isLast);
    if (!isLast) showGain(fabao);
    showSlots(fabao);
    return {star, now.size()};
}

void FabaoCultivateUpgradeStarView::showGain(const Fabao& fabao) {
    const int itemId = fabao.getItemId(), next = fabao.getStarLevel() + 1;
    // Asks for what the next star alone adds. With 2 stars, next is 3 and the gain between stars 2
    // and 3 is shown. A known skill gives title, text and icon; another gain gives an attribute;
    // without a gain the text set below stays.
    const auto gain = FabaoUtil::getDifferentBetweenStarLevel(itemId, next - 1, next);
    const auto skill = gain ? SkillConfig::find(gain->skill) : nullptr;
    std::string title = Serialize::text("fabao_gain"), text = Serialize::text("fabao_gain_none");
    auto& icon = need<SkillCell>("xiaoguobg.icon");
    icon.setVisible(skill != nullptr);
    if (skill) {
        title = Serialize::format("fabao_gain_skill", skill->name);
        text = skill->desp;
        icon.show(skill->name, ItemUtil::getQuality(itemId),
                  getSkillIcon(FabaoUtil::getFabaoSkillIconId(itemId, next)));
    } else if (gain) {
        const AttrText attribute = getAttrStr(gain->attribute.first, gain->attribute.second);
        text = attribute.name + attribute.value;
    }
    need<Label>("xiaoguobg.Text1").setString(title);
    need<Label>("xiaoguobg.Text2").setRichText(text);
}

// Shows the slots for the material. All slots are emptied when the player chooses another treasure or when the treasure
// has got a star. Otherwise, only treasures that can't be used any more are removed.
void FabaoCultivateUpgradeStarView::showSlots(const Fabao& fabao) {
    // Without a price row, count is 0 and all slots are hidden. A cost of 3 shows need1 to need3
    // and hides the other two.
    const auto row = MagicWeaponStartConfig::of(fabao.getItemId(), fabao.getStarLevel());
    const size_t count = row ? static_cast<size_t>(std::clamp(row->cost, 0, static_cast<int>(kSlots))) : 0;
    // m_uid and m_star still describe the previous call here. They may be overwritten only after
    // this comparison, or a change of treasure or star would go unnoticed.
    if (fabao.getUid() != m_uid || fabao.getStarLevel() != m_star) m_slots.clear(count);
    for (const int64_t uid : m_slots.getUids()) {
        if (!isMaterial(uid)) m_slots.forget(uid);
    }
    m_uid = fabao.getUid();
    m_star = fabao.getStarLevel();
    for (size_t slot = 0; slot < kSlots; ++slot)
        need("itemtipslist.need" + std::to_string(slot + 1)).setVisible(slot < count);
    need("title3").setVisible(count > 0);
}

void FabaoCultivateUpgradeStarView::onAddNeededItem(size_t slot) {
    m_panel.openDialog<EquipChoosePanel>({
        .type = ItemCommonType::kFaBao,
        .uids = m_slots.getFitting(slot),
        .emptyHint = Serialize::text("fabao_star_lack"),
        .selectHandler =
            [this, slot, fabao = m_uid](int64_t uid) {
                // The dialog may answer after the tab has moved on. The uid captured on opening
                // rejects an answer meant for another treasure, and the slot is checked again
                // because the number of slots may have shrunk.
                if (fabao == m_uid && slot < m_slots.size()) m_slots.put(slot, uid);
            },
    });
}

void FabaoCultivateUpgradeStarView::upgrade() {
    const Fabao* fabao = getFabao();
    const auto row = fabao ? MagicWeaponStartConfig::of(fabao->getItemId(), fabao->getStarLevel()) : nullptr;
    // A missing row, the highest star or too low a lord's level ends the attempt before the slots
    // are looked at. Nothing is changed locally; the new star arrives with the manager's data.
    if (!row || !canGrow(hasAllStars(*fabao), "fabao_star_top", row->need_level)) return;
    if (!m_slots.isFull()) return tell(Serialize::format("equip_up_lack", ItemUtil::getName(fabao->getItemId())));
    Audio::playEffect("Recruit_Change.mp3");
    FabaoManager::instance().onUpgradeFabaoStarRequest(fabao->getUid(), m_slots.getUids());
}
