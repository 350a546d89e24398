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

/// <summary>The content of the play-along page: connects the open song with the controls.</summary>
internal sealed class TirrookeViewContent : TirrookeViewLink.Content, IKaraokeViewContent
{
    private readonly TirrookeConfiguration _config;
    private readonly SongPageParts _parts;
    private SongStates? _states;
    private LoadingScreen? _loadingScreen;
    private IMutableObservable<TirrookeData>? _tirrookeData;
    private Routine? _preparation;

    public TirrookeViewContent(TirrookeConfiguration config)
    {
        _config = config;
        _parts = new(this, config);
    }

    public SongTransport Movement => _parts.Movement;

    public SongNavigation Routes => _parts.Routes;

    public SongEnding Ending => _parts.Ending;

    public ChordFollower Follower => _parts.Follower;

    public PopupTutorials KaraokeTutorial => _parts.Tutorial;

    public event Action? OnTransportStarted, OnTransportStopped, OnPlayPressed, OnPausePressed, OnPlayerExited;

    /// <summary>Raised when the learner has played the expected chord.</summary>
    public event Action? OnCorrectChord;

    public event Action? OnFavourite, OnUnfavourite, OnTutorialDone;

    public event Action<float>? OnTempoChanged, OnPositionChanged;

    public event Action<Routing>? OnAudioRouteChanged;

    public event Action<SongStreamVersion>? OnVersionChanged
    {
        add => _parts.Versions.Changed += value;
        remove => _parts.Versions.Changed -= value;
    }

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

    /// <summary>The last chord that was due; empty before the first.</summary>
    public string LastChord => Follower.LastChord;

    public bool IsFavourite => _parts.Favourite.IsFavourite;

    public bool HasNextSongInPlayList => Routes.HasNextSongInPlayList;

    public bool IsSongEnding => Movement.IsSongEnding;

    public TuningType UkuleleTuning => Value.UkuleleTuning;

    public SongStreamVersion CurrentStreamType => Data.StreamVersioPreference;

    public Routing ActiveRouting => Data.route;

    public PermissionState MicrophonePermissionState => MicPermission.MicrophonePermission;

    public SongStates States => _states ?? throw new InvalidOperationException("The page has not woken.");

    private IMutableObservable<TirrookeData> TirrookeData =>
        _tirrookeData ?? throw new InvalidOperationException("The page has not begun.");

    public void TogglePause()
    {
        if (!Movement.IsDragged)
            (States.Toggle() ? OnPlayPressed : OnPausePressed)?.Invoke();
    }

    public void PlayAgain()
    {
        if (Content is not { } content)
            return;
        BeginTracking(content.SongId);
        Movement.RewindToStart();
        Movement.HasCounted = false;
        States.Play();
        OnPlayPressed?.Invoke();
    }

    /// <summary>Saves which version the learner wants to hear. A song without it plays another one.</summary>
    public void HandleVocalButtonEvent(SongStreamVersion version) =>
        TirrookeData.Swap(data => data with { StreamVersioPreference = version });

    public void BeginTracking(string songId)
    {
        SceneData.OnResetChordData.Raise(songId);
        Follower.Begin(songId);
    }

    public void ToggleTuner()
    {
        Routes.KeepSongInHistory();
        SaveCheckpoint();
        SceneData.OnTuneSelected.Raise();
    }

    /// <summary>Suspends the song while the learner visits another page.</summary>
    public void SaveCheckpoint() => Routes.SaveCheckpoint(Movement.Checkpoint with { Heard = Follower.Leave() });

    public void TutorialDone()
    {
        TirrookeData.Swap(static data => data with { TutorialShown = true }, Explain);
        OnTutorialDone?.Invoke();
    }

    /// <summary>Closes the open song while the next one loads.</summary>
    public void OnContentLoadingBegin()
    {
        Content = null;
        if (!States.Load())
            ShowSpinner();
    }

    public void OnContentLoadingFailure(Action again) => ShowErrorMessage(_config.ContentLoadFailedErrorMessage, again);

    public void ShowErrorMessage(string text, Action? again = null) => _loadingScreen?.SetErrorText(text, again);

    public void SetLoadingState() => States.Load();

    public void SetPlayState() => States.Play();

    public void SetPauseState() => States.Pause();

    public void SetEndState() => States.End();

    public void ShowPause() => _parts.Pause.Show();

    public void HidePause() => _parts.Pause.Hide();

    public void ShowSpinner() => _loadingScreen?.Show();

    public void HideSpinner() => _loadingScreen?.Hide();

    public void Rewind() => Movement.Rewind();

    public void Skip() => Movement.Skip();

    public void RewindToStart() => Movement.RewindToStart();

    public void ChangeStreamVersion(SongStreamVersion version) => _parts.Versions.ChangeStreamVersion(version);

    public bool CheckForSongCompletion() => Ending.CheckForSongCompletion();

    public void SongEnded() => Ending.SongEnded();

    public void CompleteSong() => Ending.CompleteSong();

    public void ShowSongSelfAssessmentScreen() => Ending.SelfAssessment.ShowSelfAssessment();

    public void ShowEndScreen(SongResult result) => Ending.ShowEndScreen(result);

