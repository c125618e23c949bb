/*
 * Keeps a home screen button in step with the phase of its war. The play type in the arguments
 * only selects a map type; the run to show is looked up again on each use, so one button can
 * follow several runs in a week. Setup stores the phase, requests the war's data and starts a
 * repeating timer, whose tick reacts to a phase change and then redraws. Each redraw also ranks
 * the visible war buttons, because they share the room for one text.
 */
#include "WarWeek/EntrantBtn.h"

#include <algorithm>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "EmperorWar/KingWarData.h"
#include "LegionWar/LegionWarData.h"
#include "Player/SecondsUntil.h"
#include "RescueWar/RescueWarData.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/TimeText.h"
#include "WarWeek/EntrantManager.h"
#include "platform/Label.h"
#include "shared/war/PlayTypeConfig.h"

REGISTER_VIEW(EntrantBtn, "LegionEntrant.EntrantBtn");

namespace {

// A play type without a row gives kNone. Then askFor() sends nothing, and panelOf() falls back to
// the panel of the legion war.
GameMapType mapTypeOf(int playType) {
    const auto row = PlayTypeConfig::find(playType);
    return row ? row->map_type : GameMapType::kNone;
}

const char* panelOf(GameMapType war) {
    switch (war) {
        case GameMapType::kEmperorMap: return "LegionEntrant.KingWarPanel";
        case GameMapType::kRescueMap: return "RescueEmperor.RescueWarPanel";
        default: return "LegionEntrant.LegionWarPanel";
    }
}

void askFor(GameMapType war) {
    EntrantManager& manager = EntrantManager::instance();
    if (war == GameMapType::kLegionMap) manager.onLegionWarInfoRequest();
    if (war == GameMapType::kEmperorMap) manager.onKingWarInfoRequest();
    if (war == GameMapType::kRescueMap) manager.onRescueInfoRequest();
}

// True if the war has been decided. This can happen before the end of its time.
bool isDecided(GameMapType war) {
    EntrantManager& manager = EntrantManager::instance();
    if (war == GameMapType::kLegionMap) return manager.getLegionWarData().getResultFlag() == WarResultFlag::kOver;
    if (war == GameMapType::kRescueMap) return manager.getRescueWarData().getResultFlag() == WarResultFlag::kOver;
    // For the emperor war, a result ranking that isn't empty is the sign of a decision.
    return war == GameMapType::kEmperorMap && !manager.getKingWarData().getResultRank().empty();
}

// Returns the phase of the current or next war of this kind. A war can take place several times a week.
EntrantManager::ButtonInfo infoOf(int playType) {
    return EntrantManager::getButtonInfo(EntrantManager::selectPlayType(mapTypeOf(playType)));
}

}  // namespace

void EntrantBtn::addCustomListener() {
    const int war = static_cast<int>(mapTypeOf(m_args.playType));
    button().need<TextBadge>("icon").setString(Serialize::text("Entrant_mark_" + std::to_string(war)));
    // Set before the timer starts, so that the first tick sees a change only if the phase has
    // moved on since.
    m_state = infoOf(m_args.playType).state;
    askFor(mapTypeOf(m_args.playType));
    refreshCountDown();
    setTimer(1, [this] { tick(); }, "phase", Timer::kForever);
}

void EntrantBtn::initTap() {
    button().onTap([this] {
        // The check for a legion comes last because it shows a tip when it fails. A tap while the
        // dialog is still alive must not trigger that tip.
        if (!isPlaying() && m_panel.expired() && EntrantManager::hasFamilyEntrant()) open();
    });
}

void EntrantBtn::open() {
    if (Dialog* panel = g_scene->openDialog(panelOf(mapTypeOf(m_args.playType)))) m_panel = panel->weak_from_this();
}

