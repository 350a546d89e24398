namespace Tirro.PlayAlong;

/// <summary>Switches between the states of the page.</summary>
internal sealed class SongStates
{
    private readonly IKaraokeViewContent _page;
    private readonly KaraokeStateController _current;
    private readonly LoadingState _loading = new();
    private readonly PlayState _playing = new();
    private readonly PauseState _pausing = new();
    private readonly EndState _ending = new();
    private bool _resumes;

    public SongStates(IKaraokeViewContent page)
    {
        _page = page;
        _current = new(_loading, page);
    }

    public bool IsPausing => _current.IsCurrentState(_pausing);

    public void Tick() => _current.Tick(_page.Content);

    /// <summary>Enters the loading state. It returns false if the page is loading already.</summary>
    public bool Load() => _current.ChangeState(_loading);

    public void Play() => _current.ChangeState(_playing);

    public void Pause() => _current.ChangeState(_pausing);

    /// <summary>Switches between playing and pausing, and returns whether the song plays now.</summary>
    public bool Toggle() => IsPausing ? _current.ChangeState(_playing) : !_current.ChangeState(_pausing);

    public void End() => _current.ChangeState(_ending);

    public void ReturnToEnd(SongResult result) => _current.ChangeState(new EndState(result));

    /// <summary>Pauses a playing song until `Resume`. Other states stay.</summary>
    public void Interrupt()
    {
        _resumes = _page.TransportControl is { Transporting: true } or { Counting: true };
        if (_resumes)
            Pause();
    }

    /// <summary>Continues the song that `Interrupt` has paused, unless the learner has done so already.</summary>
    public void Resume()
    {
        if (_resumes && IsPausing)
            Play();
        _resumes = false;
    }
}
