namespace Tirro.PlayAlong;

/// <summary>Holds the current state of the play-along page, and tells each state when it is entered and left.</summary>
internal sealed class KaraokeStateController
{
    private readonly IKaraokeViewContent _page;
    private KaraokeState _current;

    public KaraokeStateController(KaraokeState initialState, IKaraokeViewContent page)
    {
        _current = initialState;
        _page = page;
        initialState.OnEnter(page);
    }

    /// <summary>Enters a state. It returns false if that is the current one.</summary>
    public bool ChangeState(KaraokeState newState)
    {
        if (newState == _current)
            return false;
        _current.OnExit(_page);
        _current = newState;
        newState.OnEnter(_page);
        return true;
    }

    public void Tick(IKaraokeContent? content)
    {
        if (content is not null)
            _current.Tick(_page, content);
    }

    public bool IsCurrentState(KaraokeState state) => _current == state;
}
