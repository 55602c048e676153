#pragma once
#include "engine/flow/task.h"
#include "services/stand_in.h"

// A part of content on its way to this machine.
class ContentDownload : public Object {
public:
    int64_t bytes = 0, total = 0;                  // so far, and in all
    Task<bool> End() const { return end.Wait(); }  // whether all of it is here

private:
    friend class ContentCatalog;
    Promise<bool> end;
};

// Stands in for the server with the parts of content that come later: the folders of `catalog/`, each by its label.
// It counts their bytes as if they came over a network, and remembers what is here.
class ContentCatalog {
public:
    static ContentCatalog& Service();
    void Start();                                   // a new process: what has not come yet is unknown
    Task<int64_t> DownloadSize(std::string label);  // what is still missing, in bytes; throws when nobody answers
    Ref<ContentDownload> Download(std::string label);
    void ClearCache();

    Answering asking;
    bool downloadWorks = true;
    int64_t bytesPerFrame = 4000;  // 0: it stands still

private:
    Task<> Bring(std::string label, Ref<ContentDownload> download);
};
