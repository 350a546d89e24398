/*
 * Saves models through ModelPersistence to the preferences and a cloud profile, then loads them
 * again and compares. A test usually creates a serializer, saves, waits for the cloud to settle
 * and calls Load, which reads with a new persistence as a restarted program would. Some tests
 * write damaged or old data straight into the profile, or let cloud calls fail through the
 * interceptor. Collect gathers logged errors throughout, so that a test can also demand that
 * loading was silent or complained exactly once.
 */
using Backend;
using Orvo.Music.Instrument;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

/// <summary>Stores the learner's model in the preferences and the profile, and loads it like a restart.</summary>
public sealed class StoredModelTests : CloudTest
{
    /// <summary>
    /// Whole seconds only, because keys such as "2024-03-04 17:04:09" have no room for fractions.
    /// </summary>
    private static readonly DateTime Monday = new(2024, 3, 4, 17, 4, 9, DateTimeKind.Utc);

    private readonly List<LogLine> _errors = [];

    public StoredModelTests()
    {
        // Listening starts before the sign-in so that its errors count too. The sign-in itself
        // must come before any use of Profile, whose path contains the user's id.
        LogOutput.LineWritten += Collect;
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
    }

    private DatabaseReference Profile =>
        Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/apps/tirro");

    /// <summary>
    /// Each access creates a new persistence that has loaded nothing yet. Tests that save what they
    /// have loaded therefore keep one in a variable and use it for both.
    /// </summary>
    private ModelPersistence Persistence => new(
        [typeof(TirroModel).Assembly], new PlayerPrefsPersistence(),
        new FirebaseModelPersistence(Profile, historyCollections: ProfileSync.HistoryCollections));

    protected override void CleanUp()
    {
        // The event is static and would otherwise keep this instance alive and collecting during
        // later tests.
        LogOutput.LineWritten -= Collect;
        base.CleanUp();
    }

