using System.Globalization;

namespace Orvo.Remoting.Storage;

internal static class BlocksizeExtension
{
    /// <summary>Returns the encoding service's name for the size, such as "6x6".</summary>
    public static string Text(this Blocksize size) => size.ToString()[1..];

    /// <summary>Returns the side length of a block in pixels.</summary>
    public static int Side(this Blocksize size) => int.Parse(size.Text().Split('x')[0], CultureInfo.InvariantCulture);
}
