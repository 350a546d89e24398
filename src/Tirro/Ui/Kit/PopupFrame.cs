using Orvo.Templating;
using Orvo.UI;

namespace Tirro.UI;

/// The white card that a popup lies on, as high as its content.
public static class PopupFrame
{
    public const float Width = 360;
    public const float Margin = 24;
    public const float Radius = 28;

    /// For popups that bring only their content.
    public static SceneObject Build() => Animated(new SceneObject("Frame", active: false)
    {
        Place.Middle(Width, 0), new Group(), new RoundedImage { Radius = Radius, Shadow = Looks.Elevation("3") },
        new VerticalGroup { Padding = new(Margin, 32, Margin, Margin), ForceExpand = (true, false) },
        new SizeToContent { Vertical = Fit.Preferred }, new ContentFrame(),
    });

    /// Grows out of the middle, and goes the same way.
    public static SceneObject Animated(SceneObject popup)
    {
        popup.Add(new AssetAnimationConfiguration
        {
            Asset = popup,
            Props =
            [
                new(PropertyType.ScaleBoth, 0.8f)
                {
                    AppearDuration = 0.3f, AppearEase = Ease.OutBack, DisappearDuration = 0.15f,
                },
                new(PropertyType.Opacity) { AppearDuration = 0.15f, DisappearDuration = 0.15f },
            ],
        });
        popup.Add(new SimpleAnimator { AssetAnimationContainers = [popup] });
        return popup;
    }
}
