/*
 * Draws the controls and numbers over a fight and passes the player's taps on to the battle.
 * initNode() fills both panels and sets the buttons according to the play mode, and onEnter()
 * registers for events and starts the frame updates. Soldier counts are polled in update(), while
 * rounds, skill banners, the army queue and a newly loaded fight arrive through observer
 * callbacks. Both sides share the same code: isEnemy selects the entry in m_sides, which
 * initSide() has to fill before other methods use it.
 */
#include "Battle/BattleUI.h"

#include <numeric>

#include "Battle/BattleArmyItem.h"
#include "Battle/BattleSceneView.h"
#include "Battle/SkillBanner.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerFile.h"
#include "Serialize.h"
#include "Skill/SkillCommon.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Vip/PrivilegeManager.h"
#include "World/WorldMapManager.h"
#include "platform/Audio.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/lord/DrumTables.h"

namespace {

BattleDataManager& manager() { return BattleDataManager::instance(); }
BattlePlayer& player() { return manager().getPlayer(); }
PlayMode mode() { return player().getPlayMode(); }

// The speed that the player chose last. It is stored only for the kinds of fights that have a key here.
constexpr PlayerFile kAccelerateFile{"accelerate"};
// Returns null for a mode whose speed isn't stored, and both callers test for that. The two
// kWarSingle modes share one key, so a speed chosen in one also applies in the other.
const char* accelerateKey(PlayMode mode) {
    switch (mode) {
        case PlayMode::kStage: return "stage";
        case PlayMode::kArena: return "arena";
        case PlayMode::kWarSingle:
        case PlayMode::kWarSingleMultiQueue: return "warSingle";
        default: return nullptr;
    }
}

bool hasArmyQueue() {
    return mode() == PlayMode::kWorld || mode() == PlayMode::kWarfare || mode() == PlayMode::kWarSingleMultiQueue;
}

// Counts each hero with the larger of his current soldiers and his maximum: 800 of 1000 adds 1000,
// and 1200 with a maximum of 1000 adds 1200. Monsters and entries without a positive heroId add
// nothing. The int64_t start value keeps the sum in 64 bits.
int64_t getTotalHp(const BattleHeroes& heroes) {
    return std::accumulate(heroes.begin(), heroes.end(), int64_t{0}, [](int64_t sum, const auto& hero) {
        const BattleHero& troops = hero.second;
        const auto max = static_cast<int64_t>(valueIn(troops.attrList, AttrType::kMaxHp));
        return sum + (troops.heroId > 0 && !troops.isMonster ? std::max(troops.hp, max) : 0);
    });
}

}  // namespace

BattleUI::BattleUI(BattleSceneView& scene) : m_scene(scene) {
    setName("BattleUI");
    fileName = "GameScene/NodeUI/GameScene";
}

void BattleUI::initNode() {
    initSide(false);
    initSide(true);
    showRound(player().getRoundIndex());
    need("acceleratebutton").setVisible(BattlePlayAccelerate(mode()));
    need("skip").setVisible(BattlePlaySkip(mode()));
    need("quitbutton").setVisible(mode() == PlayMode::kWorld || mode() == PlayMode::kFamilyBoss);
    refreshAccelerateFactor(readAccelerateFactor());
    m_skipPrice = static_cast<int64_t>(PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kFightSkipDiamond));
    arrange();
    need("teamMessage").setVisible(hasArmyQueue());
    // m_isShowTeam starts as true, so this call really moves the panel out instead of returning
    // early. refreshArmyQueue() below may then hide the panel completely if no army is waiting.
    if (hasArmyQueue()) setTeamMessageShow(false, false);
    refreshArmyQueue();
    initButtons();
}

void BattleUI::setContentSize(Size size) {
    NodeUI::setContentSize(size);
    // arrange() looks up child nodes, so it has to wait until the layer is running. initNode()
    // makes the first call itself.
    if (isRunning()) arrange();
}

