/*
 * Checks the mirror that keeps a local map in step with a database node, and the schema that turns
 * such a map into typed records. A mirror follows the reference held by an observable, so a test
 * can attach it late or move it to another node. Changes go in through Swap, SwapAsync or Set; the
 * test then steps the host until the database or a second mirror shows them. The helpers share one
 * cloud, which is launched at its first use.
 */
using Backend;
using Tamsil;
using Tamsil.Firebase;

namespace Tirro.Tests;

public sealed class MirrorTests : LaunchedDevicesTest
{
    public enum Mood
    {
        Calm,
        Lively,
    }

    public sealed record Song(string Title, int Bars = 4);

    public sealed record Profile(
        string? Name = null, Mood Mood = default, TimeSpan Practised = default, DateTime? Since = null,
        IReadOnlyList<int>? Days = null, Song? Favourite = null, IAssocable<string, Song>? Songs = null,
        IAssocable<string, object?>? Notes = null)
    {
        public static Profile Nobody { get; } = new();

        /// <summary>
        /// Keeps the computed property out of the database; the first test checks that no child
        /// named Shown appears.
        /// </summary>
        [DoNotSerialize]
        public string Shown => "never stored";
    }

    /// <summary>
    /// Covers the kinds of value a record can hold. The note "0003" consists of digits but is a
    /// string, so it has to come back as text and not as the number 3.
    /// </summary>
    private static readonly Profile Ann = new(
        "Ann", Mood.Lively, TimeSpan.FromSeconds(90.5), new DateTime(2030, 5, 15, 10, 0, 0, DateTimeKind.Utc), [3, 5],
        new("Old Mill", 12), new Dictionary<string, Song> { ["a"] = new("Tide", 8) }.ToTrie(),
        Map("frets", Map("C", "0003")));

    /// <summary>
    /// Holds null until a test assigns a node, so a mirror built on it can receive changes before
    /// it has a place to write them.
    /// </summary>
    private readonly Observable<DatabaseReference?> _node = new();
    private Cloud? _cloud;

    [Fact]
    public void StoresARecordAsANodeAndUpdatesOtherDevices()
    {
        // Two references to the same path stand for two devices that see the same record.
        var (node, seen) = (Node("people/ann"), Node("people/ann"));
        // Profile has no such member. The child must survive when the typed record is written to
        // the same node.
        Wait(node.Child("extra").SetValueAsync("stays"));
        _node.Value = node;
        var here = FirebaseSchema.TypedFromVariant<Profile>(new FirebaseMutableObservable(_node));
        var there = FirebaseSchema.TypedFromVariant<Profile>(
            new FirebaseMutableObservable(Observable.From<DatabaseReference?>(seen)));
        here.Swap(_ => Ann);
        Host.StepUntil(() => there.Value?.Songs?.ContainsKey("a") == true);
        // Record equality compares a list by reference, so Days and Songs are set to null on both
        // sides here and compared by content in the next lines.
        Assert.Equal(Ann with { Days = null, Songs = null }, there.Value! with { Days = null, Songs = null });
        Assert.Equal(Ann.Days, there.Value!.Days);
        Assert.Equal(Ann.Songs, there.Value.Songs);
        there.Swap(ann => ann! with { Name = null });
        Host.StepUntil(() => here.Value?.Name is null);
        var stored = Wait(node.GetValueAsync());
        // A member set to null is removed from the node, not kept with its old value, while the
        // unknown child stays.
        Assert.Equal(("stays", false, false), (
            stored.Child("extra").Value, stored.HasChild("Name"), stored.HasChild("Shown")));
    }

    [Fact]
    public void BatchesChangesAndWritesThemToTheirOwnNode()
    {
        var (first, second) = (Node("first"), Node("second"));
        Wait(first.SetRawJsonValueAsync("""{"map":{"a":1,"b":2},"gone":1}"""));
        using FirebaseMutableObservable mirror = new(_node);
        // No node is assigned yet. The entry has to wait and then join the data already stored in
        // the first node.
        Set(mirror, "early", "kept for the first node");
        _node.Value = first;
        Host.StepUntil(() => mirror.Value.Synchronized);
        List<string> writes = [];
        Cloud.Interceptor = call =>
        {
            if (call.StartsWith("write", StringComparison.Ordinal))
                writes.Add(call);
            return null;
        };
        Set(mirror, "map", "a text now");
        Set(mirror, "gone", null);
        // The entry goes from a map to a text and back to a map. The result must be {"c":3},
        // without the earlier a and b, so the new map replaces the old one instead of being merged
        // into it.
        Set(mirror, "map", Map("c", 3));
        Host.StepUntil(() => Read(first) == """{"early":"kept for the first node","map":{"c":3}}""");
        // Set just before the switch, this change still belongs to the first node and must not
        // turn up in the second.
        Set(mirror, "late", 1);
        _node.Value = second;
        Host.StepUntil(() => mirror.Value is { Synchronized: true, Data.Count: 0 });
        Set(mirror, "new", 1);
        Host.StepUntil(() => Read(second) is not null);
        // Gives a stray write time to arrive before both nodes are compared in full.
        Host.Step(60);
        Assert.Equal("""{"new":1}""", Read(second));
        Assert.Equal("""{"early":"kept for the first node","late":1,"map":{"c":3}}""", Read(first));
        Assert.InRange(writes.Count, 3, 6);
    }

