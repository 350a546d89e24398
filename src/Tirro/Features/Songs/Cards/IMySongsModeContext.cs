using Tirro.Model;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>A page that shows either the favourites or the recently played songs.</summary>
public interface IMySongsModeContext : IContentRenderingContext
{
    IMutableObservable<MySongsMode> MySongsMode { get; }
}
