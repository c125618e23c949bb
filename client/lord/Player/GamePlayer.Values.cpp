/*
 * Gives the rest of the client typed access to the numbers in m_values, one key of PlayerAttr per
 * value. Getters read through get(), which yields 0 for a missing key, and narrow to int where the
 * declared type is int. Setters take one of two paths: mofifyPlayerAttr() stores the number and
 * informs the observers, while store() alone changes it silently. The last three methods change no
 * value themselves but pass on a request for a new look.
 */
#include "Player/GamePlayer.h"
#include "shared/lord/PlayerAttr.h"

// Getters and setters of the lord's values. They need PlayerAttr.h. GamePlayer.h doesn't include it, so that a new
// value doesn't recompile every file that uses GamePlayer.

int64_t GamePlayer::getPlayerID() const { return get(PlayerAttr::id); }
// PlayerFile uses this id as its key, so after a change it reads and writes the records of the new
// id.
void GamePlayer::setPlayerID(int64_t id) { mofifyPlayerAttr(PlayerAttr::id, id); }
int GamePlayer::getIcon() const { return static_cast<int>(get(PlayerAttr::icon)); }
void GamePlayer::setIcon(int icon) { mofifyPlayerAttr(PlayerAttr::icon, icon); }
// Returns 1 before the first msgs10200, because the constructor stores that level.
int GamePlayer::getLevel() const { return static_cast<int>(get(PlayerAttr::level)); }
int64_t GamePlayer::getExp() const { return get(PlayerAttr::exp); }
void GamePlayer::setExp(int64_t exp) { mofifyPlayerAttr(PlayerAttr::exp, exp); }
int64_t GamePlayer::getReserveExp() const { return get(PlayerAttr::reserveExp); }
void GamePlayer::setReserveExp(int64_t exp) { mofifyPlayerAttr(PlayerAttr::reserveExp, exp); }
int64_t GamePlayer::getPower() const { return get(PlayerAttr::power); }
void GamePlayer::setPower(int64_t power) { mofifyPlayerAttr(PlayerAttr::power, power); }
int64_t GamePlayer::getSilver() const { return get(PlayerAttr::silver); }
// Notifies the observers even if the amount stays the same; pushAttr() is the path that compares
// first.
void GamePlayer::setSilver(int64_t silver) { mofifyPlayerAttr(PlayerAttr::silver, silver); }
int64_t GamePlayer::getGold() const { return get(PlayerAttr::gold); }
void GamePlayer::setGold(int64_t gold) { mofifyPlayerAttr(PlayerAttr::gold, gold); }
int64_t GamePlayer::getDiamond() const { return get(PlayerAttr::diamond); }
void GamePlayer::setDiamond(int64_t diamond) { mofifyPlayerAttr(PlayerAttr::diamond, diamond); }
int64_t GamePlayer::getZhangong() const { return get(PlayerAttr::zhangong); }
int64_t GamePlayer::getSoul() const { return get(PlayerAttr::soul); }
int64_t GamePlayer::getJingjibi() const { return get(PlayerAttr::jingjibi); }
int64_t GamePlayer::getContributionbi() const { return get(PlayerAttr::contributionbi); }
// The key has another name than the getter. Observers get the key, so they must compare attrId
// with supercompetebi.
int64_t GamePlayer::getPeakContestbi() const { return get(PlayerAttr::supercompetebi); }
int64_t GamePlayer::getSkillReel() const { return get(PlayerAttr::skill_reel); }
int64_t GamePlayer::getJunGong() const { return get(PlayerAttr::jungong); }
int64_t GamePlayer::getAnimalSoul() const { return get(PlayerAttr::animalsoul); }
int64_t GamePlayer::getStone() const { return get(PlayerAttr::equip_stone); }
int64_t GamePlayer::getRefinedScore() const { return get(PlayerAttr::quiz_score); }
int64_t GamePlayer::getMonumentCoin() const { return get(PlayerAttr::expedition); }
int GamePlayer::getTitle() const { return static_cast<int>(get(PlayerAttr::title)); }
void GamePlayer::setTitle(int title) { mofifyPlayerAttr(PlayerAttr::title, title); }
int GamePlayer::getEffect() const { return static_cast<int>(get(PlayerAttr::effect)); }
void GamePlayer::setEffect(int effect) { mofifyPlayerAttr(PlayerAttr::effect, effect); }
int64_t GamePlayer::getMingWangValue() const { return get(PlayerAttr::mingwang); }
int GamePlayer::getMingWangLv() const { return static_cast<int>(get(PlayerAttr::mingwang_level)); }
int GamePlayer::getPowBuyTime() const { return static_cast<int>(get(PlayerAttr::power_buy_times)); }
// Only this setter is silent: if the server pushes power_buy_times, pushAttr() does notify.
void GamePlayer::setPowBuyTime(int times) { store(PlayerAttr::power_buy_times, times); }
int64_t GamePlayer::getRoleCreateTime() const { return get(PlayerAttr::role_create_time); }
void GamePlayer::setRoleCreateTime(int64_t time) { store(PlayerAttr::role_create_time, time); }
int GamePlayer::getWorldChatNum() const { return static_cast<int>(get(PlayerAttr::world_chat_num)); }
void GamePlayer::setWorldChatNum(int count) { store(PlayerAttr::world_chat_num, count); }
int64_t GamePlayer::getMapId() const { return get(PlayerAttr::map_id); }
int GamePlayer::getMapType() const { return static_cast<int>(get(PlayerAttr::map_type)); }
int64_t GamePlayer::getLegionMapId() const { return get(PlayerAttr::group_war_map_id); }
// The map type counts only while the map id is above 0. With id 0 this is false whatever the type;
// with id 7 and type kKing it is false too, and isInKingMap() is true instead.
bool GamePlayer::isInMatchMap() const { return isInWorld() && getMapType() != static_cast<int>(PlayerMapType::kKing); }
void GamePlayer::onModifyPlayerIconRequest(int id) { onRefreshGamePlayerEffectRequest(PlayerEffectType::icon, id); }
void GamePlayer::onModifyPlayerTitleRequest(int id) { onRefreshGamePlayerEffectRequest(PlayerEffectType::title, id); }
void GamePlayer::onModifyPlayerEffectRequest(int id) { onRefreshGamePlayerEffectRequest(PlayerEffectType::effect, id); }
