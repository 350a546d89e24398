namespace Orvo.UI.Visual;

/// <summary>Sets a graphic to one of several colours or gradients.</summary>
public sealed class ColorChanger : Behaviour
{
    /// <summary>The colours to choose from.</summary>
    public IReadOnlyList<Colour> Option { get; set; } = [];

    /// <summary>The gradient's token for each colour, or null to show the plain colour.</summary>
    public IReadOnlyList<string?> GradientOption { get; set; } = [];

    public required FilledGraphic Target { get; set; }

    /// <summary>The duration of <see cref="SetColorAnimated"/> in seconds.</summary>
    public float TransitionDuration { get; set; }

    public Colour GetColor(int index) => index >= 0 && index < Option.Count ? Option[index] : Colour.Clear;

    public void SetColor(int index)
    {
        Target.Colour = GetColor(index);
        SetGradientKey(GradientStyleKey(index));
    }

    public void SetColorAnimated(int index)
    {
        Stage.Running.Tweens.Kill(Target);
        Target.TweenColour(GetColor(index), TransitionDuration);
        SetGradientKey(GradientStyleKey(index));
    }

    /// <summary>Returns the gradient token, or null for an option with a plain colour.</summary>
    public string? GradientStyleKey(int index) =>
        index >= 0 && index < GradientOption.Count ? GradientOption[index] : null;

    public void SetGradientKey(string? key) => Target.Gradient = key is null ? null : GradientStyler.GetColor(key);
}
