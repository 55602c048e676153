/*
 * Declares the one call that registers the collection's classes.
 */
#pragma once

void RegisterCollectionTypes();
