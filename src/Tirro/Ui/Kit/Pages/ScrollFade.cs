/*
 * Build lays a strip over the top edge of a scroll view, as PageFrame.Column does below a head,
 * and the component ties the strip's opacity to how far the content has moved.
 */
namespace Tirro.UI;

/// <summary>Fades out scrolling content below the head of a page. At the top of the content it is invisible.</summary>
internal sealed class ScrollFade : LifecycleBehaviour
{
    private const float Height = 16;

    private Colour _background;

    public required ScrollView View { get; init; }

    public required RoundedImage Image { get; init; }

    public Colour Background
    {
        get => _background;
        set
        {
            if (_background == value)
                return;
            _background = value;
            Image.Gradient = new(value, value.WithAlpha(0));
        }
    }

    public static SceneObject Build(ScrollView view, Colour background)
    {
        // Lets clicks and drags reach the content under the strip.
        RoundedImage image = new() { IsHitTestVisible = false };
        return new("Edge")
        {
            Anchored.Top(Height), new Group(), image,
            new ScrollFade { View = view, Image = image, Background = background },
        };
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(View.Moved, _ => UpdateOpacity());
        // Sets the opacity for the current position, since the subscription only reacts to later
        // moves.
        UpdateOpacity();
    }

    /// <summary>
    /// Clamping keeps the opacity at 0 when the position is negative.
    /// </summary>
    private void UpdateOpacity() =>
        Image.Colour = Colour.White.WithAlpha(Math.Clamp(View.Content.Position.Y / Height, 0, 1));
}
