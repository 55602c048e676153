#pragma once
#include "engine/content/content.h"
#include "engine/content/json.h"

struct ClassInfo;

// The inside of `Content`: finds the files, reads each once, and keeps them as long as somebody holds them.
class ContentStore {
public:
    static Ref<Asset> Read(const std::filesystem::path& file, const std::string& name, const std::string& shown);
    static void Finish(Asset& asset, const Json& json);  // its name, then `OnLoaded`
    static Ref<Asset> Copy(const Asset& asset);
    static Ref<Loading> StartLoad(std::string name);
    static Ref<Object> SampleOf(std::string_view name);  // a new one of an asset's class; none for an unknown class

private:
    static Task<> Await(Ref<Loading> loading, std::string name);
};
