/*
 * Finds assets by name in the JSON files of the content folders and reads them when they are first
 * wanted. One shared index lists the files at the first question; `Find` answers from it with a
 * living asset or has `Load` read the file. `StartLoad` puts such a read off by a frame and hands
 * out a `Loading` to wait on. The index refers to assets weakly, so they live by their owners,
 * with `recent` keeping freshly read ones a moment longer.
 */
#include "engine/content/content.h"

#include <set>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/name_hash.h"
#include "engine/base/type_name.h"
#include "engine/content/content_store.h"
#include "engine/content/register.h"
#include "engine/content/shared_part.h"
#include "engine/content/template_reader.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/files.h"

namespace fs = std::filesystem;

namespace {

struct Entry {
    fs::path file;
    std::string shown;      // for messages: "content/screens/QuitGame.json"
    std::string className;  // "Template" without an "is"
    std::string label;      // the part of the catalog that it came with; empty for what is always there
    // Weak, so being listed keeps nothing in memory; once the last owner lets go, the next `Find`
    // reads the file again.
    Weak<Asset> asset;
    Weak<Loading> loading;
};

struct Index {
    std::vector<fs::path> folders;
    std::unordered_map<std::string, Entry> entries;
    std::unordered_map<int32_t, std::string> byHash;
    std::set<std::string, std::less<>> closed;  // labels
    bool listed = false;
    std::vector<std::string> open;   // being read, to find circles
    std::vector<Ref<Asset>> recent;  // kept to the end of the frame, so that one load reads nothing twice
    Subscriptions recentEnds;
};
Index& All() {
    static Index index;
    return index;
}

fs::path OwnFolder() {
    // Climbs from the program's own folder, so a build folder inside the checkout works too; the
    // root of the disk is not looked at.
    for (fs::path at = fs::read_symlink("/proc/self/exe").parent_path(); at != at.root_path(); at = at.parent_path())
        if (fs::is_directory(at / "content")) return at / "content";
    throw Error("No folder 'content' beside the program or above it. Start it from its own checkout.");
}

// What an asset makes of its fields; its errors get their place in the file.
void Loaded(Asset& asset, const Json& json) {
    try {
        asset.OnLoaded();
    } catch (const Error& error) {
        json.Fail(error.what());
    }
}

// The value of "is", which comes first; the file itself is parsed when it is needed.
std::string ClassOf(const std::string& text) {
    size_t at = 0;
    auto skipBlank = [&] {
        while (at < text.size()) {
            if (std::isspace(static_cast<unsigned char>(text[at]))) at++;
            else if (text.compare(at, 2, "//") == 0) at = std::min(text.find('\n', at), text.size());
            else if (text.compare(at, 2, "/*") == 0) at = std::min(text.find("*/", at + 2), text.size() - 2) + 2;
            else break;
        }
    };
    skipBlank();
    if (at < text.size() && text[at] == '{') at++;
    skipBlank();
    if (text.compare(at, 4, "\"is\"") != 0) return "Template";
    // For {"is": "Sound"} `at` is 1 and `from` is 7, and the text between the quotes is 5 long.
    size_t from = text.find('"', at + 4);
    return from == text.npos ? "" : text.substr(from + 1, text.find('"', from + 1) - from - 1);
}

// "c2" for "catalog/c2/props/Bed.json".
std::string LabelOf(const fs::path& inFolder) {
    auto part = inFolder.begin();
    return *part == "catalog" ? (++part)->string() : "";
}

void List(Index& index) {
    index.entries.clear();
    index.byHash.clear();
    if (index.folders.empty()) index.folders.push_back(OwnFolder());
    for (const fs::path& folder : index.folders) {
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder)) {
            if (!file.is_regular_file() || file.path().extension() != ".json") continue;
            std::string name = file.path().stem(), shown = file.path().lexically_relative(folder.parent_path());
            std::string text = ReadFile(file.path());
            if (text.find_first_of("{[") == text.npos) throw Error("{} is empty. Fill it or remove it.", shown);
            for (char c : name)
                if (c < 0x20 || c > 0x7e || c == '(')
                    throw Error("{}: an asset's name is plain ASCII without '('.", shown);
            auto [added, isNew] = index.entries.try_emplace(
                name,
                Entry{file.path(), shown, ClassOf(text), LabelOf(file.path().lexically_relative(folder)), {}, {}});
            if (!isNew)
                throw Error("{} and {} have one name. Names are unique in all of content.", shown, added->second.shown);
            // `NameOf` turns a hash back into one name, so no two names may share a hash, and 0 is
            // kept free.
            auto [hashed, hashIsNew] = index.byHash.try_emplace(NameHash(name), name);
            if (!hashIsNew || hashed->first == 0)
                throw Error("{}: its name has the hash of '{}'. Rename it.", shown, hashed->second);
        }
    }
    // Set last: when a bad file throws above, the next question lists everything afresh.
    index.listed = true;
}

