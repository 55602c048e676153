/*
 * Opens content labels bit by bit, as if downloaded, and keeps a preference for each one that is
 * here. Download returns its progress object at once, while Bring moves the bytes on each frame
 * and then opens the label. Start reads the preferences back.
 */
#include "services/content_catalog.h"

#include "engine/base/error.h"
#include "engine/content/content.h"
#include "engine/system/preferences.h"

static std::string KeyOf(const std::string& label) { return "content_" + label; }
static bool IsHere(const std::string& label) { return Preference<int>(KeyOf(label)).has_value(); }

ContentCatalog& ContentCatalog::Service() {
    static ContentCatalog catalog;
    return catalog;
}

void ContentCatalog::Start() {
    *this = {};
    for (const std::string& label : Content::Labels()) Content::SetOpen(label, IsHere(label));
}

Task<int64_t> ContentCatalog::DownloadSize(std::string label) {
    if (IsHere(label)) co_return 0;
    bool answers = co_await asking.Answer();
    if (!answers) throw Error("The content catalog does not answer, asked for '{}'.", label);
    co_return Content::SizeOf(label);
}

Ref<ContentDownload> ContentCatalog::Download(std::string label) {
    Ref<ContentDownload> download = Make<ContentDownload>();
    download->total = Content::SizeOf(label);
    Bring(std::move(label), download).Forget();
    return download;
}

Task<> ContentCatalog::Bring(std::string label, Ref<ContentDownload> download) {
    // With a total of 10000 and 4000 bytes per frame it goes 4000, 8000, 10000. Both conditions
    // are read anew after each frame, so switching downloadWorks off midway ends it with false and
    // no preference.
    while (downloadWorks && download->bytes < download->total) {
        co_await Frames(1);
        download->bytes = std::min(download->bytes + bytesPerFrame, download->total);
    }
    if (downloadWorks) {
        SetPreference(KeyOf(label), 1);
        Content::SetOpen(label, true);
    }
    download->end.Set(downloadWorks);
}

void ContentCatalog::ClearCache() {
    for (const std::string& label : Content::Labels()) {
        RemovePreference(KeyOf(label));
        Content::SetOpen(label, false);
    }
}
