/*
 * Tests how ProfileSync ties a learner's model to a profile node in the cloud, and who gets
 * progress made while signed out, offline or during a log-in. Start creates a model with its sync
 * and attaches a node; passing null to SetProfileRtdbNodeAsync detaches it, which also stands for
 * the end of the program. The tests change the model through Play, Choose or Swap, let the cloud
 * settle, and start again on some profile to read what was stored there. Model updates are applied
 * through a static event, which the constructor and CleanUp connect and disconnect.
 */
using Backend;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Tests;

public sealed class ProfileSyncTests : CloudTest
{
    /// <summary>
    /// Profile builds its paths from the current user's id, so a user must be signed in before any
    /// test asks for a node.
    /// </summary>
    public ProfileSyncTests()
    {
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        MutableObservable.OnUpdateQueued += Apply;
    }

    /// <summary>
    /// The event is static and outlives this instance. If the handler stayed, each later test would
    /// post additional batches.
    /// </summary>
    protected override void CleanUp()
    {
        MutableObservable.OnUpdateQueued -= Apply;
        base.CleanUp();
    }

    private DatabaseReference Profile(string name) =>
        Cloud.Database.Root.Child($"v1/users/{Cloud.Accounts.CurrentUser!.Uid}/{name}");

    /// <summary>
    /// Posts the batch to the main thread instead of applying it inside the handler, so whoever
    /// queued the update isn't interrupted by it.
    /// </summary>
    private static void Apply() => MainThread.Post(MutableObservable.ApplyUpdateBatch);

    private MutableObservable<TirroModel> Start(
        out ProfileSync sync, DatabaseReference profile, bool hasLoggedIn = false)
    {
        MutableObservable<TirroModel> model = new(new());
        sync = new(model);
        Wait(sync.SetProfileRtdbNodeAsync(profile, hasLoggedIn: hasLoggedIn));
        return model;
    }

    private static TirroModel WithStreak(TirroModel model, int days) =>
        model with { DailyChallengeData = model.DailyChallengeData with { StreakCount = days } };

    [Fact]
    public void KeepsTheProgressOfEachLearnerSeparate()
    {
        var model = Start(out var sync, Profile("a"));
        Assert.True(model.Value.ProfileLoaded);
        Wait(Swap(model, 7));
        TaskCompletionSource answer = new();
        var requests = 0;
        // Holds back only the calls for profile c until answer is set. The count is above zero
        // from the first such call on, so that part of the condition just records that loading has
        // begun.
        Cloud.Interceptor = call => call.EndsWith("/c") && ++requests > 0 ? answer.Task : null;
        var late = sync.SetProfileRtdbNodeAsync(Profile("c"));
        Host.StepUntil(() => requests > 0);
        // Profile b overtakes the load of c. When c's answer arrives late, it must not replace b,
        // so the streak of 2 set afterwards has to end up in b.
        Wait(sync.SetProfileRtdbNodeAsync(Profile("b")));
        Assert.Equal(0, model.Value.DailyChallengeData.StreakCount);
        answer.SetResult();
        Wait(late);
        Wait(Swap(model, 2));
        Wait(sync.SetProfileRtdbNodeAsync(null));
        // No profile is attached now, so 99 must reach neither a nor b.
        Wait(Swap(model, 99));
        Wait(Cloud.SettleAsync());
        Assert.Equal(7, Start(out _, Profile("a")).Value.DailyChallengeData.StreakCount);
        Assert.Equal(2, Start(out _, Profile("b")).Value.DailyChallengeData.StreakCount);
    }

    [Fact]
    public void SigningOutDuringLoadingDiscardsTheProgress()
    {
        Wait(Swap(Start(out _, Profile("a")), 7));
        Wait(Cloud.SettleAsync());
        MutableObservable<TirroModel> later = new(new());
        ProfileSync sync = new(later);
        // Apply was subscribed first and therefore posts the batch before SignOut runs. The
        // profile is thus detached after its loading has queued an update, but while
        // SetProfileRtdbNodeAsync is still under way.
        MutableObservable.OnUpdateQueued += SignOut;
        Wait(sync.SetProfileRtdbNodeAsync(Profile("a")));
        MutableObservable.OnUpdateQueued -= SignOut;
        Assert.Equal((false, 0), (later.Value.ProfileLoaded, later.Value.DailyChallengeData.StreakCount));

        void SignOut() => _ = sync.SetProfileRtdbNodeAsync(null);
    }

