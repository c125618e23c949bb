#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Legion/FamilyManager.h"
#include "proto/Group.names.h"
#include "shared/legion/FamilyTables.h"
#include "shared/territory/TerrTypes.h"

// A building of the legion. With level 0, it isn't built yet.
class FamilyBuilding {
public:
    explicit FamilyBuilding(FamilyBuildType type = {}) : m_type(type) {}
    void updateInfo(const msg::msggroupbuild& info);

    FamilyBuildType getType() const { return m_type; }
    int getLevel() const { return m_level; }
    // isNormal() and isMaintaince() are both false until the server has sent the state of the building.
    bool isNormal() const { return m_isMaintained == false; }
    // True while the upkeep isn't paid (欠费). The building may then have fewer effects.
    bool isMaintaince() const { return m_isMaintained == true; }
    Found<LegionBuildingConfig> getConfig() const;  // null if the table has no such level
    std::string getName() const;
    std::string getDescription() const;  // its effects in the current state, as a text
    // Returns the value of an effect in the current state.
    double getPrerogativeValue(FamilyPrerogativeType type) const;

    int getMaxLevel() const;  // 0: the building doesn't exist in this version of the game
    bool isMaxLevel() const { return m_level >= getMaxLevel(); }
    // Returns the buildings and levels that are required to build it or to reach the next level.
    const FamilyPairs& getConditions() const;
    bool isOpening() const;  // whether getConditions() are met
    // Return an item and its count; the count is 0 if nothing has to be paid. getMaintainceCost() is the upkeep for an
    // hour. Paying it once also returns the building to its normal state.
    std::pair<int, int> getUpgradeCost() const;
    std::pair<int, int> getMaintainceCost() const;
    int64_t getDeductionCost() const;  // unpaid upkeep
    // Returns what the legion has paid for a change that the server reports: a higher level, or the return to the
    // normal state.
    int getPriceOf(const msg::msggroupbuild& step) const;
    TerrAnswer canUpgrade() const;
    TerrAnswer canChangeMaintaince() const;
    // The next step is to pay the upkeep if it is unpaid, otherwise to build the building or raise its level. The
    // member needs the right getNeededPower().
    TerrAnswer canTakeNextStep() const { return isMaintaince() ? canChangeMaintaince() : canUpgrade(); }
    FamilyPower getNeededPower() const;

private:
    FamilyBuildType m_type;
    int m_level = 0, m_deductionTimes = 0;
    std::optional<bool> m_isMaintained;
};

// Red dots: true if the player can take the building's next step now. The second function checks all buildings that
// have already been built.
bool checkFamilyBuilding(const FamilyBuilding& building);
bool checkAllFamilyBuilding();

inline constexpr Event<> family_build_change{"family_build_change"};  // the server has sent levels or states

struct FamilyBuildObserver {
    virtual void onGetFamilyBuildInfo() {}  // the server has sent levels or states
    virtual void onUpgradeFamilyBuild() {}  // the player has built a building or raised its level

protected:
    ~FamilyBuildObserver() = default;
};

// The four buildings of the player's legion (军团建筑).
class FamilyBuildManager : public BaseModel<FamilyBuildObserver>,
                           public Singleton<FamilyBuildManager>,
                           private FamilyObserver {
public:
    FamilyBuildManager();

    const FamilyBuilding& getBuildByType(FamilyBuildType type) const;
    int getBuildingLevel(FamilyBuildType type) const { return getBuildByType(type).getLevel(); }
    double getPrerogativeValue(FamilyBuildType type, FamilyPrerogativeType prerogative) const {
        return getBuildByType(type).getPrerogativeValue(prerogative);
    }
    // Returns the factor for the funds that donations add; values below 1 are ignored.
    double getFamilyDonateAddition() const;
    bool isInNormalState() const;  // true if the upkeep of all buildings is paid
    int64_t getDeductionSum() const;

    void onGetFamilyBuildInfoRequest();
    void onUpgradeFamilyBuildRequest(FamilyBuildType type);  // also builds a new building
    void onChangeStateRequest(FamilyBuildType type);         // pays for the return to the normal state

private:
    void onGetFamilyInfoChange(bool hasFamily) override;
    void cleanAllBuilding();
    template <class Reply>
    int update(const Reply& reply);
    template <class Reply>
    void pay(const Reply& reply);

    std::array<FamilyBuilding, std::size(kFamilyBuildTypes)> m_buildings;
};
