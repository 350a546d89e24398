namespace Tirro.PlayAlong;

/// <summary>Shows one of two icons for a state that is on or off, and lets it bounce when the state changes.</summary>
internal sealed class ButtonIconSwap : ViewModelComponent<bool>
{
    private const float BounceScale = 1.1f;
    private const float BounceSeconds = 0.1f;

    public required Icon Image { get; init; }

    public required (string Icon, string Colour) On { get; init; }

    public required (string Icon, string Colour) Off { get; init; }

    public bool DoBounce { get; init; } = true;

    protected override void ModelDidUpdate(bool isOn)
    {
        SwapIcon(isOn);
        base.ModelDidUpdate(isOn);
    }

    private void SwapIcon(bool isOn)
    {
        var (icon, colour) = isOn ? On : Off;
        Image.Shape = Theme.Icon(icon);
        Image.Colour = Theme.Colour(colour);
        if (DoBounce)
        {
            Stage.Running.Tweens.Kill(Image.Rect);
            Image.Rect.Scale = Vector2.One;
            Image.Rect.TweenScale(BounceScale, BounceSeconds).Repeat(2, LoopKind.BackAndForth);
        }
    }
}
