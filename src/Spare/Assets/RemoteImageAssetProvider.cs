/*
 * Loads images from one source and catalogue texts from another, all as promises. A catalogue is
 * loaded with retries, parsed, and reduced to its "images" member. ParseRemoteImageCatalog turns
 * these entries into typed records.
 */
using Orvo.Core.Extensions;
using Orvo.Remoting.Storage;
using Orvo.UI.Utility;
using static Orvo.Core.Extensions.Promise.Extensions;

namespace Orvo.AssetManagement;

/// <summary>Provides images and their catalogues.</summary>
public sealed class RemoteImageAssetProvider(IAssetProvider assetProvider, IAssetProvider catalogProvider)
{
    /// <summary>
    /// Decoding adds up each wave at each pixel, so 100 * 100 pixels with 12 waves take 120,000
    /// steps.
    /// </summary>
    private const int PlaceholderSize = 100;

    /// <summary>
    /// Static, as it needs neither source, so a placeholder can be made before
    /// ImageContentBackend.Begin is called.
    /// </summary>
    public static Promise<Sprite> LoadPlaceholderImage(string? blurhash) =>
        BlurhashDecoderExtension.ToBlurredSprite(blurhash, PlaceholderSize, PlaceholderSize, 1);

    /// <summary>
    /// A failed download isn't retried here, unlike that of a catalogue.
    /// </summary>
    public Promise<Sprite> LoadImageFrom(string url) =>
        assetProvider.Texture(url).Then(static texture => texture.ToSprite());

    /// <summary>Loads the catalogue, and retries until that succeeds.</summary>
    public Promise<string> LoadImageCatalog(string url) => PromiseRetryer(
        () => catalogProvider.Text(url),
        error => Log.Message($"Retrying image catalog loading, url: {url}, ex: {error}"));

    /// <summary>
    /// Keeps entries with the same name, on which ToDictionary in ImageContentBackend throws.
    /// </summary>
    public Promise<IReadOnlyList<ImageData>> ParseRemoteImageCatalog(string url) =>
        ParseHandPickingImageCatalog(url).Then(IReadOnlyList<ImageData> (images) =>
        [
            .. images.Items.Select(static image => new ImageData(
                image["imageName"].AsText, image["format"].AsText,
                [.. image["tags"].Items.Select(static tag => tag.AsText)], image["blurhash"].AsText)),
        ]);

    /// <summary>Loads a catalogue, and returns its entries unchanged.</summary>
    public Promise<JsonNode> ParseHandPickingImageCatalog(string url) =>
        LoadImageCatalog(url).Then(static text => JsonNode.Parse(text)["images"]);
}
