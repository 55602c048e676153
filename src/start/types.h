/*
 * Declares the one function that registers the start types.
 */
#pragma once

void RegisterStartTypes();
