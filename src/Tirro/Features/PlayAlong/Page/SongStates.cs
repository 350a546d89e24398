namespace Tirro.PlayAlong;

/// <summary>Switches between the states of the play-along page.</summary>
internal sealed class SongStates
{
    private readonly IKaraokeViewContent _page;
    private readonly KaraokeStateController _controller;
    private readonly LoadingState _loading = new();
    private readonly PlayState _playing = new();
    private readonly PauseState _pausing = new();
    private readonly EndState _ending = new();
    private bool _shouldResume;

    /// <summary>Whether a song that starts by itself still has to begin. Unlike a playing one, it waits for the end of
    /// several interruptions.</summary>
    private bool _shouldStart;

    /// <summary>Whether something keeps the learner from playing, such as a popup or another page.</summary>
    private bool _isInterrupted;

    public SongStates(IKaraokeViewContent page)
    {
        _page = page;
        _controller = new(_loading, page);
    }

    public bool IsPausing => _controller.IsCurrentState(_pausing);

    public void Tick() => _controller.Tick(_page.Content);

    /// <summary>Enters the loading state for another song. It returns false if the page is loading already.</summary>
    public bool Open()
    {
        _shouldResume = _shouldStart = _isInterrupted = false;
        return Load();
    }

    /// <summary>Enters the loading state. It returns false if the page is loading already.</summary>
    public bool Load() => _controller.ChangeState(_loading);

    /// <summary>Plays a song that was just opened. If something keeps the learner from playing, it begins after
    /// that.</summary>
    public void Start()
    {
        if (_isInterrupted)
            _shouldStart = true;
        else
            Play();
    }

    public void Play()
    {
        _shouldStart = false;
        _controller.ChangeState(_playing);
    }

    public void Pause() => _controller.ChangeState(_pausing);

    /// <summary>Switches between playing and pausing, and returns whether the song plays now.</summary>
    public bool Toggle()
    {
        _shouldStart = false;
        return IsPausing ? _controller.ChangeState(_playing) : !_controller.ChangeState(_pausing);
    }

    /// <summary>Asks the learner to rate the song, after its last bar.</summary>
    public void End() => _controller.ChangeState(_ending);

    /// <summary>Shows the result of a song again, when the learner comes back from another page.</summary>
    public void ReturnToEnd(SongResult result) => _controller.ChangeState(new EndState(result));

    /// <summary>Pauses a playing song until <see cref="Resume"/>, also one that only waits for the release of its
    /// slider. Other states stay.</summary>
    public void Interrupt()
    {
        _isInterrupted = true;
        _shouldResume = _page.TransportControl is { Transporting: true } or { Counting: true }
            || _page.SongTransport.ContinuesAfterDrag;
        if (_shouldResume)
            Pause();
    }

    /// <summary>Continues the song that <see cref="Interrupt"/> has paused, unless the learner has done so
    /// already.</summary>
    public void Resume()
    {
        if (_shouldStart || (_shouldResume && IsPausing))
            Play();
        _shouldResume = _isInterrupted = false;
    }
}
