#include <algorithm>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Figures/Company.h"
#include "Item/ItemRow.h"
#include "LegionWar/LegionMapManager.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "WarMap/WarMapScene.h"
#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"

// Sent when the player closes the dialog about the box with the close button for the first time in a war. After that, a
// small message over the map (LegionWarBoxTip) tells him about the box.
inline constexpr Event<> legionWarBoxTipClose{"legionWarBoxTipClose"};

namespace {

constexpr const char* kPanel = "Map.LegionWarBoxPanel";

// Shows the cities that have the box. A tap on a city moves the map there.
void showCities(const Node& holder, const std::function<void()>& onLeave = nullptr) {
    constexpr int kCities = 3;
    const std::vector<int>& cities = legionWar().getAppearCitys();
    for (int i = 1; i <= kCities; ++i) {
        auto& label = holder.need<Label>("cities.city" + std::to_string(i));
        label.setVisible(i <= std::ssize(cities));
        if (!label.isVisible()) continue;
        const int city = cities[static_cast<size_t>(i) - 1];
        label.setRichText((i > 1 ? "<New3>、<B1>[" : "[") + Label::escape(legionWar().getCityName(city)) + "]");
        label.onTap([city, onLeave] {
            if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(city);
            g_scene->showTipByKey("world_SearchCity_3");
            if (onLeave) onLeave();
        });
    }
}

void showTime(const Node& holder, const LegionMapManager::BoxTime& time) {
    const bool isThere = time.state == LegionBoxState::kAppear;
    holder.need("until").setVisible(time.state != LegionBoxState::kEnd);
    holder.need<Label>("until.caption").setString(Serialize::text(isThere ? "Map_BoxPanel_5_c" : "Map_BoxPanel_6_c"));
    holder.need<Label>("until.time").setString(formatTime("H:M:S", time.seconds));
}

}  // namespace

// The dialog about the box (战场宝匣) that appears in three cities for some time. It shows the possible or actual
// cities and the content.
class LegionWarBoxPanel : public Dialog, public WarMapObserver {
public:
    LegionWarBoxPanel() { fileName = "LegionScene/NodeUI/LegionWarBox"; }
    void onLegionBoxInfo() override {
        m_shown.reset();  // the box can be in other cities now
        refresh();
    }

protected:
    void initNode() override {
        need("close").onTap([this] {
            if (!legionWar().getBoxIsHaveAppear()) {
                legionWar().setBoxIsHaveAppear(true);
                EventDispatcher::instance().dispatcher(legionWarBoxTipClose);
            }
            close();
        });
        showSides();
        observe(legionWar());
        refresh();
        setTimer(1, [this] { refresh(); }, "refresh", Timer::kForever);
    }

private:
    // Shows the player's legion and one of its opponents.
    void showSides() {
        const auto show = [this](const char* name, const LegionGroup& legion) {
            need<Company>(name).show(Text::getChar(legion.getName(), 1), legionWar().getLegionColor(legion.getId()));
        };
        const auto& legions = legionWar().getAllLegions();
        const auto other =
            std::ranges::find_if(legions, [](const auto& entry) { return !legionWar().isOurs(entry.first); });
        if (const LegionGroup* own = legionWar().getMyLegion()) show("ours", *own);
        if (other != legions.end()) show("theirs", other->second);
    }

    void refresh() {
        const LegionMapManager::BoxTime time = legionWar().getWarBoxLeftTime();
        showTime(*m_csNode, time);
        if (m_shown == time.state) return;
        m_shown = time.state;
        constexpr float kLow = 352, kHigh = 396;
        const bool isThere = time.state == LegionBoxState::kAppear;
        m_csNode->setContentSize({m_csNode->getContentSize().width, isThere ? kHigh : kLow});
        need<Label>("text").setRichText(describe(time.state));
        need<Chest>("chest").setState(isThere ? Chest::State::Ready : Chest::State::Closed);
        need("rays").setVisible(isThere);
        need("cities").setVisible(isThere);
        if (isThere) showCities(*m_csNode, [this] { close(); });
        if (const auto row = legionWar().getWarBox()) need<ItemRow>("rewards").show(rewardsOf(row->reward_preview));
    }

