namespace Tirro.PlayAlong;

/// <summary>Runs a chain of states along a song, each for a range of positions. All positions are in
/// measures.</summary>
internal sealed class PlaybackAnimator : Behaviour
{
    private readonly List<State> _states = [];
    private ITransport? _transport;
    private State? _current;

    /// <summary>What happens while the song is between two positions. The end isn't part of the range.</summary>
    public sealed class State(float begin, float end)
    {
        public float Begin => begin;

        public float End => end;

        public Action? Enter { get; init; }

        /// <summary>Called with the song's position once a frame, and when the state is entered or left.</summary>
        public Action<float>? Update { get; init; }

        /// <summary>Called with false when the state is left. After the last state it is called once more, with
        /// true.</summary>
        public Action<bool>? Exit { get; init; }

        public State? Next { get; internal set; }

        public override string ToString() => $"[{begin}, {end}]";
    }

    public ITransport? Transport
    {
        get => _transport;
        set
        {
            if (_transport is not null)
            {
                _transport.OnUpdatePosition -= MoveToPosition;
                _transport.OnEndPosition -= MoveToPosition;
            }

            _transport = value;
            if (value is null)
                return;
            value.OnUpdatePosition += MoveToPosition;
            value.OnEndPosition += MoveToPosition;
        }
    }

    public IReadOnlyList<State> States => _states;

    /// <summary>The current state; null between states, and before and after all of them.</summary>
    public State? CurrentState
    {
        get => _current;
        set
        {
            if (_current is { } previous)
            {
                previous.Update?.Invoke(previous.End);
                previous.Exit?.Invoke(false);
            }

            _current = value;
            value?.Enter?.Invoke();
            value?.Update?.Invoke(value.Begin);
        }
    }

    /// <summary>Leaves the current state, and removes all.</summary>
    public void Clear()
    {
        CurrentState = null;
        _states.Clear();
    }

    /// <summary>Replaces all states, and enters the one at the song's position.</summary>
    public void SetStates(IEnumerable<State> states)
    {
        Clear();
        _states.AddRange(states.OrderBy(static state => state.Begin));
        for (var i = 1; i < _states.Count; i++)
            _states[i - 1].Next = _states[i];
        if (_transport is not null)
            MoveToPosition(_transport.Position);
    }

    /// <summary>Leaves the current state and enters it again.</summary>
    public void Refresh() => CurrentState = _current;

    /// <summary>Enters the state at a position to which the song has jumped.</summary>
    public void MoveToPosition(float position)
    {
        CurrentState = null;
        CurrentState = _states.Find(state => position >= state.Begin && position < state.End);
        CurrentState?.Update?.Invoke(position);
    }

    protected override void UpdateStep()
    {
        if (_current is not { } state || _transport is not { Transporting: true } transport)
            return;
        if (transport.Position >= state.End)
        {
            CurrentState = state.Next;
            if (state.Next is null)
                state.Exit?.Invoke(true);
        }

        _current?.Update?.Invoke(transport.Position);
    }
}
