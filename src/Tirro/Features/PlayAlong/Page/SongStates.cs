namespace Tirro.PlayAlong;

/// <summary>The states of the page, and the ways between them that a learner takes.</summary>
internal sealed class SongStates
{
    private readonly IKaraokeViewContent _page;
    private readonly KaraokeStateController _present;
    private readonly LoadingState _loading = new();
    private readonly PlayState _playing = new();
    private readonly PauseState _pausing = new();
    private readonly EndState _ending = new();
    private bool _goesOn;

    public SongStates(IKaraokeViewContent page) => (_page, _present) = (page, new(_loading, page));

    public bool IsPausing => _present.IsCurrentState(_pausing);

    public void Tick() => _present.Tick(_page.Content);

    /// <summary>False if it does so already.</summary>
    public bool Load() => _present.ChangeState(_loading);

    public void Play() => _present.ChangeState(_playing);

    public void Pause() => _present.ChangeState(_pausing);

    /// <summary>True if the song plays now.</summary>
    public bool Toggle() => IsPausing ? _present.ChangeState(_playing) : !_present.ChangeState(_pausing);

    public void End() => _present.ChangeState(_ending);

    public void ReturnToEnd(SongResult result) => _present.ChangeState(new EndState(result));

    /// <summary>Something else wants the learner. A song that plays waits for them; whatever else is shown
    /// stays.</summary>
    public void Interrupt()
    {
        _goesOn = _page.TransportControl is { Transporting: true } or { Counting: true };
        if (_goesOn)
            Pause();
    }

    /// <summary>From where it was, unless the learner has gone on already.</summary>
    public void GoOn()
    {
        if (_goesOn && IsPausing)
            Play();
        _goesOn = false;
    }
}
