namespace Tirro.Tuner;

/// <summary>The highlight that moves behind the selected one of several options.</summary>
public sealed class TuneSelectorMover : Behaviour
{
    public IReadOnlyList<Vector2> Positions { get; init; } = [];

    public IReadOnlyList<Vector2> Size { get; init; } = [];

    /// <summary>Seconds that the highlight takes to move.</summary>
    public float StateSwitchDuration { get; init; } = 0.15f;

    public SceneEvent<int> OnSelected { get; init; } = new();

    /// <summary>Moves the highlight to the option at an index.</summary>
    public void Selected(int index)
    {
        Stage.Running.Tweens.Kill(Rect);
        Rect.TweenPosition(Positions[index], StateSwitchDuration).Ease(Ease.InOutQuad);
        Rect.TweenSizeDelta(Size[index], StateSwitchDuration).Ease(Ease.InOutQuad);
        OnSelected.Raise(index);
    }
}
