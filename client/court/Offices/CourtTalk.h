#pragma once

#include <deque>
#include <string>

class Node;

// A speech bubble for a lord at court. Its node needs the children `bg` and `text`. A line is visible for two seconds.
// Lines that are added meanwhile are shown by later calls of say().
class CourtTalk {
public:
    explicit CourtTalk(Node& bubble);
    // Returns true if a line appears now.
    bool say(std::string line);
    void forget() { m_lines.clear(); }

private:
    Node& m_bubble;
    std::deque<std::string> m_lines;
};
