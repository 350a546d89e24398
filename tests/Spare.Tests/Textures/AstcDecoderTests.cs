/*
 * Checks the ASTC decoder in two ways. Known blocks of 16 bytes are decoded and four of their
 * pixels are compared with fixed colours, and a large amount of noise is decoded only to see that
 * it raises nothing and fills the whole picture. Both tests hold no state and call the static
 * decoder directly.
 */
namespace Spare.Tests;

public sealed class AstcDecoderTests
{
    /// <summary>Each format packs colours, weights and partitions differently. The expected colours are those of the
    /// first pixel, the last one of its row, the middle and the last one, as graphics hardware decodes them.</summary>
    [Theory]
    [InlineData(4, "5d05f4f906bee9c5f5a1d420d323334a", "7cfa7cff bb7cbbff d3bbd3ff bbfabbff")]
    [InlineData(4, "1ea77b9d7baa178a66f20424d3055053", "5e400216 56500519 65430217 6e430217")]
    [InlineData(4, "5d43837100868dbb8533d530fc93de33", "9b2c00ca 932a00c6 a12e00cd b53400d7")]
    [InlineData(4, "02a6acbfe8c6e9040d156fc04d827635", "605d5dae 5f6969b8 626464b4 5f6b6bba")]
    [InlineData(4, "cec5de76a52e8a59a1136d5c6feb87ae", "2a4820ff 094820ff 64a84aff 4ebb52ff")]
    [InlineData(4, "3e4da3d688e00135a2276d21208236fb", "40040eff 1c3d3d0b 3f020aff 1c111169")]
    [InlineData(4, "3f2b67707fa7a052a08d01e1a42bb709", "8a7f7fff 90768eff 8a7f7fff 5ef458ff")]
    [InlineData(6, "3eab67385af30234a2c3e9401b27917a", "43cf304d 43c23d61 43df1f32 439a64a1")]
    [InlineData(6, "1f375eb2d631955c44dbe4b1c8959266", "624d00ff 675000ff 685000ff cbebf0ff")]
    [InlineData(8, "11d529a882248ed22e0fd4b97877038a", "535353f4 00000042 a0a0a0ab d3d3d358")]
    [InlineData(4, "bf1b558ac56357a72575497fe0e19d82", "1c1c1cb9 4d4d4d5b 5050505e 4f4f4f5d")]
    [InlineData(12, "3d807de99750251f0530c808912a6fe7", "d979900d f4a88f18 c65a9105 be4b9202")]
    [InlineData(6, "fcfdffffffffffff1111222233334444", "11223344 11223344 11223344 11223344")]
    [InlineData(6, "00000000000000000000000000000000", "ff00ffff ff00ffff ff00ffff ff00ffff")]
    public void DecodesEveryKindOfBlock(int side, string block, string colours)
    {
        // The picture is exactly one block large, so width, height and block side are the same
        // number.
        var pixels = AstcDecoder.Decode(Convert.FromHexString(block), side, side, side);
        // Pixels lie row by row. For side 4 the places are 0, 3, 10 and 15, where 10 is row 2,
        // column 2.
        foreach (var (at, colour) in new[] { 0, side - 1, side / 2 * (side + 1), side * side - 1 }
            .Zip(colours.Split(' ')))
        {
            // Channels may differ by one because of rounding. The bounds are computed as int, so 0
            // and 255 don't wrap around.
            var (expected, read) = (Convert.FromHexString(colour), pixels[at]);
            foreach (var (a, b) in expected.Zip([read.R, read.G, read.B, read.A]))
                Assert.InRange(b, a - 1, a + 1);
        }
    }

    [Fact]
    public void DecodesRandomBytesWithoutFailing()
    {
        // A block takes 16 bytes whatever its side, so the same noise gives 100 by 100 blocks for
        // the six sizes below. The fixed seed keeps a failure repeatable.
        var noise = new byte[16 * 100 * 100];
        new Random(7).NextBytes(noise);
        foreach (var side in new[] { 4, 5, 6, 8, 10, 12 })
            Assert.Equal(100 * 100 * side * side, AstcDecoder.Decode(noise, 100 * side, 100 * side, side).Length);
    }
}