Index& Listed() {
    Index& index = All();
    if (!index.listed) List(index);
    return index;
}

Entry* FindEntry(std::string_view name) {
    Index& index = Listed();
    auto found = index.entries.find(std::string(name));
    // What lies in a closed part counts as unknown here, though it stays in `entries`, where `Has`
    // and `Names` still see it.
    return found == index.entries.end() || index.closed.contains(found->second.label) ? nullptr : &found->second;
}

void KeepForNow(const Ref<Asset>& asset) {
    if (Loop::Ended()) return;  // no frame lets go of it any more, and at the exit its fonts would miss their library
    Index& index = All();
    if (index.recent.empty()) {
        // The list is emptied before its assets go, so whatever their end sets off meets an empty
        // `recent`.
        auto letGo = [&index] { std::exchange(index.recent, {}).clear(); };
        index.recentEnds.Clear();
        index.recentEnds += AfterFrames(1, letGo);
        index.recentEnds += Loop::OnEnd().Subscribe(letGo);
    }
    index.recent.push_back(asset);
}

Ref<Asset> Load(const std::string& name, Entry& entry) {
    Index& index = All();
    // When A needs B and B needs A, `open` holds A and B as A is asked for again, and the message
    // names B as the way.
    if (std::find(index.open.begin(), index.open.end(), name) != index.open.end())
        throw Error("{} needs itself, by way of {}. Hold one of them by Address.", entry.shown, index.open.back());
    index.open.push_back(name);
    Ref<Asset> asset;
    try {
        asset = ContentStore::Read(entry.file, name, entry.shown);
    } catch (...) {
        // Taken off on failure too, or the next try would pass for a circle.
        index.open.pop_back();
        throw;
    }
    index.open.pop_back();
    entry.asset = asset;
    KeepForNow(asset);
    return asset;
}

}  // namespace

void Content::SetFolders(std::vector<fs::path> folders) {
    // Forgets the list, the closed labels and the links to living assets; the next question lists
    // the new folders.
    All() = {};
    All().folders = std::move(folders);
}

bool Content::Has(std::string_view name) {
    return Listed().entries.contains(std::string(name.substr(0, name.find('/'))));
}

Ref<Asset> Content::Find(std::string_view name) {
    if (size_t slash = name.find('/'); slash != name.npos) {
        Ref<Asset> whole = Find(name.substr(0, slash));
        // Only the first slash splits, so a part's name may hold further ones.
        return whole ? whole->Part(name.substr(slash + 1)) : nullptr;
    }
    Entry* entry = FindEntry(name);
    if (!entry) return nullptr;
    return entry->asset ? Ref<Asset>(entry->asset.Get()) : Load(std::string(name), *entry);
}

// Compares the class names noted while listing, so just the one match is read; an asset of a
// derived class does not count.
Ref<Asset> Content::FindOnly(const std::type_info& type) {
    std::string wanted = TypeName(type);
    const std::string* found = nullptr;
    for (const auto& [name, entry] : Listed().entries) {
        if (entry.className != wanted) continue;
        if (found)
            throw Error("There are two assets of the class {}, {} and {}; there must be one.", wanted, *found, name);
        found = &name;
    }
    if (!found) throw Error("There is no asset of the class {} in content; there must be one.", wanted);
    return Find(*found);
}

