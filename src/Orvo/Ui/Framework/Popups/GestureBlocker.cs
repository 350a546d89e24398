namespace Orvo.UI;

/// <summary>Catches every touch beside what is shown above it.</summary>
public sealed class GestureBlocker : Behaviour, IPointerClick
{
    public SceneEvent OnTap { get; } = new();

    public bool BlockAtStart { get; set; }

    /// <summary>Before its first frame, too, which then leaves it so.</summary>
    public void StartBlocking() => Object.Active = BlockAtStart = true;

    public void StopBlocking() => Object.Active = BlockAtStart = false;

    public void Tap() => OnTap.Raise();

    public void PointerClick(PointerEvent pointer) => Tap();

    protected override void StartStep() => Object.Active = BlockAtStart;
}