    [Fact]
    public void RestoresAllStoredValues()
    {
        ChordHistoryDatapoint played = new()
        {
            songId = "1024", labels = ["C", "G7"], repetitions = [3, 1], totalChords = [4, 2],
            percentages = [0.75f, 0.5f], timeStamp = new(2024, 3, 4, 17, 4, 9),
        };
        TirroModel model = new()
        {
            ProfileData = new() { UserProps = Map("mainfocus", "Play songs"), IsLeftHanded = true },
            TunePage = new() { Mode = TunerMode.Chromatic, ActiveString = 2 },
            TirrookeData = new() { StreamVersioPreference = SongStreamVersion.BandNoVocals, TuneTutorialShown = true },
            MySongs = new()
            {
                Favourites = Map("river", Monday), PlayHistory = Map("1 hill.ogg", Monday), HiddenSongs = ["a", "b"],
                Playlists = Map("x1", new PlaylistData("Evenings", Monday, "abc", ["river", "hill"])),
            },
            StrumPracticeData = new() { StrumSoundType = [StrumSoundType.Metronome, StrumSoundType.BackingTrack] },
            NotificationData = new() { NotificationsScheduled = ["n1"], ReminderDays = [false, true] },
            InstrumentDefinitionData = new(TuningType.Baritone),
            ContentVisits = new() { ContentVisitState = Map("learn/module_1.json", ContentState.Completed) },
            ProgressionData = new()
            {
                ProgressionEvents = Map("1", new ProgressionEvent
                {
                    id = "karaoke/river", progressionSubtype = ProgressionSubtype.SongPlay, Timestamp = Monday,
                }),
                CategoryLevelData = new() { SkillsXp = 40 },
            },
            PracticeSessionData = new()
            {
                CurrentPracticeSession = new(Monday, [new("Strum", "", "strum", "3", "strum")], Monday, true, true),
            },
            EarTrainingProgress = new()
            {
                Level = 2.5f, Flashcards = Map("f1", new EarTrainingFlashcardMasteryData { Views = 2 }),
                Progress = Map("t1", new EarTrainingTopicProgressData { Name = "Thirds", Progress = 0.5f }),
            },
            DailyChallengeData = new() { StreakCount = 5, Objectives = [new() { Id = "o", TargetValue = 4 }] },
            ProfileLoaded = true,
            UsageData = new() { sessionCount = 7, firstLaunch = "20240304", sessionBegin = new(2024, 3, 4, 8, 0, 0) },
            ChordHistory = new() { HistoryDatapoints = [played] },
            VideoSubtitles = false,
        };
        Persistence.CreateSerializer<TirroModel>()(model);
        // The serializer returns before the cloud has stored everything, so each test waits here
        // before it loads.
        Wait(Cloud.SettleAsync());

        var loaded = Load();
        Assert.Equal(model.ProfileData, loaded.ProfileData);
        // The active string was 2 when saved but is 0 again, as it is not stored.
        Assert.Equal((TunerMode.Chromatic, 0), (loaded.TunePage.Mode, loaded.TunePage.ActiveString));
        Assert.Equal(model.TirrookeData, loaded.TirrookeData);
        Assert.Equal(model.MySongs.Favourites, loaded.MySongs.Favourites);
        // Recently played songs are derived from the play history, which is the part that was set
        // above.
        Assert.Equal(["1 hill.ogg"], loaded.MySongs.RecentlyPlayed);
        Assert.Equal(["a", "b"], loaded.MySongs.HiddenSongs);
        var playlist = loaded.MySongs.Playlists["x1"];
        Assert.Equal(("Evenings", Monday, "abc"), (playlist.name, playlist.Modified, playlist.origin));
        Assert.Equal(["river", "hill"], playlist.Songs);
        Assert.Equal([StrumSoundType.Metronome, StrumSoundType.BackingTrack], loaded.StrumPracticeData.StrumSoundType);
        Assert.Equal(["n1"], loaded.NotificationData.NotificationsScheduled);
        Assert.Equal([false, true], loaded.NotificationData.ReminderDays);
        Assert.Equal(model.InstrumentDefinitionData, loaded.InstrumentDefinitionData);
        Assert.Equal(model.ContentVisits, loaded.ContentVisits);
        Assert.Equal(model.ProgressionData, loaded.ProgressionData);
        var session = loaded.PracticeSessionData.CurrentPracticeSession;
        Assert.Equal((Monday, true), (session.Timestamp, session.Animate));
        Assert.Equal(model.PracticeSessionData.CurrentPracticeSession.Tasks, session.Tasks);
        Assert.Equal(model.EarTrainingProgress, loaded.EarTrainingProgress);
        Assert.Equal(model.DailyChallengeData.Objectives, loaded.DailyChallengeData.Objectives);
        Assert.Equal((5, true), (loaded.DailyChallengeData.StreakCount, loaded.DailyChallengeData.ShowShortcutInfo));
        Assert.Equal(model.UsageData, loaded.UsageData);
        var point = Assert.Single(loaded.ChordHistory.HistoryDatapoints);
        // The time was created without a kind; the comparison still works because the equality of
        // dates ignores it.
        Assert.Equal((played.songId, played.timeStamp), (point.songId, point.timeStamp));
        Assert.Equal(played.percentages, point.percentages);
        // ProfileLoaded was true when saved and must be false after loading, since it describes
        // the running program and not the learner.
        Assert.Equal((false, false), (loaded.VideoSubtitles, loaded.ProfileLoaded));
        Assert.Empty(_errors);
    }

    [Fact]
    public void RestoresANewModel()
    {
        TirroModel fresh = new();
        Persistence.CreateSerializer<TirroModel>()(fresh);
        Wait(Cloud.SettleAsync());
        var loaded = Load();
        Assert.Equal(fresh.ProgressionData, loaded.ProgressionData);
        Assert.Equal(fresh.ContentVisits, loaded.ContentVisits);
        Assert.Equal(fresh.UsageData, loaded.UsageData);
        Assert.Empty(loaded.MySongs.HiddenSongs);
        // An unset list of reminder days stays null, and so do the tasks below, whereas hidden
        // songs are an empty list.
        Assert.Null(loaded.NotificationData.ReminderDays);
        Assert.Null(loaded.PracticeSessionData.CurrentPracticeSession.Tasks);
        Assert.Empty(_errors);
    }

