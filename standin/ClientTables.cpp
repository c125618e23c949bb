// The tables whose columns don't stand in their headers yet.
#include "../client/activities/Achieve/AchieveTables.cpp"
#include "../client/activities/Quest/QuestTables.cpp"
#include "../client/battle/Skill/SkillConfig.cpp"
#include "../client/battle/Stage/StageTables.cpp"
#include "../client/heroes/Hero/HeroTables.cpp"
#include "../client/heroes/PsvSkill/PsvSkillTables.cpp"
#include "../client/legion/Family/FamilyTables.cpp"
