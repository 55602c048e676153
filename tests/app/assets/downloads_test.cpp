/*
 * Checks when the names of a downloadable part can be found: not while it is on its way, but once
 * it has come, also after the catalog starts anew, and no more after an update clears the cache.
 * The catalog's speed is set by the test, `Keep` runs the download as a coroutine, and frames or
 * seconds are then passed by hand.
 */
#include "app/assets/downloads.h"

#include <fstream>

#include "app/app.h"
#include "app/saves/versions.h"
#include "core/core_test.h"
#include "engine/content/content.h"
#include "engine/system/preferences.h"
#include "services/content_catalog.h"
#include "start/all_types.h"

namespace {

// Content with one part that comes later.
class DownloadsTest : public CoreTest {
protected:
    DownloadsTest() {
        RegisterAllTypes();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "catalog/c2");
        std::ofstream(folder / "catalog/c2/FarBed.json") << R"({ "children": [ { "name": "Pillow" } ] })";
        Content::SetFolders({folder});
        catalog.Start();
    }
    ~DownloadsTest() override { std::filesystem::remove_all(folder); }
    // The download is taken by value, so the coroutine keeps a temporary one alive; the result is
    // a reference and must outlive the coroutine.
    static Task<> Keep(Ref<DownloadOperationWrapper> download, std::optional<DownloadResult>& result) {
        result = co_await download->Run();
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("wk-catalog-{}", getpid());
    ContentCatalog& catalog = ContentCatalog::Service();
    Ref<DownloadOperationWrapper> download = DownloadOperationWrapper::FromLabel("c2")->SetTimeout(7);
    std::optional<DownloadResult> result;
};

TEST_F(DownloadsTest, NamesAreKnownOnceTheirPartHasCome) {
    EXPECT_FALSE(Content::Find("FarBed"));
    catalog.bytesPerFrame = 10;
    Keep(download, result).Forget();
    RunFrames(2);
    DownloadProgress progress = download->Progress();
    EXPECT_GT(progress.part(), 0);
    EXPECT_FALSE(Content::Find("FarBed"));
    RunFrames(5);
    EXPECT_EQ(result, DownloadResult::Succeeded);
    // The same `progress` was above 0 after two frames and reads 1 now: it follows the download
    // and is no snapshot.
    EXPECT_EQ(progress.part(), 1);
    EXPECT_TRUE(Content::Find("FarBed"));

    catalog.Start();  // the next run of the program
    EXPECT_TRUE(Content::Find("FarBed"));

    // A new release brings its own.
    Author("ProjectVersion", R"({ "is": "ProjectVersion", "major": 2, "minor": 18 })");
    App::VersionsController = Make<VersionsController>();
    Content::SetFolders({folder});
    SequenceSSM::CreateAndRun({Make<ClearCacheAfterUpdateState>()});
    EXPECT_FALSE(Content::Find("FarBed"));
    // The number is 2 * 10000 + 18 * 100.
    EXPECT_EQ(Preference<int>("CACHE_VERSION"), 21800);
    App::VersionsController = nullptr;
}

TEST_F(DownloadsTest, AStandstillAndAFailureAreToldApart) {
    catalog.bytesPerFrame = 0;
    Keep(download, result).Forget();
    // The timeout of 7 seconds has not struck after exactly 7, only within the next half second.
    RunSeconds(7);
    EXPECT_FALSE(result);
    RunSeconds(0.5);
    EXPECT_EQ(result, DownloadResult::Timeout);

    catalog.downloadWorks = false;
    Keep(DownloadOperationWrapper::FromLabel("c2"), result).Forget();
    // No frame has run since, so the failure is told at once. It replaces the `Timeout` still held
    // in `result`.
    EXPECT_EQ(result, DownloadResult::Failed);
    EXPECT_FALSE(Content::Find("FarBed"));
}

}  // namespace
