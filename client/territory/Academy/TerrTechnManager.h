#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Academy/TerrTechn.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Building.names.h"

struct TerrTechnObserver {
    virtual void onGetTechnInfoChange() {}              // levels, times, or what they depend on
    virtual void onGetTechnUpgrade(int /*technId*/) {}  // the server has agreed; what changed comes by itself
    virtual void onAccerlateTechnUp(int /*technId*/) {}

protected:
    ~TerrTechnObserver() = default;
};

// What the academy knows and studies, one technology at a time.
class TerrTechnManager : public BaseModel<TerrTechnObserver>, public Singleton<TerrTechnManager> {
public:
    TerrTechnManager();

    TerrTechn* getTechnBy(int technId) const;
    // Of one layer, from the left.
    std::vector<TerrTechn*> getTechnByFilter(TerrTechnType type, int layer) const;
    int getLineNumBy(TerrTechnType type) const;  // the highest layer
    int getTotalLevelsBy(TerrTechnType type, int layer) const;
    const TerrTechn* getUpgradingTechn() const;
    // What all of them give to a troop type.
    AttributeMap getTechnAttr(int soilderType) const;

    void onGetTechnUpgradeRequest(int technId);
    void onGetBuildUpgradeNowRequest(int technId);
    void onAccerlateTechnUpRequest(int technId);

private:
    void updateStates();
    template <class Records>
    void addTechns(const Records& records);
    void onGetTechnUpgradeReply(const msg::msgs11511& reply);
    void onGetTechnListInfoReply(const msg::msgs11512& reply);
    void onGetTechnInfoChangeNotify(const msg::msgs11513& push);
    void onAccerlateTechnUpReply(const msg::msgs11514& reply);
    void onGetBuildUpgradeNowReply(const msg::msgs11525& reply);

    std::map<int, std::unique_ptr<TerrTechn>> m_techns;
    bool m_isStudying = false;  // as the buildings were told
};
