namespace Tirro.Shell;

internal static class TutorialsFeature
{
    public static Feature Entry { get; } = new()
    {
        Lasting = [static () => new("Tutorials") { new TutorialOverlays() }],
    };
}
