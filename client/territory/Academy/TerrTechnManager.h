#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Academy/TerrTechn.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Building.names.h"

struct TerrTechnObserver {
    virtual void onGetTechnInfoChange() {}  // levels, times or conditions may have changed
    // The server has accepted the request; the new data comes in a message of its own.
    virtual void onGetTechnUpgrade(int /*technId*/) {}
    virtual void onAccerlateTechnUp(int /*technId*/) {}

protected:
    ~TerrTechnObserver() = default;
};

// Stores the technologies of the academy (太学院) and sends the requests. Only one technology can be researched at a
// time.
class TerrTechnManager : public BaseModel<TerrTechnObserver>, public Singleton<TerrTechnManager> {
public:
    TerrTechnManager();

    TerrTechn* getTechnBy(int technId) const;
    // Returns the technologies of a layer, from left to right.
    std::vector<TerrTechn*> getTechnByFilter(TerrTechnType type, int layer) const;
    int getLineNumBy(TerrTechnType type) const;  // the number of the last layer
    int getTotalLevelsBy(TerrTechnType type, int layer) const;
    const TerrTechn* getUpgradingTechn() const;
    // Returns the attributes that a troop type gets from all technologies.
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
    bool m_isStudying = false;  // whether a technology was being researched at the last call of updateStates()
};
