using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>Shows a stroke of a strumming pattern, which lights up when it is played.</summary>
public sealed class StrokeRepresentationImplementation : Behaviour
{
    private const float AccentScale = 1.3f;

    /// <summary>The milliseconds in which the highlight fades in.</summary>
    public int Attack { get; init; } = 40;

    /// <summary>The milliseconds for which the highlight stays.</summary>
    public int Sustain { get; init; } = 160;

    /// <summary>The milliseconds in which the highlight fades out.</summary>
    public int Decay { get; init; } = 200;

    /// <summary>Groups that appear while a struck stroke is played.</summary>
    public IReadOnlyList<Group> HighlightCG { get; init; } = [];

    /// <summary>Groups that appear while the hand passes the strings without a strike.</summary>
    public IReadOnlyList<Group> DisabledHighlightCG { get; init; } = [];

    /// <summary>Groups that fade out while the stroke is played.</summary>
    public IReadOnlyList<Group> FadeAwayCG { get; init; } = [];

    /// <summary>Shown on strokes that are struck.</summary>
    public IReadOnlyList<SceneObject> InactiveGraphic { get; init; } = [];

    /// <summary>Shown where the hand only passes the strings.</summary>
    public IReadOnlyList<SceneObject> DisabledGraphics { get; init; } = [];

    /// <summary>Shown on muted strokes.</summary>
    public IReadOnlyList<SceneObject> MutedGraphic { get; init; } = [];

    /// <summary>Labels for the direction as a letter: U, D, or x for a muted stroke.</summary>
    public IReadOnlyList<TextLabel> DirectionGraphic { get; init; } = [];

    /// <summary>Labels for the syllable to count aloud.</summary>
    public IReadOnlyList<TextLabel> CountGraphic { get; init; } = [];

    /// <summary>Whether the stroke is louder than others. Its arrow is larger then.</summary>
    public bool IsAccented
    {
        get;
        set
        {
            field = value;
            foreach (var arrow in InactiveGraphic)
                arrow.Rect.Scale = new(value ? AccentScale : 1);
        }
    }

    public StrokeType Type { get; private set; } = StrokeType.None;

    private bool IsStruck => Type is not (StrokeType.None or StrokeType.Invisible);

    public void Init(StrokeType stroke, string count)
    {
        Type = stroke;
        SetActive(InactiveGraphic, IsStruck && stroke != StrokeType.Muted);
        SetActive(DisabledGraphics, !IsStruck);
        SetActive(MutedGraphic, stroke == StrokeType.Muted);
        SetTexts(CountGraphic, count);
        SetTexts(DirectionGraphic, stroke switch
        {
            StrokeType.Muted => "x",
            StrokeType.None => "",
            StrokeType.Upstroke => "U",
            _ => "D",
        });
    }

    /// <summary>Lights the stroke up for a moment, since it is played now.</summary>
    public void Active()
    {
        if (Type == StrokeType.None)
        {
            Flash(DisabledHighlightCG, 1);
            return;
        }

        Flash(HighlightCG, 1);
        Flash(FadeAwayCG, 0);
    }

    private static void SetActive(IReadOnlyList<SceneObject> graphics, bool isShown)
    {
        foreach (var graphic in graphics)
            graphic.Active = isShown;
    }

    private static void SetTexts(IReadOnlyList<TextLabel> labels, string text)
    {
        foreach (var label in labels)
            label.Text = text;
    }

    /// <summary>Fades groups to an opacity of 0 or 1, and after a while back.</summary>
    private void Flash(IReadOnlyList<Group> groups, float alpha)
    {
        foreach (var group in groups)
        {
            Stage.Running.Tweens.Kill(group);
            new Sequence(group).Append(group.TweenAlpha(alpha, Attack / 1000f)).Wait(Sustain / 1000f)
                .Append(group.TweenAlpha(1 - alpha, Decay / 1000f));
        }
    }
}
