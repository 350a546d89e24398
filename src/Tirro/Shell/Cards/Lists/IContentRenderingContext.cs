using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// <summary>What a page gives its cards. A card asks by type for what only some pages have.</summary>
public interface IContentRenderingContext
{
    IAssetProvider Assets { get; }

    /// <summary>Whether cards come, go and move visibly in this render.</summary>
    bool Animated { get; set; }
}
