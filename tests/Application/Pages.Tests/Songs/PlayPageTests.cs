/*
 * Drives the songs page in the running application by clicks, keys, swipes and addresses, and
 * checks the listed songs, the current address and the way back. The constructor opens the
 * application and goes to the page before each test, so the history already holds the home page.
 * Most steps end in WaitForSongs, which compares the titles on the screen. The catalogue has three
 * songs: 101 is "Skip to My Lou", 102 "Amazing Grace" and 103 "When the Saints".
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Pages.Tests;

public sealed class PlayPageTests : ApplicationTest
{
    public PlayPageTests()
    {
        Open();
        RouterSingleton.PushUrl("play/");
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
    }

    /// <summary>
    /// Null while the page isn't in the scene, so look it up again after navigating instead of
    /// keeping the result.
    /// </summary>
    private PlayPageViewContent? Songs => Host.Stage.Scenes.Find<PlayPageViewContent>();

    private ScrollView Genres =>
        Host.Stage.Scenes.Find<GenreCarouselRenderer>()!.Object.GetBelow<ScrollView>()!;

    /// <summary>The tunes of the visible cards, from top to bottom, as their titles begin.</summary>
    private string Titles => string.Join(", ", Host.Stage.Scenes.Find("List")?.GetAllBelow<SongCardRenderer>()
        .OrderByDescending(static card => card.Rect.WorldPosition.Y)
        .Select(static card => card.Object.Find("Body")?.Find("Line")?.Children[0].Name.Split(" – ")[0]) ?? []);

    /// <summary>
    /// After the titles first match, 40 more steps pass and they are compared again. This catches a
    /// list that is right for a moment and is then replaced by a late search or a second loading.
    /// </summary>
    private void WaitForSongs(string titles)
    {
        Host.StepUntil(() => Titles == titles);
        Host.Step(40);
        Assert.Equal(titles, Titles);
    }

    private void SwipeBack()
    {
        // The drag has to start at the left edge, here at x = 3, to count as going back. The steps
        // afterwards let the page finish sliding.
        Host.Drag(new(3, 400), new(350, 400));
        Host.Step(60);
    }

    /// <summary>
    /// The search and its clearing have to work from what is already loaded, so the same steps run
    /// with and without a connection. Clearing must also remove "q" from the address and the text
    /// from the field.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ClearingTheSearchReturnsToTheStart(bool isOffline)
    {
        Cloud.SimulatesOffline = isOffline;
        Host.Click("Songs, artists, chords");
        Host.Type("harbou");
        WaitForSongs("When the Saints");
        Assert.Contains("q=harbou", RouterSingleton.CurrentUrl);
        Host.Click("close");
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
        Assert.Equal("play/", RouterSingleton.CurrentUrl);
        Assert.Equal("", Songs?.SearchInputField.Text);
    }

    [Fact]
    public void PlacesTheFiltersBySpaceInTheWindow()
    {
        // The filters stand beside the field at 1366 by 768, but not in the first window or in one
        // of 892 by 412. The low window also has to do without the hint about chords.
        RouterSingleton.PushUrl("play/?tag=singalong&m=minimized");
        Host.WaitFor("Richer chords");
        Assert.False(IsBesideField());
        Host.Resize(1366, 768);
        Host.Step(60);
        Assert.True(IsBesideField());
        Host.Resize(892, 412);
        Host.Step(60);
        Assert.False(IsBesideField());
        Assert.DoesNotContain(
            Songs!.Object.GetAllBelow<TextLabel>(), static label => label.Text == "Tap the chords you know");

        // Two things count as being in one row if their middles differ by less than 5 in height.
        bool IsBesideField() => Math.Abs(
            Host.Find("Richer chords").Rect.WorldMiddle.Y - Songs!.SearchInputField.Object.Rect.WorldMiddle.Y) < 5;
    }

    [Fact]
    public void BackFromASearchShowsAllSongsFirst()
    {
        // The first Escape only ends the search and the second leaves the page. A search that came
        // with a link from the home page has no list of all songs behind it, so there a single
        // Escape leads home.
        Host.Click("Songs, artists, chords");
        Host.Type("harbou");
        Host.PressKey(Key.Enter);
        WaitForSongs("When the Saints");
        Host.Click("Song card");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("karaoke/"));
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(60);
        WaitForSongs("When the Saints");
        Host.PressKey(Key.Escape);
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
        Host.PressKey(Key.Escape);
        Host.Step(30);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        // A link's search replaces the last one at once.
        RouterSingleton.PushUrl("play/?q=lamps");
        WaitForSongs("Amazing Grace");
        Host.PressKey(Key.Escape);
        Host.Step(30);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Theory]
    [InlineData("play/?q=boat", "Skip to My Lou")]
    [InlineData("play/", "Skip to My Lou, Amazing Grace, When the Saints")]
    public void ALinkLoadsThePageOnce(string link, string titles)
    {
        // The first link leaves a search behind. The second has to replace it completely, even if
        // it has no parameters, and the log must stay free of warnings while the page is loaded
        // for it.
        RouterSingleton.HandleLink("play/?q=lamps");
        WaitForSongs("Amazing Grace");
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.HandleLink(link);
        WaitForSongs(titles);
        Assert.DoesNotContain(Host.Log, static line => line.Level >= LogLevel.Warning);
    }

    [Fact]
    public void FindsSongsByTheirRating()
    {
        // Song 101 is rated twice and counts only with its three stars, which leaves the last card
        // empty. "gone" is not in the catalogue, so it doesn't add to the two stars of 103.
        foreach (var (song, stars) in new[] { ("101", 1), ("103", 2), ("101", 3), ("gone", 2) })
            Progression.SetSongSelfAssessment(new() { songId = song, starAmount = stars });
        Host.WaitFor("Nailed it");
        Host.Step(40);
        var cards = Host.Find("Rated songs").Children;
        Assert.Equal(["1 song", "1 song", "<i>No songs</i>"],
            cards.Select(static card => card.GetAllBelow<TextLabel>()[^1].Text));
        // A card without songs can't be clicked.
        Assert.Null(cards[^1].Get<Button>());
        Host.Click("Nailed it");
        WaitForSongs("Skip to My Lou");
    }

    [Fact]
    public void APlaylistCountsOnlyAvailableSongs()
    {
        // The playlist holds two entries, but "gone" has no song in the catalogue, so the card
        // says "1 song".
        PlaylistChooser.PlaylistModel.Swap(static lists =>
            lists.Assoc("p", new("Porch", default, null, ["101", "gone"])));
        Assert.Contains("1 song", Host.WaitFor("Porch").Parent!.GetAllBelow<TextLabel>().Select(static l => l.Text));
    }

    [Fact]
    public void ReturningFromASongRestoresTheSearch()
    {
        Host.Click("C");
        Host.Step();
        Host.Click("G7");
        WaitForSongs("Skip to My Lou");
        Host.Click("Song card");
        Host.Step(60);
        Assert.Equal("karaoke/101/player/", RouterSingleton.CurrentUrl);
        // The rating changes while the song covers the list. On return the search must be the
        // same, but the card has to show the two new stars.
        CoreModelLocator.CoreModel.CursorProgressionData().CursorSongSelfAssessmentEvents().Swap(
            static songs => songs.Assoc("101", new() { songId = "101", starAmount = 2 }));
        RouterSingleton.GoBack();
        WaitForSongs("Skip to My Lou");
        Assert.Equal(2, Host.Find("Song card").GetAllBelow<Icon>().Count(static icon => icon.Name == "star-filled"));
    }

    [Fact]
    public void TheTabKeepsTheSearchUntilItIsClickedAgain()
    {
        // The first click on the tab comes back to the page as it was left, and only a click while
        // the page is open clears the search. Clearing adds no step to the history, since one
        // Escape then leads to the practice page.
        Host.Click("C");
        Host.Step();
        Host.Click("G7");
        WaitForSongs("Skip to My Lou");
        ClickTab("Practice");
        ClickTab("Songs");
        WaitForSongs("Skip to My Lou");
        ClickTab("Songs");
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
        Host.PressKey(Key.Escape);
        Host.Step(60);
        Assert.Equal("practicepage/", RouterSingleton.CurrentUrl);

        void ClickTab(string name)
        {
            Host.Click(Host.Find("Tab bar").Find(name)!.Rect.WorldMiddle);
            Host.Step(60);
        }
    }

    [Fact]
    public void ASongHiddenElsewhereDoesNotBringBackAnOldSearch()
    {
        // Hiding a song makes the list change while the page is closed. That update must not use
        // the old search for "lamps", or the page would open with "Amazing Grace" alone.
        RouterSingleton.PushUrl("play/?q=lamps");
        WaitForSongs("Amazing Grace");
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with { HiddenSongs = ["103"] });
        Host.Step();
        RouterSingleton.PushUrl("play/");
        WaitForSongs("Skip to My Lou, Amazing Grace");
    }

    [Fact]
    public void ThePageDoesNotChangeWhileItSlidesAway()
    {
        // The song is hidden right after leaving, while the old page is still visible. After 8
        // steps the list must be unchanged, and the removal appears only on return.
        RouterSingleton.PushUrl("karaoke/101/player/");
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with { HiddenSongs = ["101"] });
        Host.Step(8);
        Assert.Equal("Skip to My Lou, Amazing Grace, When the Saints", Titles);
        Host.Step(60);
        RouterSingleton.GoBack();
        WaitForSongs("Amazing Grace, When the Saints");
    }

    [Fact]
    public void BackRestoresTheScrollPosition()
    {
        // On the second visit, the history is longer.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("play/");
        Host.Step(60);
        // A negative turn scrolls down the page. The position of the chords card is then the
        // measure for whether the page has come back to the same place.
        Host.TurnWheel(new(200, 500), -4);
        Host.Step(60);
        var before = Host.FindMiddle("Chords card");
        // Moves the row of genres sideways without a gesture. This position has to be restored
        // separately from that of the page.
        Genres.Content.Position -= new Vector2(100, 0);
        Host.Step();
        RouterSingleton.PushUrl("play/?heading=Mine&m=minimized&songs=101+102");
        Host.WaitFor("Mine");
        Host.Step(60);
        // Heights grow upwards, so the heading may not be lower than the chords card was: a new
        // list starts at its top and doesn't take over the scroll position.
        Assert.InRange(Host.FindMiddle("Mine").Y, before.Y, 800);
        // Sorting must not add a step to the history, because the single GoBack below has to reach
        // the page with the chords card.
        Songs?.SetSortingMode(SortingMode.Artist, false);
        WaitForSongs("Amazing Grace, Skip to My Lou");
        Host.WaitFor("Mine");
        RouterSingleton.GoBack();
        Host.WaitFor("Chords card");
        Host.Step(60);
        Assert.Equal(before, Host.FindMiddle("Chords card"));
        Assert.Equal(-100, Genres.Content.Position.X, 0.1);
        // Picking a genre and leaving it with Escape has to restore the position as well, not only
        // going back from another address.
        Songs?.ToggleGenre("blues", true);
        WaitForSongs("When the Saints");
        Host.PressKey(Key.Escape);
        Host.WaitFor("Chords card");
        Host.Step(60);
        Assert.Equal(before, Host.FindMiddle("Chords card"));
    }

    /// <summary>A song that was opened comes later in a new search, but not when the learner comes back.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheKeyboardKeepsItsPlaceInASearch(bool swipesBack)
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        CoreModelLocator.CoreModel.Swap(static learner => learner with
        {
            TirrookeData = learner.TirrookeData with { TutorialShown = true },
        });
        Host.Click("Songs, artists, chords");
        Host.Type("the");
        WaitForSongs("Skip to My Lou, When the Saints");
        // Tab is pressed until a song card has the focus. The loop has no limit, so it would not
        // end if cards could no longer be reached by keyboard.
        while (Host.Stage.Keys.Focused is not Component { Name: "Song card" })
            Host.PressKey(Key.Tab);
        var focused = Host.Stage.Keys.Focused;
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal("karaoke/101/player/", RouterSingleton.CurrentUrl);
        if (swipesBack)
            SwipeBack();
        else
            RouterSingleton.GoBack();
        WaitForSongs("Skip to My Lou, When the Saints");
        // Compares with the very component that had the focus before, so a new card in the same
        // place may not be enough.
        Assert.Equal(focused, Host.Stage.Keys.Focused);
    }

    [Fact]
    public void ASearchAfterASwipeBackLeadsBackToAllSongs()
    {
        // Going back by a swipe must leave the history in order. Otherwise the search typed next
        // would not have the list of all songs behind it, and Escape would lead elsewhere.
        RouterSingleton.PushUrl("settings/");
        Host.Step(60);
        SwipeBack();
        Host.Click("Songs, artists, chords");
        Host.Type("harbou");
        Host.PressKey(Key.Enter);
        WaitForSongs("When the Saints");
        Host.PressKey(Key.Escape);
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
    }

    [Fact]
    public void ADoubleTapOpensAGenreOnce()
    {
        // The position is read once, because the card may have moved or gone when the second click
        // arrives. If both clicks opened the genre, one "close" would not be enough to reach
        // "play/".
        var position = Host.FindMiddle("Genre card");
        Host.Click(position);
        Host.Click(position);
        Host.WaitFor("close");
        Host.Step(60);
        Host.Click("close");
        Assert.Equal("play/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void FavouritesAreListedInTheirOwnRow()
    {
        // All clicks go to this one point. The second removes the favourite only if the song has
        // stayed there although a row was added above it.
        var heart = Host.FindMiddle("Favourite");
        Host.Click(heart);
        Host.StepUntil(() => CoreModelLocator.CoreModel.Value.MySongs.Favourites.Any());
        Host.Step(2);
        Assert.Equal(["101"], CoreModelLocator.CoreModel.Value.MySongs.Favourites.Keys);
        // The list grows above the song, which must stay under the pointer.
        Host.Click(heart);
        Host.Step(60);
        Assert.Empty(CoreModelLocator.CoreModel.Value.MySongs.Favourites);
        Host.Click(heart);
        Host.Step(60);
        // A positive turn scrolls up to the new row, which lies above the visible part.
        Host.TurnWheel(heart, 20);
        Host.Step(60);
        Host.WaitFor("Your favourites");
    }

    /// <summary>The row of favourites appears above the song, and a wide window makes all its cards again.</summary>
    [Fact]
    public void TheKeyboardStaysAtAFavouriteInAWideWindow()
    {
        Host.Resize(1366, 768);
        Host.Step(60);
        while (Host.Stage.Keys.Focused is not Component { Name: "Favourite" })
            Host.PressKey(Key.Tab);
        Host.Step(60);
        // The place is noted rather than the component, because the cards are made again and the
        // focus has to move to the new heart at the same spot.
        var heart = ((Component)Host.Stage.Keys.Focused).Rect.WorldMiddle;
        Host.PressKey(Key.Space);
        Host.WaitFor("Your favourites");
        Host.Step(60);
        Assert.Equal(heart, (Host.Stage.Keys.Focused as Component)?.Rect.WorldMiddle);
        // Pressing Space again must reach the same song and remove it.
        Host.PressKey(Key.Space);
        Host.Step(60);
        Assert.Empty(CoreModelLocator.CoreModel.Value.MySongs.Favourites);
    }

    /// <summary>Also covers the case that the only row above the card is removed.</summary>
    [Fact]
    public void AddingAFavouriteDoesNotMoveItsCard()
    {
        Host.Resize(412, 1054);
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites().Swap(
            static songs => songs.Assoc("101", DateTime.UnixEpoch));
        Host.WaitFor("Your favourites");
        Host.TurnWheel(new(200, 500), 20);
        Host.Step(60);
        // The highest card belongs to the favourite 101. Removing it takes away the row above, and
        // the next click at the same point has to find 101 again and add it back.
        var heart = Host.Find("List").GetAllBelow<SongCardRenderer>()
            .Select(static card => card.Object.Find("Favourite")!.Rect.WorldMiddle).MaxBy(static place => place.Y);
        Host.Click(heart);
        Host.Step(60);
        Assert.Empty(CoreModelLocator.CoreModel.Value.MySongs.Favourites);
        Host.Click(heart);
        Host.Step(60);
        Assert.Equal(["101"], CoreModelLocator.CoreModel.Value.MySongs.Favourites.Keys);
        Host.Click(heart);
        Host.Step(60);
        // At the top there is nothing to scroll to.
        var genres = Host.FindMiddle("Genres");
        Host.TurnWheel(heart, 1);
        Host.Step(60);
        // The last removal kept the card in place by holding the content lower than its normal
        // position. The first turn of the wheel has to release it, which lifts the genres by more
        // than 50.
        Assert.True(Host.FindMiddle("Genres").Y > genres.Y + 50);
    }

    [Fact]
    public void HiddenSongsCanBeListed()
    {
        Host.Resize(412, 1054);
        CoreModelLocator.CoreModel.CursorMySongs().Swap(static songs => songs with { HiddenSongs = ["101"] });
        WaitForSongs("Amazing Grace, When the Saints");
        // The entry for hidden songs is looked for in a tall window. Its list shows just the song
        // that the normal list leaves out.
        Host.Click("Hidden songs");
        WaitForSongs("Skip to My Lou");
    }

    [Fact]
    public void FiltersAndSortsSongs()
    {
        RouterSingleton.PushUrl("play/?m=minimized");
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
        Host.Click("filter");
        Host.Step(60);
        // Sorting by song and then reversing gives the titles from W to A. The filter is added to
        // that and has to appear in the address as a tag.
        Host.Click("Song");
        Host.Step(10);
        Host.Click("Sort direction");
        WaitForSongs("When the Saints, Skip to My Lou, Amazing Grace");
        Host.Click("Country");
        WaitForSongs("Amazing Grace");
        Host.Click("Show songs");
        Host.Step(60);
        Assert.Contains("tag=country", RouterSingleton.CurrentUrl);
    }

    /// <summary>
    /// Each address leaves "When the Saints" in the list, so the filter has the same result in all
    /// cases. "Clear" must drop the filter but keep the words, or the songs 101 and 103, that the
    /// address asked for.
    /// </summary>
    [Theory]
    [InlineData("play/?q=the", "Skip to My Lou, When the Saints")]
    [InlineData("play/?heading=Mine&m=minimized&songs=101+103", "Skip to My Lou, When the Saints")]
    [InlineData("play/", "Skip to My Lou, Amazing Grace, When the Saints")]
    public void ClearingTheFiltersKeepsTheSearch(string address, string titles)
    {
        RouterSingleton.PushUrl(address);
        WaitForSongs(titles);
        Host.Click("filter");
        Host.Step(60);
        Host.Click("Blues");
        WaitForSongs("When the Saints");
        Host.Click("Clear");
        WaitForSongs(titles);
    }

    [Fact]
    public void ASheetWithoutFiltersShowsAllSongs()
    {
        // Closing the sheet without a choice still has to lead to the search view, with
        // "m=minimized" in the address and nothing filtered out.
        Host.Click("filter");
        Host.Step(60);
        Host.Click("Show songs");
        Host.Step(60);
        Assert.Contains("m=minimized", RouterSingleton.CurrentUrl);
        WaitForSongs("Skip to My Lou, Amazing Grace, When the Saints");
    }

    [Fact]
    public void TheFiltersOpenAgainHoweverTheyWereClosed()
    {
        // The sheet can be closed by a key, by its own button or by leaving the page. After each
        // of these the next round has to open it again, so a state left over from closing would
        // show there.
        foreach (var close in new Action[]
                 {
                     () => Host.PressKey(Key.Escape), () => Host.Click("Clear"),
                     static () => RouterSingleton.PushUrl("settings/"),
                 })
        {
            RouterSingleton.PushUrl("play/?m=minimized");
            Host.Step(60);
            Host.Click("filter");
            Host.Step(60);
            Assert.NotNull(Host.Stage.Scenes.Find("Filter and sort"));
            close();
            Host.Step(60);
            Assert.Null(Host.Stage.Scenes.Find("Filter and sort"));
        }
    }

    /// <summary>
    /// The curly apostrophe, the backtick and the prime all become the plain apostrophe. Null stays
    /// null.
    /// </summary>
    [Theory]
    [InlineData(null, null)]
    [InlineData("Don\u2019t `stop\u2032", "Don't 'stop'")]
    public void NormalizesApostrophes(string? typed, string? expected) =>
        Assert.Equal(expected, PlayPageViewContent.NormalizeApostrophes(typed));
}
