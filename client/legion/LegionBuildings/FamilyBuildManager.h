#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Buildings/TerrTypes.h"
#include "Legion/FamilyManager.h"
#include "Legion/FamilyTables.h"
#include "proto/Group.names.h"

// One of the legion's buildings; a level of 0: it isn't built.
class FamilyBuilding {
public:
    explicit FamilyBuilding(FamilyBuildType type = {}) : m_type(type) {}
    void updateInfo(const msg::msggroupbuild& info);

    FamilyBuildType getType() const { return m_type; }
    int getLevel() const { return m_level; }
    // Neither holds before the server has told.
    bool isNormal() const { return m_isMaintained == false; }
    bool isMaintaince() const { return m_isMaintained == true; }  // in low maintenance: nobody pays its upkeep
    const LegionBuildingConfig* getConfig() const;                // null for a level without a row
    std::string getName() const;
    std::string getDescription() const;  // of what it grants in its state
    // What it grants in its state.
    double getPrerogativeValue(FamilyPrerogativeType type) const;

    int getMaxLevel() const;  // 0: this version of the game doesn't have it
    bool isMaxLevel() const { return m_level >= getMaxLevel(); }
    // The buildings, and their levels, that it takes to build it or to raise it.
    const FamilyPairs& getConditions() const;
    bool isOpening() const;  // these are there
    // Items and counts, 0 for none. Its upkeep for an hour is also what ends its low maintenance.
    std::pair<int, int> getUpgradeCost() const;
    std::pair<int, int> getMaintainceCost() const;
    int64_t getDeductionCost() const;  // the upkeep that is owed
    // What the legion paid for this news of it: a higher level, or the end of low maintenance.
    int getPriceOf(const msg::msggroupbuild& step) const;
    TerrAnswer canUpgrade() const;
    TerrAnswer canChangeMaintaince() const;
    // The next step is the end of its low maintenance, else to build or raise it. The player's post must allow it.
    TerrAnswer canTakeNextStep() const { return isMaintaince() ? canChangeMaintaince() : canUpgrade(); }
    FamilyPower getNeededPower() const;

private:
    FamilyBuildType m_type;
    int m_level = 0, m_deductionTimes = 0;
    std::optional<bool> m_isMaintained;
};

// The player could take the next step with it; what the red dots show.
bool checkFamilyBuilding(const FamilyBuilding& building);
bool checkAllFamilyBuilding();  // one of those that are built

inline constexpr Event<> family_build_change{"family_build_change"};  // a level or a state

struct FamilyBuildObserver {
    virtual void onGetFamilyBuildInfo() {}  // a level or a state, whatever has changed it
    virtual void onUpgradeFamilyBuild() {}  // the player has built or raised one

protected:
    ~FamilyBuildObserver() = default;
};

// The four buildings of the player's legion.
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
    // What donations to the legion's funds are multiplied by, if it is more than 1.
    double getFamilyDonateAddition() const;
    bool isInNormalState() const;  // none of those that are built is in low maintenance
    int64_t getDeductionSum() const;

    void onGetFamilyBuildInfoRequest();
    void onUpgradeFamilyBuildRequest(FamilyBuildType type);  // builds it, if it isn't there yet
    void onChangeStateRequest(FamilyBuildType type);         // ends its low maintenance

private:
    void onGetFamilyInfoChange(bool hasFamily) override;
    void cleanAllBuilding();
    template <class Reply>
    int update(const Reply& reply);
    template <class Reply>
    void pay(const Reply& reply);

    std::array<FamilyBuilding, std::size(kFamilyBuildTypes)> m_buildings;
};
