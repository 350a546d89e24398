using Modules.Init;
using Orvo.AssetManagement;
using Orvo.Remoting;
using Orvo.Remoting.Storage;

namespace Spare.Tests;

public sealed class ProviderTests : ContentTest
{
    private readonly FixedConfig _config = [];

    protected override void AddServices() => ServiceManager.AddRecipe<IRemoteConfig>(() => _config);

    [Fact]
    public void AnAssetOwnerSharesAndDestroysItsPictures()
    {
        Serve("a.png", new Texture(3, 2).WithPixels().ToPng());
        Texture packed = new(1, 1);
        AssetOwner owner = new(new OfflineAssetProviderObject
        {
            Name = "Pictures", UriPrefix = ContentAddress, EmbeddedImageAssets = [new("own", new(packed))],
        });
        var (texture, sprite) = (Wait(owner.Texture("a.png")), Wait(owner.Sprite("own")));
        Assert.Same(texture, Wait(owner.Texture("a.png")));
        Assert.Equal(("a.png", 3, 2), (texture.Name, texture.Width, texture.Height));
        Assert.IsType<InvalidCastException>(WaitForError(owner.Sprite("a.png")));
        Assert.Equal([200], Statuses);
        owner.Dispose();
        Assert.Equal((false, true), (texture.Exists, sprite.Texture.Exists));
    }

    [Fact]
    public void RequestsACachedAssetAgainAfterItExpired()
    {
        Squares source = new();
        List<object> dropped = [];
        CachedAssetProvider<int> squares = new(10, source) { OnItemExpired = (key, _) => dropped.Add(key) };
        for (var i = 0; i <= 10; i++)
            Assert.Equal(i * i, squares.Get(i).Value);
        Assert.Equal(4, dropped.Count);
        squares.Get(10);
        Assert.Equal(11, source.Requests);
        Assert.IsType<FormatException>(squares.Get("x").Error);
        Assert.False(squares.Contains("x"));
        Assert.Equal(
            "The key 1 is not present in cache and no provider is specified.",
            new CachedAssetProvider<int>().Get(1).Error?.Message);
    }

    private sealed class Squares : IAssetProvider<int>
    {
        public int Requests { get; private set; }

        public bool Contains(object key) => false;

        public Promise<int> Get(object key)
        {
            Requests++;
            return key is int number
                ? Promise<int>.Resolved(number * number)
                : Promise<int>.Rejected(new FormatException());
        }
    }
}

file static class TextureExtension
{
    public static Texture WithPixels(this Texture texture)
    {
        texture.SetPixels(new Colour32[texture.Width * texture.Height]);
        return texture;
    }
}
