/*
 * Follows favourites, playlists and hidden songs through menus, dialogs, links and undo, and
 * checks both the stored data and the address. The constructor opens the songs page sorted by
 * song, which puts 102 first, so that a click on "three-dots" means that song. Playlists are
 * stored by id in the learner's model, which some tests fill directly through PlaylistChooser.
 * Shared links are built and read by PlaylistSharing and opened with OpenLink, after which Enter
 * accepts the offer.
 */
using Tirro.Model;
using Tirro.Songs;

namespace Pages.Tests;

/// <summary>Favourites, playlists and hidden songs in the running application.</summary>
public sealed class PlaylistTests : ApplicationTest
{
    public PlaylistTests()
    {
        Open();
        RouterSingleton.PushUrl("play/?m=minimized&sort=song");
        Host.WaitFor("Song card");
        Host.Step(60);
    }

    /// <summary>
    /// Reads the model anew at each use, so it shows changes made since the last step.
    /// </summary>
    private static MySongData Songs => CoreModelLocator.CoreModel.Value.MySongs;

    /// <summary>
    /// Clicks one after the other, with 60 steps after each, so that a menu or dialog has opened
    /// before the next name is looked for in it.
    /// </summary>
    private void Click(params IEnumerable<string> names)
    {
        foreach (var name in names)
        {
            Host.Click(name);
            Host.Step(60);
        }
    }

    /// <summary>Presses the button of the toast, once that has arrived.</summary>
    private void Undo()
    {
        Host.WaitFor("Undo");
        Host.Step(30);
        Click("Undo");
    }

    [Fact]
    public void ADoubleClickOpensTheNameFieldWithFocus()
    {
        RouterSingleton.PushUrl("play/playlists");
        Host.Step(90);
        var position = Host.FindMiddle("plus");
        Host.Click(position);
        Host.Step(10);
        // The second click of the pair arrives while the dialog is still opening. It must neither
        // close the dialog nor take the focus from the field, or the typed name would be lost.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, position) { IsRepeated = true });
        Host.Stage.Pointers.Post(new(PointerPhase.Released, position) { IsRepeated = true });
        Host.Step(60);
        Host.Type("Porch evenings");
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal(("Porch evenings", false),
            (Assert.Single(Songs.Playlists).Value.name, PopupManager.Instance!.IsPopupOpen));
    }

