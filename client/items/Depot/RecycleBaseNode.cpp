#include "Depot/RecycleBaseNode.h"

#include "Bag/ItemNode.h"
#include "Scene.h"
#include "Serialize.h"
#include "System/RechargeMainUI.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"

void RecycleBaseNode::initNode() {
    need("help").onTap([this] {
        g_scene->openDialog<HelpTips>(
            {.text = Serialize::text("recycle_help_tips"), .node = need("action").weak_from_this()});
    });
    need("goldAdd").onTap([] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); });
    need("diamondAdd").onTap([] { g_scene->openDialog<RechargeMainUI>(); });
    for (size_t i = 0; i < m_slots.size(); ++i)
        need("slot" + std::to_string(i + 1) + ".remove").onTap([this, i] { setSlot(i, {}); });
}

void RecycleBaseNode::initListener() {
    observe(DepotManager::instance());
    observe(HeroManager::instance());
    observe(GamePlayer::instance());
    ViewUtil::blinkView(need("desc"), true);
    refresh();
}

void RecycleBaseNode::refresh() {
    for (size_t i = 0; i < m_slots.size(); ++i) setSlot(i, {});
    refreshResource();
    refreshInner();
}

void RecycleBaseNode::refreshResource() {
    const GamePlayer& player = GamePlayer::instance();
    need<Label>("gold").setString(ItemUtil::formatItemCount(player.getGold()));
    need<Label>("diamond").setString(std::to_string(player.getDiamond()));
    need<Label>("soul").setString(ItemUtil::formatItemCount(player.getSoul()));
}

DialogOwner& RecycleBaseNode::panel() {
    for (Node* node = getParent(); node; node = node->getParent()) {
        if (auto* owner = dynamic_cast<DialogOwner*>(node)) return *owner;
    }
    return *g_scene;
}

void RecycleBaseNode::setSlot(size_t i, Slot content) {
    m_slots[i] = content;
    const std::string slot = "slot" + std::to_string(i + 1);
    for (const char* child : {".item", ".remove"}) need(slot + child).setVisible(!content.isEmpty());
    need(slot + ".add").setVisible(content.isEmpty());
    auto& cell = need<ItemNode>(slot + ".item");
    if (const Hero* hero = content.heroId ? HeroManager::instance().getHero(content.heroId) : nullptr)
        cell.initItem(*hero);
    if (const auto item = DepotManager::instance().getItemByUid(content.uid))
        cell.initItem(*item, item->getCount() > 1 ? std::optional(item->getCount()) : std::nullopt);
}

void RecycleBaseNode::showTexts(const std::string& texts, std::function<void()> jump) {
    const std::string tab = std::to_string(static_cast<int>(m_tab));
    need<Label>("desc").setString(Serialize::text(texts + "_desc_" + tab));
    const std::string* label = Serialize::find(texts + "_jump_" + tab);
    Node& button = need("jump");
    button.setVisible(label != nullptr);
    if (label) need<Label>("jump.text").setString(*label);
    button.onTap(std::move(jump));
}
