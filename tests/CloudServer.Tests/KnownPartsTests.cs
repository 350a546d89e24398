/*
 * Checks that the digests kept for parts of the tree are forgotten or still right after any
 * change. The tests keep digests with NodeParts.Of and KnownParts.Keep, change the nodes through
 * NodeStore or plain SQL, and compare what is still known with a fresh reading. KnownParts.Begin
 * has to run on the store before digests are kept. Open is virtual, so the same tests run on a
 * database file and on PostgreSQL.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

/// <summary>Whatever is known of a part has to be what a look at it would tell, whoever has written.</summary>
public class KnownPartsTests : DevicesTest
{
    /// <summary>
    /// Hides the class Tree of the backend, which is why Years has to write Backend.Tree.
    /// </summary>
    private const string Tree = CloudCore.DefaultTree;
    private static readonly string[] Learner = ["v1", "users", "noa"];

    /// <summary>
    /// The fixed seed makes a failure repeatable.
    /// </summary>
    private readonly Random _chance = new(48);

    [Fact]
    public void NoDigestOutlivesAWrite()
    {
        using var store = Open();
        NodeStore nodes = new(store);
        KnownParts.Begin(store);
        nodes.Write(Tree, new(Learner, Years(10_000)));
        // The character ! sorts before the slash, so these rows stand right in front of the
        // learner's own without belonging to them.
        nodes.Write(Tree, new(["v1", "users", "noa!"], Years(300)));
        var (forgotten, kept) = (0, 0);
        for (var i = 0; i < 60; i++)
        {
            var parts = NodeParts.Of(store, Tree, Learner);
            // TrueForAll serves as a loop that returns a value, as Write expects one here.
            // Returning true keeps it going, and all digests are kept in one write.
            store.Write(() => parts.TrueForAll(part =>
            {
                KnownParts.Keep(store, part);
                return true;
            }));
            var before = KnownParts.All(store).Count;
            // In 60 rounds, each of the ten kinds of change comes six times.
            Change(i % 10);
            var known = KnownParts.All(store);
            forgotten += before - known.Count;
            // Reads the same range again for each digest that has survived, and compares.
            Assert.All(known, one => Assert.Equal(
                NodeParts.Read(store, one.Start, one.Stop, int.MaxValue)?.Digest,
                one.Digest));
            kept += known.Count;
        }

        // Forgetting everything, or changing nothing, would pass the comparison above as well.
        // These counts rule that out.
        Assert.True(forgotten > 30 && kept > 100, $"{forgotten} were forgotten and {kept} kept.");

        void Change(int kind)
        {
            // There are 10,000 events at first, but the number goes up to 10,999, so some changes
            // hit an entry that doesn't exist.
            var (entry, at) = ($"event{_chance.Next(11_000):00000}", $"{Tree}/{string.Join('/', Learner)}");
            switch (kind)
            {
                case 0:
                    nodes.Write(Tree, new([.. Learner, entry], Years(_chance.Next(3))));
                    break;
                case 1:
                    nodes.Write(Tree, new([.. Learner, entry, "song"], "another"));
                    break;
                case 2:
                    nodes.Write(Tree, new([.. Learner, entry], null));
                    break;
                case 3:
                    nodes.Add(Tree, new(Learner, Years(_chance.Next(10_000, 11_000))));
                    break;
                case 4:
                    nodes.TakePiece(Tree, Learner);
                    break;
                // What any program may do that knows nothing of digests.
                case 5:
                    store.Run(
                        "UPDATE maps SET value = '{}' WHERE path = $1", $"{at}/{entry}/");
                    break;
                case 6:
                    store.Run(
                        "UPDATE maps SET path = $1 WHERE path = $2", $"{at}/{entry}x/", $"{at}/{entry}/");
                    break;
                case 7:
                    // The first eight characters are the word event and three digits. For
                    // event01234, this deletes from that entry to the end of its hundred,
                    // event01299.
                    store.Run(
                        "DELETE FROM maps WHERE path > $1 AND path < $2", $"{at}/{entry}", $"{at}/{entry[..8]}z");
                    break;
                case 8:
                    store.Run("INSERT INTO maps VALUES ($1, '{}')", $"{at}/{entry}/{Guid.NewGuid()}/");
                    break;
                case 9:
                    // Removes everything and then throws, so that the write is undone. Nodes and
                    // digests have to come back together.
                    Assert.Throws<InvalidOperationException>(() => store.Write<int>(() =>
                    {
                        nodes.Write(Tree, new(Learner, null));
                        throw new InvalidOperationException();
                    }));
                    break;
            }
        }
    }

    /// <summary>As by an older program's backup, or in a folder that was copied while somebody wrote.</summary>
    [Fact]
    public void WhatNobodyHasGuardedIsNotBelieved()
    {
        using var store = Open();
        NodeStore nodes = new(store);
        KnownParts.Begin(store);
        nodes.Write(Tree, new(Learner, Years(5000)));
        Keep();
        // Beginning again on an untouched store keeps what is known.
        KnownParts.Begin(store);
        Assert.NotEmpty(KnownParts.All(store));

        // Falsifies all digests behind the store's back. Check compares each with the nodes and
        // has to drop it.
        store.Run("UPDATE digests SET digest = 'another'");
        KnownParts.All(store).ForEach(known => KnownParts.Check(store, known));
        Assert.Empty(KnownParts.All(store));

        Keep();
        // Dropping the table also removes any triggers on it. The new one is filled before Begin
        // runs, so the digests from before say nothing about it.
        store.Run("DROP TABLE maps");
        new NodeStore(store).Write(Tree, new(Learner, Years(4000)));
        KnownParts.Begin(store);
        Assert.Empty(KnownParts.All(store));

        void Keep()
        {
            NodeParts.Of(store, Tree, Learner).ForEach(part => KnownParts.Keep(store, part));
            Assert.NotEmpty(KnownParts.All(store));
        }
    }

    [Fact]
    public void WhoAsksForTheirOwnPartsHearsNothingOfOthersWhoseNameBeginsAlike()
    {
        using var store = Open();
        NodeStore nodes = new(store);
        KnownParts.Begin(store);
        nodes.Write(Tree, new(Learner, Years(3)));
        nodes.Write(Tree, new(["v1", "users", "noa-lee", "name"], "Noa Lee"));
        Assert.Null(Ask("noa-lee"));
        Assert.Contains("""{"song":2}""", Assert.IsType<List<object?>>(Ask("noa/event00002")![1]));

        // The character 0 follows the slash directly, so the range from place/ to place0 covers
        // all that lies below the place. The digests x and y match nothing, so a difference is
        // reported wherever the learner may look.
        List<object?>? Ask(string place) => NodeParts.Differing(
            store, Tree, Learner, $"x {Tree}/v1/users/{place}/\ny {Tree}/v1/users/{place}0\nz", []);
    }

    private protected virtual CloudStore Open() => new Backend.CloudFile(CloudFile);

    /// <summary>
    /// Five digits with leading zeros make the order of the texts that of the numbers.
    /// </summary>
    private static object Years(int events) => Backend.Tree.Normalise(Enumerable.Range(0, events).ToDictionary(
        static i => $"event{i:00000}", static i => new Dictionary<string, object> { ["song"] = i }))!;
}

public sealed class KnownPartsOnPostgres : KnownPartsTests
{
    /// <summary>
    /// The test framework creates a new object for each test, so each one asks for its database
    /// anew.
    /// </summary>
    private readonly string _database = Postgres.Database();

    private protected override CloudStore Open() => new PostgresStore(_database, static () => { });
}
