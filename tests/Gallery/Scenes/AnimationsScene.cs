/*
 * Lays out one card per animated property and drives all of them with four buttons. Card gives
 * each inner box its animator, Build collects these animators, and Turn applies the clicked action
 * to each, together with the activator on the "Goes" box. The "Beats" box has its own pulse and is
 * not reached by the buttons.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>All properties that an animator can change, each on its own card.</summary>
public static class AnimationsScene
{
    private const int Columns = 3;

    /// <summary>
    /// The position in this list decides the place on the grid. The 13 entries fill four rows and
    /// the first column of the fifth, whose other two columns hold "Beats" and "Goes". One more
    /// entry would land on "Beats".
    /// </summary>
    private static readonly AssetAnimationProperty[] Ways =
    [
        new(PropertyType.LocalX, -60), new(PropertyType.LocalY, 60), new(PropertyType.AnchorX, 60),
        new(PropertyType.AnchorY, -40), new(PropertyType.ScaleX, 0.2f), new(PropertyType.ScaleY, 0.2f),
        new(PropertyType.ScaleBoth), new(PropertyType.Opacity),
        new(PropertyType.Color) { ChangedColor = Theme.Colour("a-chord") }, new(PropertyType.OffsetMinX, 40),
        new(PropertyType.OffsetMinY, 30), new(PropertyType.OffsetMaxX, -40), new(PropertyType.OffsetMaxY, -30),
    ];

    public static SceneObject Build()
    {
        // Made into an array because it is used twice. A lazy sequence would build a second set of
        // cards, and the buttons would move objects that are not in the scene.
        var cards = Ways.Select(Card).ToArray();
        ISimpleAnimator[] animators = [.. cards.Select(static card => card.GetBelow<SimpleAnimator>()!)];
        SceneObject gone = new("Goes")
        {
            At(288, 560, 104, 76), new RoundedImage { Radius = 12, Colour = Theme.Colour("g-chord") },
        };
        gone.Fade(0.5f, 0.5f).ShownAtStart = true;
        // Sits on the "Goes" box and takes the same four calls as the cards' animators, which is
        // why Turn appends it.
        AssetAnimatorSceneObjectActivator activator = new();
        return new SceneObject("Animations")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Animations"), gone.With(activator),
            new SceneObject("Beats")
            {
                At(170, 576, 80, 44), new RoundedImage { Radius = 12, Colour = Theme.Colour("c-chord") },
                new ActivityPulseAnimator { AmplitudeMin = 0.9f, AmplitudeMax = 1.1f },
            },
            Buttons.Primary("In", () => Turn(static animator => animator.Appear()), At(20, 700, 180, 52)),
            Buttons.Secondary("Out", () => Turn(static animator => animator.Disappear()), At(212, 700, 180, 52)),
            Buttons.Tertiary(
                "In at once", () => Turn(static animator => animator.AppearImmediate()), At(20, 764, 180, 44)),
            Buttons.Tertiary(
                "Out at once", () => Turn(static animator => animator.DisappearImmediate()), At(212, 764, 180, 44)),
        }.With(cards);

        void Turn(Action<ISimpleAnimator> way)
        {
            foreach (var animator in animators.Append(activator))
                way(animator);
        }
    }

    private static SceneObject Card(AssetAnimationProperty way, int place)
    {
        // With the pivot in the middle of the left edge, a change of scale draws the box towards
        // that edge.
        SceneObject moved = new("Moved")
        {
            // Anchored and local positions differ away from the pivot.
            new RectNode { AnchorMax = new(1, 1), SizeDelta = new(-40, -30), Pivot = new(0, 0.5f) },
            new RoundedImage { Radius = 8, Colour = Theme.Colour("blue/300") },
        };
        // The box starts visible, so "Out" has an effect on the first click.
        moved.Animate(way).ShownAtStart = true;
        // Column and row come from remainder and quotient: place 4 is column 1, row 1, and so lies
        // at x 154, y 194.
        return new($"{way.AnimatedProperty}")
        {
            At(20 + place % Columns * 134, 72 + place / Columns * 122, 104, 76),
            new RoundedImage { Radius = 12, Colour = Theme.Colour("surface-sunken") }, moved,
            Text($"{way.AnimatedProperty}", "Caption 1", 0, 80, width: 120),
        };
    }
}
