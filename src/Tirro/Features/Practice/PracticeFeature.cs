using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>Chords and strumming, for the hands.</summary>
internal static class PracticeFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages = [ChordLibraryPage.Entry, .. ChordPracticePages.Entries, .. StrumPages.Entries, JamPage.Entry],
    };
}
