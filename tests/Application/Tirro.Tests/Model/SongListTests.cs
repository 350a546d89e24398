/*
 * Checks playlists, favourites and recently played songs. These are immutable values: each edit
 * returns a new one, and the tests compare it with the value it came from.
 */
using Tirro.Model;

namespace Tirro.Tests;

public sealed class SongListTests : StageTest
{
    private static readonly DateTime Morning = new(2024, 3, 4, 8, 0, 0, DateTimeKind.Utc);

    [Fact]
    public void EditingASharedPlaylistRemovesItsOrigin()
    {
        PlaylistData shared = new("Camp", Morning, "abc", ["a", "b", "a", "c"]);
        var appended = shared.Append(Morning.AddDays(1), "b");
        // Appending a song that is already in the list leaves it where it was, and the second "a"
        // disappears as well.
        Assert.Equal(["a", "b", "c"], appended.Songs);
        Assert.Equal((Morning.AddDays(1), null), (appended.Modified, appended.origin));
        var removed = shared.Remove("a").Value;
        Assert.Equal(["b", "c"], removed.Songs);
        // Appending takes a new time, but removing keeps the old one; both clear the origin.
        Assert.Equal((Morning, null), (removed.Modified, removed.origin));
        var renamed = shared.Rename("Fire").Value;
        // Renaming keeps repeated songs, so index 3 is still "c". Positions outside the list, here
        // -1 and 4, give null.
        Assert.Equal(("Fire", null, "c"), (renamed.name, renamed.origin, renamed.GetSongId(3)));
        Assert.Equal([null, null], new[] { shared.GetSongId(-1), shared.GetSongId(4) });
        Assert.Equal(("Camp", "abc"), (shared.name, shared.origin));
    }

    [Fact]
    public void StoresAPlaylist()
    {
        PlaylistData list = new("Camp", Morning, null, ["a"]);
        Assert.Equal(
            """{"name":"Camp","origin":"","modified":"2024-03-04T08:00:00.0000000Z","songs":["a"]}""",
            list.Json.ToJson());
        PlaylistData read = new() { Json = list.Json };
        // A null origin is null again after reading, and the time is still marked as UTC.
        Assert.Equal((null, Morning, DateTimeKind.Utc), (read.origin, read.Modified, read.Modified.Kind));
    }

    [Fact]
    public void ListsFavouritesInTheOrderTheyWereAdded()
    {
        MySongData songs = new()
        {
            Favourites = new Dictionary<string, DateTime>
            {
                ["late"] = Morning.AddDays(2), ["early"] = Morning, ["between"] = Morning.AddDays(1),
            }.ToTrie(),
        };
        var favourites = songs.GetPlaylistOrFavorites(MySongData.FavoriteListId);
        Assert.Equal("Favourites", favourites.name);
        // The order comes from the times and not from the order of the entries, which begin with
        // the latest.
        Assert.Equal(["early", "between", "late"], favourites.Songs);
        Assert.Equal("Untitled", songs.GetPlaylistOrFavorites("unknown").name);
        Assert.Equal("Untitled", songs.GetPlaylistOrFavorites(null).name);
    }

    [Fact]
    public void ListsTheLastPlayedSongFirst()
    {
        var played = new MySongData().PushRecentlyPlayed("a");
        // A step between the plays gives them different times to be sorted by.
        Host.Step(1);
        played = played.PushRecentlyPlayed("b");
        Assert.Equal(["b", "a"], played.RecentlyPlayed);
        Host.Step(1);
        // Playing a song again moves it to the front without listing it twice.
        Assert.Equal(["a", "b"], played.PushRecentlyPlayed("a").RecentlyPlayed);
    }
}
