/*
 * Declares the one function that registers the store's screen types.
 */
#pragma once

void RegisterStoreScreenTypes();
