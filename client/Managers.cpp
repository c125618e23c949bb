#include "Managers.h"

#include "Achieve/AchieveManager.h"
#include "Achieve/VitalityManager.h"
#include "Activity/ActivityManager.h"
#include "Arena/ArenaManager.h"
#include "ArmyTactical/ArmyTacticalManager.h"
#include "Awake/ArrayManager.h"
#include "Awake/GameKingWayManager.h"
#include "Awake/LordEquipManager.h"
#include "Boss/PrincipalBossManager.h"
#include "Chat/ChatManager.h"
#include "Competition/CompetitionManager.h"
#include "CrossServerBoss/CrossServerBossManager.h"
#include "Depot/DepotManager.h"
#include "Drum/DrumManager.h"
#include "Equip/EquipManager.h"
#include "Expedition/ExpeditionManager.h"
#include "Fabao/FabaoManager.h"
#include "Family/FamilyBossManager.h"
#include "Family/FamilyBuildManager.h"
#include "Family/FamilyManager.h"
#include "FamilyRating/FamilyRatingManager.h"
#include "Friend/FriendManager.h"
#include "GameSetting.h"
#include "GodBeast/GodBeastManager.h"
#include "Hero/HeroManager.h"
#include "Home/MenuBtnStore.h"
#include "LegionAboss/LegionAbossManager.h"
#include "LegionEntrant/EntrantManager.h"
#include "List/HeroListManager.h"
#include "Login/LoginManager.h"
#include "Mail/MailManager.h"
#include "Map/GameMapManager.h"
#include "Match/MatchManager.h"
#include "Net/Socket.h"
#include "NewActivity/NewActivityManager.h"
#include "Nobility/NobilityManager.h"
#include "Official/OfficialManager.h"
#include "Palace/RescuePalaceManager.h"
#include "PeakContest/PeakContestManager.h"
#include "PlanShop/PlanShopManager.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Quest/DailyAchieveManager.h"
#include "Rank/RankManager.h"
#include "Recruit/RecruitManager.h"
#include "Report/ReportManager.h"
#include "RescueEmperor/RescueBoxManager.h"
#include "Rune/RuneManager.h"
#include "Sdk/SdkManager.h"
#include "SingleDaily/SingleManager.h"
#include "SingleDaily/TowerManager.h"
#include "SingleDaily/WarTowerManager.h"
#include "Stage/ChallengeStageManager.h"
#include "Stage/GameStageManager.h"
#include "Store/StoreManager.h"
#include "System/SystemManager.h"
#include "Territory/TerrBuildManager.h"
#include "Territory/TerrTechnManager.h"
#include "Territory/TerritoryManager.h"
#include "UI/PopDialogManager.h"
#include "Vip/VipManager.h"
#include "Warfare/WarfareManager.h"

void initManagers() {
    EventDispatcher::instance();
    GameSetting::instance();
    Socket::instance();
    GamePlayer::instance();
    VipManager::instance();
    // Bag pushes reach treasures and equipment before the bag that shares their entries.
    FabaoManager::instance();
    EquipManager::instance();
    DepotManager::instance();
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
    ReportManager::instance();
}
