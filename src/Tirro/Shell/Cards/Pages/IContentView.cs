using Orvo.Remoting.Storage;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>The view of a content page, which <see cref="ContentLoaderMixin"/> fills.</summary>
public interface IContentView
{
    IMutableObservable<IContentData> ContentModel { get; }

    IAssetProvider Assets { get; }
}