// On a narrow screen, there is no room between the panels of the two sides. The round and the drums are shown below
// them, and the marks of the emperor's skill below the drums.
void BattleUI::arrange() {
    // At a width of 800, the round and the drums are 94 from the top and the marks 152. At 960,
    // the round and the drums are at 8, with the drums shifted by 95 to the left and right, and
    // the marks move up to 94. A width of exactly 880 counts as wide.
    constexpr float kTop = 8, kLower = 94, kLowest = 152, kEdge = 13, kBesideRound = 95;
    const bool isNarrow = getContentSize().width < kNarrow;
    const float top = isNarrow ? kLower : kTop;
    need("round").setPlacement({.top = top});
    need("drum1").setPlacement(isNarrow ? Placement{.left = kEdge, .top = top}
                                        : Placement{.top = top, .shift = {-kBesideRound, 0}});
    need("drum2").setPlacement(isNarrow ? Placement{.right = kEdge, .top = top}
                                        : Placement{.top = top, .shift = {kBesideRound, 0}});
    const float below = isNarrow ? kLowest : kLower;
    need("buff1").setPlacement({.left = kEdge, .top = below});
    need("buff2").setPlacement({.right = kEdge, .top = below});
}

void BattleUI::onEnter() {
    NodeUI::onEnter();
    observe(player());
    observe(manager());
    scheduleUpdate();
    playDrumEffect();
}

void BattleUI::initButtons() {
    need("acceleratebutton").onTap([this] {
        refreshAccelerateFactor(m_acceFactor % 2 + 1);
        saveAccelerateFactor();
    });
    need("skip").onTap([this] { onSkip(); });
    need("quitbutton").onTap([] { manager().exitBattle(true); });
    need("teamMessage.bg").onTap([this] { setTeamMessageShow(!m_isShowTeam, true); });
    for (const char* mark : {"buff1", "buff2"})
        need(mark).need("bg").onTap([] { g_scene->openDialog("Map.HanXianDiSkillPanel"); });
}

// ---------------------------------------------------------------- the sides

void BattleUI::initSide(bool isEnemy) {
    Side& side = m_sides[isEnemy];
    side.panel = &need(isEnemy ? "boss" : "role");
    side.bar = &side.panel->need<ProgressBar>(isEnemy ? "hpbar" : "hpbat");
    side.drum = &need(isEnemy ? "drum2" : "drum1");
    side.mark = &need(isEnemy ? "buff2" : "buff1");
    side.total = getTotalHp(isEnemy ? manager().getDefenderHero() : manager().getAttackerHero());
    refreshInfo(isEnemy);
    // left and heroes are still -1 here, so the numbers are written even if the side has no
    // soldiers. Without animation, the bar starts at its value instead of running to it.
    refreshTroops(isEnemy, false);
}

void BattleUI::refreshInfo(bool isEnemy) {
    const BattleSide& info = isEnemy ? player().getDefenderInfo() : player().getAttackerInfo();
    const Side& side = m_sides[isEnemy];
    side.panel->need<Label>("name").setString(info.name);
    side.panel->need<Label>("level").setString(std::to_string(info.level));
    side.panel->need<Label>("speedNum").setString(std::to_string(info.speed));
    auto& icon = side.panel->need<Sprite>("icon");
    // The colours of the two portraits: red for the defender, orange for the attacker.
    const int quality = isEnemy ? 6 : 5;
    setPlayerIconNodeImage(icon, info.icon, info.name, quality);
    if (mode() == PlayMode::kWorld) WorldMapManager::instance().addHanXianDiSkillInfo(*side.mark, info.id);
    side.drum->need("drum").setVisible(info.drumLevel > 0);
    side.drum->need("drumdi").setVisible(info.drumLevel <= 0);
    auto& star = side.drum->need<Sprite>("star");
    const int halo = drumHaloOf(info.drumLevel);
    star.setVisible(halo > 0);
    if (halo > 0) star.setImage(DrumHaloConfig::find(halo)->halo_star);
    const BattleSide& other = isEnemy ? player().getAttackerInfo() : player().getDefenderInfo();
    // Each side compares itself with the other, so with levels 5 and 3 only the first gets the
    // ornament, and with equal levels neither does.
    showOrnament(info.drumLevel > other.drumLevel, *side.drum, "Itemnb");
}

