/*
 * Checks how the progress of two computers is joined in one account. UseBoth gives the account a
 * common beginning, changes the model differently at home and at school, connects both in the
 * order that Meeting asks for, and reads the result on each. Every use of a computer is one run of
 * Work or LogInAfter: Start prepares a fresh model and sync, the profile is attached, a change is
 * applied, and the profile is detached. The changes are functions from model to model, built by
 * the helpers at the end. The host's start time and the stage's states are shared, so runs must
 * follow one another.
 */
using Backend;
using Ostra.Cloud.Firebase;
using Tirro.Challenge;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

/// <summary>A learner uses two computers without a network, or one of them before they log in there. Then the account
/// has what they did on both, and nothing twice.</summary>
public sealed class TwoComputersTests : LaunchedDevicesTest
{
    public enum Meeting
    {
        HomeConnectsFirst,
        SchoolConnectsFirst,
        /// <summary>
        /// Home also connects first here, but in addition it holds the claim in the account's owner
        /// node, which Start writes for it.
        /// </summary>
        HomeHasTheLastWord,

        /// <summary>At home, the learner isn't logged in yet.</summary>
        GuestAtHome,
    }

    /// <summary>
    /// The test cases only record events and never set XP. The amounts they expect come from
    /// ProfileRepair, which Work runs with these rules: two different songs at 10 each give 20 XP.
    /// </summary>
    private static readonly ProgressionMetaData Rules = new()
    {
        UkuleleLevelScaling = new(ProgressionCategory.UkuleleLevel, 1, 1, 1, 1),
        Nodes =
        [
            new(ProgressionCategory.Songs, ProgressionSubtype.SongPlay, 10),
            new(ProgressionCategory.Chords, ProgressionSubtype.BronzeCompletionChords, 10),
            new(ProgressionCategory.Skill, ProgressionSubtype.CompleteModuleSkill, 10),
            new(ProgressionCategory.Routine, ProgressionSubtype.ActivateStreak, 10),
        ],
    };

