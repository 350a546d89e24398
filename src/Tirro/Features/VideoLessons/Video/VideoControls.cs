using Modules.Audio;
using Orvo.Remoting;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>Plays a video, with a play button and a slider for the position.</summary>
public sealed class VideoControls : LifecycleBehaviour
{
    /// <summary>URLs that begin with this name a video in <see cref="HostedFiles"/>.</summary>
    private const string HostedPrefix = "video/vimeo/";

    /// <summary>In URLs that begin with this, the rest is the path of a file.</summary>
    private const string PlainPrefix = "/video/";

    /// <summary>A paused video that was moved this near to its end starts again when it is played.</summary>
    private const double EndSeconds = 1;

    private string _videoUrl = "";

    /// <summary>Whether the learner has paused the video, so that it doesn't continue by itself.</summary>
    private bool _wasPaused;
    private bool _isAtEnd;
    private bool _hasTriedAgain;
    private bool _hasFailed;

    /// <summary>Whether the video has played since it was opened.</summary>
    private bool _wasStarted;

    /// <summary>Whether a video that is still loading plays as soon as it is ready.</summary>
    private bool _playsWhenReady;

    /// <summary>Whether the next video plays by itself. It does after one that the learner has played to its end, or
    /// left while it was playing.</summary>
    private bool _playsNext;
    private double _watchedSeconds;
    private (int Now, int Whole) _shownSeconds = (-1, -1);

    public required MediaPlayer Player { get; init; }

    /// <summary>The slider for the position, from 0 to 1.</summary>
    public required Slider ProgressBar { get; init; }

    public required TextLabel CurrentTime { get; init; }
    public required TextLabel TotalTime { get; init; }

    public required Icon PlayButton { get; init; }
    public required IconShape PlayPicture { get; init; }
    public required IconShape PausePicture { get; init; }

    /// <summary>Shown until the video has loaded.</summary>
    public required BusyIndicator Spinner { get; init; }

    /// <summary>The folder of hosted videos.</summary>
    public string HostedFiles { get; init; } = "";

    public bool EnableSubtitles { get; init; }

    /// <summary>Whether there is nothing to play yet, so that the play button does nothing.</summary>
    public Func<bool> IsIdle { get; init; } = static () => false;

    /// <summary>Raised when the learner pauses the video.</summary>
    public SceneEvent OnVideoPaused { get; init; } = new();

    /// <summary>Raised after any use of the controls.</summary>
    public SceneEvent OnVideoButtonsClicked { get; init; } = new();

    public SceneEvent<MediaEvent> OnVideoEventReceived { get; init; } = new();

    /// <summary>The position, from 0 to 1. It is 0 until the duration is known.</summary>
    public double Progress => Player.Duration > 1 ? Player.Time / Player.Duration : 0;

    /// <summary>The share of the video that was played, without skipped parts.</summary>
    public double WatchedShare => _watchedSeconds / Duration;

    private double Duration => Player.Duration is >= 1 and var seconds ? seconds : 1;

    /// <summary>Opens a video from its beginning, at the speed of the previous one. It does nothing without a
    /// URL.</summary>
    /// <param name="url">A hosted video, the path of a file, or a web address.</param>
    /// <param name="playByDefault">Whether the video plays as soon as it has loaded. It always does if the learner
    /// hasn't paused the previous one.</param>
    public void PlayLessonVideo(string? url, bool playByDefault)
    {
        if (string.IsNullOrEmpty(url))
            return;
        _videoUrl = url.StartsWith(HostedPrefix, StringComparison.Ordinal) ? HostedFiles + url[HostedPrefix.Length..]
            : url.StartsWith(PlainPrefix, StringComparison.Ordinal) ? url[PlainPrefix.Length..]
            : url;
        _playsNext |= playByDefault;
        _wasPaused = false;
        _isAtEnd = false;
        _hasTriedAgain = false;
        _wasStarted = false;
        _watchedSeconds = 0;
        Spinner.Show();
        PlayButton.Shape = PlayPicture;
        ProgressBar.SetWithoutEvent(0);
        ShowTimes(0, 0);
        Open(_videoUrl, _playsNext);
    }

    public void Close()
    {
        _videoUrl = "";
        _playsWhenReady = false;
        Player.Close();
    }

    /// <summary>Plays or pauses the video. At its end, it starts again.</summary>
    public void OnPlay()
    {
        if (!IsIdle())
            PlayOrPause();
        OnVideoButtonsClicked.Raise();
    }

    public void Pause()
    {
        Player.Pause();
        PlayButton.Shape = PlayPicture;
        _wasPaused = true;
        _playsNext = false;
        _playsWhenReady = false;
    }

    /// <summary>Moves the position by some seconds, backwards if they are negative.</summary>
    public void Rewind(double seconds)
    {
        Seek(Math.Clamp(Player.Time + seconds, 0, Duration));
        OnVideoButtonsClicked.Raise();
    }

    /// <summary>Moves to a position between the beginning (0) and the end (1) of the video.</summary>
    public void Rewind01(float share) => Seek(Duration * Math.Clamp(share, 0, 1));

    public void SetPlaybackRate(float rate) => Player.Rate = rate;

    protected override void OnEnterBackground() => PauseIfPlaying();

