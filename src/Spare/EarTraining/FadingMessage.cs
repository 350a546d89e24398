using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A short text that slides up into its place, and further up when it disappears.</summary>
internal sealed class FadingMessage
{
    public const float Height = 44;

    private const float SlideSeconds = 0.5f;

    // The pointer is ignored, because the text moves over buttons.
    private readonly Group _group = new() { Alpha = 0, IsHitTestVisible = false };

    private readonly RectNode _rect = Anchored.Top(Height);

    public FadingMessage(string text, string background) => Object = new(text, active: false)
    {
        _rect, _group, new RoundedImage { Radius = 12, Colour = Theme.Colour(background) },
        Parts.Text(text, "Title 2", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
    };

    public SceneObject Object { get; }

    public bool IsShown
    {
        get;
        set
        {
            if (value == field)
                return;
            field = value;
            if (value && !Object.Active)
            {
                _rect.Position = new(0, -Height);
                Object.Active = true;
            }
            _rect.TweenPosition(new(0, value ? 0 : Height), SlideSeconds);
            _group.TweenAlpha(value ? 1 : 0, SlideSeconds).Completed(() => Object.Active = value);
        }
    }
}