    /// <summary>What the learner does at home and at school, and what the account has then.</summary>
    private static readonly Case[] Cases =
    [
        new(
            Play("101"), Play("102"),
            static m => $"{m.ProgressionData.ProgressionEvents.Values.Count(static done =>
                done.progressionSubtype == ProgressionSubtype.SongPlay)} songs, "
                + $"{m.ProgressionData.CategoryLevelData.SongsXp} XP",
            "2 songs, 20 XP"),
        // Yesterday's full chest is paid out on both.
        new(GetReward(1), GetReward(2), static m => $"{m.ProgressionData.CategoryLevelData.ChordsXp} XP", "10 XP"),
        // Both have completed the first module, and one of them the second.
        new(
            m => CompleteModule(1, 3)(CompleteModule(2, 4)(m)), CompleteModule(1, 5),
            static m => $"{m.ProgressionData.CategoryLevelData.SkillsXp} XP", "20 XP"),
        // The week's streak was activated on both, on different pages.
        new(
            Record("home/", ProgressionSubtype.ActivateStreak), Record("learn/", ProgressionSubtype.ActivateStreak),
            static m => $"{m.ProgressionData.CategoryLevelData.RoutineXp} XP", "10 XP"),
        new(
            ClaimStars(ProgressionCategory.Songs), ClaimStars(ProgressionCategory.Skill),
            static m => $"{m.ProgressionData.CategoryLevelData.SongsLevel} "
                + $"{m.ProgressionData.CategoryLevelData.SkillsLevel}", "3 3"),
        new(Learn(1), Learn(2), static m => List(m.ContentVisits.GetCompletedLessons("module_1_1")), "1 2"),
        new(
            See("practice/chord/?id=C", ContentState.Visited), Practise("practice/chord/?id=C"),
            static m => $"{m.ContentVisits.GetContentVisitState("practice/chord/?id=C")}", "Completed"),
        new(
            Practise("practice/chord/?id=F"), See("practice/chord/?id=F", ContentState.Visited),
            static m => $"{m.ContentVisits.GetContentVisitState("practice/chord/?id=F")}", "Completed"),
        new(
            ChangeSongs(static songs => songs with { Favourites = songs.Favourites.Assoc("101", At(1)) }),
            ChangeSongs(static songs => songs with { Favourites = songs.Favourites.Assoc("102", At(2)) }),
            static m => List(m.MySongs.FavouriteSongs), "101 102"),
        new(
            ChangeSongs(static songs => songs with { HiddenSongs = [.. songs.HiddenSongs, "101"] }),
            ChangeSongs(static songs => songs with { HiddenSongs = [.. songs.HiddenSongs, "102"] }),
            static m => List(m.MySongs.HiddenSongs), "101 102"),
        new(
            ChangeSongs(static songs => songs with { PlayHistory = songs.PlayHistory.Assoc("101", At(1)) }),
            ChangeSongs(static songs => songs with { PlayHistory = songs.PlayHistory.Assoc("102", At(2)) }),
            static m => string.Join(' ', m.MySongs.RecentlyPlayed.Except(["103"])), "102 101"),
        new(
            static m => m with { ChordLibraryData = new() { FavouriteChords = ["C"] } },
            static m => m with { ChordLibraryData = new() { FavouriteChords = ["F"] } },
            static m => List(m.ChordLibraryData.FavouriteChords), "C F"),
        new(
            PlayChords("101"), PlayChords("102"),
            static m => List(m.ChordHistory.HistoryDatapoints.Select(static played => played.songId)), "101 102"),
        new(
            Rate("101", 3, At(2)), Rate("102", 1, At(1)),
            static m => $"{m.ProgressionData.SongSelfAssessmentEvents["101"].starAmount} "
                + $"{m.ProgressionData.SongSelfAssessmentEvents["102"].starAmount}",
            "3 1"),
        new(
            Claim("basics"), Claim("chords"),
            static m => List(m.ProgressionData.DiplomasEvents.Keys), "basics chords"),
        // No module is locked again, nor forgotten.
        new(
            static m => m with { ContentVisits = m.ContentVisits.WithSkip("standard", 5).WithSkip("baritone", 3) },
            static m => m with { ContentVisits = m.ContentVisits.WithSkip("standard", 9).WithSkip("baritone", 2) },
            static m => $"{m.ContentVisits.GetSkip("standard")} {m.ContentVisits.GetSkip("baritone")}", "9 3"),
        new(
            static m => m with { ContentVisits = m.ContentVisits.WithKnown("standard", 12).WithKnown("baritone", 2) },
            static m => m with { ContentVisits = m.ContentVisits.WithKnown("standard", 4).WithKnown("baritone", 3) },
            static m => $"{m.ContentVisits.GetKnown("standard")} {m.ContentVisits.GetKnown("baritone")}", "12 3"),
    ];

    /// <summary>What the learner has changed on both, and last at home. Of two computers, the one that connects first
    /// wins.</summary>
    private static readonly Case[] GuestCases =
    [
        new(
            static m => m with { ContentVisits = m.ContentVisits.WithCollectionLessonCompleted("module_1_2", 1) },
            static m => m with { ContentVisits = m.ContentVisits.WithCollectionLessonCompleted("module_1_2", 2) },
            static m => List(m.ContentVisits.GetCompletedLessons("module_1_2")), "1 2"),
        new(
            Rate("103", 3, At(2)), Rate("103", 1, At(1)),
            static m => $"{m.ProgressionData.SongSelfAssessmentEvents["103"].starAmount}", "3"),
        new(
            ChangeSongs(static songs => songs with { PlayHistory = songs.PlayHistory.Assoc("103", At(9)) }),
            ChangeSongs(static songs => songs with { PlayHistory = songs.PlayHistory.Assoc("103", At(0)) }),
            static m => m.MySongs.RecentlyPlayed[0], "103"),
        // The account stores an hour, but has no days.
        new(
            static m => m with { NotificationData = new() { ReminderDays = [true], ReminderTime = 18 } },
            static m => m with { NotificationData = new() { ReminderTime = 8 } },
            static m => $"{m.NotificationData.ReminderDays?.Count} {m.NotificationData.ReminderTime}", "1 18"),
    ];

    [Theory]
    [InlineData(Meeting.HomeConnectsFirst)]
    [InlineData(Meeting.SchoolConnectsFirst)]
    [InlineData(Meeting.HomeHasTheLastWord)]
    [InlineData(Meeting.GuestAtHome)]
    public void NothingIsLostOrCountedTwice(Meeting meeting)
    {
        // The guest cases change the same thing on both sides and expect the value from home to
        // win, which holds only if home logs in last.
        Case[] cases = meeting == Meeting.GuestAtHome ? [.. Cases, .. GuestCases] : Cases;
        // All cases are applied to one model in a single run, so they must not disturb each other.
        // That is why the case on recently played songs leaves out 103, which a guest case adds.
        UseBoth(
            meeting, ClaimStars(ProgressionCategory.Chords), m => cases.Aggregate(m, static (learner, tested) => tested.Home(learner)),
            m => cases.Aggregate(m, static (learner, tested) => tested.School(learner)),
            m => Assert.Equal(cases.Select(static c => c.Expected), cases.Select(tested => tested.Read(m))));
    }

    /// <summary>
    /// Song 100 is in the account before the computers part, so both copies of the playlist contain
    /// it. It may appear only once after joining.
    /// </summary>
    [Theory]
    [InlineData(Meeting.HomeConnectsFirst)]
    [InlineData(Meeting.SchoolConnectsFirst)]
    public void APlaylistGetsTheSongsOfBoth(Meeting meeting) => UseBoth(
        meeting, AddToPlaylist("100"), AddToPlaylist("101"), AddToPlaylist("102"),
        static m => Assert.Equal("100 101 102", List(m.MySongs.Playlists["mine"].Songs)));

    /// <summary>The chest asks for four songs.</summary>
    /// <param name="before">The songs that the account has played today. If there are none, each computer creates its
    /// own challenge.</param>
    [Theory]
    [InlineData(0, 1, 2, "3/4")]
    [InlineData(0, 3, 2, "4/4 full")]
    [InlineData(1, 1, 1, "3/4")]
    [InlineData(1, 0, 1, "2/4")]
    [InlineData(1, 3, 3, "4/4 full opened")]
    public void SongsOfBothFillAChest(int before, int home, int school, string expected)
    {
        foreach (var meeting in Enum.GetValues<Meeting>())
        {
            // Without earlier songs, the account gets yesterday's challenge, and each computer
            // creates its own for today. Otherwise both go on from the same chest, whose earlier
            // songs count once: 1 before, 1 at home and 1 at school make 3/4. Sums stop at the
            // target, so 3 and 2 give 4/4. In the row that ends with "opened", school fills its
            // chest with 1 + 3 songs and opens it.
            UseBoth(
                meeting, before == 0 ? Challenge(-1) : Fill(before), Fill(home),
                m => expected.EndsWith("opened") ? Open(Fill(school)(m)) : Fill(school)(m),
                m => Assert.Equal(expected, ReadChests(m)));
        }
    }

    /// <summary>The days on which the account was last used, and then the computers, counted from today.</summary>
    [Theory]
    [InlineData(-1, -1, 0, "1/4")] // What was done at home yesterday is no progress of today.
    [InlineData(-90, 0, -1, "3/4")] // The computer at home was off for months.
    [InlineData(-1, -1, 0, "1/4, 4/4 full", 4)] // Yesterday's full chest is paid out by the next start.
    public void EachDayHasItsOwnChests(int before, int home, int school, string expected, int songsAtHome = 3)
    {
        // A guest at home is left out because UseBoth ignores the days in that case.
        foreach (var meeting in new[] { Meeting.HomeConnectsFirst, Meeting.SchoolConnectsFirst })
        {
            // In the first row, home adds 3 songs to yesterday's chest and school adds 1 to a new
            // chest of today, so 1/4 remains. With 4 songs at home, yesterday's chest is full and
            // stays in the list behind today's until it is paid out.
            UseBoth(
                meeting, Challenge(before), Fill(songsAtHome), Fill(1), m => Assert.Equal(expected, ReadChests(m)), home, school);
        }
    }

    /// <summary>
    /// Start leaves its handler on the static event after the last run, so it has to be removed
    /// here.
    /// </summary>
    protected override void CleanUp()
    {
        MutableObservable.OnUpdateQueued -= Apply;
        base.CleanUp();
    }

    private static void Apply() => MainThread.Post(MutableObservable.ApplyUpdateBatch);

    /// <summary>
    /// The path depends on who is signed in on that computer at the moment of the call. Once both
    /// use the same account, they get the same node.
    /// </summary>
    private static DatabaseReference Profile(Cloud computer) =>
        computer.Database.Root.Child($"v1/users/{computer.Accounts.CurrentUser!.Uid}/apps/tirro");

    /// <summary>Uses two computers before they are connected, and checks the account's progress on both.</summary>
    private void UseBoth(
        Meeting meeting, Func<TirroModel, TirroModel> before, Func<TirroModel, TirroModel> atHome,
        Func<TirroModel, TirroModel> atSchool, Action<TirroModel> check, int homeDay = 0, int schoolDay = 0)
    {
        // The names and the address contain the meeting, so a test that loops over meetings gets
        // new computers and a new account each time.
        var (home, school) = (AddDevice($"home {meeting}"), AddDevice($"school {meeting}"));
        EmailCredential noa = new($"noa.{meeting}@example.org", "four strings");
        Wait(school.Accounts.CreateUserAsync(noa));
        // Runs while school is online, so the account already has this progress when home signs
        // in. Home thus starts from the same state.
        Work(school, before);
        if (meeting == Meeting.GuestAtHome)
        {
            // School finishes online before home logs in, so the account is complete when the
            // guest's progress is added to it. The days play no part here.
            Work(school, atSchool);
            LogInAfter(home, atHome, noa);
        }
        else
        {
            Wait(home.Accounts.SignInAsync(noa));
            var today = Host.Time.Start;
            // Each computer works on its own day, counted from the same today. The start time is
            // put back before they connect, so the joining happens today.
            Host.Time.Start = today.AddDays(homeDay);
            Work(home, atHome, isOffline: true, hasLastWord: meeting == Meeting.HomeHasTheLastWord);
            Host.Time.Start = today.AddDays(schoolDay);
            Work(school, atSchool, isOffline: true);
            Host.Time.Start = today;
            foreach (var computer in meeting == Meeting.SchoolConnectsFirst ? [school, home] : new[] { home, school })
            {
                computer.SimulatesOffline = false;
                // The first computer's changes must have reached the cloud before the second one
                // connects, or the order would not be the one under test.
                Wait(computer.SettleAsync());
                Host.Step(5);
            }
        }

        // Whoever reads the joined progress also stores it.
        foreach (var computer in new[] { home, school, home })
        {
            // Storing the same objectives in a new list is a change without new content, which
            // makes the run write the joined progress. Home is read again after school has
            // written, so anything counted twice on the way would show.
            check(Work(computer, static m => m with
            {
                DailyChallengeData = m.DailyChallengeData.WithObjectives([.. m.DailyChallengeData.Objectives]),
            }));
        }
    }

    /// <summary>Runs the program on a computer, and returns the learner's model at its end.</summary>
    private TirroModel Work(
        Cloud computer, Func<TirroModel, TirroModel> work, bool isOffline = false, bool hasLastWord = false)
    {
        var (model, sync) = Start(computer, hasLastWord);
        Wait(sync.SetProfileRtdbNodeAsync(Profile(computer)));
        // The network goes only after the profile has been read, because each computer must start
        // from the account's progress. It stays off after this run until UseBoth turns it on
        // again.
        computer.SimulatesOffline = isOffline;
        Wait(computer.SettleAsync());
        // The repair comes before the work, so it also sees what an earlier run joined. What the
        // work itself adds is only counted by the repair of a later run.
        Wait(Change(model, m => work(ProfileRepair.Repair(m, Rules))));
        // The model is read before the profile is detached, so the result doesn't depend on what
        // detaching does to it.
        var result = model.Value;
        Wait(sync.SetProfileRtdbNodeAsync(null));
        Host.Step(5);
        Wait(computer.SettleAsync());
        return result;
    }

    /// <summary>Works without an account, and then logs in.</summary>
    private void LogInAfter(Cloud computer, Func<TirroModel, TirroModel> work, EmailCredential account)
    {
        Wait(computer.Accounts.SignInAnonymouslyAsync());
        var (model, sync) = Start(computer, hasLastWord: false);
        Wait(sync.SetProfileRtdbNodeAsync(Profile(computer)));
        Wait(Change(model, work));
        // The mark must be set while the guest's profile is still attached, and stay until the
        // account's profile has loaded. Only then is it known where the progress goes.
        sync.KeepProgress(true);
        Wait(computer.Accounts.SignInAsync(account));
        // Profile now leads to the account instead of the guest, so the claim made in Start points
        // to the wrong node and has to be replaced before the new profile is attached.
        Stage.GetState<ProfileWriter>().OwnershipClaim = (Profile(computer).Child("owner/owner"), "");
        Wait(sync.SetProfileRtdbNodeAsync(Profile(computer)));
        sync.KeepProgress(false);
        Wait(sync.SetProfileRtdbNodeAsync(null));
        Wait(computer.SettleAsync());
    }

    private (MutableObservable<TirroModel> Model, ProfileSync Sync) Start(Cloud computer, bool hasLastWord)
    {
        // Clears what the previous run left on the stage, as a new program would start without it.
        // This has to come before the claim below, which is itself such a state.
        Host.Stage.ClearStates();
        // Removing the handler first keeps it subscribed once, however many runs a test makes.
        // Removing one that isn't there does nothing.
        MutableObservable.OnUpdateQueued -= Apply;
        MutableObservable.OnUpdateQueued += Apply;
        var owner = Profile(computer).Child("owner/owner");
        // Only this run writes its name into the owner node and claims the same name. The others
        // claim an empty one and leave the node alone. The write needs the network, which Work
        // switches off later.
        if (hasLastWord)
            Wait(owner.SetValueAsync("home"));
        Stage.GetState<ProfileWriter>().OwnershipClaim = (owner, hasLastWord ? "home" : "");
        MutableObservable<TirroModel> model = new(new());
        return (model, new(model));
    }

    private static async Task Change(IMutable<TirroModel> model, Func<TirroModel, TirroModel> change) =>
        await model.SwapAndCommit(change);

    /// <summary>
    /// Sorted, so that the order in which two computers were joined doesn't matter to a test.
    /// </summary>
    private static string List<T>(IEnumerable<T> items) => string.Join(' ', items.Order());

    private static DateTime At(int hour) => new(2030, 5, 15, hour, 0, 0, DateTimeKind.Utc);

    private static Func<TirroModel, TirroModel> Play(string song) =>
        Record($"karaoke/{song}/player/", ProgressionSubtype.SongPlay);

    private static Func<TirroModel, TirroModel> ClaimStars(ProgressionCategory category) => m => m with
    {
        ProgressionData = m.ProgressionData with
        {
            CategoryLevelData = m.ProgressionData.CategoryLevelData.With(
                category, m.ProgressionData.CategoryLevelData[category] with { Claimed = 3, Reached = 3 }),
        },
    };

    /// <summary>
    /// Both computers use the address of yesterday's chest but different keys. The two events
    /// therefore survive side by side after joining, and yet may pay only once: 10 XP, not 20.
    /// </summary>
    private static Func<TirroModel, TirroModel> GetReward(int number) => Record(
        new DailyChallengeObjective { Day = At(0).AddDays(-1) }.GetRewardUrl(),
        ProgressionSubtype.BronzeCompletionChords, number);

    /// <summary>
    /// The module is part of the address and the number is only the key. Home records modules 2 and
    /// 1 under 4 and 3, and school records module 1 under 5, so three events stand for two modules
    /// and 20 XP.
    /// </summary>
    private static Func<TirroModel, TirroModel> CompleteModule(int module, int number) =>
        Record($"learn/module_1_{module}.json", ProgressionSubtype.CompleteModuleSkill, number);

    /// <summary>
    /// Without a number, the key is 1000 plus the sum of the address's character codes: "home/"
    /// gives 1472 and "learn/" 1577. The same address gets the same key on both computers.
    /// Addresses with the same characters in another order would replace each other, so a new case
    /// must avoid them. Given numbers should stay below 1000.
    /// </summary>
    private static Func<TirroModel, TirroModel> Record(string url, ProgressionSubtype subtype, int number = 0) =>
        m => m with
        {
            ProgressionData = m.ProgressionData with
            {
                ProgressionEvents = m.ProgressionData.ProgressionEvents.Assoc(
                    $"{(number > 0 ? number : 1000 + url.Sum(static letter => letter))}",
                    new() { id = url, progressionSubtype = subtype, streakItem = true, Timestamp = At(10) }),
            },
        };

    private static Func<TirroModel, TirroModel> See(string url, ContentState state) =>
        m => m with { ContentVisits = m.ContentVisits.WithContentVisitState(url, state) };

    /// <summary>
    /// Records the practice besides completing the page, whereas See alone only sets the state.
    /// Joined with a mere visit from the other computer, the page must stay completed.
    /// </summary>
    private static Func<TirroModel, TirroModel> Practise(string url) =>
        m => Record(url, ProgressionSubtype.ChordPractice)(See(url, ContentState.Completed)(m));

    private static Func<TirroModel, TirroModel> ChangeSongs(Func<MySongData, MySongData> change) =>
        m => m with { MySongs = change(m.MySongs) };

    /// <summary>
    /// The collection and the lesson's number are passed only within the address, so the model has
    /// to read them from its query.
    /// </summary>
    private static Func<TirroModel, TirroModel> Learn(int lesson) => m =>
    {
        var url = $"lesson/1-{lesson}?collection=module_1_1&lesson_number={lesson}&module_number=1";
        var learned = Record(url, ProgressionSubtype.Lesson)(m);
        return learned with { ContentVisits = learned.ContentVisits.WithCollectionLessonCompleted(url) };
    };

    /// <summary>
    /// Creates the playlist if the model has none, and otherwise extends it. In the playlist test
    /// only the common beginning creates it, so both computers extend the same one.
    /// </summary>
    private static Func<TirroModel, TirroModel> AddToPlaylist(string song) => ChangeSongs(songs => songs with
    {
        Playlists = songs.Playlists.Assoc(
            "mine", songs.Playlists.GetValueOrDefault("mine", new("Mine", At(1), null, [])).Append(At(2), song)),
    });

    /// <summary>
    /// Only the song differs between two entries; their times are equal. Joining must therefore not
    /// take equal times for the same entry.
    /// </summary>
    private static Func<TirroModel, TirroModel> PlayChords(string song) => m => m with
    {
        ChordHistory = m.ChordHistory.With(new()
        {
            songId = song, timeStamp = At(10), labels = ["C"], repetitions = [1], totalChords = [1], percentages = [1],
        }),
    };

    /// <summary>
    /// The time decides between two ratings of one song: for song 103, 3 stars at hour 2 win over 1
    /// star at hour 1.
    /// </summary>
    private static Func<TirroModel, TirroModel> Rate(string song, int stars, DateTime time) => m => m with
    {
        ProgressionData = m.ProgressionData with
        {
            SongSelfAssessmentEvents = m.ProgressionData.SongSelfAssessmentEvents.Assoc(
                song, new() { songId = song, starAmount = stars, Timestamp = time }),
        },
    };

    private static Func<TirroModel, TirroModel> Claim(string diploma) => m => m with
    {
        ProgressionData = m.ProgressionData with
        {
            DiplomasEvents = m.ProgressionData.DiplomasEvents.Assoc(
                diploma, new() { diplomaId = diploma, Date = At(10) }),
        },
    };

    /// <summary>Creates the challenge of a day.</summary>
    private static Func<TirroModel, TirroModel> Challenge(int daysFromToday) => m =>
    {
        ChallengeTemplate template =
            new("Play 4 songs", "", ChallengeType.PlaySongs, ChallengeCategory.Songs, 4, RewardType.Xp, 10);
        // The day is worked out when the change runs, not when it is built, so it follows the
        // start time that UseBoth has set for that computer.
        var day = Stage.Running.Clock.LocalNow.Date.AddDays(daysFromToday);
        return m with
        {
            DailyChallengeData = m.DailyChallengeData.WithNewChallenge(
                day, [template.ToObjective(ChallengeTier.Bronze) with { Day = day }]),
        };
    };

    /// <summary>Adds to the progress of today's chest.</summary>
    private static Func<TirroModel, TirroModel> Fill(int songs) => m =>
    {
        // A challenge from an earlier day is replaced first, so the songs count for the day on
        // which the computer is used. Today's chest is the first objective, even if a full one
        // from yesterday follows it.
        var today = m.DailyChallengeData.ShouldGenerateNew ? Challenge(0)(m).DailyChallengeData : m.DailyChallengeData;
        var chest = today.Objectives[0];
        return m with
        {
            DailyChallengeData = today.WithObjectiveProgress(chest.Id, chest.CurrentProgress + songs),
        };
    };

    private static TirroModel Open(TirroModel m) => m with
    {
        DailyChallengeData = m.DailyChallengeData.WithIsClaimed(m.DailyChallengeData.Objectives[0].Id, true),
    };

    /// <summary>
    /// Writes each chest as progress and target, such as "4/4 full opened", and separates several
    /// chests by commas.
    /// </summary>
    private static string ReadChests(TirroModel m) => string.Join(", ", m.DailyChallengeData.Objectives.Select(
        static chest => $"{chest.CurrentProgress}/{chest.TargetValue}"
            + (chest.IsCompleted ? " full" : "") + (chest.IsClaimed ? " opened" : "")));

    /// <summary>
    /// Home and School are applied on their computers, and Read turns the joined model into the
    /// text that must equal Expected. That text must be the same for every meeting in which the
    /// case is used.
    /// </summary>
    private sealed record Case(
        Func<TirroModel, TirroModel> Home, Func<TirroModel, TirroModel> School, Func<TirroModel, string> Read,
        string Expected);
}
