namespace Tirro.Tuner;

/// <summary>One string of the tuner: its peg with the note's name, a check mark once it is in tune, and the string
/// itself.</summary>
public sealed class TunerPeg : Behaviour
{
    private const float PunchStrength = 0.3f;
    private const float PunchSeconds = 0.5f;

    public required Toggle Toggle { get; init; }
    public required TextLabel Label { get; init; }
    public required RoundedImage Background { get; init; }
    public required SceneObject CheckMark { get; init; }

    /// <summary>The glow around the peg of the selected string.</summary>
    public required SceneObject SelectionGlow { get; init; }

    public required Line StringLine { get; init; }

    public TuneIndicatorHelper? Hint { get; init; }

    public bool IsTuned { get; private set; }

    public bool IsSelected { get; private set; }

    public void ShowTuned(bool isTuned)
    {
        IsTuned = isTuned;
        CheckMark.Active = isTuned;
        ApplyStyle();
    }

    public void Select(bool isSelected, bool withHint)
    {
        IsSelected = isSelected;
        Hint?.Enabled = isSelected && withHint;
        ApplyStyle();
    }

    /// <summary>Enlarges the peg for a moment, when the page has selected it and not the learner.</summary>
    public void Punch()
    {
        Stage.Running.Tweens.Kill(Background.Rect);
        Background.Rect.Scale = Vector2.One;
        Background.Rect.PunchScale(new(PunchStrength), PunchSeconds);
    }

    private void ApplyStyle()
    {
        SelectionGlow.Active = IsSelected;
        Background.Colour = ColorStyler.GetColor(
            IsTuned ? "surface-success" : IsSelected ? "peg-active-fill" : "surface-white");
        Label.Colour = ColorStyler.GetColor(IsTuned ? "peg-complete" : IsSelected ? "peg-active" : "peg-idle");
        StringLine.Colour = ColorStyler.GetColor(IsSelected ? "yellow/300" : "yellow/50");
        StringLine.Thickness = IsSelected ? 3 : 2;
    }
}