    [Theory]
    [InlineData(false, false, "song, Evenings, 7, Intervals")]
    [InlineData(true, false, "earlier, song, Evenings, 7, Intervals")]
    [InlineData(true, true, "earlier")]
    [InlineData(false, true, "")]
    public void MovesGuestProgressIntoTheLearnersOwnAccount(
        bool hasProgress, bool isOtherLearner, string expected)
    {
        var other = Start(out _, Profile("b"));
        if (hasProgress)
            Wait(Play(other, "earlier"));
        var model = Start(out var sync, Profile("a"));
        Wait(Play(model, "lesson"));
        // From here on the learner is a guest, and what they do belongs to no account yet. It must
        // not flow back into a, which still has just "lesson" at the end.
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        Wait(Play(model, "song"));
        Wait(Choose(model));
        Wait(Cloud.SettleAsync());
        // The program ends before it is connected.
        Assert.Equal(expected, Done(Start(out _, Profile("b"), isOtherLearner)));
        Wait(Cloud.SettleAsync());
        // The second start shows that the progress was stored in b and not added twice. With
        // hasLoggedIn set, b is an existing learner's account: it keeps "earlier" alone and the
        // guest's progress is dropped, so that c gets nothing either.
        Assert.Equal(expected, Done(Start(out _, Profile("b"), isOtherLearner)));
        Assert.Equal("lesson", Done(Start(out _, Profile("a"))));
        Assert.Equal("", Done(Start(out _, Profile("c"))));
    }

    /// <summary>By then the cloud may have deleted the guest's profile, and have signed in the account or not.</summary>
    [Theory]
    [InlineData("account")]
    [InlineData("guest, created again")]
    public void WhatIsTakenAlongSurvivesAKilledProgram(string signedIn)
    {
        var model = Start(out var sync, Profile("guest"));
        Wait(Play(model, "song"));
        // Marks the progress to be taken along by whichever profile comes next. The old sync is
        // never detached, as in a killed program, so the mark must already be stored by now.
        sync.KeepProgress(true);
        Assert.Equal("song", Done(Start(out _, Profile(signedIn))));
        Wait(Cloud.SettleAsync());
        Assert.Equal("", Done(Start(out _, Profile("other"))));
    }

