/*
 * Holds the player's beasts: a GameBeast for every kind in the table, the ids of those owned, and
 * which beast stands at which position. Requests go out to the server; the state changes when a
 * reply arrives, and observers are told after that. Replies about a level or a star cause a
 * further request, whose reply runs through updateBeast(). Position 0 means none, and beast 0
 * means a free position.
 */
#include "Beasts/GodBeastManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <tuple>

#include "Bag/DepotManager.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "RedDot/RedDotManager.h"
#include "UI/PopDialogManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "platform/Skeleton.h"
#include "proto/Monster.pb.h"

// Serves both doorDot and beastStep: true if an idle beast can take a free position, or if a
// deployed one can gain a level or a star.
static bool canGrow() {
    const GodBeastManager& beasts = GodBeastManager::instance();
    return beasts.canDeploy() || beasts.isHaveRed() || beasts.isHaveRed(GodBeastManagerTabType::kStar);
}
static const RedDot doorDot({.node = "sceneUI.panel_btns.mythicalanimals",
                             .events = {god_beast_change, player_attr_changed},
                             .check = canGrow});
static const FeatureUpgrade beastStep(FunctionOpenId::kBeasts, canGrow);

GodBeastManager::GodBeastManager() {
    // Kinds that the player doesn't own get a GameBeast too, so a result of getBeast() says
    // nothing about ownership; ask isHaveBeast().
    for (const auto& row : MythicalAnimalsAttributeConfig::rows()) m_beasts.emplace(row.id, row);
    listen(init_data_finish, [this] { onGetInforRequest(); });
    listenReply(&GodBeastManager::onGetInforReply);
    // These replies don't contain the new values of the beast, so the client requests them.
    listenReply<msg::msgs14301>([this](const auto& reply) { onGetUpdateBeastRequest(reply.type_id()); });
    listenReply<msg::msgs14302>([this](const auto& reply) { onGetUpdateBeastRequest(reply.type_id()); });
    listenReply(&GodBeastManager::onGetModifyBeastReply);
    listenReply<msg::msgs14304>([this](const auto& reply) { updateBeast(reply.monster()); });
    listenReply(&GodBeastManager::onGetMadeBeastReply);
    listenReply(&GodBeastManager::onGetNewBeastReply);
}

// ---------------------------------------------------------------- requests

namespace {
template <class Request>
Request about(int beastId) {
    Request request;
    request.set_type_id(beastId);
    return request;
}
}  // namespace

void GodBeastManager::onGetInforRequest() { Socket::instance().send(msg::msgc14300()); }
void GodBeastManager::onGetUpdateBeastRequest(int beastId) { Socket::instance().send(about<msg::msgc14304>(beastId)); }
void GodBeastManager::onGetUpLvRequest(int beastId) { Socket::instance().sendAndLock(about<msg::msgc14301>(beastId)); }
void GodBeastManager::onGetUpStarRequest(int beastId) {
    Socket::instance().sendAndLock(about<msg::msgc14302>(beastId));
}
void GodBeastManager::onGetModifyBeastRequest(int beastId, int pos) {
    auto request = about<msg::msgc14303>(beastId);
    request.set_pos(pos);
    Socket::instance().sendAndLock(request);
}
void GodBeastManager::onGetMadeBeastRequest(int beastId) {
    Socket::instance().sendAndLock(about<msg::msgc14305>(beastId));
}

// ---------------------------------------------------------------- replies

bool GodBeastManager::setBeastInfo(const msg::msgmonster& info) {
    GameBeast* beast = findIn(m_beasts, info.type_id());
    if (!beast) return false;
    // The old values are read before setInfo() overwrites them. The result is true for a rise of a
    // beast that already had a level: from 3 to 4 counts, the first info from 0 to 1 doesn't.
    const int level = beast->getLv(), stars = beast->getStarLv();
    beast->setInfo(Number::toCount(info.level()), Number::toCount(info.star()), std::max(info.exp(), 0));
    return level > 0 && (beast->getLv() > level || beast->getStarLv() > stars);
}

void GodBeastManager::notifyChange() {
    GamePlayer::updateMingWang();
    EventDispatcher::instance().dispatcher(god_beast_change);
}

void GodBeastManager::updateBeast(const msg::msgmonster& info) {
    const bool hasRisen = setBeastInfo(info);
    notifyChange();
    notifyObservers(&GodBeastObserver::onGetUpdateBeast, info.type_id());
    if (hasRisen) notifyObservers(&GodBeastObserver::onGetUpLv, info.type_id());
}

// Keeps m_owned free of duplicates and of ids that the table lacks. getAllHaveBeastsIdWithSort()
// relies on this when it dereferences getBeast().
bool GodBeastManager::gain(int beastId) {
    if (!getBeast(beastId) || isHaveBeast(beastId)) return false;
    m_owned.push_back(beastId);
    return true;
}

void GodBeastManager::onGetInforReply(const msg::msgs14300& reply) {
    // This reply replaces the whole list, so the owned ids and the positions start empty. pos_list
    // counts from 0 and positions from 1: entry 0 goes to position 1.
    m_owned.clear();
    m_places.clear();
    for (int i = 0; i < reply.pos_list_size(); ++i) m_places[i + 1] = reply.pos_list(i);
    for (const msg::msgmonster& info : reply.monster_list()) {
        setBeastInfo(info);
        gain(info.type_id());
    }
    notifyChange();
    notifyObservers(&GodBeastObserver::onGetInfor);
}

