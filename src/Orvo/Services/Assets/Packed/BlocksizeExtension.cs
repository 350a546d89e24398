using System.Globalization;

namespace Orvo.Remoting.Storage;

internal static class BlocksizeExtension
{
    /// <summary>As the service that packs them calls it: "6x6".</summary>
    public static string Text(this Blocksize size) => size.ToString()[1..];

    public static int Side(this Blocksize size) => int.Parse(size.Text().Split('x')[0], CultureInfo.InvariantCulture);
}
