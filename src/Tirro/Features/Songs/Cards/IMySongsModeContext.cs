using Tirro.Model;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>A page with a list of the learner's songs, which shows one kind of them at a time.</summary>
public interface IMySongsModeContext : IContentRenderingContext
{
    IMutableObservable<MySongsMode> MySongsMode { get; }
}