void BattleUI::refreshTroops(bool isEnemy, bool isAnimated) {
    Side& side = m_sides[isEnemy];
    const int64_t left = player().getTroopsLeftHp(isEnemy);
    const int heroes = player().getTroopsCount(isEnemy);
    // update() calls this in each frame, so unchanged numbers end here and the labels and the
    // bar's animation are left alone. side.total isn't compared; whoever changes it has to reset
    // side.left as well, as onLoadBattleFinish() does.
    if (left == side.left && heroes == side.heroes) return;
    side.left = left;
    side.heroes = heroes;
    side.panel->need<Label>("heroNum").setString(std::to_string(heroes));
    side.panel->need<Label>(isEnemy ? "troopsNum" : "troopNum").setString(std::to_string(left));
    // From this total on, the text "soldiers left / total" is abbreviated.
    constexpr int64_t kMany = 1000000;
    // The total decides for both numbers, so they have the same form: with a total of 2000000,
    // even 500 left goes through formatCount(), and with 999999 both are written in full.
    const auto text = [&](int64_t soldiers) {
        return side.total < kMany ? std::to_string(soldiers) : Text::formatCount(soldiers);
    };
    side.panel->need<Label>("hp").setString(text(left) + "/" + text(side.total));
    const float percent = side.total > 0 ? static_cast<float>(left) * 100 / static_cast<float>(side.total) : 0;
    if (isAnimated)
        side.bar->runTo(percent);
    else
        side.bar->setPercent(percent);
}

// When the fight has ended, there are no troops any more. The panels keep their last numbers.
void BattleUI::update(float) {
    if (!manager().isInBattle()) return;
    refreshTroops(false, true);
    refreshTroops(true, true);
}

void BattleUI::onLoadBattleFinish(int64_t) {
    for (const bool isEnemy : {false, true}) {
        m_sides[isEnemy].total = player().getTroopsMaxHp(isEnemy);
        // No real count is -1, so the next refreshTroops() writes the text with the new total even
        // if the number of soldiers is the same as before.
        m_sides[isEnemy].left = -1;
        refreshInfo(isEnemy);
    }
    refreshArmyQueue();
}

void BattleUI::showRound(int round) { need<Label>("round.text").setString(std::to_string(round)); }

void BattleUI::onTroopsAttack(BattlePerformer& troops, SkillCommon& skill) {
    if (skill.getId() > 1 && !skill.isPassive()) m_scene.addBanner(create<SkillBanner>(troops, skill.getName()));
}

// ---------------------------------------------------------------- war drums

// If a side has a war drum (战鼓), an animation compares the drums of both sides before the first action.
void BattleUI::playDrumEffect() {
    // Here ours is the attacker and theirs the defender, whichever side the player is on. Levels 4
    // and 2 play "animation", 2 and 4 "animation2", and equal levels "animation3".
    const int ours = player().getAttackerInfo().drumLevel, theirs = player().getDefenderInfo().drumLevel;
    if (ours <= 0 && theirs <= 0) return;
    for (const Side& side : m_sides) side.drum->setVisible(false);
    auto& effect = add(createEffect("ZhanGu", {.action = ours > theirs   ? "animation"
                                                         : ours < theirs ? "animation2"
                                                                         : "animation3"}));
    effect.setPosition(need("texiao").getPosition());
    effect.setListener({.onAnimationComplete = [this, &effect] {
        effect.removeFromParent();
        for (const Side& side : m_sides) runDrumEffect(*side.drum);
    }});
}

// The drum was hidden by playDrumEffect(). It appears only when the light has reached it after one
// second, at 1.5 times its size, and shrinks to normal within a quarter of a second.
void BattleUI::runDrumEffect(Node& drum) {
    Audio::playEffect("Recruit_Change.mp3");
    auto& light = add(std::make_shared<MovingLight>());
    light.setPosition(need("texiao").getPosition());
    light.runAction(sequence(moveTo(1, drum.getPosition()).eased(Ease::SineInOut), call([&drum] {
                                 drum.setVisible(true);
                                 drum.setScale(1.5f);
                                 drum.runAction(scaleTo(0.25f, 1).eased(Ease::BackOut));
                             }),
                             removeSelf()));
}

