/*
 * Shows the level, stars, attributes and worn equipment of a hero and starts the steps that
 * improve them. A new hero, or news from the treasures, the depot or the player, leads to a
 * refresh, for which show() redraws all five parts from the current state. Taps change nothing on
 * the hero here: they send requests to HeroManager or open other dialogs, and look the hero up
 * again because he may have changed since the last drawing.
 */
#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Growth/PieceExchangePanel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Treasures/FabaoManager.h"
#include "UI/Shine.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"
#include "shared/lord/PlayerAttr.h"

// The tab of HeroPanel for level, stars, attributes and equipment (养成).
class GrowTabNode : public HeroTabPage, public FabaoObserver, public DepotObserver, public PlayerObserver {
public:
    GrowTabNode() { fileName = "GameScene/NodeUI/HeroGrow"; }
    void onEnter() override;
    void setModel(int heroId) override;

    // The treasure slot's red dot depends on what is available to wear, so it can change although
    // this hero doesn't.
    void onUnequippedFabaosChanged() override { refresh(); }
    // The experience, stones and fragments for the next level or star can change while the hero stays the same.
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    void refreshLevel(const Hero& hero);
    void refreshStar(const Hero& hero);
    void refreshSteps(const Hero& hero);
    void refreshGrowAttr(const Hero& hero);
    void refreshEquipment(const Hero& hero);

    void raiseStar();
    void raisePhase();
    void openEquipment(int pos);
    void openTreasure();

    // The id of the hero drawn last, 0 before the first drawing.
    int m_shown = 0;
    bool m_isSame = false;  // the same hero is shown again, so values that have changed are marked
};
REGISTER_VIEW(GrowTabNode, "Hero.GrowTabNode");

namespace {
// Read with pos - 1, so the order must follow EquipPos. The loops run up to EquipPos::kMax, so a
// further position needs an entry here.
constexpr const char* kSlots[] = {"weaponslot", "clothesslot", "horseslot"};  // by EquipPos
}

void GrowTabNode::initNode() {
    need("reserve").setVisible(true);
    // The choice between one level and several is read from HeroManager at the tap, so it doesn't
    // belong to this tab or to one hero.
    need("levelupbotton").onTap([this] {
        if (HeroManager::instance().isMultiUpgrade())
            HeroManager::instance().onUpgradeMultiLevelRequest(m_heroId);
        else
            HeroManager::instance().onUpgradeLevelRequest(m_heroId);
    });
    need("levelupbotton").countEachClick();
    auto& ten = need<CheckBox>("weixuanzhong");
    // The stored choice is shown before the handler is attached, so filling the box can't pass for
    // a tap.
    ten.setSelected(HeroManager::instance().isMultiUpgrade());
    ten.setHandler([](bool isOn) { HeroManager::instance().setIsMultiUpgrade(isOn); });
    need("Star.starupbotton").onTap([this] { raiseStar(); });
    need("Star.stairsupbutton").onTap([this] { raisePhase(); });
    need("exchange").onTap([this] {
        if (const Hero* shown = hero()) PieceExchangePanel::openFor(*shown);
    });
    // The handlers read m_heroId at the tap, so they are attached once and stay right when another
    // hero is shown.
    need("collocation").onTap([this] { g_scene->openDialog("Hero.AllotAttrPointPanel", {{"heroId", m_heroId}}); });
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos)
        need(kSlots[pos - 1]).onTap([this, pos] { openEquipment(pos); });
    need("fabao").onTap([this] { openTreasure(); });
}

