using Modules.Audio;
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
    private KaraokeStateController? _states;
    private LoadingScreen? _loadingScreen;
    private IMutableObservable<TirrookeData>? _tirrookeData;
    private ISongStreamingOptions? _streamingOptions;

    public required TirrookePauseContent PauseContent { get; init; }

    public required MultiToggleGroup SongTypeToggle { get; init; }

    public required SongMovement Movement { get; init; }

    public required SongRoutes Routes { get; init; }

    public required FavouriteSong Favourite { get; init; }

    public required SongEnding Ending { get; init; }

    public required ChordFollower Chords { get; init; }

    public required SongTitle Title { get; init; }

    public required PopupTutorials KaraokeTutorial { get; init; }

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

    public event Action? OnFavourite;

    public event Action? OnUnfavourite;

    public event Action? OnPlayerExited;

    public event Action<Routing>? OnAudioRouteChanged;

    /// The learner has played the chord that was wanted.
    public event Action? OnCorrectChord;

    public IKaraokeContent? Content
    {
        get;
        private set
        {
            field = value;
            Movement.Transport = TransportControl;
        }
    }

    public ITransportControl? TransportControl => Content?.Transport as ITransportControl;

    public TirrookeData Data => TirrookeData.Value;

    private IMutableObservable<TirrookeData> TirrookeData =>
        _tirrookeData ?? throw new InvalidOperationException("The page has not begun.");

    public void TogglePause()
    {
        if (Movement.IsHeld)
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

    public void PlayAgain()
    {
        if (Content is not { } content)
            return;
        BeginTracking(content.SongId);
        Movement.RewindToStart();
        SetPlayState();
        OnPlayPressed?.Invoke();
    }

    public void ToggleTuner()
    {
        Routes.LeaveWayBack();
        SceneData.OnTuneSelected.Raise();
    }

    /// What can be done with a song anywhere, and with this page. A tablet always lies.
    public void OpenMenu()
    {
        if (Content is { SongId: var song })
            SongContextMenu.OpenContextMenu(
                song, Routes.PlaylistId, LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny) ? null
                    : ("rotate", "Turn the page", ToggleRotation)).LogErrors();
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
        Movement.PositionChanged += position => OnPositionChanged?.Invoke(position);
        Movement.TempoChanged += tempo => OnTempoChanged?.Invoke(tempo);
        Favourite.Changed += isOne => (isOne ? OnFavourite : OnUnfavourite)?.Invoke();
        Ending.Ended += () => _states?.ChangeState(_endState);
        Ending.Completed += SceneData.OnCompleteSong.Raise;
        Ending.Dismissed += SceneData.OnDismissEndScreen.Raise;
        Chords.Accepted += () => OnCorrectChord?.Invoke();
        _states = new(_loadingState, this);
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TirrookeViewModel> ?? this;
        _tirrookeData = view.CursorTirrookeData();
        Favourite.Follow(view);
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
        Ending.CompleteSong();
        Chords.Content = null;
        SetPauseState();
        HideSpinner();
        base.DisableStep();
    }

    private void OnAudioRouteChange(Routing route)
    {
        Chords.Microphone.OnAudioRouteChange(route);
        OnAudioRouteChanged?.Invoke(route);
    }

    /// The rows have other sizes on a screen of another shape.
    private IEnumerator<Wait> ShowOrientation(Orientations orientation)
    {
        Title.IsCentred = orientation == Orientations.Portrait;
        Chords.Preview.HasCard = orientation != Orientations.Portrait;
        var stable = LayoutManager.Instance?.WaitForStableLayout();
        yield return Wait.Until(() => stable is not { IsPending: true });
        if (Content is not null)
            Chords.Rows.Content = Content;
    }
}