    [Fact]
    public void AddsASongToANewPlaylist()
    {
        Click("three-dots", "Add to a playlist", "New playlist");
        // Enter with an empty name must create nothing and leave the dialog open for the name that
        // is typed next.
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Empty(Songs.Playlists);
        Host.Type("Porch evenings");
        Click("Create playlist");
        var (id, list) = Assert.Single(Songs.Playlists);
        Assert.Equal(("Porch evenings", "102"), (list.name, Assert.Single(list.Songs)));
        RouterSingleton.PushUrl($"play/playlist?id={id}");
        Host.Step(90);
        Click("edit", "Rename playlist");
        // The typed text replaces the old name instead of being added to it, so the name has to be
        // selected when the dialog opens.
        Host.Type("Garden songs");
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal("Garden songs", Songs.Playlists[id].name);
        // Saving an unchanged name must not treat the playlist's own name as taken, which would
        // turn it into "Garden songs 2".
        Click("edit", "Rename playlist", "Save");
        Assert.Equal("Garden songs", Songs.Playlists[id].name);
        Click("Play all");
        Assert.Equal($"karaoke/102/player/?index=0&mode=play_all&playlist={id}", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AddsASongToTheLastOfManyPlaylists()
    {
        // Day 1 was changed most recently and Day 80 longest ago, which puts Day 80 at the far end
        // of the list.
        var now = PlaylistData.Now;
        CoreModelLocator.CoreModel.Swap(model => model with
        {
            MySongs = model.MySongs with
            {
                Playlists = Enumerable.Range(1, 80).ToTrie(
                    static day => $"{day}", day => new PlaylistData($"Day {day}", now.AddDays(-day), null, [])),
            },
        });
        Click("three-dots", "Add to a playlist");
        var sheet = Host.Find("Playlists");
        // The sheet has to scroll its rows at full size instead of shrinking to fit 80 of them.
        Assert.Equal(1, sheet.Rect.Scale.X);
        Host.TurnWheel(Host.FindMiddle("Day 3"), -200);
        Host.Step(60);
        Click("Day 80");
        Assert.Single(Songs.Playlists["80"].Songs);
        // The list can be reached with the keyboard. Playlists that already contain the song are disabled.
        Click("three-dots", "Add to a playlist");
        // Going backwards with Shift and Tab leads to the end of the list. Day 80 is disabled by
        // now, so the focus lands on Day 79, which must also be scrolled into the window.
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        Host.Step(30);
        var (row, window) = (Host.Find("Day 79").Rect.WorldMiddle, Host.Find("Window").Rect.WorldCorners());
        Assert.InRange(row.Y, window[0].Y, window[2].Y);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Single(Songs.Playlists["79"].Songs);
    }

    [Fact]
    public void HidingAnArtistCanBeUndone()
    {
        // Hiding by artist affects only 102 here.
        Click("three-dots", "Hide this song", "Hide all songs by Mira Holt");
        Assert.Equal(["102"], Songs.HiddenSongs);
        // The toast with this "Undo" would cover the row.
        Host.WaitFor("Undo");
        Host.StepQuicklyUntil(() => Host.Stage.Scenes.Find("Undo") is null);
        Host.Resize(412, 1054);
        RouterSingleton.PushUrl("play/");
        Host.WaitFor("Hidden songs");
        Host.Step(60);
        Click("Hidden songs");
        Host.WaitFor("1 song");
        Host.Step(60);
        Click("three-dots", "Show this song again", "Show this song");
        Assert.Empty(Songs.HiddenSongs);
        // This undoes the showing, not the first hiding, so the song is hidden again.
        Undo();
        Assert.Equal(["102"], Songs.HiddenSongs);
    }

    [Theory]
    [InlineData("")]
    [InlineData("&push=true")]
    public void ALinkImportsASharedPlaylist(string kind)
    {
        // The link carries the name, the songs and the id of the sender's playlist, with a code of
        // six characters before them. The additional "push" parameter must make no difference to
        // the import or the history.
        var link = PlaylistSharing.BuildPlaylistSharingLink(
            "x9", new("Rock & Roll", default, null, ["101", "103"])).ToString();
        Assert.Matches("""^play/playlist\?c=[0-9A-Za-z]{6}&share=Rock\+%26\+Roll&songs=101\+103&uid=x9$""", link);
        var previousAddress = RouterSingleton.CurrentUrl;
        OpenLink(link + kind);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        var (id, list) = Assert.Single(Songs.Playlists);
        Assert.Equal(("Rock & Roll", "x9", 2), (list.name, list.origin, list.Songs.Count()));
        var playlistAddress = "play/playlist/?id=" + id;
        // The newest address comes first. The import leaves a single step, from the playlist back
        // to the page before it.
        Assert.Equal([playlistAddress, previousAddress], RouterSingleton.Bookmark.Take(2));
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Equal(previousAddress, RouterSingleton.CurrentUrl);
        // The playlist is already there, so the link opens it without another import and without a
        // second entry in the history.
        OpenLink(link + kind);
        Assert.Equal([playlistAddress, previousAddress], RouterSingleton.Bookmark.Take(2));
        // With 101 exchanged for 102, the code no longer fits the songs. The link is refused with
        // a message, and the page and the playlists stay as they were.
        OpenLink(link.Replace("101", "102") + kind);
        Assert.StartsWith("Oops", Host.Find("Message").GetBelow<TextLabel>()?.Text);
        Assert.Equal([playlistAddress, previousAddress], RouterSingleton.Bookmark.Take(2));
        Assert.Equal(id, Host.Stage.Scenes.Find<PlaylistView>()?.PlaylistId);
        Assert.Single(Songs.Playlists);
    }

    [Fact]
    public void CleansTheNameAndSongsOfASharedPlaylist()
    {
        var received = PlaylistSharing.ReadPlaylistSharingLink(PlaylistSharing.BuildPlaylistSharingLink(
            "x9", new("Por\0ch\n" + new string('W', 30_000), default, null, ["101", "103", "101"])));
        // The control characters are removed first and the rest is cut to 100 characters: 5 of
        // "Porch" and 95 of the 30,000 that follow. A repeated song is kept at its first place.
        Assert.Equal("Porch" + new string('W', 95), received.name);
        Assert.Equal(["101", "103"], received.Songs);
    }

    /// <summary>The learner may have changed the playlist after it was shared.</summary>
    [Fact]
    public void UpdatingAPlaylistByItsLinkCanBeUndone()
    {
        // The playlist is stored as "p" but came from "x9". The link is matched by that origin, so
        // it replaces the songs of "p" instead of adding a playlist.
        PlaylistChooser.PlaylistModel.Swap(static lists =>
            lists.Assoc("p", new("Porch", default, "x9", ["101", "102"])));
        Host.Step();
        OpenLink(PlaylistSharing.BuildPlaylistSharingLink("x9", new("Porch", default, null, ["103"])).ToString());
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal(["103"], Songs.Playlists["p"].Songs);
        Undo();
        Assert.Equal(["101", "102"], Songs.Playlists["p"].Songs);
    }

    [Fact]
    public void OpeningALinkTwiceImportsOnePlaylist()
    {
        var link = PlaylistSharing.BuildPlaylistSharingLink("x9", new("Porch", default, null, ["103"])).ToString();
        OpenLink(link);
        OpenLink(link);
        // Both links were opened before either was answered. The second Enter must not import
        // again, whether or not a second question is waiting.
        for (var answer = 0; answer < 2; answer++)
        {
            Host.PressKey(Key.Enter);
            Host.Step(60);
        }

        Assert.Single(Songs.Playlists);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    /// <summary>The link may be old, and contain fewer songs than the playlist.</summary>
    [Fact]
    public void TheLinkOfAnOwnPlaylistOpensIt()
    {
        // The id in the link is that of the learner's own playlist, so there is nothing to ask,
        // and the songs in the link are ignored.
        PlaylistChooser.PlaylistModel.Swap(static lists => lists.Assoc("p", new("Porch", default, null, ["101"])));
        Host.Step();
        OpenLink(PlaylistSharing.BuildPlaylistSharingLink("p", new("Porch", default, null, ["103"])).ToString());
        Assert.False(PopupManager.Instance!.IsPopupOpen);
        Assert.Equal("play/playlist/?id=p", RouterSingleton.CurrentUrl);
        Assert.Equal(["101"], Assert.Single(Songs.Playlists).Value.Songs);
    }

    private void OpenLink(string link)
    {
        RouterSingleton.HandleLink(link);
        Host.Step(90);
    }

    [Fact]
    public void SavesASearchAsAPlaylist()
    {
        Host.Resize(892, 412);
        Host.Step(60);
        Click("filter", "Save as a playlist");
        Host.Type("All of them");
        Click("Create playlist");
        // The songs are saved in the order in which the page lists them, by title, and not by id.
        Assert.Equal(["102", "101", "103"], Assert.Single(Songs.Playlists).Value.Songs);
    }

    [Fact]
    public void SongsCanBeReorderedByDragging()
    {
        PlaylistChooser.PlaylistModel.Swap(static lists =>
            lists.Assoc("p", new("Porch", default, "x9", ["101", "gone", "102", "103"])));
        RouterSingleton.PushUrl("play/playlist?id=p");
        Host.Step(90);
        Click("edit", "Change the order");
        var card = Host.FindMiddle("Song to move");
        // Heights grow upwards, so this moves the first card down past the second. The missing
        // song has no card, and is put at the end instead of being lost: 101, gone, 102, 103
        // becomes 102, 101, 103, gone.
        Host.Drag(card, card - new Vector2(0, 100));
        Host.Step(60);
        Assert.Equal(["102", "101", "103", "gone"], Songs.Playlists["p"].Songs);
        Assert.Equal("x9", Songs.Playlists["p"].origin);
        Click("Done");
        Assert.Equal("play/playlist/?id=p", RouterSingleton.CurrentUrl);
    }

    /// <summary>Pressing Enter repeatedly deletes nothing, and a deleted playlist can be restored.</summary>
    [Fact]
    public void DeletingAPlaylistIsConfirmedAndCanBeUndone()
    {
        PlaylistChooser.PlaylistModel.Swap(static lists =>
            lists.Assoc("p", new("Porch", default, null, ["101", "102"])));
        RouterSingleton.PushUrl("play/playlist?id=p");
        Host.Step(90);
        // Opens the playlist's song again from one of its songs.
        RouterSingleton.PushUrl("karaoke/101/player/?playlist=p&index=0");
        Host.Step(90);
        RouterSingleton.PushUrl("play/playlist?id=p");
        Host.Step(90);
        Click("edit", "Delete playlist");
        // Enter must choose the answer that keeps the playlist, which is why the menu can be
        // opened again on the next line but one.
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Click("edit", "Delete playlist", "Delete");
        Assert.Empty(Songs.Playlists);
        Assert.StartsWith("play/?", RouterSingleton.CurrentUrl);
        // The history held the playlist twice and a song played from it. All of them have to go,
        // or going back would lead to a playlist that no longer exists.
        Assert.DoesNotContain(RouterSingleton.Bookmark, static place => place.Contains("=p"));
        RouterSingleton.HandleLink("play/playlist?id=p");
        Host.Step(60);
        Assert.Equal("Not there any more", Title());
        // The page that reports the missing playlist is still open, and has to show it again as
        // soon as it is restored.
        Undo();
        Assert.Equal("Porch", Title());
        Assert.Equal(["101", "102"], Songs.Playlists["p"].Songs);

        string? Title() => Host.Find("Playlist").GetBelow<PlaylistHeaderRenderer>()?.Object.Find("Title")?
            .Get<TextLabel>()?.Text;
    }

    /// <summary>The learner may have pressed the heart by mistake.</summary>
    [Fact]
    public void ARemovedFavouriteStaysUntilThePageCloses()
    {
        // The earlier favourite comes first, so the click below removes 101. Its card stays until
        // the page is opened again, and its heart can still be pressed.
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites().Swap(static favourites =>
            favourites.Assoc("101", new DateTime(2026, 3, 4)).Assoc("103", new DateTime(2026, 3, 5)));
        Host.Step();
        RouterSingleton.PushUrl("play/favorites");
        Host.Step(90);
        Click("Favourite");
        Assert.Equal(["103"], Songs.Favourites.Keys);
        Assert.Equal(2, Host.Find("Playlist").GetAllBelow<SongCardRenderer>().Count());
        RouterSingleton.GoBack();
        Host.Step(60);
        RouterSingleton.PushUrl("play/favorites");
        Host.Step(90);
        Assert.Single(Host.Find("Playlist").GetAllBelow<SongCardRenderer>());
    }

    /// <summary>The page can be left by a key while the card is dragged.</summary>
    [Fact]
    public void LeavingThePageEndsADrag()
    {
        PlaylistChooser.PlaylistModel.Swap(static lists =>
            lists.Assoc("p", new("Porch", default, null, ["101", "102"])));
        RouterSingleton.PushUrl("play/playlist?id=p&reorder=true");
        Host.Step(90);
        var card = Host.FindMiddle("Song to move");
        Host.Press(card);
        // The pointer is moved but not released, so leaving the page is all that ends the drag.
        // The copy of the card must then be gone from its layer.
        Host.MoveTo(card - new Vector2(0, 30));
        Host.Step(5);
        var dragLayer = Host.Find("Dragged song");
        Assert.Single(dragLayer.Children);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Empty(dragLayer.Children);
    }

    [Fact]
    public void FavouritesOfOneDayKeepTheirOrder()
    {
        // Multiplying by 7 and taking the remainder of 9 gives 0, 7, 5, 3, 1, 8, 6, 4, 2: each
        // number once, but not in order. The times are a minute apart, so an order by name or by
        // date alone would be noticed.
        string[] hearts = [.. Enumerable.Range(0, 9).Select(static i => $"song {i * 7 % 9}")];
        MySongData songs = new()
        {
            Favourites = hearts.Index().Aggregate(Songs.Favourites, static (all, song) =>
                all.Assoc(song.Item, new(2026, 12, 24, 10, song.Index, 0))),
        };
        Assert.Equal(hearts, songs.GetPlaylistOrFavorites(MySongData.FavoriteListId).Songs);
    }

    /// <summary>
    /// Halves are rounded to the even minute, so 29.5 and 30.5 both give 30. Rounding comes before
    /// splitting into hours: 89.5 becomes 90, which is 1 h 30 min.
    /// </summary>
    [Theory]
    [InlineData(29.5f, "30 min")]
    [InlineData(30.5f, "30 min")]
    [InlineData(60, "1 h 0 min")]
    [InlineData(89.5f, "1 h 30 min")]
    public void FormatsThePlayingTimeInMinutes(float minutes, string text) =>
        Assert.Equal(text, PlaylistDuration.FormatDuration(minutes * 60));

    /// <summary>
    /// A free name is returned unchanged. A short number at the end is counted up until the name is
    /// free, so "Mix 9" skips 10 and becomes "Mix 11". A year such as 2026 or a digit of another
    /// script counts as part of the name, and gets " 2" added.
    /// </summary>
    [Theory]
    [InlineData("Mix", "Mix", "Mix 2")]
    [InlineData("Mix", "Mix,Mix 2", "Mix 3")]
    [InlineData("Mix 9", "Mix 9,Mix 10", "Mix 11")]
    [InlineData("Mix  7", "Mix  7", "Mix 8")]
    [InlineData("Christmas 2026", "Christmas 2026", "Christmas 2026 2")]
    [InlineData("Mix ٣", "Mix ٣", "Mix ٣ 2")]
    [InlineData("New", "Mix", "New")]
    public void CreatesUniqueNames(string name, string reserved, string unique) =>
        Assert.Equal(unique, PlaylistNames.GenerateUniqueName(name, reserved.Split(',')));
}
