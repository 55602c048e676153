#pragma once

// What a bar on the screen can follow.
class IProgress {
public:
    virtual float Progress() const = 0;  // 0 to 1

protected:
    ~IProgress() = default;
};
