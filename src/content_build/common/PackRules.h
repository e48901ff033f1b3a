#pragma once

#include "data/Record.h"
#include "files/Files.h"

#include <set>

// content/packs.json: which pictures lie together on pages, and what goes into which pack. In its
// patterns `*` stands for any letters; the first row that fits counts.
struct PackRules {
    using Patterns = std::vector<std::string>;

    // Pictures of an atlas are loaded together when one of them is first shown. Only in the atlas "alone"
    // each picture has a page of its own. Pictures that no row names lie with the rest of their folder.
    FileMap<std::string, Patterns> atlases;
    // In these atlases, pictures that only one region of an island shows lie apart: whoever is there sees
    // hardly anything of the other regions.
    std::vector<std::string> byRegion;
    // Some pictures of the atlases in `byRegion` aren't always seen: worn looks, and looks that a player may
    // choose. They get atlases of their own, whose names end with the name of a row here. The row's patterns
    // name the templates through which a region shows these pictures. If the row's name has a '~' in it, the
    // island reads the pages of its atlases only when they are soon to be seen.
    FileMap<std::string, Patterns> byTime;
    // Atlases in which pictures reach into each other's clear corners. None of their pictures may be drawn as
    // a whole rectangle, as particles are, unless sizes.json says so.
    Patterns close;
    // Patterns for the keys in each pack; all other entries go into common.uab.
    FileMap<std::string, Patterns> packs;
    struct Zip {
        std::string folder;              // the folder that contains all files of the zip
        std::vector<std::string> packs;  // packs that are in the zip, too
        std::string server;              // the place on the content server where games look for a newer zip
        RECORD(Zip, folder, packs, server)
    };
    FileMap<std::string, Zip> zips;
    Patterns downloads;  // packs that players fetch when they need them
    RECORD(PackRules, atlases, byRegion, byTime, close, packs, zips, downloads)

    struct Shown {
        std::string region;  // the region that shows the picture, if it is only one
        // A row of `byTime`. Empty: the picture is always shown, or no region shows it.
        std::string time = "~popups";
    };
    [[nodiscard]] std::string timeOf(std::string_view templateKey) const;
    [[nodiscard]] std::string atlasOf(const std::string& picture, bool repeats, const Shown& shown) const;
    // Whether the atlas holds pictures that stand on an island and are seen at any time.
    [[nodiscard]] bool isAlwaysSeen(std::string_view atlas) const;
    // Returns the pack for an entry. If no row names the entry, this is the pack of the entry `beside`.
    [[nodiscard]] std::string packOf(std::string_view key, std::string_view beside) const;
    [[nodiscard]] std::set<std::string> allPacks() const;
    [[nodiscard]] bool isInZip(const std::string& pack) const;  // older programs read packs in zips, too
    // Names the patterns that never count, since a row above theirs takes all that they fit.
    [[nodiscard]] std::vector<std::string> faults() const;
};
PackRules readPackRules(const Path& content);

[[nodiscard]] bool fitsAny(std::string_view name, const PackRules::Patterns& patterns);
