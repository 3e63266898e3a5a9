// Everybody who is connected, and what they take of what there is for all. When it runs out, the addresses
// that have most of it give some back: whoever asks for nothing leaves first, then whoever has been silent
// for longest.
#pragma once

#include <cstddef>
#include <functional>
#include <list>
#include <map>
#include <string>

namespace cloud {

struct Share {
    size_t connections = 0, memory = 0;  // the latter in bytes
};

class Crowd {
public:
    explicit Crowd(Share limit) : limit(limit) {}

    class Guest {
    public:
        Guest(Crowd& crowd, std::string address, std::function<void()> leave);
        ~Guest() { crowd.Forget(*this); }
        Guest(const Guest&) = delete;
        Guest& operator=(const Guest&) = delete;

        void IsHeard();  // it has sent or taken something
        void Hold(size_t memory);
        void SetAsking(bool asks) { isAsking = asks; }

    private:
        friend Crowd;
        Crowd& crowd;
        const std::string address;
        const std::function<void()> leave;
        Share share;
        bool isAsking = false, hasLeft = false;
        std::list<Guest*>::iterator place;
    };

    void MakeRoom(size_t Share::*kind);

private:
    void Take(Guest& guest, Share share);
    void Forget(Guest& guest);

    const Share limit;
    Share taken;
    std::map<std::string, Share> addresses;
    std::list<Guest*> guests;  // who has been silent for longest comes first
};

}  // namespace cloud