    /// <summary>The log-in had no answer, and there is still no network when the program starts again.</summary>
    [Fact]
    public void WhatIsTakenAlongIsKeptUntilTheCloudConfirmsTheProfile()
    {
        var model = Start(out var sync, Profile("guest"));
        // The mark is set before anything is played, so it has to cover later progress as well.
        sync.KeepProgress(true);
        Wait(Play(model, "song"));
        // The program ends.
        Wait(sync.SetProfileRtdbNodeAsync(null));
        Cloud.Interceptor = static call => call.EndsWith("/owner", StringComparison.Ordinal)
            ? Task.FromException(new CloudException(CloudError.PermissionDenied, "The profile is gone.")) : null;
        model = Start(out sync, Profile("guest, created again"));
        Assert.Equal("song", Done(model));
        Wait(Choose(model));
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        // The profile was never confirmed, because calls for its owner were refused. Signing out
        // must therefore leave the progress in the model instead of clearing it.
        Assert.Equal("song, Evenings, 7, Intervals", Done(model));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NobodyGetsWhatAFailedLogInWouldHaveTakenAlong(bool isDeleted)
    {
        var model = Start(out var sync, Profile("guest"));
        Wait(Play(model, "song"));
        sync.KeepProgress(true);
        if (isDeleted)
            sync.DeleteGuestProgress(keepsAccount: false);
        else
            sync.KeepProgress(false);
        // Both ways out, deleting the guest's progress or withdrawing the mark, must leave nothing
        // for the next profile, even though "song" was marked before.
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        Assert.Equal("", Done(Start(out _, Profile("other"))));
    }

    /// <summary>A learner fills a chest on a new computer, and then logs in there.</summary>
    /// <param name="days">The days since the account's challenge was created.</param>
    /// <param name="progress">The account's progress, of two steps.</param>
    [Theory]
    [InlineData(1, 1, false, "guest")]
    [InlineData(1, 2, true, "guest")]
    [InlineData(1, 2, false, "account")]
    [InlineData(0, 1, false, "guest")]
    [InlineData(0, 2, true, "account")]
    public void AGuestsFullChestIsAddedToTheAccount(int days, int progress, bool isOpened, string expected)
    {
        var today = Host.Stage.Clock.LocalNow.Date;
        Wait(Challenge(Start(out _, Profile("b")), "account", today.AddDays(-days), progress, isOpened));
        var model = Start(out var sync, Profile("a"));
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        Wait(Challenge(model, "guest", today, 2, isOpened: false));
        Wait(Cloud.SettleAsync());
        var challenge = Start(out _, Profile("b")).Value.DailyChallengeData;
        // The guest's chest is full and unopened. It replaces a chest with 1 of 2 steps, or one
        // opened yesterday. The account's own chest stays if it is full from yesterday and still
        // unopened, or if it was already opened today. In each case one objective is left, and the
        // challenge counts as today's.
        Assert.Equal(expected, Assert.Single(challenge.Objectives).Id);
        Assert.Equal(today, challenge.ChallengeDate);
    }

    private static async Task Challenge(
        IMutable<TirroModel> model, string id, DateTime day, int progress, bool isOpened)
    {
        DailyChallengeObjective chest = new() { Id = id, TargetValue = 2, IsClaimed = isOpened };
        await model.SwapAndCommit(m => m with
        {
            DailyChallengeData = m.DailyChallengeData.WithNewChallenge(day, [chest.WithProgress(progress)]),
        });
    }

    /// <summary>Before their new profile could be read once, each guest goes: one by logging out, one as the next logs
    /// in.</summary>
    [Fact]
    public void WhatAGuestDidWaitsForTheirProfileWhoeverComesNext()
    {
        var model = Start(out var sync, Profile("a"));
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        Wait(Play(model, "song"));
        RefuseReads();
        // Not awaited, because the load can't finish while reads are refused. The same holds for
        // the other discarded calls below.
        _ = sync.SetProfileRtdbNodeAsync(Profile("b"));
        Host.Step();
        Assert.Equal("song", Done(model));
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));
        Assert.Equal("", Done(model));
        // The first one does more, and logs in again.
        Wait(Play(model, "again"));
        _ = sync.SetProfileRtdbNodeAsync(Profile("b"));
        Wait(sync.SetProfileRtdbNodeAsync(null, isSignedOut: true));

