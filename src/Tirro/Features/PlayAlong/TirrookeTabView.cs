namespace Tirro.PlayAlong;

/// <summary>The tabs above the pages of one song.</summary>
public sealed class TirrookeTabView : Behaviour
{
    public IReadOnlyList<TextStyler> TabHeader { get; init; } = [];

    /// <summary>One for each header.</summary>
    public IReadOnlyList<ColorStyler> TabHeaderColor { get; init; } = [];

    public string CurrentSongId { get; set; } = "";

    public void SetSong(string id) => CurrentSongId = id;

    /// <summary>"/karaoke/strum" is the strumming page of the present song. Tabs leave no way back to one
    /// another.</summary>
    public void RouteForSong(string route)
    {
        var names = route.Split('/');
        RouterSingleton.ReplaceCurrentUrl($"{names[1]}/{CurrentSongId}/{names[2]}", true);
    }

    public void SetTabHighlight(int index)
    {
        for (var i = 0; i < TabHeader.Count; i++)
        {
            TabHeaderColor[i].StyleKey = i == index ? "text-on-action" : "text-tertiary";
            TabHeader[i].StyleKey = i == index ? "Title 2" : "Title 3";
        }
    }
}
