namespace Tirro.Practice;

/// <summary>Shows a random tip each time it is enabled, never the same one twice in a row, even on another
/// page.</summary>
public sealed class TextRandomizer : Behaviour
{
    public required IReadOnlyList<string> Tips { get; set; }

    public required TextLabel Text { get; init; }

    public bool SetRandomAtStart { get; init; } = true;

    /// <summary>Shows the tip at an index. It does nothing beyond the last one.</summary>
    public void SetTip(int index)
    {
        if (index >= Tips.Count)
            return;
        Text.Text = Tips[index];
        Stage.GetState<State>().LatestTip = Tips[index];
    }

    public void SetRandomTip()
    {
        if (Tips.Count == 0)
            return;
        var tip = Stage.Running.Random.NextInt(0, Tips.Count);
        SetTip(Tips[tip] == Stage.GetState<State>().LatestTip ? (tip + 1) % Tips.Count : tip);
    }

    protected override void EnableStep()
    {
        if (SetRandomAtStart)
            SetRandomTip();
    }

    private sealed class State
    {
        public string? LatestTip { get; set; }
    }
}