    [Fact]
    public void SkipsAnInvalidPlaylist()
    {
        PlaylistData evenings = new("Evenings", Monday, null, ["river"]);
        var playlists = Map("x1", evenings).Assoc("x2", evenings);
        Persistence.CreateSerializer<TirroModel>()(new() { MySongs = new() { Playlists = playlists } });
        Wait(Cloud.SettleAsync());
        // Damages one of two equal playlists after saving. Only that one may be missing
        // afterwards, with a single error.
        Wait(Profile.Child("model/playlists/x1/modified").SetValueAsync("soon"));
        Assert.Equal(["x2"], Load().MySongs.Playlists.Keys);
        Assert.Single(_errors);
    }

    [Fact]
    public void KeepsInvalidEntriesInTheCloud()
    {
        Wait(Profile.Child("model/playlists").SetValueAsync(new Dictionary<string, object?>
        {
            ["x1"] = new Dictionary<string, object?> { ["name"] = "Later", ["modified"] = "soon" },
            ["x2"] = new Dictionary<string, object?> { ["name"] = "Now", ["modified"] = Monday.ToString("O") },
        }));
        Wait(Profile.Child("model/chord_manager/1024/someday/totalChords").SetValueAsync(4));
        var persistence = Persistence;
        // Loading skips both invalid entries, so the model no longer contains them. A save that
        // wrote whole collections would delete them from the cloud.
        var loaded = Load(persistence);
        var save = persistence.CreateSerializer<TirroModel>();
        // Flipping the value makes sure that there is a change to save, whatever was loaded.
        save(loaded with { VideoSubtitles = !loaded.VideoSubtitles });
        Wait(Cloud.SettleAsync());
        var profile = Wait(Profile.GetValueAsync());
        Assert.Equal("Later", profile.Child("model/playlists/x1/name").Value);
        // The number was written as an int but is read as a long.
        Assert.Equal(4L, profile.Child("model/chord_manager/1024/someday/totalChords").Value);
    }

