/*
 * Checks writing and reading against streams composed by hand, record by record, and against
 * graphs that are written and read back. The composed streams pin down exact bytes, including the
 * order in which ids are handed out, and also hold layouts that the writer doesn't produce. The
 * last two tests feed in false lengths, deep nesting and random damage, where reading has to end
 * in an error or a usable graph and not exhaust memory or the stack.
 */
#include "engine/io/object_graph.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/io/test_home.h"

// No reader may believe what damaged input says about lengths.
extern "C" const char* __asan_default_options() {
    // AddressSanitizer calls this function at startup when it is built in. A single allocation
    // above 64 MB then fails, so a length believed from damaged bytes shows up even on a machine
    // with memory to spare.
    return "max_allocation_size_mb=64";
}

namespace engine {
namespace {

using test::Home;
using test::Lamp;
using test::MakeHome;
using test::Wall;
using testing::ElementsAre;
using testing::HasSubstr;

// Refers to its own class, so that two of them can form a cycle.
struct Node {
    OptionalText name;
    int32_t rank = 7;
    std::shared_ptr<Node> next;
    ZELMORA_RECORD(Node, name, rank, next)
};

struct Plant {
    OptionalText kind;
    // The stream's name for the member has the class in front and so differs from the field's own
    // name.
    ZELMORA_DESCRIBE(Plant, "Garden.Plant") { fields.AddToGraph("Plant+kind", &Plant::kind); }
};
struct Tree : Plant {
    Vector2 place;
    ZELMORA_DERIVED_RECORD(Tree, Plant, place)
};

// Writes streams as other programs do.
struct Stream {
    Bytes bytes;
    // The cast picks a one-byte Put; an int passed on as it is would take four.
    Stream& Kind(int kind) { return Put(static_cast<uint8_t>(kind)); }
    Stream& Int(int32_t number) { return Put(number); }
    Stream& Word(std::string_view text) {
        // One byte holds the length only below 128, so longer texts can't be composed with this.
        Kind(static_cast<int>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
        return *this;
    }
    template <class Number>
    Stream& Put(Number number) {
        const auto* first = reinterpret_cast<const uint8_t*>(&number);
        bytes.insert(bytes.end(), first, first + sizeof(number));
        return *this;
    }
    Stream& Header(int32_t root) { return Kind(0).Int(root).Int(-1).Int(1).Int(0); }
};

TEST(ObjectGraphTest, WritesTheFormatByteForByte) {
    const auto first = std::make_shared<Node>(), second = std::make_shared<Node>();
    *first = {"oak", 60, second};
    *second = {{}, -1, first};
    Stream expected;
    expected.Header(1).Kind(12).Int(2).Word("Zelmora");
    expected.Kind(5).Int(1).Word("Node").Int(3).Word("name").Word("rank").Word("next");
    // The kinds of all members come first, then details for those that need them: 8 for the
    // number, a name and library for the Node, nothing for the text. The last 2 is the library of
    // the described class itself.
    expected.Kind(1).Kind(0).Kind(4).Kind(8).Word("Node").Int(2).Int(
        2);  // text, 32-bit number, Node of library 2
    // Ids follow the order in which things are met: root 1, library 2, this text 3 and the second
    // node 4.
    expected.Kind(6).Int(3).Word("oak").Int(60).Kind(9).Int(4);
    expected.Kind(1).Int(4).Int(1).Kind(10).Int(-1).Kind(9).Int(
        1);  // another Node, leading back to the first
    expected.Kind(11);
    EXPECT_EQ(WriteGraph(first), expected.bytes);

    const auto read = ReadGraph<Node>(expected.bytes);
    ASSERT_TRUE(read) << read.error;
    const std::shared_ptr<Node> next = read.value->next;
    EXPECT_EQ(next->next, read.value);
    EXPECT_EQ(next->rank, -1);
    EXPECT_TRUE(next->name.IsAbsent());
    first->next = next->next = nullptr;  // cycles are the owner's to break
}

// So that other readers find the classes and members without being told about this writer.
TEST(ObjectGraphTest, NamesVectorsAndInheritedPrivateMembersAsTheFormatDoes) {
    const auto stream = [](const char* kind) {
        Stream stream;
        stream.Header(1).Kind(12).Int(2).Word("Zelmora").Kind(12).Int(3).Word(
            "System.Numerics, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089");
        stream.Kind(5).Int(1).Word("Tree").Int(2).Word("place").Word(kind);
        stream.Kind(4).Kind(1).Word("System.Numerics.Vector2").Int(3).Int(2);
        // A record held by value lies inside its owner under a negative id. It uses up a number
        // all the same: the counter stood at 4, so the text after it gets 5.
        stream.Kind(5).Int(-4).Word("System.Numerics.Vector2").Int(2).Word("x").Word("y");
        stream.Kind(0).Kind(0).Kind(11).Kind(11).Int(3).Put(1.0f).Put(2.0f);
        return stream.Kind(6).Int(5).Word("oak").Kind(11).bytes;
    };
    const auto tree = std::make_shared<Tree>();
    tree->kind = "oak";
    tree->place = {1, 2};
    EXPECT_EQ(WriteGraph(tree), stream("Plant+kind"));

    for (const char* name : {"Plant+kind", "kind"}) {  // the second is how older files have it
        const auto read = ReadGraph<Tree>(stream(name));
        ASSERT_TRUE(read) << read.error;
        EXPECT_EQ(read.value->kind, "oak") << name;
        EXPECT_EQ(read.value->place, (Vector2{1, 2}));
    }
}

TEST(ObjectGraphTest, ReadsBackWhatItWrote) {
    const auto read = ReadGraph<Home>(WriteGraph(MakeHome()));
    ASSERT_TRUE(read) << read.error;
    const Home& home = *read.value;
    EXPECT_THAT(home.trees, ElementsAre(Vector3{1, 2, 3}, Vector3{4, 5, 6}));
    EXPECT_THAT(home.heights, ElementsAre(0.1f, 3));
    EXPECT_EQ(home.sun.turn, 90);
    ASSERT_EQ(home.walls.size(), 2u);
    const Wall &first = *home.walls[0], &second = *home.walls[1];
    // The walls share a corner, which has to come back as one object and not as two equal ones.
    EXPECT_EQ(first.end, second.start);
    EXPECT_EQ(first.end->id, "b");
    EXPECT_EQ(first.Length(), 5);
    EXPECT_THAT(first.materials, ElementsAre("oak", "", ""));
    EXPECT_TRUE(first.materials[1].IsAbsent());
    // An absent text is stored as a null record and an empty one as a text of length 0, so the two
    // stay apart.
    EXPECT_FALSE(first.materials[2].IsAbsent());
    EXPECT_EQ(first.finish, test::Finish::Plain);
    EXPECT_EQ(second.finish, test::Finish::Carved);
    EXPECT_THAT(*first.notes, ElementsAre("by the door"));
    EXPECT_FALSE(second.notes);
    EXPECT_EQ(first.HiddenFor(), "paint");
    EXPECT_TRUE(second.hidden);
    ASSERT_EQ(first.items.size(), 3u);
    const auto lamp = std::dynamic_pointer_cast<Lamp>(first.items[0]);
    ASSERT_TRUE(lamp);
    EXPECT_EQ(lamp->hours, 1LL << 40);
    EXPECT_EQ(lamp->rotation.y, 1);
    EXPECT_FALSE(first.items[1]);
    EXPECT_FALSE(std::dynamic_pointer_cast<Lamp>(first.items[2]));
}

// Other writers leave members out, add some, refer ahead, and give lists more room than they have items.
TEST(ObjectGraphTest, ReadsStreamsOfOtherWriters) {
    Stream stream;
    stream.Header(1).Kind(12).Int(2).Word("Other");
    stream.Kind(5).Int(1).Word("Home.Wall").Int(4).Word("end").Word("notes").Word("price").Word("start");
    stream.Kind(4).Kind(2).Kind(0).Kind(2).Word("Corner").Int(2).Kind(5).Int(
        2);  // `price` is a decimal number
    // Objects 7 and 5 are referred to before they appear. The price is a text in place that has to
    // be read past, although a wall has no use for it, or the next value would start at the wrong
    // byte.
    stream.Kind(9).Int(7).Kind(9).Int(5).Word("12.50").Kind(9).Int(7);
    stream.Kind(4).Int(5).Word("List").Int(2).Word("_items").Word("_size").Kind(6).Kind(0).Kind(8);
    stream.Kind(9).Int(6).Int(2);
    // Fills eight places: a text, a reference to the same text and a run of six nulls. The `_size`
    // of 2 means that just the first two are items.
    stream.Kind(17).Int(6).Int(8).Kind(6).Int(9).Word("new").Kind(9).Int(9).Kind(13).Kind(6);
    stream.Kind(3).Int(7).Word("Corner").Int(2).Word("id").Word("colour").Int(2);  // without types
    // Where the class gives no types, each value is a record that tells its own, here a float.
    stream.Kind(9).Int(9).Kind(8).Kind(11).Put(0.5f);
    stream.Kind(11);
    const auto read = ReadGraph<Wall>(stream.bytes);
    ASSERT_TRUE(read) << read.error;
    const Wall& wall = *read.value;
    EXPECT_THAT(*wall.notes, ElementsAre("new", "new"));
    ASSERT_TRUE(wall.start);
    EXPECT_EQ(wall.start, wall.end);
    EXPECT_EQ(wall.start->id, "new");
    // What the stream lacks is empty, whatever a new wall has.
    EXPECT_EQ(wall.height, 0);
    EXPECT_EQ(wall.finish, test::Finish::Plain);
    EXPECT_TRUE(wall.materials.empty());
}

TEST(ObjectGraphTest, RefusesARootOfAnotherClass) {
    const auto read = ReadGraph<Home>(WriteGraph(std::make_shared<Lamp>()));
    EXPECT_THAT(read.error, HasSubstr("no Home but a Lamp"));
    EXPECT_FALSE(read.value);
    // A Lamp also passes as an Item, so the root needn't be of exactly the class asked for.
    EXPECT_TRUE(ReadGraph<test::Item>(WriteGraph(std::make_shared<Lamp>())));
}

TEST(ObjectGraphTest, LengthsAreNotBelieved) {
    Stream huge;  // an array of two billion nulls in eleven bytes
    huge.Header(1).Kind(16).Int(1).Int(INT32_MAX).Kind(14).Int(INT32_MAX).Kind(11);
    EXPECT_THAT(ReadGraph<Home>(huge.bytes).error, HasSubstr("too many nulls"));

    Stream echo;  // one long list that a thousand walls refer to
    echo.Header(1).Kind(3).Int(1).Word("Home").Int(1).Word("walls").Int(9).Kind(16).Int(2).Int(1000);
    for (int i = 0; i < 1000; ++i) {
        // Each wall takes 34 bytes, yet a list of its own for each would come to 1000 times 60000
        // texts, from a stream of about 94 kB.
        echo.Kind(3).Int(100 + i).Word("Home.Wall").Int(1).Word("notes").Int(9).Kind(9).Int(3);
    }
    echo.Kind(17).Int(3).Int(60000);
    for (int i = 0; i < 60000; ++i) echo.Kind(10);
    echo.Kind(11);
    EXPECT_THAT(ReadGraph<Home>(echo.bytes).error, HasSubstr("too much memory"));

    Stream deep;  // objects within objects
    deep.Header(1);
    // Each array is the only item of the one before, so reading by recursion has to stop at a
    // limit of its own before the stack runs out.
    for (int i = 1; i < 100000; ++i) deep.Kind(16).Int(i).Int(1);
    EXPECT_THAT(ReadGraph<Home>(deep.bytes).error, HasSubstr("deep"));
}

TEST(ObjectGraphTest, SurvivesDamage) {
    const Bytes sound = WriteGraph(MakeHome());
    // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(1);
    int stillReadable = 0;
    for (int i = 0; i < 6000; ++i) {
        Bytes damaged = sound;
        for (uint32_t changes = random() % 4 + 1; changes > 0; --changes) {
            // Small numbers and the extremes are what kinds, ids and lengths are made of.
            const uint8_t values[] = {uint8_t(random()), uint8_t(random() % 18), 0, 127, 128, 255};
            damaged[random() % damaged.size()] = values[random() % std::size(values)];
        }
        // The new length is below the old one, so at least one byte goes missing.
        if (i % 3 == 0) damaged.resize(random() % damaged.size());
        const auto read = ReadGraph<Home>(damaged);
        EXPECT_EQ(static_cast<bool>(read), read.value != nullptr);
        // A graph that was read despite the damage must also be fit for writing.
        if (read) WriteGraph(read.value), ++stillReadable;
    }
    // Guards against a reader that passes by refusing nearly everything.
    EXPECT_GT(stillReadable, 1000);
}

}  // namespace
}  // namespace engine
