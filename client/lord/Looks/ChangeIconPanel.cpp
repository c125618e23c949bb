/*
 * Lets the player browse the looks of one kind at a time and put on, unlock or buy them. A tab
 * sets the kind; refresh() loads its looks, keeps or replaces the selection and calls choose(),
 * which fills the rows and the large picture. A tap on a row calls choose() again with its id. The
 * rows' buttons act on their own copy of the look, and changes to the player come back through the
 * observer methods, which refresh the panel. In between, a timer updates the remaining times.
 */
#include <algorithm>
#include <functional>
#include <ranges>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Item/ItemUtil.h"
#include "Looks/LookPictures.h"
#include "Looks/LordLook.h"
#include "LordCard/RoleChangePlayerItemChoicePanel.h"
#include "NodeView.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "TabGroup.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Canvas.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"

namespace {

// The loops run from 1 up to and including this number, so kCount has to equal the last kind.
constexpr int kKinds = static_cast<int>(PlayerEffectType::kCount);

}  // namespace

// A look in the list, with buttons to use, unlock or buy it.
class RoleWidgetItemView : public NodeView {
public:
    struct Info {
        LordLook look;
        bool isChosen = false;
    };
    explicit RoleWidgetItemView(std::function<void(int id)> choose) : m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/RoleChangePlayerItem";
    }
    void setModel(const Info& info);
    void refreshLeftTime() { need<Label>("time.left").setString(m_look.getTimeText()); }

protected:
    void initNode() override;

private:
    void use() const;
    void activate();
    void chooseItem() { dialogOwnerOf(*this).openDialog<RoleChangePlayerItemChoicePanel>({m_look.row->item}); }

    const std::function<void(int)> m_choose;
    LordLook m_look;
    // The picture node owns the frame. This pointer serves to recolour it in setModel.
    RectOutline* m_frame = nullptr;
};

void RoleWidgetItemView::initNode() {
    m_frame = &need("picture").add(std::make_shared<RectOutline>(need("picture.item").getContentSize(), Color(), 2));
    m_frame->setPlacement({});
    need("bg").setTouch(
        {.onEnded = [this](const Touch&) { m_choose(m_look.id); }, .isSwallow = false, .isScale = false});
    need("button1").onTap([this] { use(); });
    need("jiahao").onTap([this] { chooseItem(); });
}

void RoleWidgetItemView::setModel(const Info& info) {
    // Compared before m_look is overwritten. The picture is set again only if the row gets another
    // look, or for effects, which are shown anew each time.
    const bool isOther = m_look.kind != info.look.kind || m_look.id != info.look.id;
    m_look = info.look;
    const Appearance& row = *m_look.row;
    const bool isOwned = m_look.endTime.has_value(), isWorn = m_look.isWorn;
    need<ThemeBox>("bg").setLook(info.isChosen ? Look::ListRowSelected : Look::ListRow);
    if (isOther || m_look.kind == PlayerEffectType::effect) showLookSmall(need("picture.item"), m_look.kind, m_look.id);
    const Theme::QualityColors colors = Theme::quality(row.quality);
    m_frame->setColor(colors.frame);
    need("biaoqian.ground").setColor(mix(colors.frame, colors.deep, 0.4f));
    need<Label>("biaoqian.text").setString(Serialize::text("Look_quality" + std::to_string(row.quality)));
    need<Label>("name").setString(row.name);
    need<Label>("name").setColorId("Q" + std::to_string(row.quality));
    need<Label>("from").setString(row.unlock_des);
    need("from").setVisible(!isOwned && !isWorn);
    need("time").setVisible(isOwned);
    need("onoff").setVisible(isOwned && !isWorn);
    need("use").setVisible(isWorn);
    // Offers the choice of items for a look in use, provided that items unlock it and it isn't his
    // for ever.
    need("jiahao").setVisible(isWorn && !row.item.empty() && row.time != GamePlayer::kPermanent);
    const auto kind = info.isChosen ? Button::Kind::Primary : Button::Kind::Secondary;
    need<Button>("button1").setKind(kind);
    need<Button>("button2").setKind(kind);
    need("button1").setVisible(isOwned && !isWorn);
    need("button2").setVisible(!isOwned);
    // An empty text lets the tap through. Without unlocking items, a price above 0 is enough;
    // failing that, the text says how the look is unlocked. With items, holding any one of them is
    // enough; failing that, the text gives the ways to get the first.
    const auto getRefusal = [this] {
        const auto isHeld = [](const auto& way) { return DepotManager::instance().getItemCount(way.first) > 0; };
        const auto& items = m_look.row->item;
        if (items.empty()) return m_look.price.second > 0 ? std::string() : m_look.row->unlock_des;
        if (std::ranges::any_of(items, isHeld)) return std::string();
        return Serialize::text("bag_ItemTips_ways") + ItemUtil::getItemGetWays(items.front().first);
    };
    onTapIf(need<Button>("button2"), getRefusal, [this] { activate(); });
    refreshLeftTime();
}

// Uses the look. During a ranked match or the emperor war, the button only shows a message for the looks of towns and
// marches.
void RoleWidgetItemView::use() const {
    if (!isSkin(m_look.kind) || !GamePlayer::instance().isInWorld()) return m_look.wear();
    g_scene->openDialog<CostConfirmPanel>(
        {.simple = Serialize::text(m_look.kind == PlayerEffectType::cityicon ? "Player_CityEffect_2"
                                                                             : "Player_CityEffect_3")});
}

