using Tirro.Songs;

namespace Tirro.PlayAlong;

/// <summary>Routes the URLs of songs: "12345/player/?mode=2" becomes "player/?mode=2&amp;id=12345" for the router
/// of the page.</summary>
public sealed class KaraokeRouter : RouterComponent
{
    /// <summary>Raised with the URL that was opened, as text.</summary>
    public SceneEvent<string> OnDispatch { get; } = new();

    /// <summary>Raised with the URL that was opened, already parsed.</summary>
    public EngineEventWithUrl OnDispatchUrl { get; } = new();

    /// <summary>The id of the last song that was routed.</summary>
    public string Id { get; private set; } = "";

    public override string Canonicalize(string uri) => uri;

    public override Promise Route(string uri, string? path)
    {
        var songPath = path ?? uri;
        var segments = songPath.Split('?')[0].Split('/');
        Id = segments[0];
        TirrookeTabView.SetSong(Id);
        if (songPath.Length == 0)
            return base.Route(uri, songPath);
        if (segments.Length < 2)
            return Promise.Rejected(new RouteNotFoundException($"No page of the song {Id} traversing {uri}"));
        var query = songPath[(songPath.LastIndexOf('?') + 1)..];
        return base.Route(uri, songPath.Contains('?') && query.Length > 0
            ? $"{segments[1]}/?{query}&id={Id}"
            : $"{segments[1]}/?id={Id}");
    }

    public override Promise Dispatch(string uri, string file)
    {
        OnDispatch.Raise(file);
        OnDispatchUrl.Raise(Url.Parse(file));
        return Promise.Resolved();
    }
}
