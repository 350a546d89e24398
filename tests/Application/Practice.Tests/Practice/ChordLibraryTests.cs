/*
 * Tests the chord library page, with its favourites, selection, fingering, sound and videos, and
 * the splitting of chord names. OpenPage starts the app, and GoToPage shows the library and waits
 * for a fingering; Tap then acts as the learner, while Change edits the stored data directly, as
 * if it came from elsewhere. The checks compare what the page shows, read through Content and
 * Caption, with the stored state in Library, as the two have to agree. Tap and Change step the app
 * after acting, because the page needs some frames to follow.
 */
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Practice;
using Tirro.UI;

namespace Practice.Tests;

public sealed class ChordLibraryTests : ApplicationTest
{
    /// <summary>
    /// Reads the model anew on each access. A copy kept in a variable would go stale, since Swap
    /// replaces the data instead of altering it.
    /// </summary>
    private static ChordLibraryData Library => CoreModelLocator.CoreModel.Value.ChordLibraryData;

    /// <summary>
    /// Looked up each time, because leaving and reopening the page can produce another object.
    /// </summary>
    private ChordLibraryPageViewContent Content => Host.Stage.Scenes.Find<ChordLibraryPageViewContent>()!;

    private string Caption => Host.Find("Caption").Get<TextLabel>()!.Text;

    private void OpenPage()
    {
        Open();
        // Done before the page is opened, so that this doesn't count as the first visit to the
        // library.
        CoreModelLocator.CoreModel.CursorContentVisits().Swap(
            static visits => visits.WithContentVisitState(ChordLibraryPage.PageUrl, ContentState.Visited));
        Host.Step();
        GoToPage();
    }

    private void GoToPage()
    {
        RouterSingleton.PushUrl(ChordLibraryPage.PageUrl);
        Host.Step(60);
        // The fingering can arrive after the page does, and checks of the chord or the frets need
        // it.
        Host.WaitUntil(() => Content.Card.Fretboard.FretboardFingering is not null);
        Host.Step(20);
    }

    private void Change(Func<ChordLibraryData, ChordLibraryData> change)
    {
        CoreModelLocator.CoreModel.CursorChordLibraryData().Swap(change);
        Host.Step(20);
    }

    /// <summary>
    /// The steps let a click take effect before the next one, which may need an object that appears
    /// only then, such as heart-filled after heart.
    /// </summary>
    private void Tap(string name)
    {
        Host.Click(name);
        Host.Step(20);
    }

    [Fact]
    public void AddsAndRemovesFavourites()
    {
        OpenPage();
        List<string?> events = [];
        // The sign before the chord puts both kinds of event into one list, so their order is
        // checked too.
        Content.SceneData.OnFavoriteAdded.AddListener(chord => events.Add("+" + chord));
        Content.SceneData.OnFavoriteRemoved.AddListener(chord => events.Add("-" + chord));
        Tap("G");
        Tap("heart");
        Tap("F#");
        Tap("heart");
        Tap("Favourites");
        // The selected chord is a favourite, and stays selected.
        Assert.Equal(("F\u266f", "F#"), (Caption, Library.SelectedChord));
        // F# loses its heart but is still the selected chord. Leaving Favourites and coming back
        // drops it and selects G, the one that is left.
        Tap("heart-filled");
        Tap("Type");
        Tap("Favourites");
        Assert.Equal(("G", "G"), (Caption, Library.SelectedChord));
        // Removes the last favourite. Returning to Favourites then shows the hint and stores
        // FavoritesDisabled.
        Tap("heart-filled");
        Tap("Type");
        Tap("Favourites");
        Assert.Equal(["+G", "+F#", "-F#", "-G"], events);
        Assert.Equal(ChordLibraryDropdownType.FavoritesDisabled, Library.DropdownType);
        Host.WaitFor("No favourites yet");
        // Choosing a chord ends that state and goes back to the list by type.
        Tap("A");
        Assert.Equal(("A", ChordLibraryDropdownType.Type), (Content.Card.Fretboard.Chord, Library.DropdownType));
    }

