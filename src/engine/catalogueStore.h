#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/files.h"
#include "engine/packIndex.h"

// A catalogue that is open, and where its bundles lie. What reading and updating share.
struct OpenPack {
  Path folder;
  bool remote = false;
  PackIndex index;
};
using Pack = std::shared_ptr<const OpenPack>;

std::vector<Pack> openPacks();  // the remote one first
Pack remotePack();              // none before there is one
void addPack(Pack pack);        // a remote one takes the other's place
// Throws when the text can't be trusted.
PackIndex trustedIndex(const std::string& text, const std::string& signature);
PackIndex trustedIndex(const Path& folder);
bool isWhole(const Path& folder, const PackIndex::Bundle& bundle);
bool isWhole(const OpenPack& pack);  // the log says what isn't
int64_t newestNumber();              // of the remote catalogues that this device has taken
