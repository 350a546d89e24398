/*
 * Shows a line with a moving runner while the count in PendingLoadCounter is above zero. Loads
 * elsewhere push and pop that count, and the bar only observes it.
 */
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>A thin line at the upper edge, visible while anything is loading.</summary>
public sealed class LoadingBar : LifecycleBehaviour
{
    private const float Height = 3;

    private readonly SceneObject _line = new("Line", active: false)
    {
        RectNode.Fill(), new Mask(), new RoundedImage { Colour = Theme.Colour("bar-track"), IsHitTestVisible = false },
        new SceneObject("Runner")
        {
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("action-primary"), IsHitTestVisible = false,
            },
            new Runner(),
        },
    };

    public static SceneObject Build()
    {
        LoadingBar bar = new();
        return new("Loading bar") { Anchored.Top(Height), bar, bar._line };
    }

    /// <summary>
    /// Only the child line is switched, so the object that holds this subscription stays active
    /// while the line is hidden.
    /// </summary>
    protected override void StartStep() =>
        SubscribeUntilDestroy(PendingLoadCounter.SpinCount, pending => _line.Active = pending > 0);

    /// <summary>The part of the line that runs from left to right, since the progress is unknown.</summary>
    private sealed class Runner : Behaviour
    {
        private const float WidthFraction = 0.3f;
        private const float SecondsAcross = 1.2f;

        private float _progress;

        protected override void UpdateStep()
        {
            // The remainder keeps the progress below 1 and carries the excess over: from 0.95, a
            // frame of 0.12 seconds leads to 0.05.
            _progress = (_progress + Stage.Running.Clock.Delta / SecondsAcross) % 1;
            // Starts and ends just outside the line, where the mask hides the runner. Halfway,
            // left is 0.35 and the runner spans 0.35 to 0.65.
            var left = float.Lerp(-WidthFraction, 1, _progress);
            Rect.AnchorMin = new(left, 0);
            Rect.AnchorMax = new(left + WidthFraction, 1);
        }
    }
}
