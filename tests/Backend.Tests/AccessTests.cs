/*
 * Checks who may read and write which nodes, through a signed-in database and directly on
 * AccessRules and NodeNames. The database tests sign in a device that owns none of the nodes it
 * aims at and expect PermissionDenied. PublishAsync isn't refused there, so it prepares the nodes
 * under test. The last test needs no device: it asks the rules about paths in which several names
 * could decide.
 */
namespace Backend.Tests;

public sealed class AccessTests : DevicesTest
{
    private const string Victim = "victim";

    /// <summary>A node that can't be written directly can't be changed or deleted through its parent either.</summary>
    [Theory]
    [InlineData("queue-v1/task/uid")]
    [InlineData("v1/users/victim/stars")]
    [InlineData("v1/attributes/victim/level")]
    [InlineData("v1/signal/victim/song")]
    [InlineData("v1/user_ids/victim")]
    [InlineData("tov/flows/welcome/start")]
    [InlineData("v1/song_stats/freq/freq")]
    [InlineData("v1/song_stats/standard/101/count")]
    public async Task RejectsWritesThatAffectNodesOfOthers(string theirs)
    {
        var stranger = (await SignedIn("stranger")).Database;
        var path = NodePath.Split(theirs);
        // The first round writes where nothing exists, the second where the node is already there;
        // both must be refused.
        foreach (var isThere in new[] { false, true })
        {
            if (isThere)
            {
                // A task without a date would be removed at once.
                await stranger.Root.Child(NodePath.Join([.. path[..^1], "date"]))
                    .PublishAsync("2090-01-01T00:00:00Z");
                await stranger.Root.Child(theirs).PublishAsync(Victim);
            }

            // Length 0 is the root and path.Length the node itself, so the write is tried from
            // each level above it too.
            for (var length = 0; length <= path.Length; length++)
            {
                var at = NodePath.Join(path.AsSpan(0, length));
                // Wraps the value in the names left below this level, innermost first: for
                // v1/users/victim/stars and length 2, it is {victim: {stars: "victim"}}.
                object whole = path.Skip(length).Reverse().Aggregate(
                    (object)Victim, static (value, name) => new Dictionary<string, object?> { [name] = value });
                await Fails(CloudError.PermissionDenied, stranger.Root.Child(at).SetValueAsync(whole));
                if (isThere)
                    await Fails(CloudError.PermissionDenied, stranger.Root.Child(at).RemoveValueAsync());
                // A plain value at an ancestor would delete the node below it; at the node itself,
                // it would only repeat the first write.
                if (isThere && length < path.Length)
                    await Fails(CloudError.PermissionDenied, stranger.Root.Child(at).SetValueAsync("in its place"));
            }
        }
    }

    [Fact]
    public async Task ASongStatisticCanOnlyBeIncremented()
    {
        var stranger = (await SignedIn("stranger")).Database.Root;
        var song = stranger.Child("v1/song_stats/standard/101");
        // A new statistic has to start at 1 and 1.
        await Fails(CloudError.PermissionDenied, Write(song, 2, 2));
        await Write(song, 1, 1);
        await Write(song, 2, 2);
        // From count 2 and weight 2, these repeat, go back, or raise one of the two far more than
        // the other.
        foreach (var (count, weight) in new[] { (2, 2), (1, 1), (3, 1000), (1000, 3) })
            await Fails(CloudError.PermissionDenied, Write(song, count, weight));
        // A count's name must not give access to other paths.
        foreach (var path in new[] { "v1/song_stats/freq/freq", "v1/users/victim/song_stats/standard/101" })
            await Fails(CloudError.PermissionDenied, Write(stranger.Child(path), 1, 1));
        Assert.Equal(2L, (await song.Child("count").GetValueAsync()).Value);

        static Task Write(DatabaseReference song, long count, double weight) =>
            song.SetValueAsync(new Dictionary<string, object?> { ["count"] = count, ["weight"] = weight });
    }

    /// <summary>Of several names that decide about the access, the first one counts, also for the question whose node
    /// it is.</summary>
    [Fact]
    public void TheOwnerOfANodeIsWhoMayWriteIt()
    {
        using SqliteStore file = new(CloudFile);
        AccessRules access = new(new(file), NodeNames.DefaultTree);
        var mine = NodeNames.PublicId("me");
        foreach (var path in new[] { $"user_ids/{mine}/users/victim/x", "a/song_stats/users/victim/x" })
        {
            Assert.True(access.MayRead("me", NodePath.Split(path)));
            Assert.Null(NodeNames.FindOwner(NodePath.Split(path)));
        }

        // Here queue-v1 comes before users, so the uid after users gives no access.
        Assert.False(access.MayRead("me", NodePath.Split("a/queue-v1/users/me")));
        Assert.Equal("me", NodeNames.FindOwner(NodePath.Split("a/users/me/users/victim/x")));
    }
}
