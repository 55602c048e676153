/*
 * Declares the single call that registers the patient types.
 */
#pragma once

void RegisterPatientTypes();