    /// <summary>Continues after an interrupted connection. Pauses when headphones are unplugged, so that the video
    /// doesn't play from the loudspeaker, and when the learner logs in on another device.</summary>
    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(
            () => NetConnectivity.OnConnectivityChanged += OnConnectivityChanged,
            () => NetConnectivity.OnConnectivityChanged -= OnConnectivityChanged);
        if (AudioRouting.Instance is { } routes)
            SubscribeUntilDisable(routes.OnDeviceUnplugged, PauseIfPlaying);
        if (TirroLogic.Instance is { } logic)
            SubscribeUntilDisable(logic.LoginOnAnotherDevice, PauseIfPlaying);
    }

    protected override void WakeStep()
    {
        Player.EventRaised.AddListener(OnVideoEvent);
        ProgressBar.EditBegan.AddListener(OnDown);
        ProgressBar.Changed.AddListener(OnDrag);
        ProgressBar.EditEnded.AddListener(OnUp);
    }

    protected override void UpdateStep()
    {
        if (!Player.CanPlay)
            return;
        if (Player.IsPlaying)
            _watchedSeconds += Stage.Running.Clock.Delta * Player.Rate;
        if (!ProgressBar.IsHeld)
            ProgressBar.SetWithoutEvent((float)(Player.Time / Duration));
        ShowTimes((int)Player.Time, (int)Duration);
    }

    protected override void DestroyStep()
    {
        Close();
        base.DestroyStep();
    }

    private void Seek(double target)
    {
        Player.Seek(target);
        _isAtEnd = !Player.IsPlaying && target > Player.Duration - EndSeconds;
    }

    private void ShowTimes(int current, int total)
    {
        if ((current, total) == _shownSeconds)
            return;
        _shownSeconds = (current, total);
        CurrentTime.Text = FormatTime(current);
        TotalTime.Text = FormatTime(total);
    }

    private static string FormatTime(int seconds) => TimeSpan.FromSeconds(seconds).ToString(@"mm\:ss", null);

    /// <summary>Pauses the video, also if it only waits for the release of the slider, or is still loading.</summary>
    private void PauseIfPlaying()
    {
        if (Player.IsPlaying || ProgressBar.IsHeld || _playsWhenReady)
            Pause();
    }

    private void PlayOrPause()
    {
        if (_isAtEnd)
            Player.Stop();
        _isAtEnd = false;
        if (Player.IsSeeking || !Player.IsPlaying)
        {
            Play();
            return;
        }

        Pause();
        OnVideoPaused.Raise();
    }

    /// <summary>Continues a video that was interrupted when the connection broke, and loads one that had
    /// failed.</summary>
    private void OnConnectivityChanged(bool isConnected)
    {
        if (!isConnected || _videoUrl.Length == 0)
            return;
        if (_hasFailed)
            Open(_videoUrl, _wasStarted);
        else if (_wasStarted && !_wasPaused && !Player.IsPlaying)
            Play();
    }

    private void Open(string url, bool plays)
    {
        _hasFailed = false;
        _playsWhenReady = plays;
        Player.Open(url);
    }

    private void Play()
    {
        _playsNext = true;
        if (_hasFailed)
        {
            Open(_videoUrl, plays: true);
            return;
        }

        _playsWhenReady = !Player.CanPlay;
        Player.Play();
        _wasPaused = false;
    }

    /// <summary>Pauses while the learner moves the slider.</summary>
    private void OnDown()
    {
        if (!_wasPaused)
            Player.Pause();
        OnVideoButtonsClicked.Raise();
    }

    private void OnDrag(float share)
    {
        Rewind01(share);
        OnVideoButtonsClicked.Raise();
    }

    private void OnUp()
    {
        if (!_wasPaused && !IsIdle())
        {
            _isAtEnd = false;
            Player.Play();
        }

        OnVideoButtonsClicked.Raise();
    }

    private void OnVideoEvent(MediaEvent kind)
    {
        OnVideoEventReceived.Raise(kind);
        switch (kind)
        {
            // Tries only once more, since the URL may be invalid.
            case MediaEvent.LoadFailed when !_hasTriedAgain && _videoUrl.Length > 0:
                _hasTriedAgain = true;
                Open(_videoUrl, _playsWhenReady);
                break;
            case MediaEvent.ReadyToPlay or MediaEvent.LoadFailed:
                _hasFailed = kind == MediaEvent.LoadFailed;
                Spinner.Hide();
                // While the learner holds the slider, the video waits for its release.
                if (_playsWhenReady && !ProgressBar.IsHeld)
                    Player.Play();
                _playsWhenReady = false;
                break;
            case MediaEvent.Started:
                _wasStarted = true;
                // The learner may have paused the video in the same frame.
                PlayButton.Shape = Player.IsPlaying ? PausePicture : PlayPicture;
                ShowSubtitles();
                SoundProblem.Show();
                break;
            case MediaEvent.FirstPictureShown:
                ShowSubtitles();
                break;
            case MediaEvent.Finished:
                _isAtEnd = _wasPaused = true;
                PlayButton.Shape = PlayPicture;
                break;
        }
    }

    private void ShowSubtitles()
    {
        if (EnableSubtitles && Player.SubtitleTracks.Count > 0)
            Player.ActiveSubtitles = Player.SubtitleTracks[0];
    }
}
