using Modules.Audio;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Streak;
using Tirro.UI;
using Tirro.VideoLessons;

namespace Tirro.Practice;

/// <summary>The content of a strumming page: teaches a pattern, with a video, a hand to follow, and a time to
/// practise.</summary>
internal sealed class StrumPageViewContent : StrumPageViewLink.Content
{
    private const string VimeoRoute = "video/vimeo/";

    /// <summary>Stands for a pattern in songs that have none.</summary>
    private const string NoStrumId = "strum-none";

    private readonly StrumPageScreen _screen;
    private readonly PageTutorial _tutorial;
    private StrumInfo? _strumInfo;
    private SceneEvent? _onClose;

    /// <summary>The URL under which the progress is saved; empty if it isn't. On the page of a song, the position in
    /// that song is kept instead.</summary>
    private string _url = "";

    /// <summary>Whether the learner practises for a chosen time, and not without end.</summary>
    private bool _isTimed;

    public StrumPageViewContent(ExerciseTypes exerciseType)
    {
        ExerciseType = exerciseType;
        _screen = new(this);
        _tutorial = StrumPageTutorial.Build(_screen);
        Practice.Completed.AddListener(CompleteStrumming);
        _screen.Video.NotFound.AddListener(() => ShowVideo(false));
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, new SleepBlocker { IsInUse = () => Strumming.IsPlaying }, PageFrame.Background(),
            _screen.Object, _tutorial.Object,
            new OverlayWatcher { Covered = { PauseAll }, Uncovered = { Practice.ContinueStrumming } },
        };
    }

    /// <summary>The strumming pages, which share this content.</summary>
    public enum ExerciseTypes
    {
        StrumPractice,
        StrumKaraoke,
        TempoTraining,
    }

    public ExerciseTypes ExerciseType { get; }

    public SceneEvent OnStrumTutorial { get; } = [];

    /// <summary>Raised if the pattern has a video.</summary>
    public SceneEvent OnVideoFound { get; } = [];

    /// <summary>Raised if the pattern has no video.</summary>
    public SceneEvent OnVideoNotFound { get; } = [];

    public TirroStrumming Strumming => _screen.Strumming;

    public TimedStrumming Practice => _screen.Practice;

    private static IMutableObservable<StrumPageState> PageState =>
        CoreModelLocator.CoreModel.CursorStrumPracticeData().CursorStrumPageState();

    /// <summary>Starts to practise for the chosen time.</summary>
    public void BeginStrumming()
    {
        _screen.ShowStartPanel(false);
        Practice.BeginStrumming();
    }

    public void ToggleStrumming()
    {
        if (_isTimed)
            Practice.ToggleStrumming();
        else
            Strumming.TogglePlayPause();
    }

    /// <summary>Saves whether the learner wants to see the video or the pattern, by the number of the <see
    /// cref="StrumPageState"/>.</summary>
    public void ShowStrumPage(int index)
    {
        // Without a video, the learner had no choice, so nothing is saved.
        if (_screen.Sections.Active)
            PageState.Swap(_ => (StrumPageState)index);
    }

    /// <summary>Opens the video that teaches the pattern, if there is one.</summary>
    public void OpenTutorial()
    {
        if (_strumInfo is { videoUrl.Length: > 0 } info)
        {
            // Stops the sound now, since the page stays visible for a moment.
            Practice.Cancel();
            RouterSingleton.PushUrl(VimeoRoute + info.videoUrl);
        }

        OnStrumTutorial.Raise();
    }

    public void Explain() => _tutorial.Run();

    protected override void StartStep()
    {
        base.StartStep();
        _tutorial.RunAtFirstVisit();
        if (LayoutManager.Instance is { } layout)
        {
            SubscribeUntilDestroy(
                layout.Orientation,
                orientation => Strumming.OnOrientationChanged(orientation == Orientations.Portrait));
        }
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        // Kept in a field, since the scene's data are gone before the page is destroyed.
        _onClose = SceneData.OnClose;
        SceneData.OnOpen.Raise();
        if (AudioRouting.Instance is { } routes)
            SubscribeUntilDisable(routes.OnDeviceUnplugged, PauseIfPlaying);
    }

    /// <summary>Saves the progress while the learner visits the pattern's tutorial.</summary>
    protected override void DisableStep()
    {
        Strumming.Pause();
        var willReturn = _url == RouterSingleton.PreviousUrl || _url == RouterSingleton.CurrentUrl;
        if (willReturn && _url.Length > 0 && Practice.PractisedSeconds < Practice.StrumTargetTime)
            SuspendedActivity.Suspend(_url, _screen.Checkpoint);
        _onClose?.Raise();
        base.DisableStep();
    }

    protected override void OnEnterBackground() => PauseIfPlaying();

    protected override void ModelDidUpdate(StrummingViewModel newValue)
    {
        // Stops first, so that handlers still see the former pattern.
        Practice.Cancel();
        base.ModelDidUpdate(newValue);
        if (newValue.ViewMode == StrumViewMode.Unset)
            return;
        _isTimed = newValue.UseStrumPractice || ExerciseType == ExerciseTypes.TempoTraining;
        var id = newValue.StrumId;
        var isKnown = !id.Contains(NoStrumId, StringComparison.OrdinalIgnoreCase)
            && newValue.StrummingPatternPool.Ids.Contains(id);
        _screen.ShowPattern(isKnown);
        _screen.EnableStrumPractice(isKnown && _isTimed);
        _tutorial.Object.Active = isKnown;
        _url = isKnown && ExerciseType != ExerciseTypes.StrumKaraoke ? RouterSingleton.CurrentUrl : "";
        if (!isKnown)
        {
            _screen.Title.Text = "Strumming";
            return;
        }

        StrumFromViewModelData(newValue);
        if (_url.Length > 0 && SuspendedActivity.Resume<StrumCheckpoint>(_url) is { } checkpoint)
            _screen.Resume(checkpoint);
    }

    private void StrumFromViewModelData(StrummingViewModel data)
    {
        var id = data.StrumId;
        var pattern = data.StrummingPatternPool.StrummingForId(id);
        _strumInfo = StrumTutorials.Of(data.StrummingPatternPool).StrumInfoFromStrumId(id)!;
        _screen.Title.Text = ExerciseType == ExerciseTypes.TempoTraining ? "Tempo trainer" : _strumInfo.title;
        var hasTutorial = _strumInfo.videoUrl.Length > 0;
        _screen.ShowTutorial(hasTutorial);
        if (!hasTutorial)
            Log.Warning("Missing tutorial for strum id: " + id);
        ShowVideo(ExerciseType != ExerciseTypes.TempoTraining && _screen.Video.Open(id));
        _screen.PreparePattern(pattern, _strumInfo, data.SongAttributes, data.BaseTempo);
    }

    private void PauseAll()
    {
        Practice.PauseStrumming();
        Strumming.Pause();
    }

    /// <summary>Pauses the pattern until the learner continues it, or cancels its count-in. Otherwise it would play
    /// from the loudspeaker when headphones are unplugged, and start by itself when a minimised window is
    /// restored.</summary>
    private void PauseIfPlaying()
    {
        if (Practice.Countdown.Active)
        {
            Practice.Cancel();
            Practice.SetupStrummingTime(Practice.StrumTargetTime);
            _screen.ShowStartPanel(true);
        }
        else if (Strumming.IsPlaying)
        {
            ToggleStrumming();
        }
    }

    private void ShowVideo(bool isAvailable)
    {
        _screen.ShowSectionSwitch(isAvailable);
        _screen.ShowSection(isAvailable ? PageState.Value : StrumPageState.Diagram);
        (isAvailable ? OnVideoFound : OnVideoNotFound).Raise();
    }

    /// <summary>Shows the end screen. It asks the learner how it went, since strums aren't judged here.</summary>
    private void CompleteStrumming()
    {
        var length = Practice.StrumTargetTime switch
        {
            < 60 and var seconds => $"{seconds} seconds",
            < 120 => "a minute",
            var seconds => $"{(int)seconds / 60} minutes",
        };
        var isTrainer = ExerciseType == ExerciseTypes.TempoTraining;
        EndScreenConfig ending = new()
        {
            Title = isTrainer ? "Tempo trainer" : "Strumming", Icon = "strumming-hand", IsPraise = false, Delay = 0.3f,
            Description = $"That was {length}. " + (isTrainer
                ? "Did you stay on the beat?" : "Did your hand keep swinging?"),
        };
        StreakManager.ShowEndScreenPopup(
            ending, RouterSingleton.CurrentUrl, SceneData.OnStrumContentCompleted.Raise, _ => BeginStrumming())
            .LogErrors();
    }
}
