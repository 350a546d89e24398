/*
 * Checks how a model and single values are stored in a user's cloud profile. The Persist
 * attributes of Model give each property a key, ProfilePaths turns keys into database paths, and
 * the persistence classes read and write there. The constructor signs in first, because the
 * profile's path contains the uid of the current user. Saving returns before the cloud has the
 * data, so tests settle the cloud or step the host before they read it back. Interceptors make
 * single calls fail or wait.
 */
using Backend;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;

namespace Tirro.Tests;

public sealed class ProfileTests : CloudTest
{
    private enum Tuning
    {
        Standard,
        Baritone,
    }

    /// <summary>
    /// Writes its count as an object with one member, and the Json setter fills an existing
    /// instance from it.
    /// </summary>
    private sealed class Visit : IJsonSerializable
    {
        private int _count;

        public Visit() { }

        public Visit(int count) => _count = count;

        public int Count => _count;

        public JsonNode Json
        {
            get
            {
                var json = JsonNode.Object();
                json["count"] = _count;
                return json;
            }
            set => _count = value["count"].AsInt;
        }
    }

    private sealed record Model
    {
        [Persist(PersistencePolicy.UserProfile, "tirro.model/ukulele_tuning")]
        public Tuning Tuning { get; init; }

        [Persist(PersistencePolicy.UserProfile, "tirro.model.daily_challenge/streak_count")]
        public int Streak { get; init; }

        [Persist(
            PersistencePolicy.UserProfile, "tirro.model.play_page_data/favourites",
            typeof(PersistentTrie<string, DateTime>))]
        public IAssocable<string, DateTime> Favourites { get; init; } = PersistentTrie<string, DateTime>.Empty();

        [Persist(
            PersistencePolicy.UserProfile, "tirro.model/lessons_completed", typeof(PersistentTrie<string, string>))]
        public IAssocable<string, string> Lessons { get; init; } = PersistentTrie<string, string>.Empty();

        [Persist(PersistencePolicy.UserProfile, "tirro.model/content_visit", typeof(PersistentTrie<string, int>), true)]
        public IAssocable<string, int> Visits { get; init; } = PersistentTrie<string, int>.Empty();

        [Persist(PersistencePolicy.UserProfile, "tirro.model.progression")]
        public List<Visit> Progression { get; init; } = [];
    }

    public ProfileTests() => Wait(Cloud.Accounts.SignInAnonymouslyAsync());

    private DatabaseReference Profile =>
        Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/apps/tirro");

    /// <summary>
    /// Creates a new persistence at each access, so a load does not depend on what the instance
    /// used for saving remembers.
    /// </summary>
    private ModelPersistence Persistence => new([typeof(Model).Assembly], new FirebaseModelPersistence(Profile));

    /// <summary>
    /// The loaded result is a function that takes a model and returns it with the stored values,
    /// here applied to a model with default values.
    /// </summary>
    private Model Load()
    {
        var load = Persistence.CreateDeserializer<Model>();
        Host.WaitUntil(() => !load.IsPending);
        return load.Value(new Model());
    }

    /// <summary>
    /// The dots before the first slash separate levels of the path, and a leading "tirro" is
    /// dropped. A dot after that slash belongs to a name and is escaped, so module_1_2.json ends in
    /// %2ejson.
    /// </summary>
    [Theory]
    [InlineData("tirro.model.daily_challenge/streak_count", "model/daily_challenge/streak_count")]
    [InlineData("tirro.model/content_visit/learn/module_1_2.json", "model/content_visit/learn/module_1_2%2ejson")]
    [InlineData("foo.bar/baz", "foo/bar/baz")]
    [InlineData("usage", "usage")]
    public void ConvertsKeysToPaths(string key, string path) => Assert.Equal(path, ProfilePaths.KeyToRtdbPath(key));

