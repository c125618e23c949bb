/*
 * Fills one row of the march list from the march that the manager finds under the stored id. The
 * row keeps just the id and looks the march up again in each method, so it holds no pointer to a
 * march that may be gone. setModel and the map events lead to refreshNode, which redraws the whole
 * row, while a repeating timer redraws the remaining time. The button leads to speedUp, which
 * sends a request; the row follows when the map reports the change of the march.
 */
#include "LegionWar/LegionMarchListItemView.h"

#include "LegionWar/LegionMapManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"

LegionMarchListItemView::LegionMarchListItemView() { fileName = "LegionScene/NodeUI/LegionMarchListItem"; }

void LegionMarchListItemView::onEnter() {
    observe(legionWar());
    NodeView::onEnter();
}

void LegionMarchListItemView::initNode() {
    need("speedup").onTap([this] { speedUp(); });
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
}

void LegionMarchListItemView::setModel(int64_t marchId) {
    m_marchId = marchId;
    refreshNode();
}

void LegionMarchListItemView::onCityInfoChanged(const CityChange& change) {
    const LegionMarch* march = legionWar().getMarch(m_marchId);
    // The row shows nothing but the start and the target, so changes of other cities can be
    // ignored.
    if (march && (change.cityId == march->getToCity() || change.cityId == march->getFromCity())) refreshNode();
}

void LegionMarchListItemView::refreshNode() {
    const LegionMarch* march = legionWar().getMarch(m_marchId);
    const LegionTroop* troop = march ? march->getTroop() : nullptr;
    if (!troop) return;  // the list will remove this row
    need<Sprite>("flag").setImage(march->getMarchFlag());
    for (const auto& [name, id] : {std::pair("from", march->getFromCity()), std::pair("to", march->getToCity())}) {
        const LegionCity* city = legionWar().getCity(id);
        // If a city isn't found, its picture and plate stay as they were, and the other end of the
        // march is still drawn.
        if (!city) continue;
        need<CityPicture>(std::string(name) + ".city").show(legionWar(), *city);
        // The plate doesn't contain the legion's name, but the city has the legion's colour.
        need<CityPlate>(std::string(name) + ".plate").show(nullptr, city->getName(), city->isOur());
    }
    // The places count from 1, like the positions that getCard takes. A place without a card gets
    // empty texts, because the row may have shown a hero there before.
    for (int pos = 1; pos <= 6; ++pos) {
        const std::string place = std::to_string(pos);
        const LegionCard* card = troop->getCard(pos);
        auto& name = need<Label>("hero" + place);
        name.setString(card ? card->getName() : "");
        if (card) name.setColor(HeroUtil::QualityColor(card->getQuality()));
        const bool isOre = march->getTransType() == LegionTransType::kMineral;
        need<Label>("amount" + place)
            .setString(card ? std::to_string(isOre ? card->getTransNum() : card->getHp()) : "");
    }
    // With a limit of 3 and 1 use, the text gets 2 and 3. The lower bound of 0 keeps a count above
    // the limit from appearing as a negative number.
    const int max = legionWar().getMaxMarchAddSpeedTime(), left = std::max(0, max - march->getAddSpeedTime());
    need<Button>("speedup").setString(Serialize::format("LegionTroops_faster", left, max));
    need<Button>("speedup").setEnabledLook(left > 0);
    refreshTime();
}

void LegionMarchListItemView::refreshTime() {
    if (const LegionMarch* march = legionWar().getMarch(m_marchId))
        need<Label>("time").setString(formatTime("H:M:S", march->getLeftTime()));
}

void LegionMarchListItemView::speedUp() const {
    // The check runs on the tap and again in okHandler, because the march may have ended or
    // reached the limit in between. The lambda captures nothing and okHandler has its own copies
    // of it and of the id, so the handler works without this row, which the list may have removed
    // by then.
    const auto canSpeedUp = [](int64_t id) {
        const LegionMarch* march = legionWar().getMarch(id);
        return march && march->getAddSpeedTime() < legionWar().getMaxMarchAddSpeedTime();
    };
    if (!canSpeedUp(m_marchId)) return;
    GamePlayer::instance().costDiamond({
        .cost = legionWar().getMarchAddSpeedCost(),
        .okHandler =
            [id = m_marchId, canSpeedUp] {
                if (canSpeedUp(id)) legionWar().onMarchAddSpeedRequest(id);
            },
        .desc = Serialize::text("LegionTroops_speedUpMarch"),
    });
}
