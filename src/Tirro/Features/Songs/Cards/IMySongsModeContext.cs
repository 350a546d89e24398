using Tirro.Model;

namespace Tirro.Browser;

using Orvo.Core;

/// A page with a list of the learner's songs, which shows one kind of them at a time.
public interface IMySongsModeContext : IContentRenderingContext
{
    IMutableObservable<MySongsMode> MySongsMode { get; }
}
