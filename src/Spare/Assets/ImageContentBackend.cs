using Orvo.Core.Extensions;
using Orvo.Core.User;
using Orvo.Remoting.Storage;
using Orvo.UI.Utility;

namespace Orvo.AssetManagement;

using Orvo.Core;

/// <summary>An image in a catalogue.</summary>
/// <param name="Format">The file extension, including the dot.</param>
public readonly record struct ImageData(string ImageName, string Format, IReadOnlyList<string> Tags, string Blurhash);

/// <summary>A catalogue as it is stored.</summary>
public sealed record ImageDataCollection(IReadOnlyList<ImageData> images);

/// <summary>Provides images and their average colours by name.</summary>
public interface IImageContentProvider : IAssetProvider<Sprite>
{
    /// <summary>Loads an image. The result shows placeholders until it has arrived.</summary>
    /// <param name="imageCategoryEndpoint">The folder of the image's category, with "/" at its end.</param>
    IObservable<Sprite?> LoadImage(string imageKey, ImageType imageType, string imageCategoryEndpoint);

    /// <summary>Returns the average colour of an image, or null if it isn't known yet.</summary>
    Colour? GetColor(string imageKey, string imageCategoryEndpoint);
}

/// <summary>Provides images by name. Packaged images have priority. Until an image is loaded, a blurred or smaller one
/// is shown.</summary>
public sealed class ImageContentBackend : BasicModel, IImageContentProvider
{
    /// <summary>The maximum number of full-size images in memory.</summary>
    public const int CachedFullSizeImageMaxSize = 30;
    /// <summary>The maximum number of thumbnails in memory.</summary>
    public const int CachedThumbnailImageMaxSize = 100;

    private readonly CachedAssetProvider<Sprite> _fullSizeImages;
    private readonly CachedAssetProvider<Sprite> _thumbnails;
    private readonly CachedAssetProvider<Sprite> _packagedImages =
        new() { Provider = new LocalAssetProvider<Sprite>() };
    private readonly Dictionary<string, LocalImageColorRecord> _cachedImageColors = [];
    private readonly ImageEndpointData2 _imageEndpointData = new();
    private readonly Promise<RemoteImageAssetProvider> _assetProvider = new();

    public ImageContentBackend()
    {
        // Both caches load missing images through this object's own Get.
        _fullSizeImages = new(CachedFullSizeImageMaxSize, this) { OnItemExpired = Destroy };
        _thumbnails = new(CachedThumbnailImageMaxSize, this) { OnItemExpired = Destroy };
    }

    public Promise<RemoteImageAssetProvider> AssetProviderPromise => _assetProvider;

    /// <summary>The images by name. Empty until the catalogue is loaded.</summary>
    public IReadOnlyDictionary<string, ImageData> ImageContentData { get; private set; } =
        new Dictionary<string, ImageData>();

    /// <summary>Sets the sources of images and catalogues. All requests wait for this call.</summary>
    public ImageContentBackend Begin(IAssetProvider remoteAssetProvider, IAssetProvider catalogProvider)
    {
        _assetProvider.Resolve(new(remoteAssetProvider, catalogProvider));
        return this;
    }

    public Promise<IReadOnlyDictionary<string, ImageData>> ParseRemoteImageCatalog() =>
        _assetProvider.Then(static images => images.ParseRemoteImageCatalog(ImageEndpointData2.ImageCatalogEndpoint))
            .Then(list => ImageContentData = list.ToDictionary(static image => image.ImageName));

    public Promise<JsonNode> ParseHandPickingImageCatalog() => _assetProvider.Then(
        static images => images.ParseHandPickingImageCatalog(ImageEndpointData2.HandPickingImageCatalogEndpoint));

    public Promise<Sprite> Get(object key) => _assetProvider.Then(images => images.LoadImageFrom((string)key));

    // Only a request to the server could tell.
    public bool Contains(object key) => false;

    public IObservable<Sprite?> LoadImage(string imageKey, ImageType imageType, string imageCategoryEndpoint)
    {
        Request request = new();
        _packagedImages.Get(imageKey).Then(sprite =>
        {
            _cachedImageColors.TryAdd(imageKey, new(sprite));
            request.Finish(sprite);
        });
        if (ImageContentData.TryGetValue(imageKey, out var image))
            LoadRemoteImage(image, request, imageType, imageCategoryEndpoint);
        return request.ShownSprite;
    }

    public Colour? GetColor(string imageKey, string imageCategoryEndpoint) =>
        ImageContentData.TryGetValue(imageKey, out var image)
            ? BlurhashDecoderExtension.ToAverageColor(image.Blurhash)
            : _cachedImageColors.GetValueOrDefault(imageKey)?.Color;

    private static void Destroy(object key, Sprite sprite) => sprite.Texture.Destroy();

    private void LoadRemoteImage(ImageData image, Request request, ImageType imageType, string category)
    {
        if (request.IsFinished)
            return;
        var cache = imageType == ImageType.Thumbnail ? _thumbnails : _fullSizeImages;
        cache.Get(UrlOf(imageType)).Then(request.TryFinish);
        if (request.IsFinished)
            return;
        // Until the image has arrived, a loaded thumbnail is the best placeholder.
        var thumbnail = UrlOf(ImageType.Thumbnail);
        var placeholder = _thumbnails.Contains(thumbnail)
            ? _thumbnails.Get(thumbnail)
            : RemoteImageAssetProvider.LoadPlaceholderImage(image.Blurhash);
        placeholder.Then(request.ShowPlaceholder);

        string UrlOf(ImageType type) =>
            _imageEndpointData.ConstructRemoteUrl(image.ImageName, type, category) + image.Format;
    }

    /// <summary>A request for an image. Placeholders are shown until it is finished by the packaged or the downloaded
    /// image. If both exist, the packaged one stays.</summary>
    private sealed class Request
    {
        public Observable<Sprite?> ShownSprite { get; } = new();

        public bool IsFinished { get; private set; }

        public void Finish(Sprite sprite)
        {
            ShownSprite.Value = sprite;
            IsFinished = true;
        }

        public void TryFinish(Sprite sprite)
        {
            if (!IsFinished)
                Finish(sprite);
        }

        public void ShowPlaceholder(Sprite sprite)
        {
            if (!IsFinished)
                ShownSprite.Value = sprite;
        }
    }

    /// <summary>Computes the colour of a sprite on first use.</summary>
    private sealed class LocalImageColorRecord(Sprite sprite)
    {
        private Sprite? _sprite = sprite;
        private Colour _color;

        public Colour Color
        {
            get
            {
                if (_sprite is not null)
                {
                    _color = _sprite.GetAverageColor();
                    _sprite = null;
                }
                return _color;
            }
        }
    }
}
