using Orvo.Remoting.Storage;

namespace Tirro.Browser;

using Orvo.Core;

/// The view of a content page, which <see cref="ContentLoaderMixin"/> fills.
public interface IContentView
{
    IMutableObservable<IContentData> ContentModel { get; }

    IAssetProvider Assets { get; }
}
