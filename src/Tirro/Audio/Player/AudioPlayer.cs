using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Remoting;

namespace Modules.Audio.Player;

/// <summary>Plays recordings from HTTPS URLs.</summary>
public sealed class AudioPlayer : Behaviour, IAudioPlayer
{
    private const string SecureScheme = "https://";
    private const string FailureMessage = "Error loading audio.";
    private const float RetrySeconds = 0.2f;

    /// <summary>The frames after which a seek counts as ended, if the media player hasn't reported it.</summary>
    private const int SilentSeekFrames = 3;

    /// <summary>The state that follows the current loading or seeking.</summary>
    private StateValue _stateAfterLoading = StateValue.ReadyToPlay;

    /// <summary>The position in the last frame, or the target of the current seek, in seconds.</summary>
    private float _lastTime;
    private float _lastDuration;
    private StateValue _state;
    private double _stateStartedTime;
    private Routine? _seekFallback;
    private Routine? _playRetry;
    private Promise<IAudioPlayer>? _initialLoading;

    /// <summary>Why the player is loading.</summary>
    public enum LoadingReasonValue
    {
        InitialLoading,
        Seeking,
        Buffering,
    }

    public required MediaPlayer MediaPlayer { get; init; }

    public AudioPlayerStateChangedEvent StateChanged { get; init; } = [];

    public SoundSource? CountInSound { get; init; }

    public SoundSource? CountInSoundSecondary => CountInSound;

    /// <summary>Whether playback is paused. Also true from loading until <see cref="Play"/> is called.</summary>
    public bool IsPaused { get; private set; } = true;

    public bool IsSeeking { get; private set; }

    /// <summary>The reason for the current or last loading.</summary>
    public LoadingReasonValue LoadingReason { get; private set; }

    /// <summary>The seconds in the recording before the song's first beat. The player itself doesn't use it.</summary>
    public float CurrentTimeMargin { get; set; }

    /// <summary>The recording's speed relative to the song's tempo. The player itself doesn't use it.</summary>
    public float CurrentTimeScale { get; set; }

    /// <summary>The seconds since the last change of the state.</summary>
    public float StateDuration => (float)(Stage.Running.Clock.Time - _stateStartedTime);

    public float CurrentTime => CurrentTimeAndDuration.Time;

    public float CurrentDuration => CurrentTimeAndDuration.Duration;

    public float Volume
    {
        get => MediaPlayer.Volume;
        set => MediaPlayer.Volume = value;
    }

    public StateValue State
    {
        get => _state;
        private set
        {
            if (_state == value)
                return;
            _state = value;
            _stateStartedTime = Stage.Running.Clock.Time;
            StateChanged.Raise(value);
        }
    }

    /// <summary>The position and the duration. During a seek they are those of its target.</summary>
    public (float Time, float Duration) CurrentTimeAndDuration =>
        IsSeeking ? (_lastTime, _lastDuration)
        : IsLoaded ? ((float)MediaPlayer.Time, (float)MediaPlayer.Duration)
        : (0, 0);

    private bool IsLoaded =>
        State is StateValue.ReadyToPlay or StateValue.Playing or StateValue.Paused or StateValue.Finished;

    public void Init(Action<StateValue> onAudioPlayerStateChanged) =>
        StateChanged.AddListener(onAudioPlayerStateChanged);

    public void Release(Action<StateValue> onAudioPlayerStateChanged) =>
        StateChanged.RemoveListener(onAudioPlayerStateChanged);

    /// <summary>Opens a recording. If a previous recording is still loading, the promise of that call never
    /// settles.</summary>
    public Promise<IAudioPlayer> LoadSong(string url, PromiseToken token) =>
        NetworkResource.PerformPrefixReplacement(url).Then(address => Open(address, token));

    public void Play()
    {
        _playRetry?.Stop();
        // The recording may still be opening, so playing is tried again soon.
        if (!MediaPlayer.CanPlay)
        {
            _playRetry = StartRoutine(RetryPlay());
            return;
        }

        MediaPlayer.Play();
        State = StateValue.Playing;
        IsPaused = false;
    }

    public void Pause()
    {
        _playRetry?.Stop();
        if (State == StateValue.Loading)
        {
            _stateAfterLoading = StateValue.Paused;
        }
        else
        {
            MediaPlayer.Pause();
            State = StateValue.Paused;
        }

        IsPaused = true;
    }

    public void Cleanup()
    {
        _playRetry?.Stop();
        MediaPlayer.Close();
    }

