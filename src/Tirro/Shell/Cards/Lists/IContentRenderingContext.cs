using Orvo.Remoting.Storage;

namespace Tirro.Browser;

/// What a page gives its cards. A card asks by type for what only some pages have.
public interface IContentRenderingContext
{
    IAssetProvider Assets { get; }

    /// Whether cards come, go and move visibly in this render.
    bool Animated { get; set; }
}
