using Modules.Audio;
using Modules.Audio.Chords;
using Modules.Audio.Tuner;
using Modules.Content.Music;
using Orvo.UI;
using Tirro.Browser;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// Plays the song that the page has loaded, as the learner wants it.
internal sealed partial class TirrookeViewContent : TirrookeViewLink.Content
{
    private readonly LoadingState _loadingState = new();
    private readonly PlayState _playState = new();
    private readonly PauseState _pauseState = new();
    private readonly EndState _endState = new();
    private readonly KaraokeChordScheduler _scheduler = new();
    private KaraokeStateController? _states;
    private LoadingScreen? _loadingScreen;
    private IMutableObservable<TirrookeData>? _tirrookeData;
    private ISongStreamingOptions? _streamingOptions;

    public required TirrookePauseContent PauseContent { get; init; }

    public required TirroKaraokeScrollingPlayback Rows { get; init; }

    public required MultiToggleGroup SongTypeToggle { get; init; }

    public required TirrookeTempo Tempo { get; init; }

    public required TirrookeSongProgress SongProgress { get; init; }

    public required ChordPreview Chords { get; init; }

    public required SongTitle Title { get; init; }

    public required PopupTutorials KaraokeTutorial { get; init; }

    public required KaraokeChordTracker KaraokeChordTracker { get; init; }

    public required KaraokeMicrophone Microphone { get; init; }

    /// Once the present song has been bound, later listeners of these two hear only of the next one.
    public event Action? OnTransportStarted;

    public event Action? OnTransportStopped;

    public event Action? OnPlayPressed;

    public event Action? OnPausePressed;

    /// In beats a minute.
    public event Action<float>? OnTempoChanged;

    /// In measures.
    public event Action<float>? OnPositionChanged;

    public event Action<SongStreamVersion>? OnVersionChanged;

    public event Action? OnPlayerExited;

    public event Action<Routing>? OnAudioRouteChanged;

    /// The learner has played the chord that was wanted.
    public event Action? OnCorrectChord;

    public IKaraokeContent? Content { get; private set; }

    public ITransportControl? TransportControl => Content?.Transport as ITransportControl;

    /// In measures, as the page set it last.
    public float SongPosition { get; set; }

    public TirrookeData Data => TirrookeData.Value;

    private IMutableObservable<TirrookeData> TirrookeData =>
        _tirrookeData ?? throw new InvalidOperationException("The page has not begun.");

    public void TogglePause()
    {
        if (_dragHeld)
            return;
        if (_states?.IsCurrentState(_pauseState) == true)
        {
            SetPlayState();
            OnPlayPressed?.Invoke();
        }
        else
        {
            SetPauseState();
            OnPausePressed?.Invoke();
        }
    }

    public void ToggleTuner()
    {
        LeaveWayBack();
        SceneData.OnTuneSelected.Raise();
    }

    /// What can be done with a song anywhere, and with this page. A tablet always lies.
    public void OpenMenu()
    {
        if (Content is { SongId: var song })
            SongContextMenu.OpenContextMenu(
                song, Url.Parse(_address).GetQueryFirstParameter("playlist"),
                LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny)
                    ? null : ("rotate", "Turn the page", ToggleRotation)).LogErrors();
    }

    public void ToggleRotation() => SceneData.OnForceRotateScreen.Raise();

    public void TutorialDone() => TirrookeData.Swap(static data => data with { TutorialShown = true });

    /// The song that was open until now counts no more, or the page would go on with it.
    public void OnContentLoadingBegin()
    {
        Content = null;
        if (_states?.ChangeState(_loadingState) == false)
            ShowSpinner();
    }

    public void SetLoadingState() => _states?.ChangeState(_loadingState);

    public void SetPlayState() => _states?.ChangeState(_playState);

    public void SetPauseState() => _states?.ChangeState(_pauseState);

    public void ShowPause() => PauseContent.Show();

    public void HidePause() => PauseContent.Hide();

    public void ShowSpinner() => _loadingScreen?.Show();

    public void HideSpinner() => _loadingScreen?.Hide();

    protected override void WakeStep()
    {
        base.WakeStep();
        // The scene's data go before the page does.
        _loadingScreen = SceneData.LoadingScreen;
        _scheduler.OnDidEnterChord = EnterChord;
        Rows.ChordsChanged += Chords.Show;
        SelfAssessment.OnSongSelfAssessmentDone.AddListener(ShowEndScreenFromSelfAssessment);
        KaraokeChordTracker.OnAcceptChord.AddListener(OnCorrectChordDetected);
        KaraokeChordTracker.OnUpdateCompleteness.AddListener(Chords.ShowCompleteness);
        _states = new(_loadingState, this);
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TirrookeViewModel> ?? this;
        _tirrookeData = view.CursorTirrookeData();
        FollowFavourite(view);
        SubscribeUntilDestroy(
            _tirrookeData.Cursor(static data => data.StreamVersioPreference), ChangeStreamVersion);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.songInformation), Title.Show);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.route), OnAudioRouteChange);
        SubscribeUntilDestroy(view.Cursor(static v => v.PlayerData), PreparePlayer);
        if (LayoutManager.Instance is { } layout)
            SubscribeUntilDestroy(layout.Orientation, orientation => StartRoutine(ShowOrientation(orientation)));
    }

    protected override void UpdateStep() => _states?.Tick(Content);

    protected override void OnEnterBackground() => SetPauseState();

    protected override void DisableStep()
    {
        OnPlayerExited?.Invoke();
        CompleteSong();
        Rows.Content = _scheduler.Content = null;
        SetPauseState();
        HideSpinner();
        base.DisableStep();
    }

    private void Explain()
    {
        if (!Data.BaritoneToastShown && Value.UkuleleTuning == TuningType.Baritone)
        {
            ToastManager.Show("Chords are shown for your baritone ukulele.");
            TirrookeData.Swap(static data => data with { BaritoneToastShown = true });
        }

        if (Data.TutorialShown || KaraokeTutorial.IsRunning)
            return;
        if (TutorialOverlays.IsTutorialAllowed(PlayAlongTutorial.Key))
            KaraokeTutorial.Activate().LogErrors();
    }

    private void OnAudioRouteChange(Routing route)
    {
        Microphone.OnAudioRouteChange(route);
        OnAudioRouteChanged?.Invoke(route);
    }

    private void OnCorrectChordDetected()
    {
        Rows.OnCorrectChordDetected();
        Chords.Accept();
        OnCorrectChord?.Invoke();
    }

    /// The rows have other sizes on a screen of another shape.
    private IEnumerator<Wait> ShowOrientation(Orientations orientation)
    {
        Title.IsCentred = orientation == Orientations.Portrait;
        Chords.HasCard = orientation != Orientations.Portrait;
        var stable = LayoutManager.Instance?.WaitForStableLayout();
        yield return Wait.Until(() => stable is not { IsPending: true });
        if (Content is not null)
            Rows.Content = Content;
    }
}
