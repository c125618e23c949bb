#pragma once

#include "Buildings/TerrBuild.h"

// A building that can't be upgraded and only opens another feature, such as the arena. The feature can add a sign to
// it, see TerrSign.
class TerrEntryBuild : public TerrBuild {
public:
    TerrEntryBuild(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);
    std::string getName() const override { return m_descConfig.name; }
    bool hasProduction() const override { return false; }
    std::vector<TerrCondition> getConditions() const override {
        return {{TerrConditionType::kPlayerLev, getOpenLevel()}};
    }
    int getHelpListCount() const override;
    std::string getHelpListText() const override;
    void onHelpFuncionEvent() override { request(TerrBuildRequestMode::kOther); }
    Dialog* request(TerrBuildRequestMode mode) override;

private:
    int getOpenLevel() const;
};