    static std::string describe(LegionBoxState state) {
        const auto row = legionWar().getWarBox();
        if (!row || state == LegionBoxState::kEnd) return Serialize::text("Map_BoxPanel_none");
        const std::string& begin = Serialize::text("Map_BoxPanel_1");
        if (state == LegionBoxState::kAppear) return begin + Serialize::text("Map_BoxPanel_2");
        std::string names;
        for (const int city : row->city_id) names += (names.empty() ? "" : "，") + legionWar().getCityName(city);
        return begin + Serialize::text("Map_BoxPanel_3") + "<A2>" + names + "<A0>" + Serialize::text("Map_BoxPanel_4");
    }

    std::optional<LegionBoxState> m_shown;
};
REGISTER_DIALOG(LegionWarBoxPanel, kPanel);

// A small message over the map. It shows when the box appears, and then where it is and for how long. It is visible
// after the player has closed LegionWarBoxPanel with the close button. Before that, the dialog opens by itself.
class LegionWarBoxTip : public NodeView, public WarMapObserver {
public:
    LegionWarBoxTip() { fileName = "LegionScene/NodeUI/LegionWarBoxTip"; }
    void onEnter() override {
        observe(legionWar());
        listen(legionWarBoxTipClose, [this] { flyIn(); });
        NodeView::onEnter();
    }
    void onLegionBoxInfo() override { refreshNode(); }

protected:
    void initNode() override {
        setName("");
        setAnchorPoint({0, 0});
        need("tip").onTap([] { g_scene->openDialog(kPanel); });
        setTimer(1, [this] { tick(); }, "refresh", Timer::kForever);
    }

    void refreshNode() override {
        constexpr float kLow = 44, kHigh = 66;
        const LegionMapManager::BoxTime time = legionWar().getWarBoxLeftTime();
        Node& tip = need("tip");
        tip.setVisible(time.state != LegionBoxState::kEnd && legionWar().getBoxIsHaveAppear() && !m_isFlying);
        if (!tip.isVisible()) return;
        const bool isThere = time.state == LegionBoxState::kAppear;
        tip.setContentSize({getContentSize().width, isThere ? kHigh : kLow});
        tip.need("cities").setVisible(isThere);
        if (isThere) showCities(tip);
        showTime(tip, time);
    }

private:
    void tick() {
        refreshNode();
        const auto isNews = [] {
            return legionWar().getWarBoxLeftTime().state != LegionBoxState::kEnd && !legionWar().getBoxIsHaveAppear();
        };
        if (m_isQueued || !isNews()) return;
        m_isQueued = true;
        PopDialogManager::instance().addPopDialog(
            {.name = kPanel,
             .func = [isNews] { return isNews() ? g_scene->openDialog(kPanel) : nullptr; },
             .scenes = {g_scene->getName()},
             .bCheck = true});
    }

    // Animates the box from the centre of the screen, where the dialog was, to its place in this view.
    void flyIn() {
        constexpr float kBurst = 0.5f, kFlight = 0.3f, kTrail = 0.425f, kRest = 0.15f;
        m_isFlying = true;
        const Vec from = convertToNodeSpace(Application::instance().visibleCenter()),
                  to = need("tip.box").getPosition();
        playEffect(*this, "BaoXiangOpen", from);
        auto& box = add(std::make_shared<Art>("treasure"));
        box.setPosition(from);
        box.runAction(sequence(delay(kBurst), moveTo(kFlight, to).eased(Ease::SineIn), removeSelf()));
        auto& light = add(std::make_shared<MovingLight>());
        light.setPosition(from);
        light.runAction(sequence(delay(kBurst), moveTo(kTrail, to).eased(Ease::SineInOut), delay(kRest), call([this] {
                                     m_isFlying = false;
                                     refreshNode();
                                 }),
                                 removeSelf()));
    }

    bool m_isQueued = false, m_isFlying = false;
};
REGISTER_VIEW(LegionWarBoxTip, "Map.LegionWarBoxTip");
