using Tirro.UI;

namespace Tirro.Splash;

/// <summary>A panel with text and buttons on the splash screen. In a low window its text would be too small, so it
/// grows and covers the app's name.</summary>
internal sealed class SplashPanel : Behaviour
{
    /// <summary>The scale that the texts need, in logical pixels of the display.</summary>
    private const float ReadableScale = 0.9f;

    /// <summary>Above this scale the panel covers the app's name, and gets its own background.</summary>
    private const float MaxPhoneScale = 1.15f;
    private const float MaxScale = 1.9f;
    private const float SheetHeight = 240;

    private readonly SceneObject _background = BuildBackground(SheetHeight);
    private readonly SceneObject _content = new("Words")
    {
        new RectNode { AnchorMin = Vector2.Zero, AnchorMax = Vector2.One, Pivot = new(0.5f, 0) },
    };

    /// <param name="parts">The elements, at their positions on a phone.</param>
    public static SceneObject Build(string name, params IEnumerable<SceneObject> parts)
    {
        SplashPanel panel = new();
        return new(name) { RectNode.Fill(), panel, panel._background, panel._content.With(parts) };
    }

    /// <summary>Builds a background that covers what is behind.</summary>
    public static SceneObject BuildBackground(float height) => new("Ground")
    {
        Anchored.Bottom(height),
        new RoundedImage { Radius = new CornerRadius(34, 34, 0, 0), Colour = Theme.Colour("surface-page") },
    };

    protected override void EnableStep() => StartRoutine(ScaleToScreen());

    private IEnumerator<Wait> ScaleToScreen()
    {
        while (true)
        {
            if (Object.GetAbove<Canvas>() is { } canvas)
            {
                var scale = ReadableScale * Stage.Running.Surface.Density / canvas.Scale;
                var isScaled = scale > MaxPhoneScale;
                _background.Active = isScaled;
                _content.Rect.Scale = new(isScaled ? Math.Min(scale, MaxScale) : 1);
            }

            yield return Wait.Seconds(1);
        }
    }
}
