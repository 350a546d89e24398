using Tirro.UI;

namespace Tirro.Practice;

/// <summary>What a learner looks at who keeps a tempo: the chord to strum, and beside it a metronome.</summary>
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
            Half("Hold").With(Chord.Object), Half("Keep").With(wood),
        };
        Widening = new FillWidth { Shown = Object.Rect };
    }

    public SceneObject Object { get; }

    /// <summary>Belongs on what the picture stands in.</summary>
    public Component Widening { get; }

    public HeldChord Chord { get; } = HeldChord.Tall();

    public TempoTrainerMetronome Metronome { get; }

    private static SceneObject Half(string name) => Cards.Card(name, Anchored.Middle(0, 0))
        .With(new LayoutElement { Preferred = Vector2.Zero, Flexible = Vector2.One });

    /// <summary>What is as high as its room is also as wide, up to a limit.</summary>
    private sealed class FillWidth : Component, ISizeChanged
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
