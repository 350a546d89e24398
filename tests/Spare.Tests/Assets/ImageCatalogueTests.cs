/*
 * Checks which picture is shown, and when, for images that may come from a remote catalogue, from
 * the package or from a blurred placeholder. CreateBackend serves a catalogue and two sizes of one
 * picture. The sizes differ on purpose: the tests tell by the width alone which source an
 * observable image shows at the moment.
 */
using Orvo.AssetManagement;
using Orvo.Remoting;
using Orvo.UI.Utility;

namespace Spare.Tests;

public sealed class ImageCatalogueTests : ContentTest
{
    private const string Folder = "ImageCatalog/Pellam/songs/";

    private static readonly Colour32 Red = new(200, 40, 30);

    private static Texture Plain(int width, int height, Colour32 colour)
    {
        Texture texture = new(width, height);
        texture.SetPixels(Enumerable.Repeat(colour, width * height).ToArray());
        return texture;
    }

    /// <summary>
    /// Gives 0 while there is no picture, so waiting for a width also waits for the picture.
    /// </summary>
    private static int WidthOf(Orvo.Core.IObservable<Sprite?> image) => image.Value?.Texture.Width ?? 0;

    /// <summary>
    /// The entry "own" has just a name; its missing blurhash and tags must be read as empty text
    /// and an empty list, not null.
    /// </summary>
    private ImageContentBackend CreateBackend()
    {
        var blurhash = Plain(8, 8, Red).Encode(1, 1);
        Serve("ImageCatalog/Pellam/imageCatalog.json", $$"""
            {"images":[
                {"imageName":"abc","format":".png","tags":["song"],"blurhash":"{{blurhash}}"},
                {"imageName":"own"}]}
            """);
        Serve(Folder + "Thumbnail/Medium/abc_tn_m.png", Plain(10, 10, Red).ToPng());
        Serve(Folder + "FullSize/Medium/abc_m.png", Plain(40, 40, Red).ToPng());
        UrlPrefixAssetProvider content = new(ContentAddress);
        var images = new ImageContentBackend().Begin(content, content);
        var catalogue = Wait(images.ParseRemoteImageCatalog());
        Assert.Equal(["song"], catalogue["abc"].Tags);
        Assert.Equal(("", 0), (catalogue["own"].Blurhash, catalogue["own"].Tags.Count));
        return images;
    }

    /// <summary>
    /// The thumbnail starts as a blurred placeholder 100 wide and becomes 10. The full size starts
    /// with the thumbnail already loaded, 10, and becomes 40; asked for again, it is 40 at once. An
    /// unknown name gives no picture.
    /// </summary>
    [Fact]
    public void ShowsPlaceholdersWhileAPictureLoads()
    {
        var images = CreateBackend();
        var small = images.LoadImage("abc", ImageType.Thumbnail, "songs/");
        Assert.Equal(100, WidthOf(small));
        Host.WaitUntil(() => WidthOf(small) == 10);
        var large = images.LoadImage("abc", ImageType.FullSize, "songs/");
        Assert.Equal(10, WidthOf(large));
        Host.WaitUntil(() => WidthOf(large) == 40);
        Assert.Equal(40, WidthOf(images.LoadImage("abc", ImageType.FullSize, "songs/")));
        Assert.Null(images.LoadImage("none", ImageType.FullSize, "songs/").Value);
        Assert.Equal(Red, (Colour32)images.GetColor("abc", "songs/")!.Value);
    }

    [Fact]
    public void PrefersAPackagedPicture()
    {
        var images = CreateBackend();
        Host.Stage.Assets.Add("abc", static () => new Sprite(Plain(5, 5, Red)));
        Host.Stage.Assets.Add("extra", static () => new Sprite(Plain(6, 6, new(1, 2, 3))));
        Wait(new UrlPrefixAssetProvider(ContentAddress).Texture(Folder + "FullSize/Medium/abc_m.png"));
        var shown = images.LoadImage("abc", ImageType.FullSize, "songs/");
        Host.WaitUntil(() => WidthOf(shown) == 5);
        // Waits for the remote answers and some steps more, so that a remote picture arriving late
        // would have had the time to replace the packaged one.
        Host.WaitUntil(() => Statuses.Count == 3);
        Host.Step(5);
        Assert.Equal(5, WidthOf(shown));

        // "extra" is not in the catalogue, so there is no colour for it until its packaged picture
        // has been loaded.
        Assert.Null(images.GetColor("extra", ""));
        var extra = images.LoadImage("extra", ImageType.FullSize, "");
        Host.WaitUntil(() => WidthOf(extra) == 6);
        Assert.Equal(new Colour32(1, 2, 3), (Colour32)images.GetColor("extra", "")!.Value);
    }

    /// <summary>
    /// The first 512 of 1024 pixels, rows 0 to 15, are black. In the 100 by 60 result, index 50
    /// lies in the first row and ^50 in the last, so the first must be clearly darker.
    /// </summary>
    [Fact]
    public void APlaceholderHasTheOrientationOfItsPicture()
    {
        Texture picture = new(32, 32);
        picture.SetPixels([.. Enumerable.Range(0, 32 * 32).Select(
            static i => (Colour32)(i < 512 ? Colour.Black : Colour.White))]);
        var blurred = BlurhashDecoderExtension.ToBlurredSprite(picture.Encode(4, 4), 100, 60, 1).Value;
        var pixels = blurred.Texture.GetPixels();
        Assert.Equal((100, 60, new Vector2(0.5f)), (blurred.Texture.Width, blurred.Texture.Height, blurred.Pivot));
        Assert.True(pixels[50].R < pixels[^50].R - 80, $"{pixels[50]} below {pixels[^50]}");
        // Texts that can't be decoded come back as the Error of the result and are not thrown:
        // empty and malformed ones give different types.
        Assert.IsType<NotSupportedException>(RemoteImageAssetProvider.LoadPlaceholderImage("").Error);
        Assert.IsType<FormatException>(RemoteImageAssetProvider.LoadPlaceholderImage("not one").Error);
    }
}