void GrowTabNode::onEnter() {
    HeroTabPage::onEnter();
    observe(FabaoManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

void GrowTabNode::setModel(int heroId) {
    // Must be read before the base call, while m_heroId is still 0. The awakening data is
    // therefore requested here only for the first hero of the tab, and only if he is owned, at the
    // top star and awakened.
    const bool isFirst = m_heroId == 0;
    HeroTabPage::setModel(heroId);
    const Hero* shown = hero();
    if (isFirst && shown && shown->isGot() && shown->getStarLv() == HeroUtil::kMaxStarLv && shown->isAwaken())
        HeroManager::instance().onGetCardAwakeInfoRequest(shown->getUid());
}

void GrowTabNode::show(const Hero& hero) {
    // exchange() stores the new id and returns the old one. On the first drawing or after a switch
    // the ids differ, so the gap between two heroes isn't marked as growth.
    m_isSame = std::exchange(m_shown, hero.getId()) == hero.getId();
    refreshLevel(hero);
    refreshStar(hero);
    refreshSteps(hero);
    refreshGrowAttr(hero);
    refreshEquipment(hero);
}

void GrowTabNode::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    // These two feed refreshLevel(): the reserve pays for levels, and the player's level is shown
    // as the limit.
    if (attrId == PlayerAttr::reserveExp || attrId == PlayerAttr::level) refresh();
}

// --- display

void GrowTabNode::refreshLevel(const Hero& hero) {
    const int64_t reserve = GamePlayer::instance().getReserveExp();
    const auto next = HeroLevelExpConfig::find(hero.getLevel() + 1);
    // A hero also counts as full when the table has no row for the next level, even below
    // kMaxLevel.
    const bool isFull = hero.getLevel() >= GamePlayer::kMaxLevel || !next;
    need<Label>("reserve.storageexp").setString(std::to_string(reserve));
    showChange(need<Label>("level"), std::to_string(hero.getLevel()), m_isSame);
    need<Label>("limit").setString("/ " + std::to_string(GamePlayer::instance().getLevel()));
    need("expfull").setVisible(isFull);
    for (const char* child : {"exp", "expbg", "levelupbotton", "weixuanzhong"}) need(child).setVisible(!isFull);
    need("exp").getParent()->setVisible(!isFull);
    // `next` can be null from here on for a full hero, so the cost must not be read.
    if (isFull) return;
    need<Label>("exp").setString(std::to_string(reserve) + "/" + std::to_string(next->exp));
    // The colour speaks only of the experience. Whether the level can really be raised shows in
    // the button, which refreshSteps() sets.
    need<Label>("exp").setColorId(reserve >= next->exp ? "A0" : "R0");
}

void GrowTabNode::refreshStar(const Hero& hero) {
    const Node& group = need("Star");
    const bool isTop = hero.getStarLv() >= HeroUtil::kMaxStarLv;
    const auto next = isTop ? nullptr : hero.getNextQualityStarConfig();
    showStars(need("Star"), hero.getStarLv());
    // At phase 2 the first two bars are lit. At the top star all of them are, whatever the phase.
    for (int i = 1; i <= HeroUtil::kPhases; ++i)
        group.need("piecebar" + std::to_string(i)).setVisible(isTop || i <= hero.getPhase());
    group.need<Label>("Startext")
        .setRichText(Serialize::format("HeroGrow_position", HeroUtil::StarName(hero.getStarLv()),
                                       HeroUtil::PhaseName(hero.getPhase())));

    // Phases within a star run from 0, so at kPhases - 1 the next step completes a star. Then the
    // star button replaces the phase button. At the top star the same button leads to awakening
    // and appears only for an awakened hero.
    const bool isStarStep = hero.getPhase() == HeroUtil::kPhases - 1;
    auto& starUp = group.need<Button>("starupbotton");
    starUp.setVisible(isTop ? hero.isAwaken() : isStarStep);
    starUp.setString(Serialize::text(isTop ? "HeroGrow_awake" : "HeroGrow_star"));
    group.need("stairsupbutton").setVisible(!isTop && !isStarStep);
    group.need("piecebg").setVisible(next != nullptr);
    need("exchange").setVisible(!isTop);
    // Without a next row there is no cost to show, and everything below reads it.
    if (!next) return;

    // A missing level comes before any cost: the label then names the required level, and the item
    // icon is hidden.
    const bool lacksLevel = hero.getStepLack() == Hero::StepLack::kLevel;
    group.need("piecebg.suipian").setVisible(!lacksLevel);
    if (lacksLevel)
        return group.need<Label>("piecebg.piece")
            .setRichText(Serialize::format("HeroGrow_nextLevel", next->level_limit));
    // A step takes either stones or pieces. A stone cost above 0 decides for stones, and
    // debris_cost is then not read.
    const bool takesStones = next->stone_cost > 0;
    const int item = takesStones ? HeroUtil::kStarStoneItem : HeroUtil::pieceOf(hero.getId());
    const int cost = takesStones ? next->stone_cost : next->debris_cost;
    const int64_t held = DepotManager::instance().getItemCount(item);
    showItemIcon(group.need<Sprite>("piecebg.suipian"), item);
    group.need<Label>("piecebg.piece")
        .setRichText(Serialize::format(isStarStep ? "HeroGrow_nextStar" : "HeroGrow_nextPhase",
                                       Serialize::text(takesStones ? "HeroGrow_stones" : "HeroGrow_pieces"),
                                       held >= cost ? "A7" : "R0", held, cost));
}

// Of the possible steps, the first one has the primary colour: stars or awakening, then a level, then attribute points.
// The buttons for stars and levels are grey while their step is impossible.
void GrowTabNode::refreshSteps(const Hero& hero) {
    const bool isTop = hero.getStarLv() >= HeroUtil::kMaxStarLv;
    // At the top star there is no further step to test, so the button depends on awakening alone.
    const bool canRise = isTop ? hero.isAwaken() : hero.getStepLack() == Hero::StepLack::kNothing;
    for (const char* step : {"Star.starupbotton", "Star.stairsupbutton"}) need<Button>(step).setEnabledLook(canRise);
    auto& level = need<Button>("levelupbotton");
    const bool canLevel = bool(hero.isCanUpgradeLevel());
    level.setEnabledLook(canLevel);
    level.setKind(canRise ? Button::Kind::Secondary : Button::Kind::Primary);
    const bool isAllLeft = !canRise && !canLevel && hero.getLeftAttrPointCount() > 0;
    need<Button>("collocation").setKind(isAllLeft ? Button::Kind::Primary : Button::Kind::Quiet);
    need<Button>("exchange").setEnabledLook(PieceExchangePanel::isFor(hero));
    // A treasure that is already worn hides the lock, even while the function is closed.
    need("fabao.lock").setVisible(!FabaoManager::isOpen() && hero.getFabaoUid() <= 0);
}

void GrowTabNode::refreshGrowAttr(const Hero& hero) {
    const auto show = [&](const char* value, int attrId, const char* rate, double growth) {
        // Decimals are cut off, so a rise from 57.2 to 57.9 leaves the text at 57. Speed below
        // keeps two decimals.
        showChange(need<Label>(value), std::to_string(static_cast<int>(hero.getAttr(attrId))), m_isSame);
        need<Label>(rate).setString(fmt::format("(+{:.2f})", growth));
    };
    show("chief", AttrType::kChiefValue, "chiefgrowth", hero.getChiefGrowValue());
    show("power", AttrType::kPower, "powergrowth", hero.getPowerGrowValue());
    show("Intelligence", AttrType::kIntelligence, "Intelligencegrowth", hero.getIntelligenceGrowValue());
    show("defense", AttrType::kDfs, "dfsgrow", hero.getDfsGrowValue());
    showChange(need<Label>("speed"), fmt::format("{:.2f}", hero.getAttr(AttrType::kFirst)), m_isSame);
    // The test isn't on the points left, so the button can stay with a count of 0. The dialog
    // behind it also takes points back.
    const bool hasPoints = hero.getAttrPointCount() > 0;
    need("collocation").setVisible(hasPoints);
    need("points").setVisible(hasPoints);
    need<Label>("points").setRichText(Serialize::format("HeroGrow_left", hero.getLeftAttrPointCount()));
}

void GrowTabNode::refreshEquipment(const Hero& hero) {
    // Slots get red dots only for heroes that HeroSteps ranks among the strongest, so a spare item
    // doesn't light up every hero.
    const bool isStrongest = HeroSteps::isStrongest(hero);
    refreshRedDot(need("fabao"), isStrongest && HeroSteps::canWearTreasure(hero));
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        refreshRedDot(need(kSlots[pos - 1]), isStrongest && HeroSteps::canWear(hero, pos));
        Node& holder = need(kSlots[pos - 1]).need("icon");
        const int64_t uid = hero.getEquipUid(pos);
        if (uid <= 0) {
            holder.removeAllChildren();
        } else if (const Equip* equip = EquipManager::instance().getEquip(uid)) {
            ItemNode& cell = creatItemNode(holder, {equip->getEquipId(), 0});
            cell.setToEquip(equip->getStrengthLv(), equip->getLevel());
            // The slot itself handles the tap, so the icon on top of it must not take the touch.
            cell.setTouchEnable(false);
        }
    }
    Node& holder = need("fabao.icon");
    const Fabao* fabao = FabaoManager::instance().getFabao(hero.getFabaoUid());
    // Ends the function when no treasure is worn, so anything added for other slots has to stand
    // above this line.
    if (!fabao) return holder.removeAllChildren();
    ItemNode& cell = creatItemNode(holder, {fabao->getItemId(), 0});
    cell.setToFabao(fabao->getLevel(), fabao->getJinglianDegree(), fabao->getStarLevel());
    cell.setTouchEnable(false);
}

