namespace Tirro.Shell;

/// <summary>Pages that explain themselves.</summary>
internal static class TutorialsFeature
{
    public static Feature Entry { get; } = new()
    {
        Lasting = [static () => new("Tutorials") { new TutorialOverlays() }],
    };
}