void RoleWidgetItemView::activate() {
    const auto [itemId, cost] = m_look.price;
    // Items go before the price: a look that has both is unlocked with an item, and the purchase
    // dialog doesn't open.
    if (!m_look.row->item.empty()) return chooseItem();
    // okHandler keeps its own copy of the look, because this row may show another look or be gone
    // when the player confirms.
    g_scene->openDialog<CostConfirmPanel>({.cost = cost,
                                           .costId = itemId,
                                           .desc = Serialize::format("Look_buy", m_look.row->name),
                                           .note = Serialize::format("Look_lasts", m_look.lasts),
                                           .okHandler = [look = m_look] { look.wear(); }});
}

// The dialog 换装, in which the player chooses the looks of his lord, towns and marches.
class ChangeIconPanel : public Dialog, public PlayerObserver {
public:
    struct Args {
        int tab = 1;  // a PlayerEffectType
        FIELDS(tab);
    };
    explicit ChangeIconPanel(Args args) : m_first(args.tab) { fileName = "MenuScene/NodeUI/RoleChangeName"; }

    void onModifyGamePlayerSkin(PlayerEffectType kind, int id) override {
        // Selects the new look if its kind is on display. The refresh is needed for other kinds
        // too, since the panel also shows what is worn of every kind.
        if (kind == m_kind) m_chosen = id;
        refresh();
    }
    void onCheckSkinLeftTime() override {
        m_chosen = 0;
        refresh();
    }
    void onRefreshGamePlayerEffect() override { refresh(); }
    // The player's attribute also changes when the look in use expires.
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == attrOfLook(m_kind)) refresh();
    }

protected:
    void initNode() override;

private:
    void selectTab(int kind);
    void refresh();
    void choose(int id);

    const int m_first;
    TabGroup<int> m_tabs;
    PlayerEffectType m_kind = PlayerEffectType::icon;
    int m_chosen = 0;  // id of the selected look; 0: the first
    std::vector<LordLook> m_looks;
    RankPageListLayer* m_list = nullptr;
};
REGISTER_DIALOG(ChangeIconPanel, "Player.ChangeIconPanel");

void ChangeIconPanel::initNode() {
    for (int kind = 1; kind <= kKinds; ++kind) {
        m_tabs.addTabNode(kind, need("tep" + std::to_string(kind)));
        need("worn" + std::to_string(kind)).onTap([this, kind] { m_tabs.selectTab(kind); });
    }
    m_tabs.setOnCurrentTabChangedListener([this](int kind) { selectTab(kind); });
    need("gantanhao").onTap([this] {
        const auto look = std::ranges::find(m_looks, m_chosen, &LordLook::id);
        if (look != m_looks.end())
            openDialog<HelpTips>({.text = look->row->des, .node = need("gantanhao").weak_from_this()});
    });
    // Comes after the listener is set, so that the first tab has filled m_looks and m_list before
    // the timer reads them.
    m_tabs.selectTab(m_first);
    // Observing starts before the request, so that the panel is ready when the answer changes the
    // player's looks.
    observe(GamePlayer::instance());
    GamePlayer::instance().onGetOwnedRoleWidgetsRequest();
    setTimer(
        1,
        [this] {
            // When a look runs out, its buttons change as well, so the whole panel is refreshed.
            // Otherwise new time texts are enough, and the rows stay as they are.
            if (std::ranges::any_of(m_looks, &LordLook::isOver)) return refresh();
            for (auto* row : m_list->getAllViews<RoleWidgetItemView>()) row->refreshLeftTime();
        },
        "clock", Timer::kForever);
}

void ChangeIconPanel::selectTab(int kind) {
    m_kind = static_cast<PlayerEffectType>(kind);
    m_chosen = 0;
    need<ScrollView>("scrollView").scrollToTop();
    refresh();
}

void ChangeIconPanel::refresh() {
    m_looks = looksOf(m_kind);
    // Keeps the selection if the new list still has it. After a change of tab it is 0, and the
    // first look takes its place, so looksOf has to return at least one.
    if (std::ranges::count(m_looks, m_chosen, &LordLook::id) == 0) m_chosen = m_looks.front().id;
    choose(m_chosen);
    for (int kind = 1; kind <= kKinds; ++kind) {
        Node& worn = need("worn" + std::to_string(kind));
        const auto type = static_cast<PlayerEffectType>(kind);
        showLookSmall(worn.need("item"), type, wornLook(type));
        worn.need("chosen").setVisible(type == m_kind);
        worn.need<Label>("name").setColorId(type == m_kind ? "A2" : "New3");
    }
}

void ChangeIconPanel::choose(int id) {
    // Stored first, because infoOf compares each look with it while the rows are filled.
    m_chosen = id;
    const auto infoOf = [this](const LordLook& look) {
        return RoleWidgetItemView::Info{.look = look, .isChosen = look.id == m_chosen};
    };
    m_list = &showRows<RoleWidgetItemView>(need("scrollView"), m_looks | std::views::transform(infoOf),
                                           [this](int chosen) { choose(chosen); });
    // The id has to be in m_looks, as the result of find is used directly. refresh() sees to that,
    // and the rows hand back ids from the same list.
    const Appearance& row = *std::ranges::find(m_looks, m_chosen, &LordLook::id)->row;
    need<Label>("name").setString(row.name);
    need<Label>("name").setColorId("Q" + std::to_string(row.quality));
    showLook(need("stage"), m_kind, m_chosen);
}