    public void ShowEndScreenFromSelfAssessment(int stars) => Ending.ShowEndScreenFromSelfAssessment(stars);

    public void HideEndScreen() => Ending.HideEndScreen();

    public void DismissEndScreen() => Ending.DismissEndScreen();

    public void NextSongInPlayList() => Routes.NextSongInPlayList();

    public void PreviousSongInPlaylist() => Routes.PreviousSongInPlaylist();

    public void PreparePlayer(TirrookePlayerData song)
    {
        _preparation?.Stop();
        Routes.Show(song);
        _parts.Title.PositionInPlaylist = song.PositionInPlaylist;
        _parts.Title.Strumming = song.Strumming?.Name;
        Follower.Rows.Strumming = song.Strumming;
        Follower.Picks = song.Strumming?.Picks ?? 0;
        if (song is not { Content: { } content, StreamingOptions: { } streams, Fingering: { } fingering })
        {
            Content = null;
            States.Load();
            return;
        }

        Follower.Preview.IsAlone = song.ChordList is { Count: 1 };
        _preparation = StartRoutine(Prepare(song.Begin, content, streams, fingering));
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // The scene's data are gone before the page is destroyed.
        _loadingScreen = SceneData.LoadingScreen;
        Movement.PositionChanged += position => OnPositionChanged?.Invoke(position);
        Movement.TempoChanged += tempo => OnTempoChanged?.Invoke(tempo);
        _parts.Favourite.Changed += isOne => (isOne ? OnFavourite : OnUnfavourite)?.Invoke();
        Ending.Completed += SceneData.OnCompleteSong.Raise;
        Ending.Dismissed += SceneData.OnDismissEndScreen.Raise;
        Follower.Accepted += () => OnCorrectChord?.Invoke();
        _states = new(this);
        Ending.Ended += SetEndState;
        Follower.Microphone.Interrupted += _states.Interrupt;
        Follower.Microphone.Resumed += _states.Resume;
    }

    protected override void StartStep()
    {
        var view = Observable as IMutableObservable<TirrookeViewModel> ?? this;
        _tirrookeData = view.CursorTirrookeData();
        _parts.Favourite.Follow(view);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.StreamVersioPreference), ChangeStreamVersion);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.songInformation), _parts.Title.Show);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.route), OnAudioRouteChange);
        SubscribeUntilDestroy(view.Cursor(static v => v.PlayerData), PreparePlayer);
        if (Object.GetAbove<PageView>() is { } page)
        {
            SubscribeUntilDestroy(page.OnWillDisappear, States.Interrupt);
            SubscribeUntilDestroy(page.OnCancelDisappear, States.Resume);
        }

        if (LayoutManager.Instance is { } layout)
            SubscribeUntilDestroy(layout.Orientation, ShowOrientation);
    }

    protected override void UpdateStep() => States.Tick();

    protected override void OnEnterBackground() => States.Interrupt();

    protected override void DisableStep()
    {
        OnPlayerExited?.Invoke();
        Follower.SetupChordScheduler(null);
        States.Interrupt();
        HideSpinner();
        base.DisableStep();
    }

    private void OnAudioRouteChange(Routing route)
    {
        Follower.Microphone.OnAudioRouteChange(route);
        OnAudioRouteChanged?.Invoke(route);
    }

    private void ShowOrientation(Orientations orientation)
    {
        _parts.Title.IsCentred = orientation == Orientations.Portrait;
        Follower.Preview.HasCard = orientation != Orientations.Portrait;
    }

    /// <summary>Prepares the page for a song, spread over two frames, since it takes longer than one.</summary>
    private IEnumerator<Wait> Prepare(
        SongCheckpoint begin, IKaraokeContent content, ISongStreamingOptions streams,
        IStringInstrumentDefinition fingering)
    {
        Movement.Prepare(begin, content);
        // The result is compared with the history at the end of the song.
        CoreModelLocator.CoreModel.Value.ChordHistory.Prepare().LogErrors();
        _parts.Versions.Show(streams, Data.StreamVersioPreference);
        Follower.Prepare(fingering);
        yield return Wait.NextFrame;
        SetContent(content);
        if (begin.Heard is { } heard)
            Follower.Tracker.Resume(heard);
        else
            BeginTracking(content.SongId);
        Movement.SyncSongPosition();
        if (begin.Result is { } result)
            States.ReturnToEnd(result);
        Explain();
    }

    private void Explain() => PlayAlongTutorial.Explain(Value.UkuleleTuning, TirrookeData, KaraokeTutorial);

    private void SetContent(IKaraokeContent content)
    {
        Content = content;
        content.Transport.OnDidBeginTransport = () => OnTransportStarted?.Invoke();
        content.Transport.OnDidEndTransport = () => OnTransportStopped?.Invoke();
        (content.Transport as AudioSession)?.OnRecordingMissing = ShowMissingRecording;
        Follower.SetupChordScheduler(content);
        Ending.Content = content;
    }

    private void ShowMissingRecording()
    {
        States.Pause();
        ToastManager.Show(
            "This speed can't be loaded right now. Play tries again.", Theme.Icon("info"), Theme.Colour("accent1"),
            duration: 4);
    }
}
