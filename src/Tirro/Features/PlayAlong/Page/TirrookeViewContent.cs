using Modules.Audio;
using Modules.Audio.Chords;
using Modules.Audio.Tuner;
using Modules.Content.Music;
using Orvo.Core.Utility;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>Plays the song that the page has loaded, as the learner wants it.</summary>
internal sealed class TirrookeViewContent : TirrookeViewLink.Content
{
    private readonly FavouriteSong _favourite = new();
    private readonly SongTitle _title = new();
    private readonly SongVersions _versions;
    private readonly TransportButtons _transport;
    private SongStates? _states;
    private LoadingScreen? _loadingScreen;
    private IMutableObservable<TirrookeData>? _tirrookeData;
    private Routine? _preparation;

    public TirrookeViewContent(TirrookeConfiguration config)
    {
        KaraokeChordTracker tracker = new() { Enabled = false };
        KaraokeMicrophone microphone = new(tracker, config);
        SceneObject container = new("Rows") { Place.Top(0, margin: PlayAlongPlaces.Margin) };
        TirroKaraokeScrollingPlayback rows = new()
        {
            Container = container, BarPositionConfigs = PlayAlongPlaces.Rows,
        };
        _transport = new(TogglePause, Movement.Rewind, Movement.Skip);
        _versions = new(Movement, HandleVocalButtonEvent);
        Follower = new(rows, tracker, microphone, Movement);
        Ending = new(Routes, Movement, tracker, microphone, PlayAgain);
        var (chordsPlace, rowsPlace, panel) = (
            PlayAlongPlaces.Chords(Follower.Preview.Object),
            PlayAlongPlaces.Scroll(new("Scroll") { rows, container }), PlayAlongPlaces.Panel());
        KaraokeTutorial = PlayAlongTutorial.Build(rowsPlace.Rect, panel.Rect, TutorialDone);
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, new SleepBlocker(), new SceneObject("Ears") { tracker, microphone },
            rowsPlace, chordsPlace, panel, PlayAlongPlaces.Transport(_transport.Object),
            PlayAlongPlaces.Title(_title.Object), PlayAlongPlaces.Microphone(microphone.Chip.Object),
            PlayAlongPlaces.Close(Buttons.Icon("close", TirrookeView.OnExitPressed, colour: "text-primary")),
            PlayAlongPlaces.Versions(_versions.Object),
            PlayAlongPlaces.Position(Movement.Progress.Object), PlayAlongPlaces.Tempo(Movement.Tempo.Object),
            PlayAlongPlaces.Tuner(Buttons.Icon("tuner", ToggleTuner, colour: "text-primary")),
            PlayAlongPlaces.Favourite(_favourite.Object),
            PlayAlongPlaces.Playlist(Routes.PlayListControls.Object),
            PlayAlongPlaces.Menu(Buttons.Icon(
                "three-dots", () => Routes.OpenMenu(ToggleRotation), colour: "text-primary")),
            Ending.SelfAssessment.Object, Ending.EndScreen.Object, KaraokeTutorial.Object,
        };
    }

    public SongMovement Movement { get; } = new();

    public SongRoutes Routes { get; } = new();

    public SongEnding Ending { get; }

    public ChordFollower Follower { get; }

    public PopupTutorials KaraokeTutorial { get; }

    public event Action? OnTransportStarted;

    public event Action? OnTransportStopped;

    public event Action? OnPlayPressed;

    public event Action? OnPausePressed;

    /// <summary>In beats a minute.</summary>
    public event Action<float>? OnTempoChanged;

    /// <summary>In measures.</summary>
    public event Action<float>? OnPositionChanged;

    public event Action<SongStreamVersion>? OnVersionChanged
    {
        add => _versions.Changed += value;
        remove => _versions.Changed -= value;
    }

    public event Action? OnFavourite;

    public event Action? OnUnfavourite;

    public event Action? OnPlayerExited;

    public event Action? OnTutorialDone;

    public event Action<Routing>? OnAudioRouteChanged;

    /// <summary>The learner has played the chord that was wanted.</summary>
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

    public IEnumerable<string> Chords => Value.PlayerData.ChordList ?? [];

    /// <summary>The one that was wanted last; empty if none was yet.</summary>
    public string LastChord => Follower.LastChord;

    public bool IsFavourite => _favourite.IsOne;

    public bool HasNextSongInPlayList => Routes.HasNextSong;

    public TuningType UkuleleTuning => Value.UkuleleTuning;

    public SongStreamVersion CurrentStreamType => Data.StreamVersioPreference;

    public Routing ActiveRouting => Data.route;

    public PermissionState MicrophonePermissionState => MicPermission.MicrophonePermission;

    public SongStates States => _states ?? throw new InvalidOperationException("The page has not woken.");

    private IMutableObservable<TirrookeData> TirrookeData =>
        _tirrookeData ?? throw new InvalidOperationException("The page has not begun.");

    public void TogglePause()
    {
        if (Movement.IsHeld)
            return;
        if (States.IsPausing)
        {
            States.Play();
            OnPlayPressed?.Invoke();
        }
        else
        {
            States.Pause();
            OnPausePressed?.Invoke();
        }
    }

    public void PlayAgain()
    {
        if (Content is not { } content)
            return;
        BeginTracking(content.SongId);
        Movement.RewindToStart();
        States.Play();
        OnPlayPressed?.Invoke();
    }

    /// <summary>Chosen where a song has it; the learner's wish stays as it is.</summary>
    public void HandleVocalButtonEvent(SongStreamVersion version) =>
        TirrookeData.Swap(data => data with { StreamVersioPreference = version });

    public void BeginTracking(string songId)
    {
        SceneData.OnResetChordData.Raise(songId);
        Follower.Begin(songId);
    }

    public void ToggleTuner()
    {
        Routes.LeaveWayBack();
        if (Content is not null)
            LeftSong.Keep(Routes.Address, Movement.Place);
        SceneData.OnTuneSelected.Raise();
    }

    public void ToggleRotation() => SceneData.OnForceRotateScreen.Raise();

    public void TutorialDone()
    {
        TirrookeData.Swap(static data => data with { TutorialShown = true });
        OnTutorialDone?.Invoke();
    }

    /// <summary>The song that was open until now counts no more, or the page would go on with it.</summary>
    public void OnContentLoadingBegin()
    {
        Content = null;
        if (!States.Load())
            ShowSpinner();
    }

    public void ShowPause() => _transport.Pause.Show();

    public void HidePause() => _transport.Pause.Hide();

    public void ShowSpinner() => _loadingScreen?.Show();

    public void HideSpinner() => _loadingScreen?.Hide();

    protected override void WakeStep()
    {
        base.WakeStep();
        // The scene's data go before the page does.
        _loadingScreen = SceneData.LoadingScreen;
        Movement.PositionChanged += position => OnPositionChanged?.Invoke(position);
        Movement.TempoChanged += tempo => OnTempoChanged?.Invoke(tempo);
        _favourite.Changed += isOne => (isOne ? OnFavourite : OnUnfavourite)?.Invoke();
        Ending.Completed += SceneData.OnCompleteSong.Raise;
        Ending.Dismissed += SceneData.OnDismissEndScreen.Raise;
        Follower.Accepted += () => OnCorrectChord?.Invoke();
        _states = new(this);
        Ending.Ended += _states.End;
        Follower.Microphone.Interrupted += _states.Interrupt;
        Follower.Microphone.Resumed += _states.GoOn;
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TirrookeViewModel> ?? this;
        _tirrookeData = view.CursorTirrookeData();
        _favourite.Follow(view);
        SubscribeUntilDestroy(
            _tirrookeData.Cursor(static data => data.StreamVersioPreference), _versions.Choose);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.songInformation), _title.Show);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.route), OnAudioRouteChange);
        SubscribeUntilDestroy(view.Cursor(static v => v.PlayerData), PreparePlayer);
        if (Object.GetAbove<PageView>() is { } page)
        {
            SubscribeUntilDestroy(page.OnWillDisappear, States.Interrupt);
            SubscribeUntilDestroy(page.OnCancelDisappear, States.GoOn);
        }

        if (LayoutManager.Instance is { } layout)
            SubscribeUntilDestroy(layout.Orientation, orientation => StartRoutine(ShowOrientation(orientation)));
    }

    protected override void UpdateStep() => States.Tick();

    protected override void OnEnterBackground() => States.Interrupt();

    /// <summary>Later nothing is saved any more.</summary>
    protected override void QuitStep()
    {
        Ending.CompleteSong();
        base.QuitStep();
    }

    protected override void DisableStep()
    {
        OnPlayerExited?.Invoke();
        Ending.CompleteSong();
        Follower.Content = null;
        States.Interrupt();
        HideSpinner();
        base.DisableStep();
    }

    private void OnAudioRouteChange(Routing route)
    {
        Follower.Microphone.OnAudioRouteChange(route);
        OnAudioRouteChanged?.Invoke(route);
    }

    /// <summary>The rows have other sizes on a screen of another shape.</summary>
    private IEnumerator<Wait> ShowOrientation(Orientations orientation)
    {
        _title.IsCentred = orientation == Orientations.Portrait;
        Follower.Preview.HasCard = orientation != Orientations.Portrait;
        var stable = LayoutManager.Instance?.WaitForStableLayout();
        yield return Wait.Until(() => stable is not { IsPending: true });
        if (Content is not null)
            Follower.Rows.Content = Content;
    }

    private void PreparePlayer(TirrookePlayerData song)
    {
        _preparation?.Stop();
        // The song before may have been played far enough to count.
        Ending.CompleteSong();
        Routes.Show(song);
        _title.PlaceInPlaylist = song.PlaceInPlaylist;
        if (song is not { Content: { } content, StreamingOptions: { } streams, Fingering: { } fingering })
        {
            Content = null;
            States.Load();
            return;
        }

        Follower.Preview.IsAlone = song.ChordList is { Count: 1 };
        _preparation = StartRoutine(Prepare(song.Begin, content, streams, fingering));
    }

    /// <summary>In two frames, for it takes longer than one. In the first of them the song still counts as on its
    /// way.</summary>
    private IEnumerator<Wait> Prepare(
        SongPlace begin, IKaraokeContent content, ISongStreamingOptions streams, IStringInstrumentDefinition fingering)
    {
        Movement.Prepare(begin);
        Movement.Progress.Content = content;
        _versions.Show(streams, Data.StreamVersioPreference);
        Follower.Prepare(fingering);
        yield return Wait.NextFrame;
        SetContent(content);
        BeginTracking(content.SongId);
        Movement.Begin(begin);
        if (begin.Result is { } result)
            States.ReturnToEnd(result);
        PlayAlongTutorial.Explain(Value.UkuleleTuning, TirrookeData, KaraokeTutorial);
    }

    private void SetContent(IKaraokeContent content)
    {
        Content = content;
        content.Transport.OnDidBeginTransport = () => OnTransportStarted?.Invoke();
        content.Transport.OnDidEndTransport = () => OnTransportStopped?.Invoke();
        (content.Transport as AudioSession)?.OnRecordingMissing = TellMissingRecording;
        Follower.Content = content;
        Ending.Content = content;
    }

    private void TellMissingRecording()
    {
        States.Pause();
        ToastManager.Show(
            "This speed can't be loaded right now. Play tries again.", Looks.Icon("info"), Looks.Colour("accent1"),
            duration: 4);
    }
}