    /// <summary>The chord stays under the pointer, so a second tap brings its heart back.</summary>
    [Theory]
    [InlineData("C", "G", "F")]
    [InlineData("G")]
    public void AHeartRemovedByMistakeCanBeRestored(params string[] favourites)
    {
        OpenPage();
        // G is selected in both cases, once between two others and once as the only favourite,
        // where removing it empties the list.
        Change(library => library with
        {
            FavouriteChords = [.. favourites],
            SelectedChord = "G",
            DropdownType = ChordLibraryDropdownType.Favorites,
        });
        // The position is kept and not the name, since the icon is no longer called heart-filled
        // once it is tapped.
        var heart = Host.Find("heart-filled").Rect.WorldMiddle;
        Host.Click(heart);
        Host.Step(20);
        Assert.DoesNotContain("G", Library.FavouriteChords);
        Host.Click(heart);
        Host.Step(20);
        Assert.Equal(("G", "G"), (Library.SelectedChord, Content.Card.Fretboard.Chord));
        // The order matters here: G has to return between C and F, not at the end.
        Assert.Equal(favourites, Library.FavouriteChords);
    }

    [Fact]
    public void AChordWithoutAHeartLeavesTheFavouritesOnceAnotherIsChosen()
    {
        OpenPage();
        // At this size the chords appear as rows of a list, which ListedChords reads from top to
        // bottom.
        Host.Resize(892, 412);
        Change(static library => library with
        {
            FavouriteChords = ["C", "G7", "F"],
            SelectedChord = "G7",
            DropdownType = ChordLibraryDropdownType.Favorites,
        });
        Tap("heart-filled");
        // G7 has lost its heart but is still listed, as it remains the selected chord until
        // another row is clicked.
        Assert.Equal(["C", "G7", "F"], ListedChords());
        Host.Click(Host.Find("List").GetAllBelow<ChordSelectionButton>().Last().Rect.WorldMiddle);
        Host.Step(20);
        Assert.Equal("F", Library.SelectedChord);
        Assert.Equal(["C", "F"], ListedChords());

        IEnumerable<string> ListedChords() =>
            Host.Find("List").GetAllBelow<ChordSelectionButton>().Select(static row => row.Chord);
    }

    [Fact]
    public void FavouritesFromAnotherComputerReplaceTheHint()
    {
        OpenPage();
        Tap("Favourites");
        Host.WaitFor("No favourites yet");
        // Writes to the model without touching the page, as data arriving from elsewhere would.
        // The first of the new favourites must then be shown.
        Change(static library => library with { FavouriteChords = ["G7", "F"] });
        Assert.Null(Host.Stage.Scenes.Find("No favourites yet"));
        Assert.Equal("G7", Content.Card.Fretboard.Chord);
    }

    [Fact]
    public void KeepsTheSelectedChordWhenReopenedOrResized()
    {
        OpenPage();
        Tap("Beginner");
        // Sets the chord in the model and not by a tap, so the page has to follow the stored
        // selection, and find it there again after it is reopened.
        CoreModelLocator.CoreModel.CursorChordLibraryData().CursorSelectedChord().Swap(static _ => "Em");
        Host.Step(20);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        GoToPage();
        Assert.Equal(("Em", "Em"), (Content.Card.Fretboard.Chord, Caption));
        Host.Resize(892, 412);
        Host.Step(30);
        Assert.Equal("Em", Library.SelectedChord);
        var row = Host.Find("Em");
        Assert.True(row.Get<ChordSelectionButton>()!.IsSelected);
        // The middle of the row must lie in the visible part of the scroll view, so a selected row
        // that is scrolled out of sight fails.
        Assert.True(row.GetAbove<ScrollView>()!.Viewport.Contains(row.Rect.WorldMiddle));
        Tap("D7");
        Assert.Equal("D7", Content.Card.Fretboard.Chord);
    }

    /// <summary>
    /// The icon stands for what the next tap does, so it changes with the first tap and is back
    /// after the second.
    /// </summary>
    [Fact]
    public void TheRotateButtonShowsItsNextDirection()
    {
        OpenPage();
        var picture = Host.Find("rotate").GetBelow<Icon>()!;
        Assert.Equal(Theme.Icon("rotate"), picture.Shape);
        Tap("rotate");
        Assert.Equal(Theme.Icon("rotate-back"), picture.Shape);
        Tap("rotate");
        Assert.Equal(Theme.Icon("rotate"), picture.Shape);
    }

