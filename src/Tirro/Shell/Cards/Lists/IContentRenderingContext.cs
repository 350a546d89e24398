using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>What a page provides to its cards. Some pages provide more, through further interfaces. Cards that need
/// that cast the context to such an interface.</summary>
public interface IContentRenderingContext
{
    IAssetProvider Assets { get; }

    /// <summary>Whether cards are animated in this render.</summary>
    bool Animated { get; set; }
}