    /// <summary>Closes the recording and resets the state.</summary>
    public void Close()
    {
        Cleanup();
        IsSeeking = false;
        State = StateValue.Initial;
    }

    /// <summary>Moves to a time in seconds. Ignored while no recording is loaded.</summary>
    public void SeekTime(float time)
    {
        if (!IsLoaded && !IsSeeking)
            return;
        _lastTime = time;
        IsSeeking = true;
        _seekFallback?.Stop();
        _seekFallback = StartRoutine(EndSilentSeek());
        BeginSeekState();
        MediaPlayer.Seek(time);
    }

    public Promise SeekTimeAsync(float time) => SeekTimeAsync(time, new());

    /// <summary>Moves to a time, and resolves when that is reached. If it is cancelled, the promise never
    /// settles.</summary>
    public Promise SeekTimeAsync(float time, PromiseToken token)
    {
        Promise promise = new();
        SeekTime(time);
        var routine = StartRoutine(ResolveAfterSeek(promise));
        token.OnCancel = routine.Stop;
        return promise;
    }

    protected override void WakeStep()
    {
        _stateStartedTime = Stage.Running.Clock.Time;
        MediaPlayer.EventRaised.AddListener(OnMediaEvent);
    }

    protected override void UpdateStep() => (_lastTime, _lastDuration) = CurrentTimeAndDuration;

    protected override void DestroyStep() => MediaPlayer.EventRaised.RemoveListener(OnMediaEvent);

    private Promise<IAudioPlayer> Open(string url, PromiseToken token)
    {
        Cleanup();
        IsSeeking = false;
        LoadingReason = LoadingReasonValue.InitialLoading;
        _stateAfterLoading = StateValue.ReadyToPlay;
        State = StateValue.Loading;
        IsPaused = true;
        Promise<IAudioPlayer> loading = new();
        _initialLoading = loading;
        token.OnCancel += Cancel;
        if (token.IsCanceled)
            Cancel();
        else if (url.StartsWith(SecureScheme, StringComparison.Ordinal))
            MediaPlayer.Open(url);
        else
            Fail();
        return loading;

        // Cancelling a song also closes a recording that has replaced the first, such as another speed.
        void Cancel()
        {
            token.OnCancel -= Cancel;
            Cleanup();
            _initialLoading?.TryReject(AudioLoadException.ByCaller());
            _initialLoading = null;
        }
    }

    private void OnMediaEvent(MediaEvent mediaEvent)
    {
        switch (mediaEvent)
        {
            case MediaEvent.ReadyToPlay:
                MediaPlayer.Pause();
                State = StateValue.ReadyToPlay;
                _initialLoading?.TryResolve(this);
                _initialLoading = null;
                break;
            case MediaEvent.Finished:
                State = StateValue.Finished;
                break;
            case MediaEvent.LoadFailed or MediaEvent.DecodeFailed:
                Fail();
                break;
            case MediaEvent.SeekingStarted:
                IsSeeking = true;
                _seekFallback?.Stop();
                BeginSeekState();
                break;
            case MediaEvent.SeekingFinished:
                EndSeek();
                break;
        }
    }

    private void Fail()
    {
        var isFirstLoad = State == StateValue.Loading && LoadingReason == LoadingReasonValue.InitialLoading;
        IsSeeking = false;
        State = StateValue.Error;
        if (isFirstLoad)
            _initialLoading?.TryReject(new AudioPlayerLoadException(FailureMessage));
    }

    private void BeginSeekState()
    {
        if (State == StateValue.Loading)
            return;
        LoadingReason = LoadingReasonValue.Seeking;
        _stateAfterLoading = State is StateValue.Playing or StateValue.Paused ? State : StateValue.ReadyToPlay;
        State = StateValue.Loading;
    }

    private void EndSeek()
    {
        if (!IsSeeking)
            return;
        IsSeeking = false;
        State = _stateAfterLoading;
        if (State != StateValue.Playing && IsPaused)
            MediaPlayer.Pause();
        else
            MediaPlayer.Play();
    }

    private IEnumerator<Wait> RetryPlay()
    {
        yield return Wait.Seconds(RetrySeconds);
        Play();
    }

    /// <summary>Ends a seek after some frames, since not every media player reports the end of a seek.</summary>
    private IEnumerator<Wait> EndSilentSeek()
    {
        for (var i = 0; i < SilentSeekFrames; i++)
            yield return Wait.NextFrame;
        EndSeek();
    }

    private IEnumerator<Wait> ResolveAfterSeek(Promise promise)
    {
        while (IsSeeking)
            yield return Wait.NextFrame;
        promise.Resolve();
    }
}
