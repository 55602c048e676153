#pragma once
// What nearly every file of the game needs from the two folders below it, where little changes.
#include <chrono>
#include <filesystem>
#include <ranges>

#include "engine/precompiled.h"

#include "core/ecs/component.h"
#include "core/ecs/entity.h"
#include "core/ecs/entity_builder.h"
#include "core/ecs/entity_controller.h"
#include "core/ecs/main_controller.h"
#include "core/library/date_timer.h"
#include "core/library/object_database_reference.h"
#include "core/serialization/binary_serializable.h"
#include "core/state_machines/sequence_ssm.h"
#include "core/state_machines/states.h"
#include "engine/canvas/image.h"
#include "engine/content/content.h"
#include "engine/flow/loop.h"
#include "engine/flow/message_broker.h"
#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