    [Fact]
    public void RetriesAFailedWriteWithTheNextChange()
    {
        var node = Node("node");
        _node.Value = node;
        using FirebaseMutableObservable mirror = new(_node);
        Host.StepUntil(() => mirror.Value.Synchronized);
        Cloud.Interceptor = static call => call.StartsWith("write", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        var sending = mirror.SwapAsync(state => state with { Data = state.Data.Assoc("a", 1) });
        Host.StepUntil(() => sending.IsCompleted);
        // The task wraps the failure in an AggregateException, hence the InnerException.
        Assert.IsType<CloudException>(sending.Exception?.InnerException);
        Cloud.Interceptor = null;
        // Only b is changed, yet a must be stored too: the failed change is kept and sent along
        // with the next one.
        Set(mirror, "b", 2);
        Host.StepUntil(() => Read(node) == """{"a":1,"b":2}""");
    }

    [Fact]
    public void AValueThatIsChangedBackIsSentAgainDespiteALateAnswer()
    {
        var node = Node("node");
        _node.Value = node;
        using FirebaseMutableObservable mirror = new(_node);
        Host.StepUntil(() => mirror.Value.Synchronized);
        TaskCompletionSource answers = new();
        // Holds back only the answer to a write. The value itself is stored at once, as the next
        // wait shows, while the sender still waits for its confirmation.
        Cloud.Interceptor = call => call.StartsWith("write", StringComparison.Ordinal) ? answers.Task : null;
        var first = mirror.SwapAsync(static state => state with { Data = state.Data.Assoc("news", true) });
        Host.StepUntil(() => Read(node) == """{"news":true}""");
        Set(mirror, "news", false);
        Host.StepUntil(() => Read(node) == """{"news":false}""");
        Set(mirror, "news", true);
        // The late answer belongs to the first write of true, and the current value is true again.
        // If it were taken as confirming the current value, the last change would not be sent and
        // the node would stay at false.
        answers.SetResult();
        Wait(first);
        Host.Step(60);
        Assert.Equal("""{"news":true}""", Read(node));
    }

    [Fact]
    public void ConvertsOnlyTheChangedEntryOfAMap()
    {
        var node = Node("songs");
        var songs = Enumerable.Range(0, 100).ToDictionary(i => $"s{i}", i => (object?)new Dictionary<string, object?>
        {
            ["Title"] = $"Song {i}", ["Bars"] = i,
        });
        Wait(node.SetValueAsync(songs));
        DynamicDisposable lifetime = new();
        List<Promise> synchronised = [];
        var converted = 0;
        // The function for the names runs once for each converted entry, so its counter shows the
        // work done: 100 at the start, 101 after one song has changed.
        var map = FirebaseSchema.CursorFirebase(
            Observable.From<DatabaseReference?>(node.Parent), "songs",
            FirebaseSchema.TypedMapFromVariantMap<string, Song>(name =>
            {
                converted++;
                return name;
            }),
            lifetime, synchronised);
        Host.StepUntil(() => synchronised[0].IsResolved);
        Assert.Equal((new Song("Song 7", 7), 100), (map.Value["s7"], converted));
        Wait(node.Child("s7/Bars").SetValueAsync(9));
        Host.StepUntil(() => map.Value["s7"].Bars == 9);
        Assert.Equal(101, converted);
        map.Swap(all => all.Assoc("s8", new("Another", 1)).Dissoc("s9"));
        Host.StepUntil(() => !Wait(node.GetValueAsync()).HasChild("s9"));
        Assert.Equal("Another", Wait(node.GetValueAsync()).Child("s8/Title").Value);
        lifetime.Dispose();
        Wait(node.RemoveValueAsync());
        Wait(Cloud.SettleAsync());
        Host.Step(10);
        // Replacing s8 and removing s9 leaves 99 of 100 entries. They stay although the node is
        // deleted, because a disposed cursor no longer follows the database.
        Assert.Equal(99, map.Value.Count);
    }

    /// <summary>
    /// Launches the device at the first access and keeps it, so the nodes, reads and interceptors
    /// of a test belong to the same cloud.
    /// </summary>
    private Cloud Cloud => _cloud ??= StartCloud();

    private Cloud StartCloud()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        return cloud;
    }

    private static IAssocable<string, object?> Map(string name, object? value) =>
        new Dictionary<string, object?> { [name] = value }.ToTrie();

    private DatabaseReference Node(string path) => Cloud.Database.Root.Child(path);

    private string? Read(DatabaseReference node) => Wait(node.GetValueAsync()).GetRawJsonValue();

    /// <summary>
    /// A null value removes the entry instead of storing null under its name.
    /// </summary>
    private static void Set(FirebaseMutableObservable mirror, string name, object? value) =>
        mirror.Swap(state => state with
        {
            Data = value is null ? state.Data.Dissoc(name) : state.Data.Assoc(name, value),
        });
}
