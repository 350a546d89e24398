using Tirro.Practice;

namespace Spare;

/// <summary>Lets developers show any chord in the library, even unknown ones. Belongs on the object of the library's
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
