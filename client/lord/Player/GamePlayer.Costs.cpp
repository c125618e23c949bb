// Payments, the lord's looks, and checks of features, the device and the sales channel.

#include "Player/GamePlayer.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "LordEquip/LordEquipManager.h"
#include "Net/Socket.h"
#include "Questions/CostConfirmPanel.h"
#include "Questions/TerrCommonConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "Util/TableAdd.h"
#include "platform/Device.h"
#include "proto/Player.pb.h"
#include "shared/items/ItemIds.h"
#include "shared/lord/AppearanceTables.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/lord/PlayerTables.h"

namespace {

// The lambda copies the dialog name, because it runs after this function has returned.
void askToGo(const std::string& text, const std::string& dialog) {
    g_scene->openDialog<TerrCommonConfirmPanel>({.text = text, .okHandler = [dialog] { g_scene->openDialog(dialog); }});
}

void openCostPanel(const CostInfo& info) {
    g_scene->openDialog<CostConfirmPanel>({.cost = info.cost,
                                           .costId = info.itemId,
                                           .title = info.title,
                                           .desc = info.desc,
                                           .note = info.note,
                                           .okHandler = info.okHandler,
                                           .check = info.check});
}

template <class Row>
void addRow(AttributeMap& sum, int id) {
    // An id without a row adds nothing, so callers need not test for it.
    if (const auto row = Row::find(id)) tableAdd(sum, row->attribute);
}

}  // namespace

void GamePlayer::addErrorFlows() {
    // With nocheck, the balance known here is ignored. Otherwise a cost of 0 would pass as
    // affordable, and the player would see no message about the error.
    ErrorFlows::add(3, [this](Scene&, const ErrorOptions&) { checkDiamond(0, true); });
    ErrorFlows::add(4, [this](Scene&, const ErrorOptions&) { checkGold({.nocheck = true}); });
}

// ---------------------------------------------------------------- costs

bool GamePlayer::checkDiamond(int64_t cost, bool nocheck) {
    if (!nocheck && isEnoughDiamond(cost)) return true;
    askToGo(Serialize::text("System_diamondLack"), "System.RechargeMainUI");
    return false;
}

// Returns true if the lord can pay, and otherwise shows a way to get gold. Below
// kOpenGoldChangeLevel that is just a tip with the level; from that level on it is the exchange
// dialog. With nowarming the dialog opens without a question first, and the tip uses another text.
bool GamePlayer::checkGold(const CostInfo& info) {
    if (!info.nocheck && isEnoughGold(info.cost)) return true;
    const std::string exchange = "System.GlodChangePanel";
    if (getLevel() < kOpenGoldChangeLevel)
        g_scene->showTips(
            Serialize::format(info.nowarming ? "System_goldChangeOpen" : "System_goldLackUntil", kOpenGoldChangeLevel));
    else if (info.nowarming)
        g_scene->openDialog(exchange);
    else
        askToGo(Serialize::text("System_goldLack"), exchange);
    return false;
}

// Asks the player to confirm a cost. Nothing is deducted here: paying is up to the caller's
// okHandler. The balance is tested on confirmation and not on opening, because it may change while
// the panel is open.
void GamePlayer::costDiamond(CostInfo info) {
    if (!info.itemId) info.itemId = ItemId::kDiamond;
    // The capture copies the caller's handler before the assignment replaces it. Reading
    // info.okHandler inside the lambda's body instead would need another copy of info.
    info.okHandler = [this, cost = info.cost, confirmed = info.okHandler] {
        if (checkDiamond(cost) && confirmed) confirmed();
    };
    openCostPanel(info);
}

void GamePlayer::costGold(CostInfo info) {
    info.itemId = ItemId::kGold;
    // Copies the whole info while it still holds the caller's handler, because checkGold() also
    // reads its flags.
    info.okHandler = [this, info] {
        if (checkGold(info) && info.okHandler) info.okHandler();
    };
    openCostPanel(info);
}

// Returns true if the feature is still locked, not if it is open. With open_level 20, level 19
// gives true and level 20 gives false. An id without a row counts as level 0.
bool GamePlayer::checkOpenlvLimit(int configId, bool showTip) const {
    const auto row = OpenLevelConfig::find(configId);
    const int openLevel = row ? row->open_level : 0;
    const bool isLocked = getLevel() < openLevel;
    if (isLocked && showTip) g_scene->showTips(Serialize::format("System_openLevel", openLevel));
    return isLocked;
}

// ---------------------------------------------------------------- appearance

const GamePlayer::OwnedEffects& GamePlayer::getPlayerEffectListWithType(PlayerEffectType type) const {
    // Static, so that a reference to it stays valid after the return.
    static const OwnedEffects none;
    const auto list = m_effects.find(type);
    return list == m_effects.end() ? none : list->second;
}

PlayerAttr GamePlayer::convertEffectTypeToPlayerAttrType(PlayerEffectType type) { return attrOfLook(type); }

void GamePlayer::onGetOwnedRoleWidgetsRequest() { Socket::instance().send(msg::msgc10213()); }

