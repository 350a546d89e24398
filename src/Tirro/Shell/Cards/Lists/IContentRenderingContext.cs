using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// <summary>What a page provides to its cards. Cards that need something that only some pages have cast it to the
/// context of such a page.</summary>
public interface IContentRenderingContext
{
    IAssetProvider Assets { get; }

    /// <summary>Whether cards are animated in this render.</summary>
    bool Animated { get; set; }
}
