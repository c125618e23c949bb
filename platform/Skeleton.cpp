#include "platform/Skeleton.h"

Skeleton::Skeleton(std::string name) : m_file(std::move(name)) {}
void Skeleton::play(const std::string& action, bool loop) { m_action = action, m_loop = loop; }
void Skeleton::setMirrored(bool) {}
float Skeleton::getDuration(const std::string&) const { return 0; }
int Skeleton::countEvents(const std::string&) const { return 0; }
void Skeleton::update(float dt) { m_time += dt * m_speed; }
void Skeleton::clearCache() {}