    /// <summary>
    /// Letters, digits and underscores stay. Other characters become % with two hex digits, %% with
    /// four or %%% with eight, depending on the size of the code. The fixed lengths keep a
    /// following digit apart: "€5" gives %%20ac and then 5. A name that is empty or begins with a
    /// digit gets a § in front; a real § is itself escaped, so the two cannot be confused.
    /// </summary>
    [Theory]
    [InlineData("2nd", "§2nd")]
    [InlineData("", "§")]
    [InlineData("§x", "§%a7x")]
    [InlineData("café", "caf%e9")]
    [InlineData("€5", "%%20ac5")]
    [InlineData("\U0001F600%", "%%%0001f600%25")]
    [InlineData("x-y z_9", "x%2dy%20z_9")]
    public void EscapesAndUnescapesNames(string name, string escaped)
    {
        Assert.Equal(escaped, ProfilePaths.EscapeKey(name));
        Assert.Equal(name, ProfilePaths.UnescapeKey(escaped));
    }

    [Fact]
    public void RestoresASavedModel()
    {
        DateTime day = new(2024, 3, 5, 0, 0, 0, DateTimeKind.Unspecified);
        var save = Persistence.CreateSerializer<Model>();
        // The keys "learn/a.json" and "learn" are chosen on purpose: in a tree of paths, learn
        // would be a value and the parent of another value at once. Both have to come back.
        Model model = new()
        {
            Tuning = Tuning.Baritone, Streak = 7, Progression = [new(3), new(4)],
            Favourites = PersistentTrie<string, DateTime>.Empty().Assoc("songs/1 song.ogg", day),
            Lessons = PersistentTrie<string, string>.Empty().Assoc("learn/a.json", "1,2").Assoc("learn", "3"),
            Visits = PersistentTrie<string, int>.Empty().Assoc("learn/a.json", 2).Assoc("b", 1),
        };
        save(model);
        // The second save differs only by a removed visit, so the entry b must disappear from the
        // database and not just from memory.
        save(model with { Visits = model.Visits.Dissoc("b") });
        Wait(Cloud.SettleAsync());
        var loaded = Load();
        Assert.Equal((Tuning.Baritone, 7), (loaded.Tuning, loaded.Streak));
        Assert.Equal([new("songs/1 song.ogg", day)], loaded.Favourites);
        Assert.Equal([new("learn/a.json", 2)], loaded.Visits);
        Assert.Equal(("1,2", "3"), (loaded.Lessons["learn/a.json"], loaded.Lessons["learn"]));
        Assert.Equal([3, 4], loaded.Progression.Select(p => p.Count));
    }

    [Fact]
    public void MovesAValueFromItsOldPath()
    {
        // In the old layout the first part of the key was one escaped name, with %2e for each dot,
        // instead of several levels.
        Wait(Profile.Child("tirro%2emodel%2edaily_challenge/streak_count").SetValueAsync(5));
        Assert.Equal(5, Load().Streak);
        Wait(Cloud.SettleAsync());
        var profile = Wait(Profile.GetValueAsync());
        // Loading alone moves the value: it is now at the new path and the old node is gone. The
        // database returns whole numbers as long, hence 5L.
        Assert.Equal(
            (5L, false),
            (
                profile.Child("model/daily_challenge/streak_count").Value,
                profile.HasChild("tirro%2emodel%2edaily_challenge")));
    }

    [Fact]
    public void LogsAnEntryThatReplacesAnother()
    {
        Wait(Profile.Child("model/content_visit/learn").SetValueAsync(1));
        var persistence = new FirebaseModelPersistence(Profile);
        // The key is unrelated to the entries below. The finished read comes first so that the
        // stored profile is known when the conflict has to be noticed.
        var read = persistence.Deserialize("tirro.model/ukulele_tuning", typeof(Tuning));
        Host.WaitUntil(() => !read.IsPending);
        persistence.Serialize("tirro.model/content_visit/songs/", 2);
        Assert.DoesNotContain(Host.Log, l => l.Text.Contains("takes the place"));
        // The node learn already holds the value 1 and cannot keep it once it gets a child, so the
        // loss is logged. The write to songs/ before it displaces nothing.
        persistence.Serialize("tirro.model/content_visit/learn/a.json", 2);
        Assert.Single(Host.Log, l => l.Text.Contains("takes the place of \"model/content_visit/learn\""));
    }

