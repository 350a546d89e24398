using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// <summary>What a page provides to its cards. Cards test for its type where they need what only some pages
/// have.</summary>
public interface IContentRenderingContext
{
    IAssetProvider Assets { get; }

    /// <summary>Whether cards are animated in this render.</summary>
    bool Animated { get; set; }
}
