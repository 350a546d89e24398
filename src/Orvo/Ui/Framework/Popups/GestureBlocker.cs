namespace Orvo.UI;

/// <summary>Covers the whole page below a popup, and catches all presses outside of the popup.</summary>
public sealed class GestureBlocker : Behaviour, IPointerClick
{
    public SceneEvent OnTap { get; } = new();

    public bool BlockAtStart { get; set; }

    // Also sets BlockAtStart, in case the start step, which applies that, is still to come.
    public void StartBlocking() => Object.Active = BlockAtStart = true;

    public void StopBlocking() => Object.Active = BlockAtStart = false;

    public void Tap() => OnTap.Raise();

    public void PointerClick(PointerEvent pointer) => Tap();

    protected override void StartStep() => Object.Active = BlockAtStart;
}
