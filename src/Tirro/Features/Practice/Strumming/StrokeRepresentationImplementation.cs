using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>One stroke of a pattern, which lights up when its time has come.</summary>
public sealed class StrokeRepresentationImplementation : Behaviour
{
    /// <summary>In milliseconds.</summary>
    public int Attack { get; init; } = 40;
    public int Sustain { get; init; } = 160;
    public int Decay { get; init; } = 200;

    /// <summary>Appear while the stroke is the present one; the last ones give way to them.</summary>
    public IReadOnlyList<Group> HighlightCG { get; init; } = [];
    public IReadOnlyList<Group> DisabledHighlightCG { get; init; } = [];
    public IReadOnlyList<Group> FadeAwayCG { get; init; } = [];

    /// <summary>Seen where the hand strikes and the strings ring, and where it only passes by.</summary>
    public IReadOnlyList<SceneObject> InactiveGraphic { get; init; } = [];
    public IReadOnlyList<SceneObject> DisabledGraphics { get; init; } = [];

    /// <summary>Seen on strokes that are damped.</summary>
    public IReadOnlyList<SceneObject> MutedGraphic { get; init; } = [];

    /// <summary>Tell the way of the hand by a letter, where no arrow does.</summary>
    public IReadOnlyList<TextLabel> DirectionGraphic { get; init; } = [];

    public IReadOnlyList<TextLabel> CountGraphic { get; init; } = [];

    public StrokeType Type { get; private set; } = StrokeType.None;

    private bool IsStruck => Type is not (StrokeType.None or StrokeType.Invisible);

    public void Init(StrokeType stroke, string count)
    {
        Type = stroke;
        Show(InactiveGraphic, IsStruck && stroke != StrokeType.Muted);
        Show(DisabledGraphics, !IsStruck);
        Show(MutedGraphic, stroke == StrokeType.Muted);
        Write(CountGraphic, count);
        Write(DirectionGraphic, stroke switch
        {
            StrokeType.Muted => "x",
            StrokeType.None => "",
            StrokeType.Upstroke => "U",
            _ => "D",
        });
    }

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

    private static void Show(IReadOnlyList<SceneObject> graphics, bool isShown)
    {
        foreach (var graphic in graphics)
            graphic.Active = isShown;
    }

    private static void Write(IReadOnlyList<TextLabel> labels, string text)
    {
        foreach (var label in labels)
            label.Text = text;
    }

    /// <summary>There and back.</summary>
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
