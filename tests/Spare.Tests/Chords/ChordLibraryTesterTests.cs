using Tirro.Model;
using Tirro.Practice;

namespace Spare.Tests;

public sealed class ChordLibraryTesterTests : ApplicationTest
{
    private static ChordLibraryData Library => CoreModelLocator.CoreModel.Value.ChordLibraryData;

    private ChordLibraryPageViewContent Content => Host.Stage.Scenes.Find<ChordLibraryPageViewContent>()!;

    private void OpenPage()
    {
        Open();
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithContentVisitState(ChordLibraryPage.PageUrl, ContentState.Visited));
        Host.Step();
        GoToPage();
    }

    private void GoToPage()
    {
        RouterSingleton.PushUrl(ChordLibraryPage.PageUrl);
        Host.Step(60);
        Host.WaitUntil(() => Content.Card.Fretboard.FretboardFingering is not null);
        Host.Step(20);
    }

    [Fact]
    public void ShowsTheChordEntered()
    {
        OpenPage();
        ChordLibraryTester tester = new() { Chord = "F#m7" };
        Content.Object.Add(tester);
        tester.SetTestChord();
        Host.Step(20);
        Assert.Equal("F#m7", Library.SelectedChord);
    }
}
