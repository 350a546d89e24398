using Modules.Init;
using Tirro.Rewards;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>The pages for practising chords and strumming.</summary>
internal static class PracticeFeature
{
    public static Feature Of(Configuration configuration) => new()
    {
        Pages =
        [
            PracticePage.Of(configuration), ChordLibraryPage.Entry, .. ChordPracticePages.Entries,
            .. StrumPages.Entries, JamPage.Entry,
        ],
    };
}
