using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The picture of the tempo trainer: the chord to strum, and a metronome.</summary>
internal sealed class TempoTrainerPicture
{
    private const float Gap = 12;
    private const float Width = 372;
    private const float MaxWidth = 520;
    private const float Height = 384;

    public TempoTrainerPicture()
    {
        Metronome = TempoTrainerMetronome.Build(out var wood);
        Object = new("Trainer")
        {
            Anchored.Middle(Width, Height),
            new HorizontalGroup { Spacing = Gap, ForceExpand = (true, true), ControlSize = (true, true) },
            BuildHalf("Hold").With(Chord.Object), BuildHalf("Keep").With(wood),
        };
        WidthFitter = new FillWidth { Shown = Object.Rect };
    }

    public SceneObject Object { get; }

    /// <summary>A component to add to the picture's parent. It widens the picture if there is space.</summary>
    public Component WidthFitter { get; }

    public HeldChord Chord { get; } = HeldChord.BuildTall();

    public TempoTrainerMetronome Metronome { get; }

    private static SceneObject BuildHalf(string name) => Cards.Card(name, Anchored.Middle(0, 0))
        .With(new LayoutElement { Preferred = Vector2.Zero, Flexible = Vector2.One });

    /// <summary>Widens the picture with its parent, up to a limit, while it keeps its height.</summary>
    private sealed class FillWidth : Component, ISizeListener
    {
        public required RectNode Shown { get; init; }

        public void SizeChanged()
        {
            if (Rect.Height > 0)
                Shown.SizeDelta = new(Math.Clamp(Height * Rect.Width / Rect.Height, Width, MaxWidth), Height);
        }

        protected override void EnableStep() => SizeChanged();
    }
}
