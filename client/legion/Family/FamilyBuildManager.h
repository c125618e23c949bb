#pragma once

#include <array>
#include <optional>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Family/FamilyManager.h"
#include "Family/FamilyTypes.h"

namespace msg {
class msggroupbuild;
class msgs12119;
}  // namespace msg
struct LegionBuildingConfig;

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
    // What it grants in its state.
    double getPrerogativeValue(FamilyPrerogativeType type) const;

private:
    FamilyBuildType m_type;
    int m_level = 0;
    std::optional<bool> m_isMaintained;
};

inline constexpr Event<> family_build_change{"family_build_change"};  // a level or a state

struct FamilyBuildObserver {
    virtual void onGetFamilyBuildInfo() {}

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

    void onGetFamilyBuildInfoRequest();

private:
    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetFamilyBuildInfoReply(const msg::msgs12119& reply);
    void cleanAllBuilding();

    std::array<FamilyBuilding, std::size(kFamilyBuildTypes)> m_buildings;
};
