using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>A page that shows either the favourites or the recently played songs.</summary>
public interface IMySongsModeContext : IContentRenderingContext
{
    IMutableObservable<MySongsMode> MySongsMode { get; }
}
