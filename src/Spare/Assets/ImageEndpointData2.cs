namespace Orvo.AssetManagement;

/// <summary>The size in which an image is needed.</summary>
public enum ImageType
{
    Thumbnail,
    FullSize,
}

/// <summary>Builds the URLs of a catalogue's images.</summary>
public sealed class ImageEndpointData2
{
    public const string ImageCatalogEndpoint = Root + "imageCatalog.json";
    public const string HandPickingImageCatalogEndpoint = Root + "hand_picking_image_catalog.json";

    private const string Root = "ImageCatalog/Pellam/";

    /// <summary>The image quality: "_m" for medium, "_s" for small.</summary>
    public string QualityPostfix { get; set; } = "_m";

    public string ConstructRemoteUrl(string imageName, ImageType imageType, string imageCategoryEndpoint)
    {
        var (size, postfix) = imageType == ImageType.Thumbnail ? ("Thumbnail/", "_tn") : ("FullSize/", "");
        var quality = QualityPostfix == "_m" ? "Medium/" : "Small/";
        return Root + imageCategoryEndpoint + size + quality + imageName + postfix + QualityPostfix;
    }
}
