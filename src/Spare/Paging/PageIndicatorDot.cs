/*
 * Shows whether a page is current by cross-fading two graphics. SetActive keeps the state and,
 * through Fade, gives one graphic alpha 1 and the other 0; WakeStep applies the state without
 * animation.
 */
namespace Orvo.UI.Visual;

/// <summary>The dot of a page.</summary>
public sealed class PageIndicatorDot : BasicUIComponent
{
    private const float AnimationSeconds = 0.3f;

    private bool _isActive;

    public required Graphic ActiveDot { get; init; }

    public required Graphic InactiveDot { get; init; }

    /// <summary>Builds a dot from two graphics, of which one is visible.</summary>
    public static SceneObject Build(float width, float height, Graphic active, Graphic inactive) => new("Dot")
    {
        new LayoutElement { Preferred = new(width, height) },
        new PageIndicatorDot { ActiveDot = active, InactiveDot = inactive },
        new SceneObject("Inactive") { inactive }, new SceneObject("Active") { active },
    };

    /// <summary>Builds a dot from a sprite in two colours.</summary>
    public static SceneObject Build(float width, float height, Sprite sprite, Colour active, Colour inactive) => Build(
        width, height, new Image { Sprite = sprite, Colour = active },
        new Image { Sprite = sprite, Colour = inactive });

    public void SetActive(bool activate, bool animate, bool force = false)
    {
        // PageIndicator calls this for all its dots at each change. From page 0 to 2 of four, dots
        // 1 and 3 return here, and only 0 and 2 fade.
        if (activate == _isActive && !force)
            return;
        _isActive = activate;
        Fade(ActiveDot, activate ? 1 : 0, animate);
        Fade(InactiveDot, activate ? 0 : 1, animate);
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // Forced, since the argument equals _isActive, and the early return would leave both
        // graphics with the alpha they were built with.
        SetActive(_isActive, animate: false, force: true);
    }

    private static void Fade(Graphic dot, float alpha, bool animate)
    {
        // Stops an earlier fade of this graphic, which would otherwise keep overwriting the new
        // alpha.
        Stage.Running.Tweens.Kill(dot);
        if (animate)
            dot.TweenAlpha(alpha, AnimationSeconds);
        else
            dot.Colour = dot.Colour.WithAlpha(alpha);
    }
}
