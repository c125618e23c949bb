/*
 * Fills the detail pane beside the bag's item lists: name, count, price, description and the
 * buttons that suit the selected item. The base class serves the props tab and holds the sequence
 * all tabs share: refreshInfoUI() hides the optional nodes, writes the common parts, and then lets
 * getDesc() and refreshButtonUI() supply what differs for equipment, fragments and runes. Buttons
 * keep the uid of an item instead of the item itself and look it up in DepotManager when tapped,
 * so the lists and the bag may change while the pane is open.
 */
#include "Bag/DepotTabNodes.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Bag/DepotMainUI.h"
#include "Bag/ItemCountDialogs.h"
#include "Bag/ItemSelectPanel.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Rune/RuneManager.h"
#include "Rune/RuneSkillPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "Treasures/FabaoDisplay.h"
#include "Treasures/FabaoManager.h"
#include "Treasures/FabaoSkillView.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/RuneTables.h"

namespace {

// Takes any range of id and value pairs, a map as well as a vector. The separator goes between
// entries only, so an empty range gives an empty string and callers add their own line breaks at
// the ends.
template <class Attributes>
std::string attributeTexts(const Attributes& attributes, const char* separator) {
    std::string all;
    for (const auto& [attrId, value] : attributes) {
        const AttrText text = getAttrStr(attrId, value);
        all += (all.empty() ? "" : separator) + text.name + " <A2>" + text.value + "<A0>";
    }
    return all;
}

// Describes the attributes by level and by refinement in one line each, and each star in a line of its own.
std::string fabaoLines(const Fabao& fabao) {
    // Each line starts with a line break and none ends with one, so the result can be appended
    // directly to a description and may be empty.
    std::string text;
    for (const auto& [key, attributes] :
         {std::pair("depot_MainUI_fabaoLevel", fabao.getAdditionalAttributeListOnLevel()),
          std::pair("depot_MainUI_fabaoRefine", fabao.getAdditionalAttributeListOnJinglianDegree())}) {
        // Without attributes the heading is dropped too, so a treasure doesn't show a title with
        // nothing after it.
        if (!attributes.empty()) text += "\n<New3>" + Serialize::text(key) + "<A0> " + attributeTexts(attributes, "  ");
    }
    for (const std::string& line : getStarLines(fabao.getItemId(), fabao.getStarLevel())) text += "\n" + line;
    return text;
}

// Unlike fabaoLines(), each part ends with a line break, because the description of the rune
// follows it. Titles and descriptions are escaped so that their characters aren't read as tags of
// the rich text.
std::string runeLines(const RuneItemModel& rune) {
    std::string text = attributeTexts(rune.getAttr(), "\n") + "\n";
    for (const int skillId : rune.getSkillIds()) {
        if (const auto skill = RuneSkillConfig::find(skillId))
            text += "<Q" + std::to_string(skill->shownQuality()) + ">" + Label::escape(skill->title) + "<A0>  " +
                    Label::escape(skill->description) + "\n";
    }
    if (rune.getSkillIds().empty()) text += "<Gray>" + Serialize::text("depot_MainUI_noskill") + "<A0>\n";
    return text;
}
}  // namespace

// ---------------------------------------------------------------- common to all tabs

void DepotBaseTabNode::setNodesVisible(std::initializer_list<const char*> names, bool visible) {
    for (const char* name : names) m_pane.need(name).setVisible(visible);
}

// An empty text hides the label, and any other text makes it visible again, so callers needn't
// handle the visibility themselves.
void DepotBaseTabNode::showText(const char* name, const std::string& richText) {
    auto& label = m_pane.need<Label>(name);
    label.setVisible(!richText.empty());
    label.setRichText(richText);
}

