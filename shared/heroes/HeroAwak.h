#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "shared/heroes/AttributeMap.h"
#include "shared/heroes/AwakTables.h"
#include "shared/heroes/AwakeData.h"

namespace msg {
class msgcardawake;
class msgcardwakestar;
}  // namespace msg

// The awakening (觉醒) of one type of hero, as the tables define it. The client and the development server both use
// this class.
//
// A hero has three stages, which he awakens in order. A stage consists of several star positions with levels. When the
// sum of these levels reaches certain percentages of the highest possible sum, the stage gives bonuses. When all star
// positions have their highest level, the stage can be awakened.
class HeroAwak {
public:
    using Items = std::map<int, int64_t>;

    // Returns the awakening of a type of hero. For a hero who can't awaken, it has no stages.
    static const HeroAwak& of(int heroId);

    Found<AwakeConfig> getParagraphInfor(int stage) const;  // null if the hero has no such stage
    Found<ParagraphLevelConfig> getStarInfo(int starId, int level) const;
    static int getStarMaxLevel(int starId);
    // Returns the highest level if the stage is awakened, even if `data` contains a lower one.
    int getStarLevel(const AwakeData& data, int stage, int starId) const;

    // Returns the sum of the attributes that a star position gives at the levels from 1 to `level`.
    AttributeMap getStarAccumulateAttr(int starId, int level) const;
    // The attributes of a stage whose stars all have their highest level. getParagraphData() also contains what the
    // awakening itself gives.
    AttributeMap getParagraphFullAttr(int stage) const;
    AttributeMap getParagraphData(int stage) const;

    struct Perfection {
        double share = 0;  // the reached share of all star levels, 0 to 1
        size_t steps = 0;  // number of bonuses that this share gives
    };
    Perfection calculationPerFect(const AwakeData& data, int stage) const;
    bool isStarUnlock(const AwakeData& data, int stage, int starId) const;

    // The attributes that the hero has from a stage now, and the items that a reset returns for it.
    AttributeMap getParagraphCurrentAttr(const AwakeData& data, int stage) const;
    Items getParagraphCurrentBack(const AwakeData& data, int stage) const;
    // Like the two functions above, for all stages together.
    AttributeMap getAttr(const AwakeData& data) const;
    Items getRebornReturn(const AwakeData& data) const;

private:
    struct Stage {
        const AwakeConfig* config = nullptr;
        AttributeMap full, awakened;
    };
    static std::map<int, HeroAwak> readAll();
    const Stage* findStage(int stage) const;
    template <class Use>
    void forLevels(int starId, int last, Use use) const;

    std::array<Stage, AwakdValue::ParagraphLimit> m_stages;
    std::map<int, std::map<int, const ParagraphLevelConfig*>> m_levels;  // by star position and level
};

// Convert the server's messages.
AwakeData::Star starOf(const msg::msgcardwakestar& record);
AwakeData awakeOf(const msg::msgcardawake& record);
