namespace Tirro.PlayAlong;

/// <summary>The tabs above the pages of one song.</summary>
public sealed class TirrookeTabView : Behaviour
{
    public IReadOnlyList<TextStyler> TabHeader { get; init; } = [];

    /// <summary>One for each header.</summary>
    public IReadOnlyList<ColorStyler> TabHeaderColor { get; init; } = [];

    /// <summary>Its pages each have tabs of their own, and all lead to the same song.</summary>
    public static string CurrentSongId => Own.Song;

    private static State Own => Stage.GetState<State>();

    public static void SetSong(string id)
    {
        if (id != Own.Song)
        {
            Own.Song = id;
            Own.Player = null;
        }
    }

    /// <summary>"/karaoke/strum" is the strumming page of the present song. Tabs leave no way back to one another. The
    /// song itself may have been opened for a lesson or from a playlist, and goes on with that.</summary>
    public static void RouteForSong(string route)
    {
        var names = route.Split('/');
        var (pages, present) = ($"{names[1]}/{CurrentSongId}/", RouterSingleton.CurrentUrl);
        var address = pages + names[2];
        // A lesson has an address of its own.
        if (!present.StartsWith(pages, StringComparison.Ordinal)
            || present.StartsWith(pages + "player", StringComparison.Ordinal))
        {
            Own.Player = present;
        }

        RouterSingleton.Redirect(names[2] == "player" && Own.Player is { } player ? player : address);
    }

    public void SetTabHighlight(int index)
    {
        for (var i = 0; i < TabHeader.Count; i++)
        {
            TabHeaderColor[i].StyleKey = i == index ? "text-on-action" : "text-tertiary";
            TabHeader[i].StyleKey = i == index ? "Title 2" : "Title 3";
        }
    }

    private sealed class State
    {
        public string Song { get; set; } = "";

        /// <summary>The whole address by which it was played.</summary>
        public string? Player { get; set; }
    }
}
