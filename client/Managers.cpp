/*
 * Creates the client's singletons in one fixed sequence, by calling instance() on each and
 * ignoring what it returns. The sequence matters: a message reaches the managers in the order of
 * their creation, so one that stands earlier can update its data before a later one reacts. The
 * objects for events, settings and the connection come first, then the player, and then the
 * features.
 */
#include "Managers.h"

#include "Academy/TerrTechnManager.h"
#include "Activity/ActivityManager.h"
#include "Activity/NewActivityManager.h"
#include "Arena/ArenaManager.h"
#include "ArmyArrays/ArmyTacticalManager.h"
#include "Bag/DepotManager.h"
#include "Bandits/TerritoryManager.h"
#include "Beasts/GodBeastManager.h"
#include "BossHall/PrincipalBossManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Campaign/GameStageManager.h"
#include "Chat/ChatManager.h"
#include "CountryArrays/ArrayManager.h"
#include "CrossServerBoss/CrossServerBossManager.h"
#include "DailyCopies/SingleManager.h"
#include "DrillGround/WarfareManager.h"
#include "Drum/DrumManager.h"
#include "Equip/EquipManager.h"
#include "Expedition/ExpeditionManager.h"
#include "Friend/FriendManager.h"
#include "GameSetting.h"
#include "Grades/FamilyRatingManager.h"
#include "Hero/HeroManager.h"
#include "Home/MenuBtnStore.h"
#include "Invasion/LegionAbossManager.h"
#include "KingWay/GameKingWayManager.h"
#include "Legion/FamilyManager.h"
#include "LegionBoss/FamilyBossManager.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Login/LoginManager.h"
#include "LordEquip/LordEquipManager.h"
#include "Mail/MailManager.h"
#include "Match/MatchManager.h"
#include "Missions/AchieveManager.h"
#include "Missions/VitalityManager.h"
#include "Net/Socket.h"
#include "Nobility/NobilityManager.h"
#include "Offices/OfficialManager.h"
#include "Palace/RescuePalaceManager.h"
#include "PeakArena/PeakContestManager.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Quests/DailyAchieveManager.h"
#include "Queues/HeroListManager.h"
#include "Rank/RankManager.h"
#include "Recharge/SystemManager.h"
#include "Recruit/RecruitManager.h"
#include "Report/ReportManager.h"
#include "RescueWar/RescueBoxManager.h"
#include "RiverTower/TowerManager.h"
#include "Rune/RuneManager.h"
#include "Sdk/SdkManager.h"
#include "Store/StoreManager.h"
#include "Stories/ChallengeStageManager.h"
#include "Stratagems/PlanShopManager.h"
#include "Tournament/CompetitionManager.h"
#include "Treasures/FabaoManager.h"
#include "UI/PopDialogManager.h"
#include "Vip/VipManager.h"
#include "WarMap/GameMapManager.h"
#include "WarTower/WarTowerManager.h"
#include "WarWeek/EntrantManager.h"
#include "World/WorldMapManager.h"

void initManagers() {
    // Managers can register for events while they are constructed, as MatchManager does with
    // listen(), so the dispatcher is created ahead of them.
    EventDispatcher::instance();
    GameSetting::instance();
    // The constructor only sets up the link. Connecting waits for connectLoginServer() or
    // connectGameServer().
    Socket::instance();
    // A message that both GamePlayer and a feature listen to reaches GamePlayer first, so the
    // feature can read the player's new values in its own handler.
    GamePlayer::instance();
    VipManager::instance();
    // FabaoManager must receive messages about the bag before EquipManager, because EquipManager passes them on to
    // DepotManager. The treasures must be up to date by then.
    FabaoManager::instance();
    EquipManager::instance();
    DepotManager::instance();
    // If the constructor of a manager calls instance() of one further down, that one is created at
    // this moment and receives messages earlier than its line suggests.
    LordEquipManager::instance();
    HeroManager::instance();
    HeroListManager::instance();
    RuneManager::instance();
    RecruitManager::instance();
    DayEvents::instance();
    MenuBtnStore::instance();
    LoginManager::instance();
    SdkManager::instance();
    PopDialogManager::instance();
    ChatManager::instance();
    FriendManager::instance();
    MailManager::instance();
    // MatchManager requests its data when init_data_finish is dispatched, so it must exist before
    // that event. Created later, it would miss the event and send no request.
    MatchManager::instance();
    RankManager::instance();
    AchieveManager::instance();
    VitalityManager::instance();
    NewActivityManager::instance();
    ActivityManager::instance();
    DailyAchieveManager::instance();
    ArenaManager::instance();
    PeakContestManager::instance();
    FamilyManager::instance();
    FamilyBuildManager::instance();
    FamilyRatingManager::instance();
    FamilyBossManager::instance();
    LegionAbossManager::instance();
    EntrantManager::instance();
    ArrayManager::instance();
    GameKingWayManager::instance();
    NobilityManager::instance();
    ArmyTacticalManager::instance();
    GodBeastManager::instance();
    CompetitionManager::instance();
    PrincipalBossManager::instance();
    CrossServerBossManager::instance();
    OfficialManager::instance();
    RescuePalaceManager::instance();
    DrumManager::instance();
    TerrBuildManager::instance();
    TerrTechnManager::instance();
    WarfareManager::instance();
    TerritoryManager::instance();
    TowerManager::instance();
    SystemManager::instance();
    PlanShopManager::instance();
    StoreManager::instance();
    GameStageManager::instance();
    ChallengeStageManager::instance();
    SingleManager::instance();
    WarTowerManager::instance();
    ExpeditionManager::instance();
    GameMapManager::instance();
    RescueBoxManager::instance();
    WorldMapManager::instance();
    // A manager added at the end receives each message after the others. It belongs higher up if
    // others need its data while they handle the same message.
    ReportManager::instance();
}