        Wait(Play(model, "lesson"));
        _ = sync.SetProfileRtdbNodeAsync(Profile("c"));
        // Profile a takes over while c is still loading. What the guest did must wait for c, and
        // a, an account that was logged in to, must not show it.
        _ = sync.SetProfileRtdbNodeAsync(Profile("a"), hasLoggedIn: true);
        Host.Step();
        Assert.Equal("", Done(model));
        Cloud.Interceptor = null;
        Host.StepUntil(() => model.Value.ProfileLoaded);
        Assert.Equal("", Done(model));
        // A log-in takes no guest progress along, so hasLoggedIn proves that both events were kept
        // for b itself. They are sorted because their order doesn't matter here.
        Assert.Equal(["again", "song"], Done(Start(out _, Profile("b"), hasLoggedIn: true)).Split(", ").Order());
        Assert.Equal("lesson", Done(Start(out _, Profile("c"), hasLoggedIn: true)));
        Assert.Equal("", Done(Start(out _, Profile("d"))));
    }

    [Fact]
    public void ANewLearnerKeepsWhatTheyDoBeforeTheirProfileCouldBeRead()
    {
        var model = Start(out var sync, Profile("a"));
        RefuseReads();
        _ = sync.SetProfileRtdbNodeAsync(Profile("b"));
        Host.Step();
        Wait(Play(model, "song"));
        // The program ends.
        Wait(sync.SetProfileRtdbNodeAsync(null));
        Cloud.Interceptor = null;
        Assert.Equal("song", Done(Start(out _, Profile("b"), hasLoggedIn: true)));
    }

    private void RefuseReads() => Cloud.Interceptor = static call => call.StartsWith("read", StringComparison.Ordinal)
        ? Task.FromException(new CloudException(CloudError.Network, "Broken.")) : null;

    [Fact]
    public void RetriesAProfileThatCannotBeRead()
    {
        var model = Start(out _, Profile("a"));
        Wait(Swap(model, 7));
        Wait(Cloud.SettleAsync());
        var failures = 0;
        // The first two reads fail and later ones pass, since the counter goes up with each read.
        // Other calls don't change it.
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal) && failures++ < 2
            ? Task.FromException(new CloudException(CloudError.Network, "Broken."))
            : null;
        MutableObservable<TirroModel> later = new(new());
        ProfileSync sync = new(later);
        var load = sync.SetProfileRtdbNodeAsync(Profile("a"));
        Host.WaitUntil(() => failures == 1 && Host.Log.Any(l => l.Text.StartsWith("[Profile] Tried again in 1 s")));
        // Between the first failure and the retry, the profile must not count as loaded, or an
        // empty model could pass for the learner's progress.
        Assert.False(later.Value.ProfileLoaded);
        Host.StepUntil(() => load.IsCompleted);
        Assert.Equal((true, 7), (later.Value.ProfileLoaded, later.Value.DailyChallengeData.StreakCount));
    }

    /// <summary>
    /// Lists event ids, playlist names, played songs and ear training topics, in that order. An
    /// empty model gives an empty text.
    /// </summary>
    private static string Done(MutableObservable<TirroModel> model) => string.Join(", ",
    [
        .. model.Value.ProgressionData.ProgressionEvents.Values.Select(static done => done.id),
        .. model.Value.MySongs.Playlists.Values.Select(static list => list.name),
        .. model.Value.ChordHistory.HistoryDatapoints.Select(static played => played.songId),
        .. model.Value.EarTrainingProgress.Progress.Values.Select(static topic => topic.Name),
    ]);

    /// <summary>
    /// "song" is stored under key 2 and any other id under key 1. So "earlier" and "song" exist
    /// side by side, while a second id other than "song" would replace the first.
    /// </summary>
    private static async Task Play(IMutable<TirroModel> model, string id) => await model.SwapAndCommit(m => m with
    {
        ProgressionData = m.ProgressionData with
        {
            ProgressionEvents = m.ProgressionData.ProgressionEvents.Assoc(id == "song" ? "2" : "1", new()
            {
                id = id, Timestamp = new(2026, 12, 25, 10, 0, 0, DateTimeKind.Utc),
            }),
        },
    });

    private static async Task Choose(IMutable<TirroModel> model) => await model.SwapAndCommit(static m => m with
    {
        MySongs = m.MySongs with { Playlists = m.MySongs.Playlists.Assoc("1", PlaylistData.New("Evenings")) },
        ChordHistory = m.ChordHistory.With(new()
        {
            songId = "7", timeStamp = new(2026, 12, 25), labels = ["C"], repetitions = [1], totalChords = [1],
            percentages = [1],
        }),
        EarTrainingProgress = m.EarTrainingProgress with
        {
            Progress = m.EarTrainingProgress.Progress.Assoc("a", new() { Name = "Intervals" }),
        },
    });

    private static async Task Swap(IMutable<TirroModel> model, int days) =>
        await model.SwapAndCommit(m => WithStreak(m, days));
}
