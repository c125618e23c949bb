#include <array>
#include <nlohmann/json.hpp>

#include "LegionWar/LegionMapManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/ServerDate.h"
#include "Util/TimeText.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Random.h"
#include "platform/Sprite.h"

namespace {

// Paints a speech bubble whose point is on the left side.
std::shared_ptr<Texture> speechGround(Size size) {
    const auto paint = [size](Canvas& canvas) {
        constexpr float kPoint = 10, kRound = 6;
        const float middle = size.height / 2;
        canvas.roundBox(kPoint, 0, size.width - kPoint, size.height, kRound);
        canvas.fillVerticalGradient(0, size.height, {Palette::paper0, Palette::paper1});
        canvas.polygon({{0, middle}, {kPoint + 1, middle - 7}, {kPoint + 1, middle + 7}});
        canvas.fill(mix(Palette::paper0, Palette::paper1, 0.5f));
    };
    return std::make_shared<Texture>(Texture::Layers{paint}, size);
}

}  // namespace

// The merchant in our barracks during the legion war. He is visible until the last shop of the war has closed. While
// the shop is open, a speech bubble appears every few seconds. A tap opens the shop, or shows when it opens.
class TerrBarrackShopView : public NodeView, public WarMapObserver {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit TerrBarrackShopView(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/TerrBarrackShop"; }
    void onEnter() override {
        observe(legionWar());
        // If the request fails, a later reply mustn't open the shop.
        listen(touch_unlocked, [this] { setTimer(0, [this] { m_isAsked = false; }, "answered"); });
        NodeView::onEnter();
        legionWar().onWarShopRequest(false);
    }
    void onWarShopStart() override { onAnswer(); }
    void onWarShopEnd() override { onAnswer(); }

protected:
    void initNode() override {
        need("merchant").onTap([this] {
            legionWar().onWarShopRequest(true);
            m_isAsked = g_scene->isTouchLocked();
        });
        setTimer(1, [this] { talk(); }, "talk", Timer::kForever);
    }
    void refreshNode() override {
        const GameWarShopData& shop = legionWar().getGameWarShopData();
        setVisible(shop.getWarShopkey() != 0 || shop.getOverTime() != 0);
        speak(shop.getWarShopkey() != 0);
    }

private:
    void onAnswer() {
        refreshNode();
        if (!std::exchange(m_isAsked, false)) return;
        const GameWarShopData& shop = legionWar().getGameWarShopData();
        if (shop.getWarShopkey() != 0) {
            g_scene->openDialog("FamilyRating.FamilyWarShopPanel", {{"cityId", m_args.city}});
        } else if (shop.getOverTime() != 0) {
            const bool isToday = isSameDay(shop.getOverTime(), serverTime());
            g_scene->showTips(Serialize::format(isToday ? "LegionShop_today" : "LegionShop_tomorrow",
                                                formatDate("H:M:S", shop.getOverTime())));
        }
    }

    // Shows the speech bubble for some seconds and then hides it for some seconds.
    void talk() {
        constexpr int kShowSeconds = 5, kHideSeconds = 3;
        if (legionWar().getGameWarShopData().getWarShopkey() == 0) return;
        if (++m_seconds >= (m_isSpeaking ? kShowSeconds : kHideSeconds)) speak(!m_isSpeaking);
    }

    void speak(bool speaks) {
        constexpr float kFade = 0.5f, kPadding = 34;
        constexpr std::array kWords{"LegionShop_call1", "LegionShop_call2", "LegionShop_call3"};
        m_isSpeaking = speaks;
        m_seconds = 0;
        Node& speech = need("speech");
        speech.stopAllActions();
        speech.runAction(speaks ? sequence(show(), fadeTo(kFade, 255)) : sequence(fadeTo(kFade, 0), hide()));
        if (!speaks) return;
        auto& text = speech.need<Label>("text");
        text.setString(Serialize::text(randomOf(kWords)));
        speech.setContentSize({text.getContentSize().width + kPadding, speech.getContentSize().height});
        speech.setPosition(speech.getPlacedPosition());  // the point of the bubble stays beside the merchant
        speech.need<Sprite>("ground").setTexture(speechGround(speech.getContentSize()));
    }

    const Args m_args;
    bool m_isAsked = false;  // the player has tapped and waits for the reply
    bool m_isSpeaking = false;
    int m_seconds = 0;
};
REGISTER_VIEW(TerrBarrackShopView, "Territory.TerrBarrackShopView");
