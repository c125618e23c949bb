/*
 * Signs register themselves in one map through their constructor, and find() looks them up by type
 * name.
 */
#include "Buildings/TerrSign.h"

#include <map>
#include <stdexcept>

#include "Util/FindIn.h"

// Created on first use, so static signs in other files can register in whatever order they are
// constructed.
static std::map<std::string, TerrSign::Rule>& signs() {
    static std::map<std::string, TerrSign::Rule> all;
    return all;
}

TerrSign::TerrSign(const std::string& typeName, Rule rule) {
    if (!signs().emplace(typeName, std::move(rule)).second)
        throw std::logic_error("a second sign for the building " + typeName);
}

const TerrSign::Rule* TerrSign::find(const std::string& typeName) { return findIn(signs(), typeName); }
