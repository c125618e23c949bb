#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Hero/HeroError.h"
#include "Hero/HeroInfo.h"
#include "Hero/HeroSource.h"
#include "Metadatas/TableRows.h"
#include "RewardItem.h"
#include "Troops/Soilder.h"
#include "shared/battle/AttributeHelper.h"

class GameFetter;
class HeroAwak;
class PsvSkillSolt;
struct HeroConfig;
struct QualityStarConfig;

// A hero (武将): a row of HeroConfig with everything that the player has improved. HeroManager stores one registered
// object for each type. Other objects are copies, for example for previews. They don't change equipment, skills or
// other heroes.
//
// The attributes are the sum of bonuses from many sources. HeroAttrTest checks for most sources that the order of
// changes doesn't matter.
class Hero {
public:
    // Creates a copy that isn't registered. If the table doesn't contain the type, logs an error and returns null.
    static std::unique_ptr<Hero> create(const HeroInfo& info);
    Hero(const HeroConfig& config, bool isRegistered);
    ~Hero();

    // init() sets the hero's level, stars, quality, deputies and equipment. setHeroInfo() also sets his points, troops,
    // skills and so on, and applies the bonuses of other features.
    void init(const HeroInfo& info);
    void setHeroInfo(const HeroInfo& card);
    HeroInfo getInfo() const;
    // Sets the hero back to his initial level, stars and quality. He keeps equipment, treasure, skills and runes.
    void reset();
    bool isRegistered() const { return m_isRegistered; }
    // Returns true if something that views show has changed since the last call.
    bool takeChange() { return std::exchange(m_hasChanged, false); }

    // --- identity
    int64_t getUid() const { return m_uid; }  // 0 for a hero that the player doesn't own
    void setUid(int64_t uid) { m_uid = uid; }
    int getId() const { return m_id; }
    const HeroConfig& getConfig() const { return m_config; }
    const std::string& getName() const;
    const std::string& getSound() const;
    int getCountry() const;
    const std::vector<int>& getStarAttr() const;
    std::string getIcon() const;
    int getSkillId() const;
    // The name of the group (军团) that a primary hero forms with his deputies, for example 《关羽军团》. Empty if the
    // hero belongs to no group.
    std::string getLegionName() const;
    bool isGot() const { return m_isGot; }
    void obtainHero() { m_isGot = true; }
    HeroState getState() const { return m_state; }
    void setState(HeroState state) { m_state = state; }
    int64_t getCityId() const { return m_cityId; }
    void setCityId(int64_t cityId) { m_cityId = cityId; }

    // --- level, stars, quality
    int getLevel() const { return m_level; }
    int getStarLv() const { return m_star / HeroUtil::kPhases; }
    int getPhase() const { return m_star % HeroUtil::kPhases; }
    int getTotalPhase() const { return m_star; }  // stars and phases in one number
    int getQuality() const { return m_quality; }
    bool isRed() const { return m_quality == Quality::kRed; }
    bool isGold() const { return m_quality == Quality::kGold; }
    bool isOverRed() const { return m_quality >= Quality::kRed; }
    bool isMaxQuality() const;
    Found<QualityStarConfig> getQualityStarConfig() const;
    Found<QualityStarConfig> getNextQualityStarConfig() const;
    // What the player lacks for the next phase or star. A phase needs a hero level and star stones, a star needs
    // fragments of the hero.
    enum class StepLack {
        kNothing,
        kLevel,
        kStones,
        kPieces
    };
    StepLack getStepLack() const;
    int getStarPieces() const;         // fragments for his next star; 0 after the last star
    double getPowerGrowValue() const;  // growth per level
    double getChiefGrowValue() const;
    double getIntelligenceGrowValue() const;
    double getDfsGrowValue() const;

    HeroCheck isCanUpgradeLevel() const;
    struct LevelCheck : HeroCheck {
        int levels = 0;  // number of levels that one request can add
    };
    LevelCheck canUpgradeTenLevel() const;
    HeroCheck isCanUpgradeStarLv() const;
    HeroCheck isCanUpgradeQuality() const;
    HeroCheck isCanRecruiteHero() const { return {m_isGot ? HeroError::kHaveGotHero : nullptr}; }
    void upgradeLevel(int level);
    void upgradeStar(int star);
    void upgradeQuality(int quality);

    // The hero's values before his last new level, phase, star or quality. Dialogs compare them with the current ones.
    struct Backup {
        double power = 0, chief = 0, intelligence = 0, dfs = 0;
        double growPower = 0, growChief = 0, growIntelligence = 0, growDfs = 0;
        double growAttrPower = 0, growAttrChief = 0, growAttrIntelligence = 0, growAttrDfs = 0;
        double firstValue = 0, growFistValue = 0, growFactor = 0;
        int starLv = 0, phase = 0, level = 0, quality = 0;
        int64_t fightPower = 0;
    };
    const Backup& getBackupAttr() const { return m_backup; }

