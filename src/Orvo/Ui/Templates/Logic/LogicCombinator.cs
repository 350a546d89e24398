namespace Orvo.UI.Visual;

/// <summary>A gate: its state follows from those of other latches, as far as they have told theirs.</summary>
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
