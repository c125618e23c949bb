#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "Awakening/AwakTables.h"
#include "Awakening/AwakeData.h"
#include "Hero/AttributeMap.h"

namespace msg {
class msgcardawake;
class msgcardwakestar;
}  // namespace msg

// What awakening is to a type of hero, by the tables alone: for the client's models and for the game server for
// development.
//
// He works through three stages in order. Each is a constellation of star positions, which rise level by level. So many
// of its levels, and he has a further bonus; all of them, and the stage can be awakened.
class HeroAwak {
public:
    using Items = std::map<int, int64_t>;

    // Without stages for a hero who can't awaken.
    static const HeroAwak& of(int heroId);

    const AwakeConfig* getParagraphInfor(int stage) const;  // null when he has no such stage
    const ParagraphLevelConfig* getStarInfo(int starId, int level) const;
    static int getStarMaxLevel(int starId);
    // Once its stage is awakened a star is complete, whatever its record says.
    int getStarLevel(const AwakeData& data, int stage, int starId) const;

    // All that a position gives, from its first level to this one.
    AttributeMap getStarAccumulateAttr(int starId, int level) const;
    // All that a stage gives with every star at its highest level: before it is awakened, and after.
    AttributeMap getParagraphFullAttr(int stage) const;
    AttributeMap getParagraphData(int stage) const;

    struct Perfection {
        double share = 0;  // of all levels of the stage
        size_t steps = 0;  // bonuses that this has brought
    };
    Perfection calculationPerFect(const AwakeData& data, int stage) const;
    bool isStarUnlock(const AwakeData& data, int stage, int starId) const;

    // What he has from a stage now, and what a reset gives back for it.
    AttributeMap getParagraphCurrentAttr(const AwakeData& data, int stage) const;
    Items getParagraphCurrentBack(const AwakeData& data, int stage) const;
    // The same for all stages.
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
    std::map<int, std::map<int, const ParagraphLevelConfig*>> m_levels;  // by position and level
};

// The server's records.
AwakeData::Star starOf(const msg::msgcardwakestar& record);
AwakeData awakeOf(const msg::msgcardawake& record);