    // --- attributes
    const AttributeHelper& getAttribute() const { return m_attribute; }
    double getAttr(int attrId) const { return m_attribute.getAttr(attrId); }
    // Growth values are multiplied by the level. addAttr() and reduceAttr() don't update the fight power.
    void addAttr(int attrId, double amount);
    void reduceAttr(int attrId, double amount) { addAttr(attrId, -amount); }
    void addAttrs(const AttributeMap& attrs, bool keepsFightPower = false);
    void reduceAttrs(const AttributeMap& attrs, bool keepsFightPower = false);
    // Returns the initial value of one of the four base attributes plus its growth by level, stars and quality.
    double getOriginalAttr(int attrId) const;
    double updateFightPower();
    int64_t getFightPower() const;

    // update() applies the current bonuses of one source, updatePersonal() those of all sources that depend on the hero
    // himself.
    void update(const HeroSource& source);
    void updatePersonal();

    // --- equipment and treasure
    int64_t getEquipUid(int pos) const;
    bool isWearEquip(int pos) const { return getEquipUid(pos) > 0; }
    bool hasWearEquip() const;
    void setEquip(const std::array<int64_t, 3>& uids);
    // Removes an item from the hero's slots: equipment, treasure or rune. The item itself doesn't change. Returns false
    // if he didn't wear it.
    bool takeOff(int64_t uid);
    // updateEquip() updates all bonuses of his equipment, updateEquipClear() only the bonuses for all pieces together.
    void updateEquip();
    void updateEquipClear();
    int64_t getFabaoUid(int pos = FabaoPos::kFirst) const { return pos == FabaoPos::kFirst ? m_fabao : 0; }
    bool isWearFabao(int pos = FabaoPos::kFirst) const { return getFabaoUid(pos) > 0; }
    void equipFabao(int pos, int64_t uid);

    // --- deputies (副将): they don't fight, but add a share of their base attributes to the primary hero
    int getDeputyCount() const { return (m_deputyHeros[0] > 0) + (m_deputyHeros[1] > 0); }
    const std::array<int, 2>& getDeputyWithPos() const { return m_deputyHeros; }
    std::vector<int> getDeputyHeros() const;
    int getPrimaryHero() const { return m_primaryHero; }
    bool isPrimary() const { return m_primaryHero == 0 && getDeputyCount() > 0; }
    bool isDeputy() const { return m_primaryHero > 0 && getDeputyCount() == 0; }
    bool hasDeputy(int heroId) const;
    bool isRecommended(int heroId) const;
    HeroCheck isUnlockAtDeputyPos(int pos) const;
    HeroCheck isCanAddDeputy(int heroId) const;
    HeroCheck isCanRemoveDeputy(int heroId) const { return {hasDeputy(heroId) ? nullptr : HeroError::kHasNoDeputy}; }
    void setDeputy(const std::array<int, 2>& heroIds);
    void updateDeputy(int heroId);  // called when the deputy has changed
    double getDeputyAttrValue(int heroId, int attrId) const;
    void check() const;  // logs an error if the links between the heroes don't match

    // --- attribute points
    int getAttrPointCount() const { return m_level > 50 ? (m_level - 50) * 4 : 0; }
    int getAttrPoint(int attrId) const;
    int getAllAttrPoint() const;
    int getLeftAttrPointCount() const { return getAttrPointCount() - getAllAttrPoint(); }
    void updateAttrPoint(const std::array<int, 4>& points);
    // These functions only change the numbers of points. The attributes change with updateAttrPoint().
    void addAttrPoint(int attrId) { changeAttrPoint(attrId, 1); }
    void removeAttrPoint(int attrId) { changeAttrPoint(attrId, -1); }

    // --- troops, by type 1 to 4
    const Soilder& getSoilder(int type) const { return m_soilder.at(static_cast<size_t>(type - 1)); }
    const AwakeSoilser& getAwakeSoilder(int type) const { return m_awakeSoilder.at(static_cast<size_t>(type - 1)); }
    const Soilder* getCurSoilder() const { return m_curSoilderId ? &getSoilder(m_curSoilderId) : nullptr; }
    const AwakeSoilser* getCurentAwakeSoilder() const {
        return m_curSoilderId ? &getAwakeSoilder(m_curSoilderId) : nullptr;
    }
    int getRecruitCost() const;  // price of one soldier of his troop type
    void setCurSoilder(int type, int awakeForce = 0);
    void updateSoilderAttrPoint(int type, const std::array<int, 4>& points);
    void upgradeSolider(int type);
    void upgradeAwakeSolider(int type, int awakeForce);
    void updateAllSoilderAttr();  // updates all bonuses that depend on his troop type