    [Fact]
    public void WritesOnlyNewEntriesOfTheHistory()
    {
        ChordHistoryDatapoint played = new()
        {
            songId = "1024", labels = ["C"], repetitions = [3], totalChords = [4], percentages = [0.75f],
            timeStamp = Monday,
        };
        Persistence.CreateSerializer<TirroModel>()(new()
        {
            ProgressionData = new()
            {
                ProgressionEvents = Map("1", new ProgressionEvent { id = "a", Timestamp = Monday }),
            },
            ChordHistory = new() { HistoryDatapoints = [played] },
        });
        Wait(Cloud.SettleAsync());

        var persistence = Persistence;
        var model = Load(persistence);
        var save = persistence.CreateSerializer<TirroModel>();
        // Saves the loaded model once before any calls are recorded, so that the list below
        // contains only what the next change causes.
        save(model);
        Wait(Cloud.SettleAsync());
        var events = model.ProgressionData.ProgressionEvents;
        model = model with
        {
            ProgressionData = model.ProgressionData with
            {
                ProgressionEvents = events.Assoc("2", new() { id = "b", Timestamp = Monday }),
            },
            ChordHistory = new()
            {
                HistoryDatapoints =
                    [.. model.ChordHistory.HistoryDatapoints, played with { timeStamp = Monday.AddDays(1) }],
            },
        };
        List<string> writes = [];
        // The interceptor sees each call to the cloud. Returning null lets the call go on, and the
        // text after the profile's path is what the checks compare.
        Cloud.Interceptor = call =>
        {
            writes.Add(call.Split("/apps/tirro/")[^1]);
            return null;
        };
        save(model);
        Wait(Cloud.SettleAsync());
        // One play and one event were added, so two paths are written: the play under its song and
        // time, the event "2" under its key with a § in front.
        Assert.Equal(["model/chord_manager/1024/2024-03-05 17:04:09", "model/progression/§2"], writes.Order());
        // These loads pass through the interceptor as well, which is why the list is cleared
        // before the next check.
        Assert.Equal(model.ProgressionData, Load().ProgressionData);
        Assert.Equal([5, 4], Load().ChordHistory.HistoryDatapoints.Select(static point => point.timeStamp.Day));

        // The recent song remains.
        writes.Clear();
        // The time equals that of the last play, so With replaces that play, and only its entry is
        // written. The result is not assigned to model, which keeps the former repetitions.
        save(model with
        {
            ChordHistory = model.ChordHistory.With(played with { timeStamp = Monday.AddDays(1), repetitions = [4] }),
        });
        Wait(Cloud.SettleAsync());
        Assert.StartsWith("model/chord_manager/1024/2024-03-05 17:04:09", Assert.Single(writes));
        Assert.Equal([4, 3], Load().ChordHistory.HistoryDatapoints.Select(static point => point.repetitions[0]));

        // A guest's activities all come at once.
        events = Enumerable.Range(2, 200).Aggregate(
            events, static (all, number) => all.Assoc($"{number}", new() { id = "c", Timestamp = Monday }));
        // The numbers run from 2 to 201 and are added to event 1, which makes 201 events. Number 2
        // replaces the event stored before.
        save(model with { ProgressionData = model.ProgressionData with { ProgressionEvents = events } });
        Wait(Cloud.SettleAsync());
        Assert.Equal(201, Load().ProgressionData.ProgressionEvents.Count);

        // An empty progression must also remove what is stored, or the old events would return
        // with the next load.
        save(model with { ProgressionData = new() });
        Wait(Cloud.SettleAsync());
        Assert.Empty(Load().ProgressionData.ProgressionEvents);
    }

    /// <summary>Stored events give the same answers as before.</summary>
    [Fact]
    public void ManyEventsAreEqualAfterReading()
    {
        var events = Enumerable.Range(1, 2500).ToTrie(
            static number => $"{number}", static number => new ProgressionEvent
            {
                id = $"song {number % 7}", progressionSubtype = (ProgressionSubtype)(number % 5),
                Timestamp = Monday.AddHours(number), streakItem = number % 2 == 0,
            });
        Persistence.CreateSerializer<TirroModel>()(new() { ProgressionData = new() { ProgressionEvents = events } });
        Wait(Cloud.SettleAsync());

        var persistence = Persistence;
        var model = Load(persistence);
        var read = model.ProgressionData.ProgressionEvents;
        // Loaded events come as a table of their own type instead of the trie they were saved
        // from. The following checks make sure that both types answer alike, with equality holding
        // in either direction.
        Assert.IsType<EventTable>(read);
        Assert.Equal((true, true, 2500), (read.Equals(events), events.Equals(read), read.Count));
        Assert.Equal((events["999"], false), (read["999"], read.ContainsKey("2501")));
        ProgressionEvent other = new() { id = "other", Timestamp = Monday };
        // Covers the three kinds of change: 2501 is new, 7 is replaced and 10 is removed. The same
        // steps on the original events must give an equal result.
        var changed = read.Assoc("2501", other).Assoc("7", other).Dissoc("10");
        Assert.True(events.Assoc("2501", other).Assoc("7", other).Dissoc("10").Equals(changed));
        // Changes has to name the removed key too, as the save that follows must delete it.
        Assert.Equal(["10", "2501", "7"], changed.Changes(read).Select(static change => change.Key).Order());

        persistence.CreateSerializer<TirroModel>()(
            model with { ProgressionData = model.ProgressionData with { ProgressionEvents = changed } });
        Wait(Cloud.SettleAsync());
        // The save started from a loaded table, so this also shows that its changes reach the
        // cloud completely.
        Assert.True(changed.Equals(Load().ProgressionData.ProgressionEvents));
        Assert.Empty(_errors);
    }

