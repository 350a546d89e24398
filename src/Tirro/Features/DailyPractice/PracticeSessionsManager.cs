using System.Globalization;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Music.Instrument;
using Orvo.Remoting;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.DailyPractice;

using Orvo.Core;

/// <summary>Manages the daily practice. Each day has a session of up to four tasks of different kinds, chosen at random
/// from what the learner has learned.</summary>
public sealed partial class PracticeSessionsManager : SingletonBehaviour<PracticeSessionsManager>, IPracticeSessions
{
    /// <summary>After this time a session is created without waiting for more data.</summary>
    private const float LoadTimeoutSeconds = 5;

    /// <summary>Resolves when the rules and the songs have loaded, or after the timeout.</summary>
    private readonly Promise _canCreateSession = new();
    private PracticeSessionRules _rules = new();

    /// <summary>The lessons from which tasks are chosen; null until they have loaded.</summary>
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

    /// <summary>Raised when all tasks are done, for the learner's levels.</summary>
    public SceneEvent OnPracticeSessionCompletedProgression { get; } = new();

    /// <summary>Raised when the learner has changed to another path, after today's session was updated.</summary>
    public SceneEvent OnPathChanged { get; } = new();

    public IMutableObservable<PracticeSession> CurrentPracticeSession =>
        Practice.CursorCurrentPracticeSession();

    /// <summary>The tasks that can be chosen now; null before the lessons have loaded.</summary>
    internal PracticeTaskPool? PracticeSessionTasks =>
        _activities is null ? null : new(_activities, _rules, ActivityDataManager.Instance, _music);

    private static IMutableObservable<PracticeSessionData> Practice =>
        CoreModelLocator.CoreModel.CursorPracticeSessionData();

    private static IMutableObservable<ContentVisitData> Visits => CoreModelLocator.CoreModel.ContentVisitDataCursor();

    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    /// <summary>Sets the lessons from which tasks are chosen, and creates today's session if there is none.</summary>
    public void LoadPracticeSessionData(JsonNode lessons)
    {
        _activities = lessons;
        CheckExistingPracticeSession();
    }

    /// <summary>Creates a session for today if there is none.</summary>
    public void CheckExistingPracticeSession() => _canCreateSession.Then(() =>
    {
        if (_activities is null)
            return;
        CheckDailySessionReset();
        if (CurrentPracticeSession.Value.Tasks is not { Count: > 0 })
            CreateNewPracticeSession(animateOpen: true);
        JoinPracticeOfOtherDevice();
    });

    /// <summary>Creates a new session if the current one isn't today's. That also resets whether the learner has played
    /// a song and tuned today, which is recorded even while the practice is locked.</summary>
    public void CheckDailySessionReset()
    {
        var created = CurrentPracticeSession.Value.Timestamp;
        // A session that is dated later than tomorrow was created while the clock was wrong.
        if (Now.Date <= created && created.Date <= Now.Date.AddDays(1))
            return;
        var openTask = FindOpenTask();
        CreateNewPracticeSession(animateOpen: false);
        if (openTask is not null)
            CurrentPracticeSession.Swap(session => WithTask(session, openTask));
        Practice.Swap(static data => data with { DailySongCompletion = false, DailyTuningCompletion = false });
    }

    /// <summary>Replaces today's session.</summary>
    /// <param name="animateOpen">Whether its card is celebrated with confetti.</param>
    public void CreateNewPracticeSession(bool animateOpen) =>
        CurrentPracticeSession.Reset(CreatePracticeSessionTasks(animateOpen));

    /// <summary>Creates the first session as soon as the learner has completed enough modules.</summary>
    public void CheckLearningPathUnlock(ContentVisitData visitData)
    {
        if (GetPracticeSessionsUnlocked(visitData) && CurrentPracticeSession.Value.Locked && _activities is not null
            && !_canCreateSession.IsPending)
        {
            CreateNewPracticeSession(animateOpen: true);
        }
    }

    public bool GetPracticeSessionsUnlocked(ContentVisitData visitData) =>
        GetProgressionAmountForLearningPath(visitData) >= _rules.ModulesToUnlock;

