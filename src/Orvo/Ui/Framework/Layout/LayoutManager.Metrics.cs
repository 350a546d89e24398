/*
 * Derives column sizes and canvas settings from the configuration that fits the current layout
 * type. ApplyLayout calls Scale for each canvas, whereas the static properties look up the
 * configuration at each read. Both ways depend on whether units are logical pixels or parts of a
 * reference resolution.
 */
namespace Orvo.UI;

public sealed partial class LayoutManager
{
    public static LayoutConfig CurrentConfig =>
        Instance?.GetBestCompatibleLayoutConfig(Instance.LayoutConfigs, static c => c.LayoutType)
        ?? throw new InvalidOperationException("The layout manager needs a configuration for any screen.");

    public static float PaddingWidth => CurrentConfig.PaddingWidth;

    public static float GutterWidth => CurrentConfig.GutterWidth;

    public static int ColumnsCount => CurrentConfig.ColumnsCount;

    public static float ColumnWidth
    {
        get
        {
            var config = CurrentConfig;
            var width = config.UsesLogicalPixels && Instance is { CanvasScalers: [var canvas, ..] }
                ? ScreenSize.X / canvas.Scale
                : GetReferenceWidth(config);
            // With a width of 390, a padding of 15 and 2 columns with a gutter of 10, a column is
            // (390 - 30 - 10) / 2 = 175 wide.
            var gutters = config.GutterWidth * (config.ColumnsCount - 1);
            return (width - 2 * config.PaddingWidth - gutters) / config.ColumnsCount;
        }
    }

    /// <summary>Returns the width of the screen in units of the reference resolution.</summary>
    private static float GetReferenceWidth(LayoutConfig config)
    {
        var width = config.MatchWidthOrHeight != 0
            ? config.ReferenceResolution.Y * ScreenSize.X / ScreenSize.Y
            : config.ReferenceResolution.X;
        // The minimum height counts too, converted to a width by the screen's ratio.
        return Math.Max(width, Math.Max(config.MinSize.X, config.MinSize.Y * ScreenSize.X / ScreenSize.Y));
    }

    /// <summary>Scales a canvas. On a screen that is too wide, the reference resolution is widened, so that the pages
    /// keep their width and get margins.</summary>
    private static void Scale(Canvas canvas)
    {
        var config = CurrentConfig;
        canvas.MinSize = config.MinSize;
        canvas.EnlargeFromSize = config.EnlargeFromSize;
        canvas.MinTextSize = config.MinTextSize;
        if (config.UsesLogicalPixels)
        {
            canvas.ReferenceSize = null;
            return;
        }

        var reference = config.ReferenceResolution;
        var maxRatio = config.MaximumAspectRatio;
        if (maxRatio.LengthSquared() > 0.0001f)
        {
            // The widest page in screen pixels. For a ratio of 2:1, a screen of 3000 x 1000 and a
            // reference width of 1000, it is 2000, so the reference widens to 1500 and each margin
            // is 250.
            var maxPageWidth = maxRatio.X * ScreenSize.Y / maxRatio.Y;
            var widenedReference = Math.Max(reference.X, reference.X * ScreenSize.X / maxPageWidth);
            var margin = (widenedReference - reference.X) / 2;
            // Also set when the margin is 0, which takes back the margins of a wider window.
            config.MarginWrapper?.SetOffsets(new(margin, 0), new(-margin, 0));
            reference.X = widenedReference;
        }

        canvas.ReferenceSize = reference;
        canvas.Match = config.MatchWidthOrHeight;
    }
}