    /// <summary>Earlier versions stored only the number of each event type.</summary>
    [Theory]
    [InlineData("7", "2024-03-04 17:04:09", 1)]
    [InlineData("§7", "2024-03-04 17:04:09", 1)]
    [InlineData("§7", "soon", 0)]
    public void AnInvalidEventDoesNotAffectTheOthers(string name, string time, int count)
    {
        // The first event varies in name and time, and the second is always valid. Both names with
        // a readable time must give one event.
        Wait(Profile.Child("model/progression").SetRawJsonValueAsync(
            $$$"""
            {"{{{name}}}":{"id":"a","subtype":"Tune","streakItem":true,"timestamp":"{{{time}}}"},
            "§8":{"id":"b","subtype":"Jam","streakItem":true,"timestamp":"2024-03-05 17:04:09"}}
            """));
        var persistence = Persistence;
        var model = Load(persistence);
        var events = model.ProgressionData.ProgressionEvents;
        // The count is 1 if the first event can be read and 0 if not. With the time "soon" there
        // is thus one event and one error, otherwise two events and no error.
        Assert.Equal(1 + count, events.Count);
        // The § belongs to the stored name only; in the model the key is "8".
        Assert.Equal(("b", Monday.AddDays(1)), (events["8"].id, events["8"].Timestamp));
        Assert.Equal(1 - count, _errors.Count);
        var later = events.Assoc("9", new() { id = "c", Timestamp = Monday });
        persistence.CreateSerializer<TirroModel>()(
            model with { ProgressionData = model.ProgressionData with { ProgressionEvents = later } });
        Wait(Cloud.SettleAsync());
        // Saving after reading an old name must not leave the event behind twice or lose it.
        Assert.True(later.Equals(Load().ProgressionData.ProgressionEvents));
    }

    /// <summary>In local time, an event without a time would be dated before all others in half of the world.</summary>
    [Fact]
    public void ReadsAnEventWithoutATimeInUtc() =>
        Assert.Equal(DateTimeKind.Utc, new ProgressionEvent { Json = JsonNode.Object() }.Timestamp.Kind);

    [Fact]
    public void AddsNewPlaysToTheHistoryOnceItIsLoaded()
    {
        ChordHistoryDatapoint first = new()
        {
            songId = "1024", labels = ["C"], repetitions = [3], totalChords = [4], percentages = [0.75f],
            timeStamp = Monday,
        };
        // Where former versions stored them.
        Wait(Profile.Child("tirro%2emodel/chord_manager").SetRawJsonValueAsync(
            new ChordHistoryData { HistoryDatapoints = [first] }.Json.ToJson()));
        // A new persistence has to find the play at the old place, before anything has been saved
        // at the new one.
        Assert.Equal([4], Days(Load()));

        var persistence = Persistence;
        var model = Load(persistence);
        var save = persistence.CreateSerializer<TirroModel>();
        // Saves while the history has not been read yet. The play added next must therefore be
        // joined with the stored one later, and must not replace it.
        save(model);
        model = model with { ChordHistory = model.ChordHistory.With(first with { timeStamp = Monday.AddDays(1) }) };
        save(model);
        Wait(Cloud.SettleAsync());
        // The stored play comes first, then the new one. A history that took only the new play
        // would give just 5.
        Assert.Equal([4, 5], Days(model));
        model = model with { ChordHistory = model.ChordHistory.With(first with { timeStamp = Monday.AddDays(2) }) };
        save(model);
        Wait(Cloud.SettleAsync());
        // Within the running model, plays stay in the order in which they were added; after
        // loading, the newest is first.
        Assert.Equal([4, 5, 6], Days(model));
        Assert.Equal([6, 5, 4], Days(Load()));

        static IEnumerable<int> Days(TirroModel model) =>
            model.ChordHistory.HistoryDatapoints.Select(static point => point.timeStamp.Day);
    }

