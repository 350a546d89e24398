/*
 * Gathers the practice pages into one feature; the configuration goes to the practice page alone,
 * which takes its content assets from it.
 */
using Modules.Init;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The pages for practising chords and strumming.</summary>
internal static class PracticeFeature
{
    public static Feature Create(Configuration configuration) => new()
    {
        Pages =
        [
            PracticePage.CreateEntry(configuration), ChordLibraryPage.Entry, .. ChordPracticePages.Entries,
            .. StrumPages.Entries, JamPage.Entry,
        ],
    };
}