// Shows a button that refreshInfoUI() has hidden. The handler is registered for a gray button too,
// so it has to check again whether the action is possible, and can then tell the player why not.
void DepotBaseTabNode::showButton(const char* name, const BaseItemModel& item,
                                  std::function<void(BaseItemModel&)> onTap, bool isGray) {
    auto& button = m_pane.need<Button>(name);
    button.setVisible(true);
    button.setEnabledLook(!isGray);
    // The item may have left the bag between drawing and tapping; then the tap does nothing. The
    // type is compared because handlers cast the item to the model class of their tab. The shared
    // pointer keeps the item alive until the handler returns, even if the handler causes its
    // removal from the bag.
    button.onTap([uid = item.getUid(), type = item.getType(), onTap = std::move(onTap)] {
        const auto held = DepotManager::instance().getItemByUid(uid);
        if (held && held->getType() == type) onTap(*held);
    });
}

void DepotBaseTabNode::showSell(const BaseItemModel& item) {
    showButton("sell", item, [](BaseItemModel& held) { g_scene->openDialog<ItemSellUI>({.uid = held.getUid()}); });
}

// Exactly one of the two nodes is visible afterwards. The icon and the value are left as they were
// if the item can't be sold, since their parent is hidden.
void DepotBaseTabNode::showPrice(const BaseItemModel& item) {
    const bool canSell = item.canBeSold();
    m_pane.need("price").setVisible(canSell);
    m_pane.need("nosell").setVisible(!canSell);
    if (!canSell) return;
    showItemIcon(m_pane.need<Sprite>("price.icon"), item.getPriceMoneyType());
    m_pane.need<Label>("price.value").setString(std::to_string(item.getPrice()));
}

void DepotBaseTabNode::refreshInfoUI(const std::shared_ptr<BaseItemModel>& item) {
    m_pane.setVisible(item != nullptr);
    if (!item) return;
    // refreshButtonUI() only switches nodes on, so without this reset the buttons and the note of
    // the previously selected item would remain.
    setNodesVisible({"sell", "use", "strengthen", "synthesize", "cultivate", "resolve", "beast", "note", "skill"},
                    false);
    item->showIn(m_pane.need<ItemNode>("item"));
    showText("name", "<Q" + std::to_string(item->getQuality()) + ">" + Label::escape(item->getName()));
    m_pane.need<Label>("count").setString(std::to_string(item->getCount()));
    showPrice(*item);
    // The height can be compared only after the new text has been set. The tray appears if the
    // text is taller than the visible area.
    auto& info = m_pane.need<ScrollView>("info");
    resetScoolSize(info, getDesc(*item));
    m_pane.need("tray").setVisible(info.getInnerSize().height > info.getContentSize().height);
    // Must stay last: the fragment tab overwrites the count and the rune tab hides the price, both
    // of which are written above.
    refreshButtonUI(*item);
}

// ---------------------------------------------------------------- props

DepotManager::ItemList DepotBaseTabNode::getDepotItemList() const {
    return DepotManager::instance().getPropsItemList();
}

// With the verbose setting, the id comes first, for example "ID:116," for a recruit token. The
// other tabs build on this text, so they show the id as well.
std::string DepotBaseTabNode::getDesc(const BaseItemModel& item) const {
    const std::string id = g_setting.isVerbose ? "ID:" + std::to_string(item.getId()) + "," : "";
    return id + Label::escape(item.getComment());
}

