using Modules.Audio;
using Modules.Content.Music;
using Orvo.Core.Utility;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The content of the play-along page: connects the open song with the controls.</summary>
internal sealed class TirrookeViewContent : TirrookeViewLink.Content, IKaraokeViewContent
{
    private readonly TirrookeConfiguration _config;
    private readonly SongPageParts _parts;
    private SongStates? _states;
    private LoadingScreen? _loadingScreen;
    private IMutableObservable<TirrookeData>? _tirrookeData;
    private Routine? _preparation;

    /// <summary>The URL by which the song was opened. It can be that of a lesson.</summary>
    private string _openedUrl = "";

    public TirrookeViewContent(TirrookeConfiguration config)
    {
        _config = config;
        _parts = new(this, config);
    }

    public SongTransport SongTransport => _parts.SongTransport;

    public SongNavigation Navigation => _parts.Navigation;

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
            SongTransport.Transport = TransportControl;
        }
    }

    public ITransportControl? TransportControl => Content?.Transport as ITransportControl;

    public TirrookeData Data => TirrookeData.Value;

    public IEnumerable<string> Chords => Value.PlayerData.ChordList ?? [];

    /// <summary>The last chord that was due; empty before the first.</summary>
    public string LastChord => Follower.LastChord;

    public bool IsFavourite => _parts.Favourite.IsFavourite;

    public bool HasNextSongInPlayList => Navigation.HasNextSongInPlayList;

    public bool IsSongEnding => SongTransport.IsSongEnding;

    public TuningType UkuleleTuning => Value.UkuleleTuning;

    public SongStreamVersion CurrentStreamType => Data.StreamVersioPreference;

    public Routing ActiveRouting => Data.route;

    public PermissionState MicrophonePermissionState => MicPermission.MicrophonePermission;

    public SongStates States => _states ?? throw new InvalidOperationException("The page has not woken.");

    private IMutableObservable<TirrookeData> TirrookeData =>
        _tirrookeData ?? throw new InvalidOperationException("The page has not begun.");

    /// <summary>Plays or pauses the song. At its end, it starts again.</summary>
    public void TogglePause()
    {
        if (SongTransport.IsDragged)
            return;
        if (States.IsPausing && IsSongEnding)
            PlayAgain();
        else
            (States.Toggle() ? OnPlayPressed : OnPausePressed)?.Invoke();
    }

    public void PlayAgain()
    {
        if (Content is not { } content)
            return;
        BeginTracking(content.SongId);
        SongTransport.RewindToStart();
        SongTransport.IsCountedAsPlayed = false;
        States.Play();
        OnPlayPressed?.Invoke();
    }

    /// <summary>Saves which version of the sound the learner wants to hear. Songs that lack it play another
    /// one.</summary>
    public void HandleVocalButtonEvent(SongStreamVersion version) =>
        TirrookeData.Swap(data => data with { StreamVersioPreference = version });

    public void BeginTracking(string songId)
    {
        SceneData.OnResetChordData.Raise(songId);
        Follower.Begin(songId);
    }

    /// <summary>Opens the tuner. The song continues when the learner comes back.</summary>
    public void ToggleTuner()
    {
        Navigation.KeepSongInHistory();
        SaveCheckpoint();
        SceneData.OnTuneSelected.Raise();
    }

    /// <summary>Opens the song's menu, which pauses the song while it is open.</summary>
    public void OpenMenu()
    {
        States.Interrupt();
        ResumeAfter(Navigation.OpenMenu()).LogErrors();

        async Task ResumeAfter(Task menu)
        {
            await menu;
            States.Resume();
        }
    }

    /// <summary>Suspends the song while the learner visits another page.</summary>
    public void SaveCheckpoint() =>
        Navigation.SaveCheckpoint(SongTransport.Checkpoint with { Playthrough = Follower.Tracker.CurrentPlaythrough });

    public void TutorialDone()
    {
        TirrookeData.Swap(static data => data with { TutorialShown = true }, ShowTutorialIfDue);
        OnTutorialDone?.Invoke();
    }

    /// <summary>Closes the open song while the next one loads.</summary>
    public void OnContentLoadingBegin()
    {
        Content = null;
        // Entering the state shows the spinner, but the page may be in it already.
        if (!States.Open())
            ShowSpinner();
    }

    public void OnContentLoadingFailure(Action retry) => ShowErrorMessage(_config.ContentLoadFailedErrorMessage, retry);

    public void ShowErrorMessage(string text, Action? retry = null) => _loadingScreen?.SetErrorText(text, retry);

    public void SetLoadingState() => States.Load();

    public void SetPlayState() => States.Play();

    public void SetPauseState() => States.Pause();

    public void SetEndState() => States.End();

    public void ShowPause() => _parts.Pause.Show();

    public void HidePause() => _parts.Pause.Hide();

    public void ShowSpinner() => _loadingScreen?.Show();

    public void HideSpinner() => _loadingScreen?.Hide();

    public void Rewind() => SongTransport.Rewind();

    public void Skip() => SongTransport.Skip();

    public void RewindToStart() => SongTransport.RewindToStart();

    public void ChangeStreamVersion(SongStreamVersion version) => _parts.Versions.ChangeStreamVersion(version);

    public bool CheckForSongCompletion() => Ending.CheckForSongCompletion();

    public void SongEnded() => Ending.SongEnded();

    public void CompleteSong() => Ending.CompleteSong();

    public void ShowSongSelfAssessmentScreen() => Ending.ShowSelfAssessment();

    public void ShowEndScreen(SongResult result) => Ending.ShowEndScreen(result);

    public void ShowEndScreenFromSelfAssessment(int stars) => Ending.ShowEndScreenFromSelfAssessment(stars);

    public void HideEndScreen() => Ending.HideEndScreen();

    public void DismissEndScreen() => Ending.DismissEndScreen();

    public void NextSongInPlayList() => Navigation.NextSongInPlayList();

    public void PreviousSongInPlaylist() => Navigation.PreviousSongInPlaylist();

    /// <summary>Prepares the page for another song. If none is loaded yet, the page shows that it loads.</summary>
    public void PreparePlayer(TirrookePlayerData song)
    {
        _preparation?.Stop();
        Navigation.SetSong(song);
        _parts.Title.HasArrows = song.Playlist.Songs.Count > 0;
        _parts.Title.PositionInPlaylist = song.PositionInPlaylist;
        _parts.Title.Strumming = song.Strumming?.Name;
        Follower.Rows.Strumming = song.Strumming;
        Follower.PicksPerBar = song.Strumming?.PicksPerBar ?? 0;
        if (song is not { Content: { } content, StreamingOptions: { } streams, Fingering: { } fingering })
        {
            Content = null;
            States.Load();
            return;
        }

        // While a link has opened the song, the current URL is that of the page before it.
        _openedUrl = RouterSingleton.IsOutsideHistory ? song.SongUrl : RouterSingleton.CurrentUrl;
        Follower.Preview.HasOnlyOneChord = song.ChordList is { Count: 1 };
        _preparation = StartRoutine(Prepare(song.Checkpoint, content, streams, fingering));
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // Kept in a field, since the scene's data are gone before the page is destroyed.
        _loadingScreen = SceneData.LoadingScreen;
        SongTransport.PositionChanged += position => OnPositionChanged?.Invoke(position);
        SongTransport.TempoChanged += tempo => OnTempoChanged?.Invoke(tempo);
        _parts.Favourite.Changed += isFavourite => (isFavourite ? OnFavourite : OnUnfavourite)?.Invoke();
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
        _parts.Favourite.Bind(view);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.StreamVersioPreference), ChangeStreamVersion);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.songInformation), _parts.Title.Show);
        SubscribeUntilDestroy(_tirrookeData.Cursor(static data => data.route), OnAudioRouteChange);
        SubscribeUntilDestroy(view.Cursor(static v => v.PlayerData), PreparePlayer);
        if (Object.GetAbove<PageView>() is { } page)
        {
            SubscribeUntilDestroy(page.OnWillDisappear, LeaveSong);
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

    /// <summary>Pauses the song, and keeps its position if another page opens over it. Menus, messages and links do
    /// that as well as the buttons of this page.</summary>
    private void LeaveSong()
    {
        States.Interrupt();
        var previousUrl = RouterSingleton.PreviousUrl;
        if (States.IsPausing && (previousUrl == _openedUrl || previousUrl == Navigation.SongUrl))
            SaveCheckpoint();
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
        SongCheckpoint checkpoint, IKaraokeContent content, ISongStreamingOptions streams,
        IStringInstrumentDefinition fingering)
    {
        SongTransport.Prepare(checkpoint, content);
        // Loads the history now, since the result is compared with it at the end of the song.
        CoreModelLocator.CoreModel.Value.ChordHistory.Prepare().LogErrors();
        _parts.Versions.Show(streams, Data.StreamVersioPreference);
        Follower.Prepare(fingering);
        yield return Wait.NextFrame;
        SetContent(content);
        if (checkpoint.Playthrough is { } playthrough)
            Follower.Tracker.Resume(playthrough);
        else
            BeginTracking(content.SongId);
        SongTransport.SyncSongPosition();
        if (checkpoint.Result is { } result)
            States.ReturnToEnd(result);
        ShowTutorialIfDue();
        if (checkpoint.StartsPlaying)
        {
            States.Start();
            // Reports count it like the first press of the play button.
            OnPlayPressed?.Invoke();
        }
    }

    private void ShowTutorialIfDue() => PlayAlongTutorial.ShowIfDue(Value.UkuleleTuning, TirrookeData, KaraokeTutorial);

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
            duration: 4, endsWithPage: true);
    }
}
