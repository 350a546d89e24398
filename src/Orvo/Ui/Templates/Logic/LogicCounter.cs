namespace Orvo.UI.Visual;

/// <summary>A counter that raises events for its value and its sign. Zero counts as positive.</summary>
public sealed class LogicCounter : Component
{
    private int _value;
    private bool _negative;
    private bool _isAwake;

    public SceneEvent OnCounterIsPositive { get; init; } = new();

    public SceneEvent OnCounterIsNotPositive { get; init; } = new();

    public EngineEventWithInt OnCounterUpdate { get; init; } = new();

    public int Value
    {
        get => _value;
        set
        {
            if (_value == value)
                return;
            _value = value;
            if (_isAwake)
                Update();
        }
    }

    /// <summary>Whether the value is negative. Setting this raises the event, but doesn't change the value.</summary>
    public bool Negative
    {
        get => _negative;
        set
        {
            if (_negative != value)
                Notify(value);
        }
    }

    public void Set(int x) => Value = x;

    public void Add(int x) => Value += x;

    public void Multiply(int x) => Value *= x;

    public int Compare(int x) => _value.CompareTo(x);

    protected override void WakeStep()
    {
        _isAwake = true;
        Update();
    }

    /// <summary>Raises the events for the value and for its sign, even if the sign is the same as before.</summary>
    private void Update()
    {
        Notify(_value < 0);
        OnCounterUpdate.Raise(_value);
    }

    private void Notify(bool negative)
    {
        _negative = negative;
        (negative ? OnCounterIsNotPositive : OnCounterIsPositive).Raise();
    }
}
