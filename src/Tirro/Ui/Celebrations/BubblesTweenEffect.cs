namespace Tirro.UI;

/// <summary>Bubbles that fly out from the middle of an object and burst.</summary>
internal sealed class BubblesTweenEffect : Behaviour
{
    private const int BubbleCount = 8;
    private const float BubbleSize = 12;
    private const float MoveSeconds = 0.25f;

    private readonly RoundedImage[] _bubbles =
        [.. Enumerable.Range(0, BubbleCount).Select(static _ => new RoundedImage { Radius = CornerRadius.Capsule })];

    /// <summary>Builds the effect's object, and adds the effect to it.</summary>
    private BubblesTweenEffect() => _ =
        new SceneObject("Bubbles") { Anchored.Middle(0, 0), new LayoutElement { Ignored = true }, this }
            .With(_bubbles.Select(static bubble => new SceneObject("Bubble")
            {
                Anchored.Middle(BubbleSize, BubbleSize), new Group(), bubble,
            }));

    /// <summary>Shows the bubbles on an object. They are destroyed at the end.</summary>
    public static void ShowAt(SceneObject parent, string colorId, float size = 1)
    {
        BubblesTweenEffect effect = new();
        parent.Add(effect.Object);
        effect.SetColorDirect(colorId);
        effect.SetSizeDirect(size);
        effect.Animate();
    }

    private void SetColorDirect(string colorId)
    {
        foreach (var bubble in _bubbles)
            bubble.Colour = Theme.Colour(colorId);
    }

    private void SetSizeDirect(float size) => Rect.Scale = new(size);

    private void Animate()
    {
        Sequence burst = new(this);
        for (var i = 0; i < BubbleCount; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / BubbleCount);
            // Every second one flies further.
            var target = new Vector2(cos, sin) * (i % 2 == 0 ? 52 : 38);
            var rect = _bubbles[i].Rect;
            rect.Position = target / 3;
            burst.Insert(0, rect.TweenPosition(target, MoveSeconds)).Join(rect.TweenScale(0.25f, MoveSeconds))
                .Insert(MoveSeconds, _bubbles[i].Object.GetOrAdd<Group>().TweenAlpha(0, MoveSeconds));
        }

        burst.Completed(Object.Destroy).Play();
    }
}