std::vector<std::string> Content::Names() {
    std::vector<std::string> names;
    for (const auto& [name, entry] : Listed().entries) names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

// The view points into the index and lasts until that is replaced or listed anew.
std::string_view Content::NameOf(int32_t hash) {
    auto found = Listed().byHash.find(hash);
    return found == Listed().byHash.end() ? std::string_view() : found->second;
}

std::vector<std::string> Content::Labels() {
    std::set<std::string> labels;
    for (const auto& [name, entry] : Listed().entries)
        if (!entry.label.empty()) labels.insert(entry.label);
    return {labels.begin(), labels.end()};
}

int64_t Content::SizeOf(std::string_view label) {
    int64_t bytes = 0;
    for (const auto& [name, entry] : Listed().entries)
        if (entry.label == label) bytes += int64_t(fs::file_size(entry.file));
    return bytes;
}

void Content::SetOpen(std::string_view label, bool open) {
    if (open) Listed().closed.erase(std::string(label));
    else Listed().closed.emplace(label);
}

Ref<Loading> Content::StartLoad(std::string name) { return ContentStore::StartLoad(std::move(name)); }

// Ends in one of four ways: it joins a load of the same name still under way, stores an error for
// an unknown name, is done at once for a living asset, or starts `Await`.
Ref<Loading> ContentStore::StartLoad(std::string name) {
    Entry* entry = FindEntry(name.substr(0, name.find('/')));
    if (entry && entry->loading && entry->loading->name == name) return Ref(entry->loading.Get());
    Ref<Loading> loading = Make<Loading>();
    loading->name = name;  // two parts of one asset are two loads
    if (!entry) {
        loading->error = std::make_exception_ptr(::Error("There is no asset '{}'.", name));
        loading->done = true;
        return loading;
    }
    if (entry->asset) {
        loading->result = Content::Find(name);
        loading->done = true;
        return loading;
    }
    entry->loading = loading;
    ContentStore::Await(loading, std::move(name)).Forget();
    return loading;
}

Task<> ContentStore::Await(Ref<Loading> loading, std::string name) {
    co_await Frames(1);  // callers meet real waiting
    try {
        loading->result = Content::Find(name);
    } catch (...) {
        loading->error = std::current_exception();
    }
    // Set before `Publish`, so that whoever is woken by it finds the load done.
    loading->done = true;
    // Looked up again, since the index may have been replaced during the wait, and the old entry
    // with it.
    if (Entry* entry = FindEntry(name.substr(0, name.find('/'))))
        entry->loading = nullptr;  // a failed one is tried anew
    loading->onDone.Publish();
}

Task<> Loading::Wait() {
    // A finished load doesn't publish again, so waiting for `onDone` then would never end.
    if (!done) co_await onDone.Next();
    if (error) std::rethrow_exception(error);
}

Task<Weak<SceneObject>> Content::LoadScene(std::string name) {
    Ref<Loading> loading = StartLoad(name);
    co_await loading->Wait();
    Ref<Template> scene = loading->Result<Template>();
    if (!scene) throw Error("'{}' is no scene but a {}.", name, TypeName(typeid(*loading->Result<Asset>())));
    co_return Instantiate(scene->Root());
}

Template::~Template() = default;

Ref<Asset> ContentStore::Read(const fs::path& file, const std::string& name, const std::string& shown) {
    JsonFile json(shown, ReadFile(file));
    json.RefuseTwins();
    Ref<Asset> asset;
    // A file without "is" is a tree of objects. Others name their class, and what is no asset
    // itself is wrapped in a `SharedPart`, so that it can have a name.
    if (!json.Root().Find("is")) {
        Ref<Template> made = Make<Template>();
        made->root = TemplateReader().Read(json.Root(), name, made->base);
        asset = made;
    } else {
        ReadContext context;
        Ref<Object> part = detail::ReadPart(json.Root(), typeid(Asset), context);
        asset = As<Asset>(part);
        if (!asset) asset = Make<SharedPart>(part);
    }
    // Named before `OnLoaded` runs, which may use the name.
    asset->name = name;
    Loaded(*asset, json.Root());
    return asset;
}

// Gives an asset written inside a file its own name and runs its `OnLoaded`. For the root of a
// file `Read` does that, or `OnLoaded` would run twice.
void ContentStore::Finish(Asset& asset, const Json& json) {
    if (const Json* name = json.Find("name")) {
        name->Expect(JsonKind::Text);
        asset.name = name->text;
    }
    if (&json != &json.file->Root()) Loaded(asset, json);  // a whole file gets its name first
}

// Makes an object of the asset's class without reading the file, or null when content can't make
// that class. The name must be listed, as `at` throws otherwise.
Ref<Object> ContentStore::SampleOf(std::string_view name) {
    const std::string& className = Listed().entries.at(std::string(name)).className;
    if (className == "Template") return Make<Template>();
    const ClassInfo* info = FindClass(className);
    return info && info->create ? info->create() : nullptr;
}

Ref<Asset> CopyAsset(const Asset& asset) { return ContentStore::Copy(asset); }

Ref<Asset> ContentStore::Copy(const Asset& asset) {
    Ref<Asset> copy = As<Asset>(CopyObject(asset));
    // The name is not among the registered fields, so it is set by hand: "Coin" gives
    // "Coin(Clone)".
    copy->name = asset.name + "(Clone)";
    return copy;
}

// Makes a new object of the original's exact class and copies the registered fields; whatever else
// it holds stays as `create` left it.
Ref<Object> CopyObject(const Object& original) {
    const ClassInfo* info = FindClass(typeid(original));
    if (!info || !info->create)
        throw Error("A {} can't be copied: the class is not registered.", TypeName(typeid(original)));
    Ref<Object> copy = info->create();
    // Offsets count from the `Object` inside, so both addresses are taken from an `Object` and not
    // from the derived class.
    auto* from = reinterpret_cast<const char*>(&original);
    auto* to = reinterpret_cast<char*>(copy.Get());
    for (const FieldInfo& field : info->fields) field.type->Copy(from + field.offset, to + field.offset);
    return copy;
}
