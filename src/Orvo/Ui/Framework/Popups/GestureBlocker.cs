namespace Orvo.UI;

/// <summary>Catches all presses outside of what is shown above it.</summary>
public sealed class GestureBlocker : Behaviour, IPointerClick
{
    public SceneEvent OnTap { get; } = new();

    public bool BlockAtStart { get; set; }

    /// <summary>Starts to catch presses. Also works before the first frame, which would otherwise turn it
    /// off.</summary>
    public void StartBlocking() => Object.Active = BlockAtStart = true;

    public void StopBlocking() => Object.Active = BlockAtStart = false;

    public void Tap() => OnTap.Raise();

    public void PointerClick(PointerEvent pointer) => Tap();

    protected override void StartStep() => Object.Active = BlockAtStart;
}
