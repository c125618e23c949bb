/*
 * Wraps a std::set with set operators, chained changes and a text form. The elements are unique
 * and sorted, so T needs an order; toString() also needs a toText() for T. The operators take the
 * left side by value and change that copy, which leaves both operands as they were.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <set>
#include <string>
#include <vector>

#include "Util/ToText.h"

// A set with operators: + returns the union, - the difference and * the intersection.
template <class T>
class Set {
public:
    Set() = default;
    Set(std::initializer_list<T> elements) : m_elements(elements) {}
    Set(const std::vector<T>& elements) : m_elements(elements.begin(), elements.end()) {}

    Set& add(const T& element) { return m_elements.insert(element), *this; }
    Set& remove(const T& element) { return m_elements.erase(element), *this; }
    bool has(const T& element) const { return m_elements.contains(element); }
    // Returns the smallest element, or null for an empty set. The pointer is valid only while that
    // element stays in the set.
    const T* anelement() const { return m_elements.empty() ? nullptr : &*m_elements.begin(); }
    size_t len() const { return m_elements.size(); }
    std::vector<T> tolist() const { return {m_elements.begin(), m_elements.end()}; }

    friend Set operator+(Set a, const Set& b) {
        return a.m_elements.insert(b.m_elements.begin(), b.m_elements.end()), a;
    }
    friend Set operator-(Set a, const Set& b) {
        std::erase_if(a.m_elements, [&b](const T& element) { return b.has(element); });
        return a;
    }
    // {1, 2, 3} * {2, 5} gives {2}, while - would give {1, 3}.
    friend Set operator*(Set a, const Set& b) {
        std::erase_if(a.m_elements, [&b](const T& element) { return !b.has(element); });
        return a;
    }
    friend bool operator==(const Set&, const Set&) = default;

    // The order is that of the set: 3, 1, 2 gives "{1, 2, 3}", and an empty set gives "{}".
    std::string toString() const {
        std::string text;
        for (const T& element : m_elements) text += (text.empty() ? "" : ", ") + toText(element);
        return "{" + text + "}";
    }

private:
    std::set<T> m_elements;
};
