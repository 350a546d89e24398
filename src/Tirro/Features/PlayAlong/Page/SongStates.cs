namespace Tirro.PlayAlong;

/// <summary>The states of the page, and the ways between them that a learner takes.</summary>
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

    /// <summary>False if it does so already.</summary>
    public bool Load() => _current.ChangeState(_loading);

    public void Play() => _current.ChangeState(_playing);

    public void Pause() => _current.ChangeState(_pausing);

    /// <summary>True if the song plays now.</summary>
    public bool Toggle() => IsPausing ? _current.ChangeState(_playing) : !_current.ChangeState(_pausing);

    public void End() => _current.ChangeState(_ending);

    public void ReturnToEnd(SongResult result) => _current.ChangeState(new EndState(result));

    /// <summary>Something else wants the learner. A song that plays waits for them; whatever else is shown
    /// stays.</summary>
    public void Interrupt()
    {
        _resumes = _page.TransportControl is { Transporting: true } or { Counting: true };
        if (_resumes)
            Pause();
    }

    /// <summary>From where it was, unless the learner has gone on already.</summary>
    public void Resume()
    {
        if (_resumes && IsPausing)
            Play();
        _resumes = false;
    }
}
