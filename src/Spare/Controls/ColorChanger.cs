namespace Orvo.UI.Visual;

/// <summary>Colours a graphic with one of several colours, or with a gradient in its place.</summary>
public sealed class ColorChanger : Behaviour
{
    public IReadOnlyList<Colour> Option { get; set; } = [];

    /// <summary>Tokens of the house style, for the options that have one.</summary>
    public IReadOnlyList<string?> GradientOption { get; set; } = [];

    public required FilledGraphic Target { get; set; }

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

    /// <summary>None for an option that is one colour.</summary>
    public string? GradientStyleKey(int index) =>
        index >= 0 && index < GradientOption.Count ? GradientOption[index] : null;

    public void SetGradientKey(string? key) => Target.Gradient = key is null ? null : GradientStyler.GetColor(key);
}