void DepotBaseTabNode::refreshButtonUI(const BaseItemModel& item) {
    if (item.canBeSold()) showSell(item);
    const bool isToken = item.getId() == kRecruitToken;  // the button opens the recruiting hall, where tokens are spent
    // A token counts as usable here even if canUsed() denies it, because its button leads to
    // another panel instead of using the item.
    const bool canUse = item.canUsed() || isToken;
    const std::string& purpose = ItemConfig::find(item.getId())->use_way;
    if (!canUse)
        showText("note", purpose.empty() ? Serialize::text("depot_MainUI_cantUse")
                                         : Serialize::format("depot_MainUI_usedFor", purpose));
    showButton(
        "use", item,
        [](BaseItemModel& held) {
            // Tokens have to be handled before canUsed(), which could otherwise stop them. The
            // check is repeated for the rest because the state may have changed since the button
            // was drawn.
            if (held.getId() == kRecruitToken) return ViewUtil::jumpToPanel("Recruit.RecruitPanel", nullptr);
            if (!held.canUsed(true)) return;
            const ItemPairs* options = ItemUtil::getPackageList(held.getId());
            // The order of the cases matters: a pack with a list of options always goes to the
            // selection, even if there is just one. A pack without options is used at once if the
            // count is 1; with 5 of them, the dialog opens instead.
            if (held.getId() == ItemId::kTurntableTicket)
                ViewUtil::jumpToPanel("Activity.ActivityLivelyTurnTablePanel", nullptr);
            else if (held.isPack() && options)
                g_scene->openDialog<ItemSelectPanel>({.uid = held.getUid()});
            else if (held.isPack() && held.getCount() == 1)
                ItemUseUI::use(held, 1);
            else
                g_scene->openDialog<ItemUseUI>({.uid = held.getUid()});
        },
        !canUse);
}

// ---------------------------------------------------------------- equipment and treasures

DepotManager::ItemList DepotEquipTabNode::getDepotItemList() const {
    // The two managers return lists of different model classes, so the elements are converted one
    // by one. The sort then mixes both kinds by a common order.
    DepotManager::ItemList list;
    for (const auto& item : EquipManager::instance().getEquipItemList()) list.push_back(item);
    for (const auto& item : FabaoManager::instance().getAllUnequippedFabaoItemList()) list.push_back(item);
    std::ranges::sort(list, [](const auto& a, const auto& b) { return FabaoUtil::equipmentAndFabaoSortFunc(*a, *b); });
    return list;
}

std::string DepotEquipTabNode::getDesc(const BaseItemModel& item) const {
    const std::string desc = DepotBaseTabNode::getDesc(item);
    // The uid decides which kind it is. The lines of a treasure follow the description, while the
    // attributes of equipment precede it. If neither manager knows the uid, the plain description
    // remains.
    if (const Fabao* fabao = FabaoManager::instance().getFabao(item.getUid())) return desc + fabaoLines(*fabao);
    const Equip* equip = EquipManager::instance().getEquip(item.getUid());
    if (!equip) return desc;
    // The values are rounded down in a copy, so 12.7 is shown as 12 and the equipment itself keeps
    // its exact value.
    std::vector<std::pair<int, double>> attributes;
    for (const auto& [attrId, value] : equip->getAddAttr()) attributes.emplace_back(attrId, std::floor(value));
    return attributeTexts(attributes, "\n") + "\n" + desc;
}

void DepotEquipTabNode::refreshButtonUI(const BaseItemModel& item) {
    if (item.canBeSold()) showSell(item);
    if (item.isFabao()) {
        m_pane.need("skill").setVisible(true);
        m_pane.need<FabaoSkillView>("skill").setFabao(item.getUid());
        // Returning here keeps "strengthen" hidden for treasures and ensures that the cast to
        // EquipItemModel below isn't reached with one.
        return showButton("cultivate", item, [](BaseItemModel& held) {
            ViewUtil::jumpToPanel("Fabao.FabaoCultivatePanel", {{"fabaoUid", held.getUid()}, {"sourceType", 2}});
        });
    }
    showButton(
        "strengthen", item,
        [this](BaseItemModel& held) {
            const auto* equip = dynamic_cast<const EquipItemModel*>(&held);
            if (!equip || !equip->canUsedForStrength(true)) return;
            // The list is built anew on each tap so that the position matches the current order.
            // The hint counts from 1: the third item gives 2 + 1 = 3.
            const DepotManager::ItemList list = getDepotItemList();
            const auto place =
                std::ranges::find(list, held.getUid(), [](const auto& other) { return other->getUid(); });
            ViewUtil::jumpToPanel("Equip.EquipStrengthPanel", {{"equipUid", held.getUid()},
                                                               {"tab", "backpack"},
                                                               {"subTab", "Strength"},
                                                               {"hint", place - list.begin() + 1}});
        },
        !static_cast<const EquipItemModel&>(item).canUsedForStrength());
}