// --- taps

void GrowTabNode::raiseStar() {
    const Hero* shown = hero();
    if (!shown) return;
    // At the top star the button means awakening, so no star request is sent from here.
    if (shown->getStarLv() >= HeroUtil::kMaxStarLv) {
        if (shown->isAwaken()) g_scene->openDialog("AwakTabPanel", {{"heroId", m_heroId}});
        return;
    }
    // Only missing pieces are explained here. The other cases are passed on to HeroManager with
    // the request.
    if (shown->getStepLack() == Hero::StepLack::kPieces)
        return void(g_scene->showTips(Serialize::format("HeroGrow_noPieces", shown->getName())));
    HeroManager::instance().onUpgradeStarLvRequest(m_heroId);
}

void GrowTabNode::raisePhase() {
    const Hero* shown = hero();
    const Hero::StepLack lack = shown ? shown->getStepLack() : Hero::StepLack::kNothing;
    if (lack == Hero::StepLack::kLevel) {
        // The total counts phases through all stars, so the next one splits into a star and a
        // phase: a target of 3 * kPhases + 1 is shown as 3 and 1.
        const int target = shown->getTotalPhase() + 1;
        g_scene->showTips(Serialize::format("HeroGrow_lowLevel", shown->getNextQualityStarConfig()->level_limit,
                                            target / HeroUtil::kPhases, target % HeroUtil::kPhases));
    } else if (lack == Hero::StepLack::kStones) {
        g_scene->showTipByKey("HeroGrow_noStones");
    } else {
        HeroManager::instance().onUpgradeStarLvRequest(m_heroId);
    }
}

void GrowTabNode::openEquipment(int pos) {
    const Hero* shown = hero();
    if (!shown) return;
    // A filled slot shows what is worn, an empty one goes straight to the choice.
    if (shown->isWearEquip(pos))
        g_scene->openDialog("EquipTips", {{"pos", pos}, {"heroId", m_heroId}});
    else
        g_scene->openDialog("EquipChoosePanel", {{"pos", pos}, {"heroId", m_heroId}});
}

void GrowTabNode::openTreasure() {
    const Hero* shown = hero();
    if (!shown) return;
    // Looked up before checkOpen(), so a treasure that is already worn can be viewed even while
    // the function is closed. Only choosing a new one needs it open.
    if (const Fabao* fabao = FabaoManager::instance().getFabao(shown->getFabaoUid())) {
        g_scene->openDialog("FabaoTips", {{"heroUid", shown->getUid()}, {"fabaoUid", fabao->getUid()}});
        return;
    }
    if (FabaoManager::checkOpen())
        g_scene->openDialog("EquipChoosePanel",
                            {{"pos", int{FabaoPos::kFirst}}, {"type", ItemCommonType::kFaBao}, {"heroId", m_heroId}});
}
