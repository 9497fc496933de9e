/*
 * Keeps named values in three maps in memory and writes them as one line of JSON, followed by a
 * line with its hash. The first access reads the file, or the previous one when that is missing or
 * damaged. Setters alter memory and mark it as changed; Update then writes a copy on another
 * thread, while Save writes on the caller's. One writing is finished before the next begins. No
 * lock guards the maps, so the calls belong on one thread.
 */
#include "engine/services/Preferences.h"

#include <sodium.h>

#include <chrono>
#include <future>

#include "engine/core/Log.h"
#include "engine/json/JsonBuilder.h"
#include "engine/services/Files.h"
#include "engine/services/Secrets.h"

namespace {

using namespace std::chrono_literals;

constexpr std::string_view file = "preferences.json", previousFile = "preferences.previous.json",
                           damagedFile = "preferences.damaged.json";

// 16 bytes of hash become 32 hex letters; the array has one more for the zero that sodium_bin2hex
// puts at the end.
std::string Hashed(std::string_view text) {
    std::array<unsigned char, crypto_generichash_BYTES_MIN> hash;
    crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
                       nullptr, 0);
    std::array<char, 2 * hash.size() + 1> letters;
    return sodium_bin2hex(letters.data(), letters.size(), hash.data(), hash.size());
}

/// The file's content; empty when it is damaged. The hash in its last line reveals any changed letter; earlier versions
/// wrote none.
Json Whole(const std::string& content) {
    const size_t end = content.find('\n');
    const std::string text = content.substr(0, end);
    return end == content.npos || content.substr(end + 1) == Hashed(text) ? Json::Parse(text) : Json();
}

template <class Value>
using ByName = std::map<std::string, Value, std::less<>>;

struct Store {
    ByName<int> ints;
    ByName<float> floats;
    ByName<std::string> texts;

    bool changed = false;
    std::chrono::steady_clock::time_point lastWriting;
    std::future<bool> writing;

    Store() { Read(); }

    /// From two damaged files, whatever can still be read is better than nothing.
    void Read() {
        std::vector<std::string> damaged;
        for (const std::string_view name : {file, previousFile}) {
            const std::optional<std::string> content = PlayerFiles::Read(name);
            if (!content) continue;
            if (Fill(Whole(*content))) return;
            Log::Error(name, " is damaged and kept as ", damagedFile);
            std::error_code error;
            // Moved away, or the next Write would make the damaged file the previous one and so
            // replace a good copy with it.
            std::filesystem::rename(PlayerFiles::Path(name), PlayerFiles::Path(damagedFile), error);
            damaged.push_back(content->substr(0, content->find('\n')));
        }
        // Reached when neither file passed its check. The texts are now parsed without regard to
        // their hash, and the first that gives anything is taken.
        std::ranges::any_of(damaged, [this](const std::string& text) { return Fill(Json::Parse(text)); });
    }

    bool Fill(const Json& root) {
        for (const Json& one : root["ints"]) ints.emplace(one.Name(), one.Int());
        for (const Json& one : root["floats"]) floats.emplace(one.Name(), one.Float());
        for (const Json& one : root["texts"]) texts.emplace(one.Name(), one.RawText());
        return bool(root);
    }

    std::string Written() const {
        JsonBuilder root;
        root["ints"] = ints;
        root["floats"] = floats;
        root["texts"] = texts;
        // Has to be a single line, since Whole takes what stands before the first line break as
        // the content.
        const std::string text = root.Text();
        return text + '\n' + Hashed(text);
    }

    bool Has(std::string_view name) const {
        return ints.contains(name) || floats.contains(name) || texts.contains(name);
    }

    void Delete(std::string_view name) {
        const auto deleteFrom = [&](auto& values) {
            if (const auto found = values.find(name); found != values.end()) {
                values.erase(found);
                changed = true;
            }
        };
        deleteFrom(ints);
        deleteFrom(floats);
        deleteFrom(texts);
    }

    // Keeps a name in one map only: when "a" is the int 1 and is set to 2.5f, no float is found,
    // so the int is deleted and the float added. An equal value returns early, so setting it in
    // every frame causes no writing.
    template <class Value>
    void Set(ByName<Value>& values, std::string_view name, Value value) {
        const auto known = values.find(name);
        if (known == values.end()) {
            Delete(name);
            values.emplace(name, std::move(value));
        } else if (known->second != value) {
            known->second = std::move(value);
        } else {
            return;
        }
        changed = true;
    }

    /// A failed writing is tried again a second later.
    void FinishWriting() {
        if (writing.valid() && !writing.get()) changed = true;
    }
};

// The first call reads the files, so the player's folder has to be set before it; after a change
// of folder, Load reads anew.
Store& Kept() {
    static Store store;
    return store;
}

template <class Value>
Value Find(const ByName<Value>& values, std::string_view name, Value otherwise) {
    const auto found = values.find(name);
    return found == values.end() ? otherwise : found->second;
}

// Save turns the old file, which still holds the deleted value, into the previous one, so the
// deletions have to come after it.
void SaveWithoutPrevious() {
    Preferences::Save();
    PlayerFiles::Delete(previousFile);
    PlayerFiles::Delete(damagedFile);
}

}  // namespace

int Preferences::Int(std::string_view name, int otherwise) { return Find(Kept().ints, name, otherwise); }
float Preferences::Float(std::string_view name, float otherwise) { return Find(Kept().floats, name, otherwise); }
std::string Preferences::Text(std::string_view name, std::string_view otherwise) {
    return Find(Kept().texts, name, std::string(otherwise));
}
bool Preferences::Has(std::string_view name) { return Kept().Has(name); }

void Preferences::Set(std::string_view name, int number) { Kept().Set(Kept().ints, name, number); }
void Preferences::Set(std::string_view name, float number) { Kept().Set(Kept().floats, name, number); }
void Preferences::Set(std::string_view name, std::string text) { Kept().Set(Kept().texts, name, std::move(text)); }
void Preferences::Delete(std::string_view name) { Kept().Delete(name); }

void Preferences::DeleteAll() {
    Secrets::DeleteAll();
    Clear();
}

void Preferences::Clear() {
    Kept().ints.clear();
    Kept().floats.clear();
    Kept().texts.clear();
    Kept().changed = true;
    SaveWithoutPrevious();
}

void Preferences::Erase(std::string_view name) {
    Kept().Delete(name);
    SaveWithoutPrevious();
}

void Preferences::Update() {
    Store& store = Kept();
    const auto now = std::chrono::steady_clock::now();
    if (store.writing.valid() && store.writing.wait_for(0s) == std::future_status::ready) store.FinishWriting();
    // Changes gather in the meantime: after a writing begun at 5.0 s, a change made at 5.3 s is
    // written at 6.0 s at the earliest.
    if (!store.changed || store.writing.valid() || now - store.lastWriting < 1s) return;
    // Cleared before the copy is taken, so a change made during the writing marks the store again.
    store.changed = false;
    store.lastWriting = now;
    // Written runs here, on the caller's thread; the other thread gets a finished text and doesn't
    // touch the maps.
    store.writing = std::async(std::launch::async,
                               [content = store.Written()] { return PlayerFiles::Write(file, content, previousFile); });
}

void Preferences::Save() {
    Store& store = Kept();
    store.FinishWriting();
    if (store.changed) store.changed = !PlayerFiles::Write(file, store.Written(), previousFile);
}

void Preferences::Load() {
    // Waits first, so that the file read next is the one written last.
    Kept().FinishWriting();
    Kept() = Store();
}