// ---------------------------------------------------------------- speed

void BattleUI::refreshAccelerateFactor(int factor) {
    // Keeps field, scene and label in step, so the speed has to be changed through this method. It
    // doesn't store the choice; only the tap handler does, so a speed set by the mode isn't saved.
    m_acceFactor = factor;
    m_scene.setAccelerateFactor(static_cast<float>(factor));
    need<Label>("acceleratebutton.accelerate").setString("x" + std::to_string(factor));
}

int BattleUI::readAccelerateFactor() const {
    if (mode() == PlayMode::kWarfare || mode() == PlayMode::kRescu) return 2;
    const char* key = accelerateKey(mode());
    // Any stored value except 2 counts as 1, so the factor is 1 or 2, as the switching by tap
    // expects.
    return key && kAccelerateFile.get(key, 1) == 2 ? 2 : 1;
}

void BattleUI::saveAccelerateFactor() const {
    if (const char* key = accelerateKey(mode())) kAccelerateFile.set(key, m_acceFactor);
}

// ---------------------------------------------------------------- skipping

void BattleUI::onSkip() {
    const auto skip = [] { manager().exitBattle(true); };
    // A report and a price of 0 or less need no payment, so the fight ends at once. Otherwise
    // exitBattle() is only handed over as okHandler.
    if (mode() == PlayMode::kReport || m_skipPrice <= 0) return skip();
    const std::string question = Serialize::text("Battle_BattleUI_2_c");
    GamePlayer::instance().costDiamond({.cost = m_skipPrice,
                                        .okHandler = skip,
                                        .title = question,
                                        .desc = question,
                                        .note = Serialize::text("Battle_BattleUI_3")});
}

// ---------------------------------------------------------------- queue of armies

void BattleUI::refreshArmyQueue() {
    if (!hasArmyQueue()) return;
    // These are copies, and ours below points into one of them, so that pointer is valid only
    // within this call.
    const BattleQueue attackers = manager().getAttackQueue(), defenders = manager().getDefenceQueue();
    const int64_t self = GamePlayer::instance().getPlayerID();
    // Shows the queue of the side on which the player is fighting, or on which an army of his side (BattleArmy::isOur)
    // is waiting.
    const BattleQueue* ours = manager().getAttackerInfo().id == self               ? &attackers
                              : std::ranges::any_of(defenders, &BattleArmy::isOur) ? &defenders
                              : std::ranges::any_of(attackers, &BattleArmy::isOur) ? &attackers
                              : manager().getDefenderInfo().id == self             ? &defenders
                                                                                   : nullptr;
    const bool isWaiting = ours && !ours->empty();
    need("teamMessage").setVisible(isWaiting);
    auto& list = need<ScrollView>("teamMessage.ScrollView");
    if (!isWaiting) return list.clear();
    // Existing entries are reused: with 3 entries and 5 armies, 3 are refilled and 2 added; with 2
    // armies, the third entry is removed below.
    const auto items = list.getItems();
    for (size_t i = 0; i < ours->size(); ++i) {
        const int place = static_cast<int>(i) + 1;
        if (i < items.size())
            static_cast<BattleArmyItem&>(*items[i]).setArmy((*ours)[i], place);
        else
            list.pushNode(create<BattleArmyItem>((*ours)[i], place));
    }
    for (size_t i = items.size(); i > ours->size(); --i) list.removeNode(*items[i - 1]);
}

void BattleUI::setTeamMessageShow(bool isShow, bool isAnimated) {
    if (std::exchange(m_isShowTeam, isShow) == isShow) return;
    constexpr float kWidth = 230;  // distance by which the hidden panel moves to the left; its tab remains visible
    Node& panel = need("teamMessage");
    const Placement place{.left = isShow ? 0 : -kWidth, .bottom = 0};
    panel.need("jiantou").setRotation(isShow ? 180 : 0);
    if (isAnimated)
        ViewUtil::slideTo(panel, place);
    else
        panel.setPlacement(place);
}
