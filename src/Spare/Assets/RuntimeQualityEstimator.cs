namespace Orvo.Core.Utility;

/// <summary>A set of images, and the device that it needs: one with more graphics memory (in MB) and more pixels
/// across.</summary>
public readonly record struct ImageSetConstraints(
    int GraphicsMemorySize, int ScreenHorizontalResolution, string Postfix);

/// <summary>Chooses the image quality that suits the device.</summary>
public static class RuntimeQualityEstimator
{
    private static readonly ImageSetConstraints[] ImageSets = [new(256, 1080, "_m")];
    private static readonly ImageSetConstraints Fallback = new(0, 0, "_s");

    public static string ImageSetPostfix
    {
        get
        {
            var surface = Stage.Running.Surface;
            return PostfixFor(Stage.Running.Host.Device.GraphicsMemory, surface.Width, surface.Height);
        }
    }

    internal static string PostfixFor(int graphicsMemory, int width, int height)
    {
        // In a wide window, only half of the width counts.
        var resolution = width > height ? width / 2 : width;
        foreach (var set in ImageSets)
        {
            if (graphicsMemory > set.GraphicsMemorySize && resolution > set.ScreenHorizontalResolution)
                return set.Postfix;
        }

        return Fallback.Postfix;
    }
}
