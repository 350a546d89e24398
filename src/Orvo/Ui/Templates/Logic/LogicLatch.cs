namespace Orvo.UI.Visual;

/// <summary>Stores a boolean, and raises an event when it changes. The first value always counts as a change.</summary>
public class LogicLatch : Component
{
    private static int _lastId;

    private LogicState _state;

    public enum LogicState
    {
        Undefined = 0,
        False = 1,
        True = 2,
    }

    /// <summary>Raised when the state becomes true, with the id of the latch, by which gates identify their
    /// inputs.</summary>
    public EngineEventWithInt OnHigh { get; init; } = new();

    public EngineEventWithInt OnLow { get; init; } = new();

    public int Id { get; } = ++_lastId;

    public bool State
    {
        get => _state == LogicState.True;
        set
        {
            var state = value ? LogicState.True : LogicState.False;
            if (_state == state)
                return;
            _state = state;
            (value ? OnHigh : OnLow).Raise(Id);
        }
    }

    /// <summary>Sets the state to true. The key is the id of the latch that has changed; only gates use it.</summary>
    public virtual void SetHigh(int key) => State = true;

    public virtual void SetLow(int key) => State = false;
}
