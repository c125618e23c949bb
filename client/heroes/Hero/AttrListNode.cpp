/*
 * Fills a list with a hero's star bonuses and battle attributes, and lets it trade places with his
 * card. refresh() rewrites the texts from HeroManager; it runs when setModel() chooses a hero and
 * when the manager, observed from onEnter() on, reports changed values for that hero. A dialog can
 * use turnCard() to create the list on demand and to toggle the two views, while the dialog keeps
 * the pointer to the list.
 */
#include "Hero/AttrListNode.h"

#include <cmath>

#include "Registry.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrInfo.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"

REGISTER_VIEW(AttrListNode, "Hero.AttrListNode");

namespace {

// The attributes in the order of the list. The layout has a line for each of them.
constexpr int kAttributes[] = {AttrType::kPhyAttack,
                               AttrType::kPhyDefence,
                               AttrType::kMagicAttack,
                               AttrType::kMagicDefence,
                               AttrType::kAngerValue,
                               AttrType::kCritRatio,
                               AttrType::kDodge,
                               AttrType::kPenetrate,
                               AttrType::kPhyAttAddRatio,
                               AttrType::kPhyDefAddRatio,
                               AttrType::kMagicAttAddRatio,
                               AttrType::kMagicDefAddRatio,
                               AttrType::kBothAttAddRatio,
                               AttrType::kBothDefAddRatio,
                               AttrType::kPhyDamageAddRatio,
                               AttrType::kPhyDamageReduceRatio,
                               AttrType::kMagicDamageAddRatio,
                               AttrType::kMagicDamageReduceRatio,
                               AttrType::kBothDamageAddRatio,
                               AttrType::kBothDamageReduceRatio,
                               AttrType::kMaxHpRatio,
                               AttrType::kDefenceCritRatio,
                               AttrType::kDefencePenetrate,
                               AttrType::kDefenceDodge,
                               AttrType::kBurstBonus,
                               AttrType::kBurstRelief,
                               AttrType::kAdditionalPhyDamage,
                               AttrType::kAdditionalPlanDamage,
                               AttrType::kAdditionalPhyDamageReduce,
                               AttrType::kAdditionalPlanDamageReduce,
                               AttrType::kAdditionalPhyDamageAddRatio,
                               AttrType::kAdditionalPlanDamageAddRatio};

}  // namespace

AttrListNode::AttrListNode(Args args) : m_heroId(args.heroId) { fileName = "GameScene/NodeUI/HeroAttribute"; }

void AttrListNode::onEnter() {
    NodeView::onEnter();
    observe(HeroManager::instance());
}

void AttrListNode::setModel(int heroId) {
    m_heroId = heroId;
    refresh();
}

void AttrListNode::refresh() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    // Without a hero the list keeps the texts that it had.
    if (!hero) return;
    auto& view = need<ScrollView>("ListView");
    // The whole list is the first item of the scroll view, so the layout must supply at least one
    // item.
    const std::shared_ptr<Node> list = view.getItems().front();
    list->need<Label>("info.name").setString(hero->getName());
    const std::vector<int>& gifts = hero->getStarAttr();
    for (int star = 1; star <= HeroUtil::kMaxStarLv; ++star) {
        const std::string line = "starAttr.star" + std::to_string(star);
        const bool isReached = star <= hero->getStarLv();
        // Star 1 uses index 0. If the list is shorter or the id has no row, there is no gift, and
        // the name is set to an empty text so that nothing remains from a hero shown before.
        const auto gift =
            star <= static_cast<int>(gifts.size()) ? StarUpConfig::find(gifts[static_cast<size_t>(star - 1)]) : nullptr;
        list->need(line + "on").setVisible(isReached);
        list->need(line + "tips").setVisible(!isReached);
        list->need<Label>(line + "name")
            .setRichText(!gift       ? ""
                         : isReached ? Serialize::format("HeroAttribute_gift", gift->name, gift->desc)
                                     : "<New8>" + gift->name + ":" + gift->desc);
    }
    int line = 0;
    for (const int id : kAttributes) {
        // Percentages are held as fractions, so 0.25 is passed to the text as 25. Other values are
        // rounded down: 187.9 becomes 187.
        const double value = hero->getAttr(id);
        // The counter rises before it is used, because the labels are numbered from 1: kPhyAttack
        // goes to "attr.text1" and kPhyDefence to "attr.text2". A change to the order or length of
        // kAttributes therefore has to match the layout.
        list->need<Label>("attr.text" + std::to_string(++line))
            .setRichText(isPercentAttr(id)
                             ? Serialize::format("HeroAttribute_percent", getAttrName(id), value * 100)
                             : Serialize::format("HeroAttribute_number", getAttrName(id), std::floor(value)));
    }
    fitToItem(view);
}

// `list` is the caller's own pointer and must be null before the first call, which fills it in.
// heroId matters just when the list is created; after that, setModel() changes the hero.
void AttrListNode::turnCard(AttrListNode*& list, Node& holder, const char* card, Button& button, int heroId) {
    if (!list) {
        list = &holder.add(create<AttrListNode>(Args{heroId}));
        list->setPlacement({});
        list->setVisible(false);
        // The key Escape taps this node, see Dialog::tapClose().
        Node& mask = list->add(std::make_shared<Node>());
        mask.setName("mask");
        // This handler runs after turnCard() has returned. It refers to the caller's pointer, the
        // holder and the button, so these must live as long as the mask can be touched. Of `card`
        // just the pointer is copied, so its characters must stay valid too, as those of a literal
        // do.
        mask.setTouch({.onEnded = [&, card, heroId](const Touch&) { turnCard(list, holder, card, button, heroId); },
                       .minArea = {}});
    }
    // A list that was just created is hidden, so the first call shows it, hides the card and sets
    // the caption for going back. The next call reverses all three.
    const bool shown = !list->isVisible();
    list->setVisible(shown);
    holder.need(card).setVisible(!shown);
    button.setString(Serialize::text(shown ? "HeroMain_back" : "HeroMain_attributes"));
    button.setCareful(false);
}