    [Fact]
    public void AnotherTuningChangesTheFingeringAndSound()
    {
        OpenPage();
        Tap("G");
        // Strings run from A to G here, so this is the usual G chord, 0232, read backwards.
        Assert.Equal([2, 3, 2, 0], Frets());
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(
            static _ => new InstrumentDefinitionData(TuningType.Baritone));
        // The new fingering can arrive later, and waiting for its first fret avoids comparing the
        // old one. A baritone needs just one finger for G, at the third fret.
        Host.WaitUntil(() => Frets()[0] == 3);
        Assert.Equal([3, 0, 0, 0], Frets());
        Host.PlayedSamples = [];
        Tap("volume");
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.02f);

        // Finds, for each string, the first fret row with a visible finger. Row 0 gives fret 1; an
        // open string has no finger, so IndexOf returns -1 and the sum is 0.
        int[] Frets() =>
        [
            .. Enumerable.Range(0, 4).Select(i => 1 + Content.Card.Fretboard.FretFingerBallList
                .Select(row => row.Balls[i].IsVisible).ToList().IndexOf(true)),
        ];
    }

    [Fact]
    public void ShowsTheVideoOfAChordIfThereIsOne()
    {
        OpenPage();
        // Another page covers the library, and would receive the clicks.
        RouterSingleton.PushUrl("settings/");
        Host.Step(60);
        List<string> requests = [];
        // Notes the address and returns a task that never completes, so the video stays loading
        // and nothing is fetched.
        Host.Stage.OpenWebMedia = address =>
        {
            requests.Add(address);
            return new TaskCompletionSource<Stream>().Task;
        };
        ChordInfo chordWithVideo = new("G", "https://a.example/g.avi");
        // Builds a second library page in its own scene, so that it can be given a database in
        // which G has a video and C has none.
        Host.Stage.Scenes.Load("Filmed", new SceneObject("Filmed")
        {
            new Canvas(),
            ChordLibraryPage.Build(new(ChordLibraryPage.PageUrl) { ChordDatabase = new(chordWithVideo) }),
        });
        Host.Step(60);
        Tap("Video");
        Tap("C");
        Host.WaitFor("No video");
        Tap("G");
        Tap("heart");
        // The video of G is still loading, which must not be taken for a missing one.
        Assert.Null(Host.Stage.Scenes.Find("No video"));
        // Adding a favourite doesn't load the video again.
        Assert.Equal([chordWithVideo.videoUrl!], requests);
        // With a low G, the fingers are the same.
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(static _ => new(TuningType.LowG));
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("No video"));
    }

    /// <summary>
    /// The wait is the check: it ends once the player is ready with a video for this chord in this
    /// tuning.
    /// </summary>
    [Theory]
    [InlineData(TuningType.Standard, "Em")]
    [InlineData(TuningType.Baritone, "G")]
    public void ALessonIsTheVideoOfItsChord(TuningType tuning, string chord)
    {
        OpenPage();
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new InstrumentDefinitionData(tuning));
        Change(library => library with { SelectedChord = chord });
        Tap("Video");
        Host.WaitUntil(() => Content.Card.Video.Controls.Player.CanPlay);
    }

    /// <summary>
    /// An ending without a spoken form, such as 9, gives an empty type but keeps the root, and an
    /// empty name falls back to the root C. In Bb the flat belongs to the root, and no ending means
    /// major.
    /// </summary>
    [Theory]
    [InlineData("F#m7", "F#", "minor seventh")]
    [InlineData("Bb", "Bb", "major")]
    [InlineData("Bm7b5", "B", "half-diminished")]
    [InlineData("C9", "C", "")]
    [InlineData("", "C", "")]
    public void SplitsAChordIntoRootAndType(string chord, string root, string type) =>
        Assert.Equal((root, type), (ChordNames.GetRoot(chord), ChordNames.GetSpokenType(chord)));
}
