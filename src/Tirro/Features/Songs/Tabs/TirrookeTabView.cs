namespace Tirro.Songs;

/// <summary>The tabs between the pages of a song: highlights the current one, and opens the others.</summary>
public sealed class TirrookeTabView : Behaviour
{
    public IReadOnlyList<TextStyler> TabHeader { get; init; } = [];

    /// <summary>The colours of the headers, in the same order.</summary>
    public IReadOnlyList<ColorStyler> TabHeaderColor { get; init; } = [];

    /// <summary>The id of the song whose pages the tabs open.</summary>
    public static string CurrentSongId => CurrentState.SongId;

    private static State CurrentState => Stage.GetState<State>();

    /// <summary>Sets the song whose pages the tabs open.</summary>
    public static void SetSong(string id)
    {
        if (id != CurrentState.SongId)
        {
            CurrentState.SongId = id;
            CurrentState.PlayerUrl = null;
        }
    }

    /// <summary>Opens a page of the current song: "/karaoke/strum" is its strumming page. It replaces the current page
    /// in the history. The player is opened by its last URL, with its lesson or playlist.</summary>
    public static void RouteForSong(string route)
    {
        var names = route.Split('/');
        var (songPath, currentUrl) = ($"{names[1]}/{CurrentSongId}/", RouterSingleton.CurrentUrl);
        var url = songPath + names[2];
        // A song that was opened for a lesson has the URL of the lesson, which the player's tab opens again.
        if (!currentUrl.StartsWith(songPath, StringComparison.Ordinal)
            || currentUrl.StartsWith(songPath + "player", StringComparison.Ordinal))
        {
            CurrentState.PlayerUrl = currentUrl;
        }

        RouterSingleton.Redirect(names[2] == "player" && CurrentState.PlayerUrl is { } player ? player : url);
    }

    public void SetTabHighlight(int index)
    {
        for (var i = 0; i < TabHeader.Count; i++)
        {
            TabHeaderColor[i].StyleKey = i == index ? "text-primary" : "text-secondary";
            TabHeader[i].StyleKey = "Button 2";
        }
    }

    /// <summary>The song whose pages the tabs open, which all pages share.</summary>
    private sealed class State
    {
        public string SongId { get; set; } = "";

        /// <summary>The full URL by which the song was played, or null.</summary>
        public string? PlayerUrl { get; set; }
    }
}
