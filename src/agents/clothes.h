#pragma once

class IAgent;
class Template;

// Puts a look on a worker, in place of the one he wears. He goes on with what he does, and keeps what he holds.
void PutOn(const Template& look, IAgent& agent);
