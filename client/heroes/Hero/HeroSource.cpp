#include "Hero/HeroSource.h"

namespace {
std::vector<const HeroSource*>& sources() {
    static std::vector<const HeroSource*> list;
    return list;
}
}  // namespace

HeroSource::HeroSource(Rule rule) : m_rule(std::move(rule)) { sources().push_back(this); }
HeroSource::~HeroSource() { std::erase(sources(), this); }
const std::vector<const HeroSource*>& HeroSource::all() { return sources(); }
