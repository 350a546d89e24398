/*
 * A gradient strip, opaque in the ground colour at one end and clear at the other, gets its
 * opacity from the scroll position each time the view reports a move.
 */
namespace Tirro.UI;

/// <summary>Fades out scrolling content below the head of a page. At the top of the content it is invisible.</summary>
internal sealed class ScrollEdge : LifecycleBehaviour
{
    private const float Height = 16;

    private Colour _background;

    public required ScrollView View { get; init; }

    public required RoundedImage Look { get; init; }

    public Colour Background
    {
        get => _background;
        set
        {
            if (_background == value)
                return;
            _background = value;
            Look.Gradient = new(value, value.WithAlpha(0));
        }
    }

    public static SceneObject Build(ScrollView view, Colour ground)
    {
        RoundedImage look = new() { IsHitTestVisible = false };
        // Look must be set before Background, whose setter writes the gradient to it.
        return new("Edge")
        {
            Anchored.Top(Height), new Group(), look, new ScrollEdge { View = view, Look = look, Background = ground },
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(View.Moved, _ => Follow());
        Follow();
    }

    /// <summary>
    /// Scrolled by 4 of the 16 units, the strip has an opacity of 0.25; from 16 on it stays at 1.
    /// </summary>
    private void Follow() =>
        Look.Colour = Colour.White.WithAlpha(Math.Clamp(View.Content.Position.Y / Height, 0, 1));
}
