#pragma once
// Names for headers that only mention them.
template <class T = void>
class Task;
class CancelToken;
class CancelSource;
