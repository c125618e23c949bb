/*
 * Names a view after its registry entry, loads its layout, and on exit stops listening before it
 * runs the stored endings once.
 */
#include "View.h"

#include "Registry.h"
#include "platform/Layout.h"

void View::init() {
    if (const Registry::Entry* entry = Registry::find(typeid(*this))) setName(entry->className);
}

void View::onExit() {
    unlistenAll();
    for (const auto& end : std::exchange(m_endings, {})) end();
}

Node& View::loadLayout(const std::string& fileName) {
    m_csNode = &add(Layout::load(fileName));
    m_csNode->setName(std::string(kLayoutName));
    return *m_csNode;
}
