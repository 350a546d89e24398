namespace Tirro.Practice;

/// <summary>For developers: shows any chord in the library, known or not. Stands on the object of the library's
/// content.</summary>
public sealed class ChordLibraryTester : Behaviour
{
    public string Chord { get; set; } = "";

    public void SetTestChord()
    {
        if (Object.Get<ChordLibraryPageViewContent>() is { } content)
            StartRoutine(content.DelayedSwapChord(Chord));
    }
}