    /// <summary>The number of completed modules on the learner's path, including those that they skipped and
    /// know.</summary>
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
        var path = ActivityDataManager.GetPathName(tuningType);
        var skipped = ActivityDataManager.Instance?.GetCollectionNamesForLearningPath(path)
            .Take(CountKnownSkips(visitData, path)) ?? [];
        return visitData.CollectionsCompleted.Where(static entry => entry.Value == CompletionState.Completed)
            .Select(static entry => entry.Key).Union(skipped).Sum(module => terms.Count(module.Contains));
    }

    /// <summary>Counts the skipped modules that the learner knows. Beginners may only have looked ahead, so theirs count
    /// once they have done two lessons further on.</summary>
    internal static int CountKnownSkips(ContentVisitData visits, string path) =>
        (Progression.IsExperienced() ? visits.GetSkip(path) : Math.Min(visits.GetSkip(path), visits.GetKnown(path))) - 1;

    public IReadOnlySet<int> GetLearnedModules()
    {
        if (UseTestPracticeSession)
            return Enumerable.Range(1, TestProgressValue).ToHashSet();
        if (ActivityDataManager.Instance is not { } path)
            return new HashSet<int>();
        var tuning = path.GetTuningType();
        var skipped = CountKnownSkips(Visits.Value, tuning);
        return path.GetCollectionNamesForLearningPath(tuning).Index()
            .Where(module => module.Index < skipped || path.IsModuleCompleted(module.Item))
            .Select(static module => module.Index + 1).ToHashSet();
    }

    /// <summary>Returns a new session. It is locked if the learner hasn't completed enough modules.</summary>
    public PracticeSession CreatePracticeSessionTasks(bool animateOpen)
    {
        PracticeSession locked = new(Now, [], default, Locked: true, animateOpen);
        if (!GetPracticeSessionsUnlocked(Visits.Value))
            return locked;
        try
        {
            if (PracticeSessionTasks is not { } pool)
                return locked;
            var lastTasks = CurrentPracticeSession.Value.Tasks ?? [];
            return locked with { Tasks = pool.ChooseTasks(GetLearnedModules(), lastTasks), Locked = false };
        }
        catch (Exception error)
        {
            Log.Error(
                "[PracticeSessions] Practice Sessions could not generate practice session from data " + error.Message);
            return locked;
        }
    }

    /// <summary>Marks a task as completed, and raises events if it wasn't completed before.</summary>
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

    /// <summary>Records that the learner has played a song or tuned today. If today's practice has the same song or
    /// exercise as a task, that is completed.</summary>
    public void OnActivityFinished(FinishedActivity activity)
    {
        CompleteTaskWithContentOf(activity);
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

    private void OnInstrumentChanged(bool? isBaritone)
    {
        // If one of the two is null, so is the result of ^.
        var hasPathChanged = (isBaritone ^ _wasBaritone) == true;
        _wasBaritone = isBaritone;
        if (!hasPathChanged || _activities is null)
            return;
        if (CurrentPracticeSession.Value.Tasks?.Exists(static task => task.Completed) != true)
            CreateNewPracticeSession(animateOpen: false);
        // Changes nothing, but raises the event after the model was updated.
        CurrentPracticeSession.Swap(static session => session, OnPathChanged.Raise);
    }

    /// <summary>Returns the task that the learner is doing now, or null. One that they do over midnight becomes a task of
    /// the new day, and counts there.</summary>
    private PracticeSessionTask? FindOpenTask()
    {
        var session = CurrentPracticeSession.Value;
        var page = ActivityUrl.Parse(RouterSingleton.CurrentUrl);
        return page.PracticeTaskIndex is { } index && page.IsPracticeOf(session.Timestamp)
            && session.Tasks?.ElementAtOrDefault(index) is { Completed: false } task ? task : null;
    }

    /// <summary>Replaces the task of the same kind, or else the first one.</summary>
    private static PracticeSession WithTask(PracticeSession session, PracticeSessionTask task)
    {
        if (session.Tasks is not { Count: > 0 } tasks)
            return session;
        List<PracticeSessionTask> changed = [.. tasks];
        changed[Math.Max(0, tasks.FindIndex(other => other.cardType == task.cardType))] = task;
        return session with { Tasks = changed };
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

    /// <summary>Completes a task that the learner has done without opening it as one, such as a song on the Songs
    /// tab.</summary>
    private void CompleteTaskWithContentOf(FinishedActivity activity)
    {
        // A URL that names a task of today completes that one.
        if (activity.ActivityUrl.IsPracticeTask
            && activity.ActivityUrl.IsPracticeOf(CurrentPracticeSession.Value.Timestamp))
        {
            return;
        }

        var path = JoinedPractice.PathOf(activity.Url);
        CompletePracticeSessionTask(CurrentPracticeSession.Value.Tasks?.FindIndex(
            task => !task.Completed && JoinedPractice.PathOf(task.link) == path) ?? -1);
    }

    /// <summary>Completes the tasks that were done on another device, see <see cref="JoinedPractice"/>.</summary>
    private void JoinPracticeOfOtherDevice()
    {
        PracticeSession before = new(), after = before;
        CurrentPracticeSession.Swap(
            session =>
            {
                before = session;
                after = JoinedPractice.Join(session, Progression.ProgressionData.Value.ProgressionEvents.Values);
                return after;
            },
            () =>
            {
                // The other device may have rewarded it already.
                if (after.Completed && !before.Completed && !Progression.HasToday(ProgressionSubtype.DailyPractice))
                    NotifySessionCompleted();
            });
    }

    private void NotifyTaskCompleted(PracticeSession session, int index, bool isLast)
    {
        OnPracticeSessionTaskCompletion.Raise(session.Tasks![index].cardType,
            GetProgressionAmountForLearningPath(Visits.Value).ToString(CultureInfo.InvariantCulture));
        if (isLast)
            NotifySessionCompleted();
    }

    private void NotifySessionCompleted()
    {
        OnPracticeSessionCompleted.Raise("Daily Practice complete!", "success");
        OnPracticeSessionCompletedProgression.Raise();
    }

    /// <summary>Loads the rules and the songs. Sessions are created after that, since one without songs would have none
    /// for the whole day.</summary>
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

        _canCreateSession.Resolve();
    }
}
