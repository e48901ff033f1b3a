/*
 * Keeps key and value pairs in a vector in the order in which they were added. The lookups share
 * find(), and differ in what a missing key does: at() throws, while operator[] appends a default
 * value. Adding an entry may move the others, so references and iterators from before may no
 * longer hold.
 */
#pragma once

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

// A map that keeps the order of its file. Looking up walks through all of it, so it suits short maps.
template <class Key, class Value>
class FileMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    FileMap() = default;
    // Takes the entries as they are. If a key occurs twice, find() returns the first.
    FileMap(std::initializer_list<value_type> entries) : m_entries(entries) {}

    [[nodiscard]] auto begin() { return m_entries.begin(); }
    [[nodiscard]] auto end() { return m_entries.end(); }
    [[nodiscard]] auto begin() const { return m_entries.begin(); }
    [[nodiscard]] auto end() const { return m_entries.end(); }
    [[nodiscard]] std::size_t size() const { return m_entries.size(); }
    [[nodiscard]] bool empty() const { return m_entries.empty(); }
    void clear() { m_entries.clear(); }

    // Like can be any type that compares with Key, so a std::string_view finds a std::string key
    // without a copy.
    template <class Like>
    [[nodiscard]] iterator find(const Like& key) {
        return std::find_if(begin(), end(), [&](const value_type& entry) { return entry.first == key; });
    }
    template <class Like>
    [[nodiscard]] const_iterator find(const Like& key) const {
        return std::find_if(begin(), end(), [&](const value_type& entry) { return entry.first == key; });
    }
    template <class Like>
    [[nodiscard]] bool contains(const Like& key) const {
        return find(key) != end();
    }
    template <class Like>
    [[nodiscard]] const Value& at(const Like& key) const {
        const auto found = find(key);
        if (found == end()) throw std::out_of_range("no such key");
        return found->second;
    }
    Value& operator[](const Key& key) {
        const auto found = find(key);
        return found == end() ? m_entries.emplace_back(key, Value()).second : found->second;
    }
    template <class Like>
    bool erase(const Like& key) {
        // Removes all entries with this key and keeps the order of the rest.
        return std::erase_if(m_entries, [&](const value_type& entry) { return entry.first == key; }) > 0;
    }

    // Order counts: the same entries in another order are unequal.
    friend bool operator==(const FileMap&, const FileMap&) = default;

private:
    std::vector<value_type> m_entries;
};
