namespace Orvo.UI.Visual;

/// <summary>A logic gate, whose state combines those of other latches. Latches that haven't reported a state yet are
/// left out.</summary>
public abstract class LogicCombinator : LogicLatch
{
    private readonly Dictionary<int, bool> _inputs = [];

    public bool Negate { get; init; }

    /// <summary>Sets the state of one input, which is identified by the id of its latch.</summary>
    public void Set(int key, bool state)
    {
        _inputs[key] = state;
        State = CombineState(_inputs.Values) != Negate;
    }

    public override void SetHigh(int key) => Set(key, true);

    public override void SetLow(int key) => Set(key, false);

    protected abstract bool CombineState(IEnumerable<bool> values);
}

public sealed class LogicAnd : LogicCombinator
{
    protected override bool CombineState(IEnumerable<bool> values) => values.All(static value => value);
}

public sealed class LogicOr : LogicCombinator
{
    protected override bool CombineState(IEnumerable<bool> values) => values.Any(static value => value);
}
