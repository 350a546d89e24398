using System.Globalization;
using Modules.Audio.Tuner;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting;
using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;
using Promise = Orvo.Core.Promise;

/// <summary>The daily practice: up to four tasks of different kinds, drawn from what the learner has learned.</summary>
public sealed partial class PracticeSessionsManager : SingletonBehaviour<PracticeSessionsManager>, IPracticeSessions
{
    /// <summary>The seconds after which a session is drawn without waiting for more data.</summary>
    private const float LoadTimeoutSeconds = 5;

    /// <summary>Resolves when the rules and the songs have loaded, or after the timeout.</summary>
    private readonly Promise _canDraw = new();
    private PracticeSessionRules _rules = new();

    /// <summary>The lessons from which tasks are drawn; null until they have loaded.</summary>
    private JsonNode? _activities;
    private IMusicContentService? _music;

    /// <summary>Whether the learner plays a baritone ukulele; null until the profile has loaded.</summary>
    private IObservable<bool?>? _isBaritone;

    /// <summary>The latest value of <see cref="_isBaritone"/>.</summary>
    private bool? _wasBaritone;

    /// <summary>Raised with the kind of the task, and the number of modules that the learner has completed.</summary>
    public SceneEvent<string, string> OnPracticeSessionTaskCompletion { get; } = new();

    /// <summary>Raised when all tasks are done, with the text of a toast and its type.</summary>
    public SceneEvent<string, string> OnPracticeSessionCompleted { get; } = new();

    /// <summary>Raised when all tasks are done, for the learner's points and level.</summary>
    public SceneEvent OnPracticeSessionCompletedProgression { get; } = new();

    /// <summary>Raised when the learner has changed to an instrument with another path, after today's session was
    /// updated.</summary>
    public SceneEvent OnPathChanged { get; } = new();

    public IMutableObservable<PracticeSession> CurrentPracticeSession =>
        Practice.CursorCurrentPracticeSession();

    /// <summary>The tasks that can be drawn now; null before the lessons have loaded.</summary>
    internal PracticeTaskPool? PracticeSessionTasks =>
        _activities is null ? null : new(_activities, _rules, ActivityDataManager.Instance, _music);

    private static IMutableObservable<PracticeSessionData> Practice =>
        CoreModelLocator.CoreModel.CursorPracticeSessionData();

    private static IMutableObservable<ContentVisitData> Visits => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    /// <summary>Sets the lessons from which practice is drawn, and draws today's session if there is none.</summary>
    public void LoadPracticeSessionData(JsonNode document)
    {
        _activities = document;
        CheckExistingPracticeSession();
    }

    /// <summary>Draws a session for today if there is none.</summary>
    public void CheckExistingPracticeSession() => _canDraw.Then(() =>
    {
        if (_activities is null)
            return;
        CheckDailySessionReset();
        if (CurrentPracticeSession.Value.Tasks is not { Count: > 0 })
            CreateNewPracticeSession(animateOpen: true);
    });

    /// <summary>Starts a new day. That also resets the song and the tuning of the day, which count before any practice
    /// is unlocked.</summary>
    public void CheckDailySessionReset()
    {
        var created = CurrentPracticeSession.Value.Timestamp;
        // A session from beyond tomorrow was created with a wrong clock.
        if (Now.Date <= created && created.Date <= Now.Date.AddDays(1))
            return;
        CreateNewPracticeSession(animateOpen: false);
        Practice.Swap(static data => data with { DailySongCompletion = false, DailyTuningCompletion = false });
    }

    public void CreateNewPracticeSession(bool animateOpen) =>
        CurrentPracticeSession.Reset(CreatePracticeSessionTasks(animateOpen));

    /// <summary>Draws the first session as soon as the learner has completed enough modules.</summary>
    public void CheckLearningPathUnlock(ContentVisitData visitData)
    {
        if (GetPracticeSessionsUnlocked(visitData) && CurrentPracticeSession.Value.Locked && _activities is not null
            && !_canDraw.IsPending)
        {
            CreateNewPracticeSession(animateOpen: true);
        }
    }

    public bool GetPracticeSessionsUnlocked(ContentVisitData visitData) =>
        GetProgressionAmountForLearningPath(visitData) >= _rules.UnlockIndex;

    /// <summary>The number of completed modules on the learner's path, including those that they chose to
    /// skip.</summary>
    public int GetProgressionAmountForLearningPath(ContentVisitData visitData) => GetProgressionAmountForTuningType(
        visitData, CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning);

    public int GetProgressionAmountForTuningType(ContentVisitData visitData, TuningType tuningType)
    {
        if (UseTestPracticeSession)
            return TestProgressValue;
        string[] terms =
        [
            .. tuningType == TuningType.Baritone ? _rules.SearchTermsBaritone : _rules.SearchTermsStandard,
            .. _rules.SearchTermsDefault,
        ];
        var path = ActivityDataManager.PathOf(tuningType);
        var skipped = ActivityDataManager.Instance?.GetCollectionNamesForLearningPath(path)
            .Take(visitData.GetSkippedModules(path)) ?? [];
        return visitData.CollectionsCompleted.Where(static entry => entry.Value == CompletionState.Completed)
            .Select(static entry => entry.Key).Union(skipped).Sum(module => terms.Count(module.Contains));
    }