    [Fact]
    public void NeverOverwritesAProfileThatCannotBeRead()
    {
        Wait(Profile.Child("model/daily_challenge/streak_count").SetValueAsync(40));
        Wait(Profile.Child("usage/session_count").SetValueAsync(12));
        // Only reads fail, so a wrong write would go through and show up in the checks below.
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        var load = Persistence.CreateDeserializer<Model>();
        Host.WaitUntil(() => !load.IsPending);
        // The load has to fail rather than return default values, which a later save could write
        // over the real profile.
        Assert.IsType<PersistenceUnavailableException>(load.Error);
        var count = Wait(new FirebaseProfilePersistentValueFactory(Profile).CreateForKey("usage/session_count", 0));
        // The count starts from a default because the stored 12 could not be read. Raising it must
        // leave the stored value alone.
        count.Value++;
        Cloud.Interceptor = null;
        Wait(Cloud.SettleAsync());
        Assert.Equal(40, Load().Streak);
        Assert.Equal(
            12, Wait(new FirebaseProfilePersistentValueFactory(Profile).CreateForKey("usage/session_count", 0)).Value);
    }

    /// <summary>The first favourite is written with its whole collection, the second one alone.</summary>
    [Fact]
    public void RepeatingTheWriteOfACollectionKeepsLaterEntries()
    {
        var save = Persistence.CreateSerializer<Model>();
        var attempts = 0;
        // Fails only the first call that ends at the collection itself; the path of a single
        // favourite ends differently. When the whole collection is sent again, it must include b,
        // or it would wipe out the entry written in the meantime.
        Cloud.Interceptor = call => call.EndsWith("/favourites", StringComparison.Ordinal) && ++attempts == 1
            ? Task.FromException(new CloudException(CloudError.Network, "Broken.")) : null;
        Model model = new() { Favourites = PersistentTrie<string, DateTime>.Empty().Assoc("a", DateTime.UnixEpoch) };
        save(model);
        save(model with { Favourites = model.Favourites.Assoc("b", DateTime.UnixEpoch) });
        Host.StepUntil(() => Load().Favourites.Keys.Order().SequenceEqual(["a", "b"]));
    }

    [Fact]
    public void WritesAValueAgainAfterAFailureAndWhenItIsChangedBack()
    {
        var streak = Profile.Child("model/daily_challenge/streak_count");
        Wait(streak.SetValueAsync(5));
        Stage.GetState<ProfileWriter>().OwnershipClaim = (Profile.Child("owner"), "");
        var persistence = Persistence;
        var load = persistence.CreateDeserializer<Model>();
        Host.WaitUntil(() => !load.IsPending);
        var save = persistence.CreateSerializer<Model>();
        TaskCompletionSource answer = new();
        // The first write of the streak fails and the second one waits for its answer. Once the
        // queue is empty, calls pass unhindered.
        Queue<Task> answers = new([Task.FromException(new CloudException(CloudError.Network, "Broken.")), answer.Task]);
        // TryDequeue stands last in the condition, so other calls do not use up an answer.
        Cloud.Interceptor = call => call.EndsWith("/streak_count", StringComparison.Ordinal)
            && call.StartsWith("write", StringComparison.Ordinal) && answers.TryDequeue(out var next) ? next : null;
        save(new() { Streak = 6 });
        save(new() { Streak = 7 });
        Host.StepUntil(() => Host.Log.Any(static line => line.Text.Contains("streak_count is not saved yet")));
        answer.SetResult();
        Host.StepUntil(() => Wait(streak.GetValueAsync()).Value is 7L);
        // 5 is the value that was loaded at the start. It still has to be written, because the
        // database has held 7 since then.
        save(new() { Streak = 5 });
        Host.StepUntil(() => Wait(streak.GetValueAsync()).Value is 5L);
    }

    [Fact]
    public void ReadsSingleValuesByType()
    {
        FirebaseProfilePersistentValueFactory factory = new(Profile);
        DateTime time = new(2024, 5, 1, 12, 0, 30, 250, DateTimeKind.Local);
        // Creating the value with a default also stores it; nothing else in this test writes it.
        Wait(factory.CreateForKey("usage/session_begin", time));
        Wait(Cloud.SettleAsync());
        Assert.EndsWith("+00:00", (string)Wait(Profile.Child("usage/session_begin").GetValueAsync()).Value!);
        // The time is stored as UTC text in whole seconds and read back as local time, so
        // 12:00:30.250 returns as 12:00:30.
        Assert.Equal(time.AddMilliseconds(-250), Wait(factory.CreateForKey<DateTime>("usage/session_begin")).Value);
        Assert.False(Wait(factory.CreateForKey<int>("usage/none")).Exists);
    }
}
