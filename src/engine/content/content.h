#pragma once
#include <exception>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/object.h"
#include "engine/flow/observable.h"
#include "engine/scene/instantiate.h"

// An authored file of `content/`. Its file name is its name and its address.
class Asset : public Object {
public:
    const std::string& Name() const { return name; }
    virtual void OnLoaded() {}                                           // all fields are read
    virtual Ref<Asset> Part(std::string_view) const { return nullptr; }  // "Coin" of "Icons/Coin"
    template <class Visitor>
    void VisitFields(Visitor&) {}

private:
    friend class ContentStore;
    std::string name;
};

// A tree of objects that never wakes. Its authored values can be read; `Instantiate` copies it.
class Template : public Asset {
public:
    const SceneObject& Root() const { return *root; }
    ~Template() override;

private:
    friend class ContentStore;
    Ref<SceneObject> root;
    Ref<Template> base;  // kept: the next template of this kind needs it too
};

// A field that holds a template by the behaviour on its root: `*enemy` reads its values, `Make` gives a living copy.
template <class T>
class TemplateOf {
public:
    TemplateOf() = default;
    explicit TemplateOf(Ref<Template> made) : made(std::move(made)) {}
    explicit operator bool() const { return made && made->Root().template Get<T>(); }
    const T& operator*() const { return *made->Root().template Get<T>(); }
    const T* operator->() const { return &**this; }
    std::string Name() const { return made ? made->Name() : ""; }
    Weak<T> Make(const Place& place = {}) const { return Instantiate(made->Root(), place)->template Get<T>(); }

private:
    Ref<Template> made;
};

// A field that names an asset which is loaded on demand: for what is heavy, rarely shown, or would close a circle.
template <class T>
struct Address {
    std::string name;
};

// A counted load. The asset stays while this or a `Ref` to it is held.
class Loading final : public Object {
public:
    bool Done() const { return done; }
    std::exception_ptr Error() const { return error; }
    template <class T>
    Ref<T> Result() const {
        return As<T>(result);
    }
    Task<> Wait();  // throws the load's error

private:
    friend class ContentStore;
    std::string name;
    bool done = false;
    std::exception_ptr error;
    Ref<Asset> result;
    Subject<> onDone;
};

// Everything a designer writes, found by name.
namespace Content {
// The folders that are searched; `content/` beside the program or above it when never set.
void SetFolders(std::vector<std::filesystem::path> folders);

bool Has(std::string_view name);                  // also what has yet to come
Ref<Asset> Find(std::string_view name);           // at once; none when unknown; throws when broken
Ref<Asset> FindOnly(const std::type_info& type);  // the one asset of this exact class
std::vector<std::string> Names();                 // of every asset
std::string_view NameOf(int32_t hash);            // empty when unknown
Ref<Loading> StartLoad(std::string name);
Task<Weak<SceneObject>> LoadScene(std::string name);  // `Destroy` unloads it

// Each folder below `catalog/` is a part that may come later. What is in a closed one is unknown; all are open at
// first.
std::vector<std::string> Labels();
int64_t SizeOf(std::string_view label);  // in bytes
void SetOpen(std::string_view label, bool open);

template <class T>
Ref<T> Get(std::string_view name) {
    return As<T>(Find(name));
}
template <class T>
Ref<T> Only() {
    return As<T>(FindOnly(typeid(T)));
}
// Two requests for one asset share one load; a first load takes at least a frame.
template <class T>
Ref<Loading> Load(const Address<T>& address) {
    return StartLoad(address.name);
}
}  // namespace Content

// A new object of the same class with the same field values, named "...(Clone)". What it refers to is shared.
Ref<Asset> CopyAsset(const Asset& asset);
template <class T>
Ref<T> Copy(const T& asset) {
    return As<T>(CopyAsset(asset));
}
