namespace Orvo.UI.Visual;

/// <summary>A logic gate: its state depends on those of other latches, as far as they are known.</summary>
public abstract class LogicCombinator : LogicLatch
{
    private readonly Dictionary<int, bool> _inputs = [];

    public bool Negate { get; init; }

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
