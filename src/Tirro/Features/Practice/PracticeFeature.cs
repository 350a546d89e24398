using Tirro.Shell;

namespace Tirro.Practice;

/// Chords and strumming, for the hands.
internal static class PracticeFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages = [ChordLibraryPage.Entry, .. ChordPracticePages.Entries, .. StrumPages.Entries, JamPage.Entry],
    };
}