    /// <summary>Otherwise the learner would seem to have done nothing, and that would be saved.</summary>
    [Fact]
    public void FailsToLoadWithoutTheProgressionEvents()
    {
        // Only the call for the events fails. For all others the interceptor returns null, so they
        // go on as usual.
        Cloud.Interceptor = static call => call.EndsWith("model/progression", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken.")) : null;
        var load = Persistence.CreateDeserializer<TirroModel>();
        Host.WaitUntil(() => !load.IsPending);
        // The load has to end with this error and not with a model that lacks events. The test
        // reads it directly, because Load would ask for the value.
        Assert.IsType<PersistenceUnavailableException>(load.Error);
    }

    /// <summary>The history is requested again when the next song is opened.</summary>
    [Fact]
    public void RetriesTheHistoryAfterAFailure()
    {
        ChordHistoryDatapoint played = new()
        {
            songId = "1024", labels = ["C"], repetitions = [3], totalChords = [4], percentages = [0.75f],
            timeStamp = Monday,
        };
        Persistence.CreateSerializer<TirroModel>()(new() { ChordHistory = new() { HistoryDatapoints = [played] } });
        Wait(Cloud.SettleAsync());
        // Loading succeeds before the interceptor is set, because the plays are read only when
        // Prepare asks for them.
        var history = Load().ChordHistory;
        Cloud.Interceptor = static call => call.StartsWith("read", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.Network, "Broken.")) : null;
        // The failed read is logged, but the history remains usable and empty.
        Wait(history.Prepare());
        Cloud.Interceptor = null;
        Assert.Empty(history.HistoryDatapoints);
        Assert.Single(_errors);
        // The same history object asks again, now that reads succeed, so a failure must not be
        // remembered as an empty result.
        Wait(history.Prepare());
        Assert.Single(history.HistoryDatapoints);
    }

    [Fact]
    public void ReplacesEntriesStoredUnderOldNames()
    {
        Wait(Profile.Child("model/play_page_data/favourites").SetValueAsync(new Dictionary<string, object?>
        {
            ["1"] = Monday.ToString("O"),
            ["learn"] = new Dictionary<string, object?> { ["a"] = Monday.ToString("O") },
        }));
        var persistence = Persistence;
        var loaded = Load(persistence);
        var favourites = loaded.MySongs.Favourites;
        // Old data can be nested: the entry "a" below "learn" is read under the joined key
        // "learn/a".
        Assert.Equal(["1", "learn/a"], favourites.Keys.Order());
        favourites = favourites.Assoc("1", Monday.AddDays(1)).Dissoc("learn/a");
        persistence.CreateSerializer<TirroModel>()(
            loaded with { MySongs = loaded.MySongs with { Favourites = favourites } });
        Wait(Cloud.SettleAsync());
        // One favourite was changed and the other removed. If an old entry were left in the cloud,
        // the former time or "learn/a" would show up again here.
        Assert.Equal(favourites, Load().MySongs.Favourites);
        Assert.Empty(_errors);
    }

    /// <summary>
    /// Lower levels are ignored, so warnings don't disturb the tests that expect no errors.
    /// </summary>
    private void Collect(LogLine line)
    {
        if (line.Level == LogLevel.Error)
            _errors.Add(line);
    }

    private static IAssocable<string, T> Map<T>(string key, T value) =>
        PersistentTrie<string, T>.Empty().Assoc(key, value);

    /// <summary>
    /// Uses a new persistence, so everything returned comes from storage and not from the instance
    /// that saved it.
    /// </summary>
    private TirroModel Load() => Load(Persistence);

    private TirroModel Load(ModelPersistence persistence)
    {
        var load = persistence.CreateDeserializer<TirroModel>();
        Host.WaitUntil(() => !load.IsPending);
        // The loaded result is applied to a new model, from which values that were not stored keep
        // their defaults.
        return load.Value(new TirroModel());
    }
}
