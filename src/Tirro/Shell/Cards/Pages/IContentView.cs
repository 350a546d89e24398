using Orvo.Remoting.Storage;

namespace Tirro.Shell;

/// <summary>The view of a content page, which <see cref="ContentLoaderMixin"/> fills.</summary>
public interface IContentView
{
    IMutableObservable<IContentData> ContentModel { get; }

    IAssetProvider Assets { get; }
}
