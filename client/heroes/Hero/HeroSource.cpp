/*
 * Keeps a registry of bonus sources and one of reset returns, which objects join in their
 * constructors and leave in their destructors.
 */
#include "Hero/HeroSource.h"

#include <cstdint>

namespace {
// The list is created on first use, because static sources in other .cpp files may be constructed
// before this file's own statics.
std::vector<const HeroSource*>& sources() {
    static std::vector<const HeroSource*> list;
    return list;
}
std::vector<const RebornReturn*>& returns() {
    static std::vector<const RebornReturn*> list;
    return list;
}
}  // namespace

HeroSource::HeroSource(Rule rule) : m_rule(std::move(rule)) { sources().push_back(this); }
HeroSource::~HeroSource() { std::erase(sources(), this); }
const std::vector<const HeroSource*>& HeroSource::all() { return sources(); }

RebornReturn::RebornReturn(Rule rule) : m_rule(std::move(rule)) { returns().push_back(this); }
RebornReturn::~RebornReturn() { std::erase(returns(), this); }

void RebornReturn::addAll(const Hero& hero, std::map<int, int64_t>& sum) {
    for (const RebornReturn* one : returns()) {
        // Counts add up across features: 3 and 4 of the same item give 7, on top of what `sum`
        // already held.
        for (const auto& [id, count] : one->m_rule(hero)) sum[id] += count;
    }
}
