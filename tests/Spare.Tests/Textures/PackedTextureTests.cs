/*
 * Loads one picture through the middleware that prefers compressed textures, and tells by the size
 * which version arrived. The original is a PNG of 3 by 2 pixels served as web content, while
 * TestConverter stands in for the converting service, records the paths it is asked for and
 * answers with a KTX file built here. A test first enables compression on the stage and sets the
 * converter's file, then creates the provider and waits for its texture or sprite. If the
 * converter's answer can't be used, the original must appear instead.
 */
using System.Buffers.Binary;
using Modules.Init;
using Orvo.Remoting.Storage;

namespace Spare.Tests;

public sealed class PackedTextureTests : ContentTest
{
    private static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255);

    private readonly TestConverter _converter = new();
    private readonly OfflineAssetProviderObject _source = new() { Name = "Pictures", UriPrefix = ContentAddress };
    private bool _isStaging;

    public PackedTextureTests()
    {
        // Width 3 is used by none of the KTX files here, so a width of 3 proves that the original
        // was loaded.
        Texture picture = new(3, 2);
        picture.SetPixels(new Colour32[6]);
        Serve("covers/a b.png", picture.ToPng());
    }

    /// <summary>
    /// The recipe captures the test object and not the value, so a test can still set _isStaging
    /// after this registration, as long as the configuration hasn't been created yet.
    /// </summary>
    protected override void AddServices() =>
        ServiceManager.OverrideRecipe<IStagingConfiguration>(() => new StagingConfiguration(_isStaging));

    /// <summary>
    /// The mode decides how the path is written into the query: as given, form-encoded (slash as
    /// %2F, space as +), as a rooted path or as a full address. For the value 2 nothing is
    /// requested and the original is used.
    /// </summary>
    [Theory]
    [InlineData(UrlMode.LocalPath, "ktx?p=covers/a b.png&block=6x6")]
    [InlineData(UrlMode.LocalPath | UrlMode.UrlEncoded, "ktx?p=covers%2Fa+b.png&block=6x6")]
    [InlineData(UrlMode.ResolvedPath, "ktx?p=/covers/a%20b.png&block=6x6")]
    [InlineData(UrlMode.AbsoluteUrl, "ktx?p=https://content.tirro.example/covers/a%20b.png&block=6x6")]
    [InlineData((UrlMode)2, null)]
    public void RequestsACompressedTextureByItsAddress(UrlMode mode, string? asked)
    {
        EnableCompression();
        // Blocks are 6 by 6, and sides are rounded up to whole blocks: 8 by 4 needs 2 by 1 blocks,
        // hence two colours.
        _converter.File = CreateKtxFile(8, 4, [[Red, Green]]);
        var pictures = CreateProvider(mode);

        // The second load starts after the first has ended and still leads to its own request, so
        // the list must hold the address twice.
        var (texture, again) = (Wait(pictures.Texture("covers/a b.png")), Wait(pictures.Texture("covers/a b.png")));

        Assert.Equal(asked is null ? [] : [asked, asked], _converter.Requests);
        Assert.Equal(asked is null ? (3, 2) : (8, 4), (again.Width, again.Height));
        Assert.Equal(("covers/a b.png", true), (texture.Name, texture.IsDownloaded));
    }

    [Fact]
    public void ShowsACompressedTexture()
    {
        EnableCompression();
        // 12 by 12 pixels are four blocks. The 20 extra bytes lie between header and first level,
        // and the reader has to skip them to find the colours.
        _converter.File = CreateKtxFile(12, 12, [[Red, Green, Blue, Red]], notes: 20);
        var sprite = Wait(CreateProvider().Sprite("covers/a b.png"));
        Assert.Equal((new Region(0, 0, 12, 12), Vector2.Zero), (sprite.Part, sprite.Pivot));
        Assert.Equal((1, false), (sprite.Texture.Levels, sprite.Texture.IsReadable));

        // The image is as large as the texture, so 2 and 9 fall well inside the first and second
        // block of an axis, away from the border at 6.
        Show(new SceneObject("Picture") { At(0, 0, 12, 12), new Image { Sprite = sprite } });
        // The first blocks are the lowest.
        Assert.Equal(
            [Red, Green, Blue, Red],
            [Host.ReadPixel(2, 9), Host.ReadPixel(9, 9), Host.ReadPixel(2, 2), Host.ReadPixel(9, 2)]);
    }

    [Fact]
    public void ReadsAllLevels()
    {
        EnableCompression();
        // The sizes halve from 12x7 to 6x3, 3x1 and 1x1. The first needs 2 by 2 blocks, the others
        // one each.
        _converter.File = CreateKtxFile(12, 7, [[Red, Red, Red, Red], [Green], [Blue], [Red]]);
        Assert.Equal(4, Wait(CreateProvider().Texture("covers/a b.png")).Levels);
    }

    public static TheoryData<byte[]> BrokenFiles()
    {
        // The cases are a PNG signature, files cut off in the identifier, the header and the last
        // block, and single wrong numbers. The offsets follow from CreateKtxFile: 36 is the width,
        // 40 the height, 56 the number of levels, 60 the length of the notes and 64 the byte size
        // of the first level, which is really 64.
        var whole = CreateKtxFile(12, 12, [[Red, Green, Blue, Red]]);
        return new(
            [0x89, 0x50, 0x4E, 0x47], whole[..5], whole[..40], whole[..^1], With(36, 0), With(36, uint.MaxValue),
            With(40, 16384), With(56, 2), With(60, 1), With(60, uint.MaxValue), With(64, 16));

        byte[] With(int offset, uint number)
        {
            // A copy keeps the damage of one case out of the next.
            var broken = whole.ToArray();
            BinaryPrimitives.WriteUInt32LittleEndian(broken.AsSpan(offset), number);
            return broken;
        }
    }

    [Theory]
    [MemberData(nameof(BrokenFiles))]
    public void FallsBackToTheOriginalIfTheFileIsDamaged(byte[] file)
    {
        EnableCompression();
        _converter.File = file;
        // The converter is asked just once, so a damaged file isn't requested again before falling
        // back.
        Assert.Equal(3, Wait(CreateProvider().Texture("covers/a b.png")).Width);
        Assert.Single(_converter.Requests);
        Assert.DoesNotContain(Host.Log, static line => line.Text.Contains("KTX1", StringComparison.Ordinal));
    }

    /// <summary>
    /// In the last case the converter is asked, but its File is still empty, so the width is that
    /// of the original here too.
    /// </summary>
    [Theory]
    [InlineData(false, false, false, 0)]
    [InlineData(true, true, false, 0)]
    [InlineData(true, true, true, 1)]
    public void RequestsNoCompressedTextureIfDisabled(bool isSupported, bool isStaging, bool isOnInStaging, int asked)
    {
        if (isSupported)
            EnableCompression();
        _isStaging = isStaging;
        Assert.Equal(3, Wait(CreateProvider(enableForStaging: isOnInStaging).Texture("covers/a b.png")).Width);
        Assert.Equal(asked, _converter.Requests.Count);
    }

    private static void EnableCompression() => Stage.GetState<AstcTextures>().IsEnabled = true;

    private AstcTextureMiddleware CreateProvider(UrlMode mode = default, bool enableForStaging = false) => new()
    {
        AssetSource =
            _source, OverrideAssetSourceForKtx = _converter, UrlMode = mode, EnableForStaging = enableForStaging,
    };

    /// <summary>Encodes each block in a single colour, which is the simplest format.</summary>
    private static byte[] CreateKtxFile(int width, int height, Colour32[][] levels, int notes = 0)
    {
        using MemoryStream file = new();
        using BinaryWriter writer = new(file);
        // The identifier has 12 bytes. With the 13 numbers after it, the header ends at byte 64.
        writer.Write([0xAB, .. "KTX 11"u8, 0xBB, 0x0D, 0x0A, 0x1A, 0x0A]);
        int[] header = [0x04030201, 0, 1, 0, 0x93B4, 0x1908, width, height, 0, 0, 1, levels.Length, notes];
        foreach (var number in header)
            writer.Write(number);
        writer.Write(new byte[notes]);
        foreach (var level in levels)
        {
            // The size counts this level alone. Being a multiple of 16, it needs no padding before
            // the next level.
            writer.Write(level.Length * 16);
            foreach (var colour in level)
            {
                // These eight bytes mark a block of one colour, followed by four 16-bit channels.
                // Multiplying by 257 repeats the byte in both halves, so 255 becomes 65535.
                writer.Write([0xFC, 0xFD, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF]);
                foreach (var part in (byte[])[colour.R, colour.G, colour.B, colour.A])
                    writer.Write((ushort)(part * 257));
            }
        }

        return file.ToArray();
    }

    private sealed class TestConverter : AssetProviderObject
    {
        public byte[] File { get; set; } = [];

        public List<string> Requests { get; } = [];

        public override IAssetProvider Provider => this;

        public override Promise<byte[]> Bytes(string path)
        {
            Requests.Add(path);
            return Promise<byte[]>.Resolved(File);
        }
    }
}