    /// <summary>Draws the tasks of a session. It is locked if the learner hasn't completed enough modules.</summary>
    public PracticeSession CreatePracticeSessionTasks(bool animateOpen)
    {
        PracticeSession locked = new(Now, [], default, Locked: true, animateOpen);
        var progress = GetProgressionAmountForLearningPath(Visits.Value);
        if (progress < _rules.UnlockIndex)
            return locked;
        try
        {
            if (PracticeSessionTasks is not { } pool)
                return locked;
            return locked with { Tasks = pool.Draw(progress), Locked = false };
        }
        catch (Exception error)
        {
            Log.Error(
                "[PracticeSessions] Practice Sessions could not generate practice session from data " + error.Message);
            return locked;
        }
    }

    /// <summary>Marks a task as completed, and raises events if it wasn't yet.</summary>
    public void CompletePracticeSessionTask(int index)
    {
        PracticeSession before = new(), after = before;
        CurrentPracticeSession.Swap(
            session =>
            {
                before = session;
                after = WithTaskCompleted(session, index);
                return after;
            },
            () =>
            {
                if (after != before)
                    NotifyTaskCompleted(after, index, isLast: after.Completed && !before.Completed);
            });
    }

    /// <summary>Records that the learner has played a song or tuned today.</summary>
    public void OnActivityFinished(FinishedActivity activity)
    {
        if (activity is { IsRepeated: false, Kind: ActivityKind.Song })
            Practice.Swap(static data => data with { DailySongCompletion = true });
        if (activity is { IsRepeated: false, Kind: ActivityKind.Tuning })
            Practice.Swap(static data => data with { DailyTuningCompletion = true });
    }

    protected override void OnAwake() => LoadRemoteConfigLists().LogErrors();

    protected override void EnableStep()
    {
        Visits.Subscribe(CheckLearningPathUnlock);
        _isBaritone = CoreModelLocator.CoreModel.Cursor(static model => model.ProfileLoaded
            ? model.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone : (bool?)null);
        _isBaritone.Subscribe(OnInstrumentChanged);
    }

    protected override void DisableStep()
    {
        Visits.Unsubscribe(CheckLearningPathUnlock);
        _isBaritone.Unsubscribe(OnInstrumentChanged);
    }

    /// <summary>Draws a new session after a change between baritone and other tunings, unless the learner has begun
    /// today's.</summary>
    private void OnInstrumentChanged(bool? isBaritone)
    {
        // Null if one of them is unknown.
        var hasPathChanged = (isBaritone ^ _wasBaritone) == true;
        _wasBaritone = isBaritone;
        var hasBegun = CurrentPracticeSession.Value.Tasks?.Exists(static task => task.Completed) == true;
        if (!hasPathChanged || _activities is null)
            return;
        if (!hasBegun)
            CreateNewPracticeSession(animateOpen: false);
        // Changes nothing, but raises the event after the model was updated.
        CurrentPracticeSession.Swap(static session => session, OnPathChanged.Raise);
    }

    private static PracticeSession WithTaskCompleted(PracticeSession session, int index)
    {
        if (session.Tasks is not { } tasks || (uint)index >= (uint)tasks.Count)
            return session;
        List<PracticeSessionTask> changed = [.. tasks];
        changed[index] = tasks[index] with { Completed = true };
        return session with
        {
            Tasks = changed,
            LastCompletion = Now,
            Completed = session.Completed || changed.All(static task => task.Completed),
        };
    }

    private void NotifyTaskCompleted(PracticeSession session, int index, bool isLast)
    {
        OnPracticeSessionTaskCompletion.Raise(session.Tasks![index].cardType,
            GetProgressionAmountForLearningPath(Visits.Value).ToString(CultureInfo.InvariantCulture));
        if (!isLast)
            return;
        OnPracticeSessionCompleted.Raise("Daily Practice complete!", "success");
        OnPracticeSessionCompletedProgression.Raise();
    }

    /// <summary>Loads the rules and the songs. A session drawn without songs has none for the whole day.</summary>
    private async Task LoadRemoteConfigLists()
    {
        var music = ServiceManager.DependOn<IMusicContentService>(typeof(PracticeSessionsManager));
        var songs = music.Then(loaded => _music = loaded).Then();
        try
        {
            var service = ServiceManager.DependOn<IRemoteConfig>(typeof(PracticeSessionsManager));
            await service.Then().Timeout(LoadTimeoutSeconds);
            if (service.IsPending)
                Log.Warning("[PracticeSessions] Remote config load timed out, proceeding with defaults");
            else
                _rules = PracticeSessionRules.Read(service.Value);
        }
        catch (Exception error)
        {
            Log.Error("[PracticeSessions] Failed to load remote config: " + error.Message);
        }

        try
        {
            await songs.Timeout(LoadTimeoutSeconds);
        }
        catch (Exception error)
        {
            Log.Error("[PracticeSessions] Today's practice has no songs: " + error.Message);
        }

        _canDraw.Resolve();
    }
}
