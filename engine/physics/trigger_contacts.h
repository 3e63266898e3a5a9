// Who is inside which trigger, and telling the triggers' objects of it.
#pragma once

namespace engine {

class Collider;

class TriggerContacts {
public:
    static void Step();
    // A collider is destroyed: now is the last moment at which a trigger can hear that it leaves.
    static void End(Collider& collider);
};

}  // namespace engine