void GodBeastManager::onGetModifyBeastReply(const msg::msgs14303& reply) {
    m_places[reply.pos()] = reply.type_id();
    notifyChange();
    notifyObservers(&GodBeastObserver::onGetModifyBeast, reply.type_id());
}

void GodBeastManager::onGetMadeBeastReply(const msg::msgs14305& reply) {
    onGetUpdateBeastRequest(reply.type_id());
    // If the push for a new beast has already added it, gain() returns false and the observers
    // aren't told again here.
    if (gain(reply.type_id())) notifyObservers(&GodBeastObserver::onGetMadeBeast);
}

void GodBeastManager::onGetNewBeastReply(const msg::msgs14306& push) {
    const int beastId = push.monster().type_id();
    // Ownership comes before updateBeast(), so that observers called from there already find the
    // beast in the list.
    gain(beastId);
    updateBeast(push.monster());
    notifyObservers(&GodBeastObserver::onGetMadeBeast);
    PopDialogManager::instance().addPopDialog({.name = "GodBeast.MythicalAnimalsGetPanel",
                                               .arg = std::make_shared<nlohmann::json>(nlohmann::json{{"id", beastId}}),
                                               .level = DialogLevel::kTopLevel,
                                               .onlyone = true});
}

// ---------------------------------------------------------------- data

const GameBeast* GodBeastManager::getBeast(int beastId) const { return findIn(m_beasts, beastId); }

std::vector<int> GodBeastManager::getAllHaveBeastsIdWithSort() const {
    std::vector<int> sorted = m_owned;
    // Sorts in descending order by quality, then stars, level and id: quality 5 with 1 star comes
    // before quality 4 with 5 stars.
    std::ranges::sort(sorted, std::greater(), [this](int id) {
        const GameBeast& beast = *getBeast(id);
        return std::tuple(beast.getQuality(), beast.getStarLv(), beast.getLv(), id);
    });
    return sorted;
}

bool GodBeastManager::isHaveBeast(int beastId) const { return std::ranges::count(m_owned, beastId) > 0; }

// The count serves as the highest position, so the rows must be numbered from 1 without gaps.
int GodBeastManager::getMaxPos() { return static_cast<int>(MythicalAnimalsPositionConfig::rows().size()); }

int GodBeastManager::getPosLevelLimit(int pos) {
    const auto row = MythicalAnimalsPositionConfig::find(pos);
    return row ? row->need_level : 0;
}

// Returns the lowest position that holds the beast. With id 0 it finds the first free position, as
// canDeploy() uses it.
int GodBeastManager::isHavePos(int beastId) const {
    for (int pos = 1; pos <= getMaxPos(); ++pos) {
        if (valueIn(m_places, pos) == beastId) return pos;
    }
    return 0;
}

bool GodBeastManager::hasIdleBeast() const {
    return std::ranges::any_of(m_owned, [this](int id) { return isHavePos(id) == 0; });
}

// Looks at the lowest free position alone: if that is 3 and asks for level 40, a lord of level 39
// gets false.
bool GodBeastManager::canDeploy() const {
    const int free = isHavePos(0);
    return free > 0 && GamePlayer::instance().getLevel() >= getPosLevelLimit(free) && hasIdleBeast();
}

const GameBeast* GodBeastManager::getBeastPos(int pos) const { return getBeast(valueIn(m_places, pos)); }

std::vector<std::pair<int, int>> GodBeastManager::getLvUpNeed() {
    return ArgConfig::getPairs("mythical_animals_level_up_item");
}

int64_t GodBeastManager::getMyAllExp() {
    int64_t sum = 0;
    // 3 items worth 100 and 2 worth 500 make 1300.
    for (const auto& [itemId, exp] : getLvUpNeed()) sum += DepotManager::instance().getItemCount(itemId) * exp;
    return sum;
}

AttributeMap GodBeastManager::getCurentAtrr() const {
    AttributeMap sum;
    for (int pos = 1; pos <= getMaxPos(); ++pos) {
        // Free positions yield null and add nothing.
        if (const GameBeast* beast = getBeastPos(pos)) tableAdd(sum, beast->getConverAttr());
    }
    return sum;
}

bool GodBeastManager::isHaveRed(GodBeastManagerTabType type) const {
    for (int pos = 1; pos <= getMaxPos(); ++pos) {
        const GameBeast* beast = getBeastPos(pos);
        // Any type other than kLv tests the stars. Beasts without a position don't count.
        if (beast && (type == GodBeastManagerTabType::kLv ? beast->isCanUpLv() : beast->isCanUpStar())) return true;
    }
    return false;
}

// ---------------------------------------------------------------- figures

void GodBeastManager::createEffectCharacter(Node& parent, int beastId, float size) const {
    const std::string name = "beastId" + std::to_string(beastId);
    // The figure's name tells which beast is shown. A repeated call for the same beast leaves the
    // figure alone, so its animation doesn't restart at a refresh; the size of the first call
    // stays.
    if (parent.getChildByName(name)) return;
    // `parent` must serve for the figure alone, because all its children go. For an unknown id it
    // stays empty.
    parent.removeAllChildren();
    const GameBeast* beast = getBeast(beastId);
    if (!beast) return;
    auto figure = std::make_shared<Skeleton>(beast->getAnim());
    figure->setName(name);
    figure->setSize(size);
    figure->play("animation2", true);
    parent.addChild(figure);
}
