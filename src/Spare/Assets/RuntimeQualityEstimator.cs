namespace Orvo.Core.Utility;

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
        var resolution = width > height ? width / 2 : width;
        foreach (var set in ImageSets)
        {
            if (graphicsMemory > set.GraphicsMemorySize && resolution > set.ScreenHorizontalResolution)
                return set.Postfix;
        }

        return Fallback.Postfix;
    }
}
