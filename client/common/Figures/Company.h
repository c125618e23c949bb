#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"

// The colours of a legion or a country on a pole, with a word on the cloth. Its foot stands on the given place.
std::shared_ptr<Node> makeStandard(const std::string& word, const std::string& tones, float height = 118,
                                   bool isMirrored = false);

// Nine soldiers round their standard, with a word on its cloth. The foot of the standard stands on the given place. In
// a layout: <Company text="蜀" tones="country1" height="118" mirrored="1"/>.
class Company : public Node {
public:
    explicit Company(float height = 118, bool isMirrored = false) : m_height(height), m_isMirrored(isMirrored) {}
    void show(const std::string& word, const std::string& tones);

private:
    const float m_height;
    const bool m_isMirrored;
};