void GamePlayer::onGetOwnedRoleWidgetsReply(const msg::msgs10213& reply) {
    const auto take = [this](PlayerEffectType type, const auto& list) {
        // Starts from an empty map, so looks that the server no longer lists disappear. If an id
        // comes twice, the last end time counts.
        OwnedEffects owned;
        for (const auto& entry : list) owned[entry.id()] = entry.end_time();
        m_effects[type] = std::move(owned);
    };
    take(PlayerEffectType::icon, reply.icon_list());
    take(PlayerEffectType::title, reply.title_list());
    take(PlayerEffectType::effect, reply.effect_list());
    take(PlayerEffectType::cityicon, reply.city_list());
    take(PlayerEffectType::mounticon, reply.mounts_list());
    // Sent after all five lists are stored, so observers do not see a mix of old and new ones.
    notifyObservers(&PlayerObserver::onRefreshGamePlayerEffect);
}

void GamePlayer::onRefreshGamePlayerEffectRequest(PlayerEffectType type, int id) {
    msg::msgc10214 request;
    request.set_type(static_cast<int>(type));
    request.set_id(id);
    Socket::instance().sendAndLock(request);
}

void GamePlayer::onRefreshGamePlayerEffectReply(const msg::msgs10214& reply) {
    // The number comes from the server, so it is tested before the cast. 1 and kCount are both
    // accepted.
    if (reply.type() < 1 || reply.type() > static_cast<int>(PlayerEffectType::kCount)) return;
    const auto type = static_cast<PlayerEffectType>(reply.type());
    // Adds the look or replaces its end time, and creates the list if there is none yet. This
    // comes before the attribute changes, so the end time is known when the look is put on.
    m_effects[type][reply.id()] = reply.end_time();
    mofifyPlayerAttr(convertEffectTypeToPlayerAttrType(type), reply.id());
    notifyObservers(&PlayerObserver::onModifyGamePlayerSkin, type, reply.id());
}

// Takes off a city or march look whose time is over and puts the default one on. everySecond()
// calls this, so the usual case must stay cheap and send nothing.
void GamePlayer::checkSkinLeftTime() {
    bool hasExpired = false;
    for (const PlayerEffectType type : {PlayerEffectType::cityicon, PlayerEffectType::mounticon}) {
        const PlayerAttr attrId = convertEffectTypeToPlayerAttrType(type);
        const int worn = static_cast<int>(getPlayerAttrWithType(attrId, kDefaultSkin));
        OwnedEffects& owned = m_effects[type];
        const auto entry = owned.find(worn);
        // The order matters: the entry is read after the test that it exists, and kPermanent is
        // ruled out before the comparison of times. With an end time of 1000, the look stays at
        // server time 1000 and goes at 1001.
        if (worn == kDefaultSkin || entry == owned.end() || entry->second == kPermanent ||
            entry->second >= getServerTime())
            continue;
        owned.erase(entry);
        mofifyPlayerAttr(attrId, kDefaultSkin);
        hasExpired = true;
    }
    if (!hasExpired) return;
    notifyObservers(&PlayerObserver::onCheckSkinLeftTime);
    // The lost look may have given attributes. This has to follow mofifyPlayerAttr(), because
    // getPlayerSkinAttr() reads the look that is worn now.
    updateMingWang();
}

// Counts the two looks that the lord wears, not all that he owns.
AttributeMap GamePlayer::getPlayerSkinAttr() const {
    AttributeMap sum;
    addRow<CityAppearanceConfig>(sum, static_cast<int>(getPlayerAttrWithType(PlayerAttr::cityicon, kDefaultSkin)));
    addRow<MarchAppearanceConfig>(sum, static_cast<int>(getPlayerAttrWithType(PlayerAttr::mounticon, kDefaultSkin)));
    return sum;
}

// Adds up the lord's bonuses for the heroes: worn looks, prestige level, beasts and equipment. The
// sum is worked out anew on each call, so no stored total can become stale.
AttributeMap GamePlayer::getMingWangAttr() const {
    AttributeMap sum = getPlayerSkinAttr();
    addRow<RolePrestigeConfig>(sum, getMingWangLv());
    tableAdd(sum, GodBeastManager::instance().getCurentAtrr());
    tableAdd(sum, LordEquipManager::instance().getLordAttr());
    return sum;
}

// The hero is ignored, so the bonus is the same for all heroes. After a change to a part of the
// sum, updateMingWang() makes HeroManager update this source.
static const HeroSource lordBonusSource({.give = [](const Hero&) { return GamePlayer::instance().getMingWangAttr(); }});
void GamePlayer::updateMingWang(bool isGain) { HeroManager::instance().update(lordBonusSource, isGain); }

// ---------------------------------------------------------------- device and sales channel

bool GamePlayer::checkChanelId(GamePlayerChanelId id) const {
    // On a desktop the answer is false for every channel.
    return !isDesktop() && GameChannel::checkMainId(static_cast<int>(id));
}

bool GamePlayer::isIPhioneX() const {
    // In debug mode this is true on every platform. Otherwise the platform is tested first, so the
    // device is asked just on iOS. It answers with text, hence the comparison with "true".
    return g_setting.isDebug || (g_setting.platform == Platform::Ios && Device::call("isIPhoneX") == "true");
}
bool GamePlayer::isPad() const { return g_setting.platform == Platform::Ios && Device::call("isPad") == "true"; }