// ---------------------------------------------------------------- fragments

void DepotSpallTabNode::refreshButtonUI(const BaseItemModel& item) {
    // Used for the note and for the tip after a tap, so both give the same reason. A target that
    // is owned but isn't a hero able to take the next star gets the general "owned" text.
    const auto noteOf = [](const SpallItemModel& spall) {
        if (!spall.isTargetOwned()) return Serialize::text("depot_MainUI_spallLack");
        const Hero* hero = HeroManager::instance().getHero(spall.getTargetId());
        const bool canRise = hero && HeroSteps::canTake(*hero, HeroStep::kStar);
        return Serialize::text(canRise ? "depot_MainUI_canRise" : "depot_MainUI_heroOwned");
    };
    const auto& spall = static_cast<const SpallItemModel&>(item);
    // Replaces the plain count, for example 30 by "30/80" if the next step needs 80. A need of 0
    // means there is no next step, and the plain count stays.
    if (const int64_t need = DepotManager::getSpallNeed(item.getId()); need > 0)
        m_pane.need<Label>("count").setString(std::to_string(item.getCount()) + "/" + std::to_string(need));
    if (item.canBeSold()) showSell(item);
    // The souls of a beast are spent in the dialog of the beasts (神兽).
    if (ItemUtil::isAnimalSpall(item.getId()))
        return showButton("beast", item,
                          [](BaseItemModel&) { ViewUtil::jumpToPanel("GodBeast.MythicalAnimalsMePanel", nullptr); });
    if (!spall.getTargetId()) return;  // an old page (残页), for example, can only be sold
    if (!spall.canUsed()) showText("note", (spall.isTargetOwned() ? "<A3>" : "") + noteOf(spall));
    showButton(
        "synthesize", item,
        [noteOf](BaseItemModel& held) {
            // The cast relies on the type check in showButton(). Fragments of a hero are combined
            // at once with a count of 1; for other targets, a dialog opens first.
            const auto& fragment = static_cast<const SpallItemModel&>(held);
            if (!fragment.canUsed())
                g_scene->showTips(noteOf(fragment));
            else if (fragment.isHeroSpall())
                DepotManager::instance().synthesizeSpall(held.getUid(), 1);
            else
                g_scene->openDialog<ItemSynthesizeUI>({.uid = held.getUid()});
        },
        !spall.canUsed());
}

// ---------------------------------------------------------------- runes

DepotManager::ItemList DepotRuneTabNode::getDepotItemList() const {
    DepotManager::ItemList list;
    for (const auto& rune : RuneManager::instance().getAllHaveBagRunesWithSort(true)) list.push_back(rune);
    return list;
}

std::string DepotRuneTabNode::getDesc(const BaseItemModel& item) const {
    return runeLines(static_cast<const RuneItemModel&>(item)) + DepotBaseTabNode::getDesc(item);
}

void DepotRuneTabNode::refreshButtonUI(const BaseItemModel& item) {
    // showPrice() has already made one of these visible. Runes offer "resolve" in place of a sale,
    // so neither applies.
    hideNodeList(m_pane, {"price", "nosell"});
    showButton("resolve", item,
               [](BaseItemModel& held) { RuneManager::instance().runeSell(static_cast<const RuneItemModel&>(held)); });
    showButton("cultivate", item, [](BaseItemModel& held) {
        g_scene->openDialog<RuneSkillPanel>({
            .uid = held.getUid(),
            .closeFun =
                [] {
                    // The bag is looked up when the callback runs, because it may have been closed
                    // in the meantime.
                    if (auto* bag = g_scene->getDialog<DepotMainUI>()) bag->close();
                },
        });
    });
}