    // --- bonds
    const std::map<int, std::unique_ptr<GameFetter>>& getFetters() const { return m_fetters; }
    bool isFetterHero(int heroId) const;
    void addFetterWithHero(const std::map<int, const Hero*>& lineUp);
    void removeAllFetter();

    // --- passive skills and runes
    static constexpr int kPsvSolts = 6;
    PsvSkillSolt* getSoltByPos(int pos) const;  // null if there is no such slot
    PsvSkillSolt* getRuneByPos(int pos) const;
    PsvSkillSolt* getSoltByPsvSkillId(int skillId) const;
    // The slot that keeps its skill when he learns a new one; 0: none.
    int getPsvSlotLock() const { return m_psvSoltLocked; }
    void setPsvSlotLock(int pos) { m_psvSoltLocked = pos; }
    // The maps contain the open slots. 0 means that a slot is empty. Slots that are missing in the maps don't change.
    void updatePsvSolt(const std::map<int, int>& skills, const std::map<int, int64_t>& runes);
    void resetPsvSlot();       // updates the bonuses of skills and runes
    void resetEmptyPsvSlot();  // closes the open slots without a skill

    // --- awakening, refinement, tactics
    bool isAwaken() const;
    bool isAwakeFull() const { return m_awakeData.awake; }
    int getAwakeLevel() const { return m_awakeData.getAwakeLevel(); }  // number of awakened stages
    int getAwakenSkillId() const;
    const HeroAwak& getAwake() const;  // requirements and bonuses of the stages
    const AwakeData& getAwakeData() const { return m_awakeData; }
    void updateAwakeInfo(const AwakeData& data);
    void updateAwakeStar(int starId, AwakeData::Star star);
    const HeroRefine& getRefine() const { return m_refine; }
    void updateRefine(const HeroRefine& refine);
    const HeroTactics& getTactics() const { return m_tactics; }
    void updateTactics(const HeroTactics& tactics);

    // The items that a reset of the hero returns, by item id. getTotalTrainCostList() leaves out items with the number
    // 0.
    std::map<int, int64_t> getRebornReturn() const;
    RewardList getTotalTrainCostList() const;
    bool canReborn() const { return true; }
    // False while he is busy, has deputies or wears equipment, and if there is nothing to return.
    HeroCheck isCanReset() const;

private:
    void makeSolts();
    void backupAttr();
    void setLevel(int level);
    void grow();  // updates the attributes after a change of level, stars or quality
    double getGrowFactor() const;
    AttributeMap getGrowthAttr() const;

    // `given` contains the bonuses that were applied before. Applies the difference to `attrs`.
    void apply(AttributeMap& given, AttributeMap attrs, bool onlyAdds = false);
    void take(const HeroSource& source);
    void takeAll(bool HeroSource::Rule::* kind);
    void changeAttrPoint(int attrId, int change);

    bool hasDeputyPos(int pos) const;
    void setPrimary(int heroId);
    // leavePrimary(), removeDeputy() and addDeputy() also change the other hero of the link.
    void leavePrimary();
    void notifyPrimary();  // updates the primary hero when this deputy has grown
    void removeDeputy(size_t index);
    void addDeputy(int heroId, size_t index);
    void updateDeputyAttr();

    const HeroConfig& m_config;
    const int m_id;
    const bool m_isRegistered;
    int64_t m_uid = 0, m_cityId = 0;
    HeroState m_state = HeroState::kInFree;
    bool m_isGot = false, m_hasChanged = false;
    int m_level = 1, m_star = 0, m_quality;

    AttributeHelper m_attribute;
    std::array<double, 4> m_growValues{};  // sums of the growth values; they count once per level
    // The bonuses that don't come from a HeroSource.
    struct Own {
        AttributeMap growth, equip, equipMasters, deputies, points, troop, bonds, skills;
    };
    Own m_own;
    std::map<const HeroSource*, AttributeMap> m_given;  // the bonuses that were applied last
    Backup m_backup;
    double m_fightPower = 0, m_psvSkillFactor = 0;

    std::array<int64_t, 3> m_equips{};
    int64_t m_fabao = 0;
    int m_primaryHero = 0;
    std::array<int, 2> m_deputyHeros{};
    std::map<int, AttributeMap> m_deputyAttr;  // by deputy
    std::array<int, 4> m_attrPoint{};
    std::array<Soilder, 4> m_soilder;
    std::array<AwakeSoilser, 4> m_awakeSoilder;
    int m_curSoilderId = 0;
    std::map<int, std::unique_ptr<GameFetter>> m_fetters;
    std::vector<std::unique_ptr<PsvSkillSolt>> m_psvSolt, m_runeSolt;
    int m_psvSoltLocked = 0;
    AwakeData m_awakeData;
    HeroRefine m_refine;
    HeroTactics m_tactics;
};
