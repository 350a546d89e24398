namespace Tirro.Shell;

/// <summary>Registers the settings that say which tutorials may run.</summary>
internal static class TutorialsFeature
{
    public static Feature Entry { get; } = new()
    {
        PersistentObjects = [static () => new("Tutorials") { new TutorialOverlays() }],
    };
}
