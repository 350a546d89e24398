/*
 * Builds a full-size layer with a highlighter and connects it to the router. Each opened URL first
 * tells the highlighter that the old page is left, and after a delay asks it to highlight on the
 * new one. The marker it uses is a capsule outline that pulses while enabled.
 */
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The layer above the pages that highlights the element named by a link.</summary>
internal static class HighlightScene
{
    /// <summary>Seconds until the page has arrived.</summary>
    private const float PageTransitionSeconds = 0.5f;

    public static SceneObject Build(RouterSingleton router)
    {
        SceneObject layer = new("Pointed at") { RectNode.Fill() };
        UIHighlighter highlighter = new() { HighlightLayer = layer, CrossHairs = BuildMarker };
        router.OnUrlOpened.AddListener(url =>
        {
            highlighter.OnNavigateAway();
            CoroutineHost.InvokeDelayed(PageTransitionSeconds, () =>
            {
                // If a second URL opens 0.2 seconds after the first, the first call finds another
                // current URL and does nothing. The highlighter may also be gone by then.
                if (highlighter.Exists && RouterSingleton.CurrentUrl == url)
                    highlighter.OnNavigation(url);
            });
        });
        return new("Highlights") { RectNode.Fill(), highlighter, layer };
    }

    private static SceneObject BuildMarker() => new("Marker")
    {
        Anchored.Middle(0, 0), new Pulse(),
        new SceneObject("Line")
        {
            RectNode.Fill(-8),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Colour.Clear, Border = 4,
                BorderColour = Theme.Colour("action-primary"), IsHitTestVisible = false,
            },
        },
    };

    private sealed class Pulse : Behaviour
    {
        protected override void EnableStep() => Object.PulseWhile(true, 1.08f, 0.6f);

        /// <summary>
        /// The pulse gets a constant true as its condition, so it is ended here by killing the
        /// tweens.
        /// </summary>
        protected override void DisableStep() => Stage.Running.Tweens.Kill(Rect);
    }
}