// With `autoClose`, a stored value that hides the button is ignored here. So the phase of the war decides whether the
// button is visible, unless a stored value shows it.
std::optional<bool> EntrantBtn::getRedDotValue() const {
    const std::optional<bool> value = MenuButton::getRedDotValue();
    // No value and false both become "no value", while true is passed on.
    return m_args.autoClose && !value.value_or(false) ? std::nullopt : value;
}

void EntrantBtn::tick() {
    const KingWarBtnState state = infoOf(m_args.playType).state;
    // Stores the new phase and compares it with the old one in one step. This must precede
    // refresh(), since getDefaultVisible() reads m_state.
    if (std::exchange(m_state, state) != state) {
        if (m_args.autoClose) refresh();
        const auto panel = std::dynamic_pointer_cast<Dialog>(m_panel.lock());
        if (m_args.autoClose && state == KingWarBtnState::kNotStart && panel) panel->close();
        // Requested only when the phase changes, not on each tick.
        askFor(mapTypeOf(m_args.playType));
    }
    refreshCountDown();
}

void EntrantBtn::refreshCountDown() {
    constexpr float kTextWidth = 88;
    const GameMapType war = mapTypeOf(m_args.playType);
    const EntrantManager::ButtonInfo info = infoOf(m_args.playType);
    const bool isFight = info.state == KingWarBtnState::kFight && !isDecided(war);
    const bool isAhead = info.state == KingWarBtnState::kNotStart;
    // Counts down in the phases before the fight and in a fight without a result. A decided fight
    // fails both conditions, so it loses its time and its icon turns gray.
    const bool isCounting = isFight || (!isAhead && info.state < KingWarBtnState::kFight);
    m_hasTime = isCounting || isAhead;
    // Pairs compare by rank first, then by the end of the phase. A fight {0, 900} precedes a
    // registration {1, 500}, which precedes a registration {1, 700}. Finished or decided wars have
    // rank 2, wars still ahead rank 3.
    m_urgency = {isFight ? 0 : isCounting ? 1 : isAhead ? 3 : 2, info.endTime};
    Node& strip = button();
    auto& text = strip.need<Label>("text");
    text.setString(Serialize::text("Entrant_war_" + std::to_string(static_cast<int>(war))) +
                   (isAhead ? "" : info.text));
    ViewUtil::shrinkToWidth(text, kTextWidth);
    const auto run = isAhead ? PlayTypeConfig::find(info.playType) : nullptr;
    strip.need<Label>("time").setString(run ? EntrantManager::getFightDay(*run)
                                            : getFormatDtimeStr(secondsUntil(info.endTime)));
    strip.need<Label>("time").setColorId(isFight ? "A2" : "A6");
    strip.need("fire").setVisible(isFight);
    strip.need("icon").setGray(!isCounting);
    writeOutOne();
}

// There is only room for one button with text. It belongs to the war with the lowest m_urgency, for example to one that
// is being fought.
void EntrantBtn::writeOutOne() {
    std::vector<EntrantBtn*> wars;
    for (const auto& strip : button().getParent()->getChildren()) {
        for (const auto& child : strip->getChildren()) {
            auto* war = dynamic_cast<EntrantBtn*>(child.get());
            if (war && strip->isVisible()) wars.push_back(war);
        }
    }
    // Of equal keys, the first in child order wins. If no button is visible, this is the end
    // iterator, but then the loop below doesn't run either.
    const auto first = std::ranges::min_element(wars, {}, &EntrantBtn::m_urgency);
    for (EntrantBtn* war : wars) war->writeOut(war == *first);
}

void EntrantBtn::writeOut(bool isWhole) {
    constexpr Size kWhole{148, 46}, kMark{46, 46};
    Node& strip = button();
    strip.setContentSize(isWhole ? kWhole : kMark);
    strip.setLocalZOrder(isWhole ? 0 : getId());  // the button with text comes first
    strip.need("icon").setPlacement({.left = isWhole ? 9.f : 6.f});
    strip.need("text").setVisible(isWhole);
    strip.need("time").setVisible(isWhole && m_hasTime);
    strip.need("fire.flames").setVisible(isWhole);
}
