using System.Reflection;
using SkiaSharp;

namespace Engine;

/// <summary>Reads the typeface's files from the resources of another assembly, in place: nothing is unpacked or
/// copied.</summary>
internal static unsafe class FontFiles
{
    private static readonly Lazy<Dictionary<string, (nint Address, int Size)>> Files = new(FindAll);

    /// <summary>Reads the index ahead of its first use. Can be called from any thread.</summary>
    public static void Preload() => _ = Files.Value;

    public static SKData Open(FontWeight weight)
    {
        var (address, size) = Files.Value["/Assets/Inter-" + weight + ".ttf"];
        return SKData.Create(address, size);
    }

    private static Dictionary<string, (nint Address, int Size)> FindAll()
    {
        var package = Assembly.LoadFrom(Path.Combine(AppContext.BaseDirectory, "Avalonia.Fonts.Inter.dll"));
        return package.GetManifestResourceStream("!AvaloniaResources") is UnmanagedMemoryStream resource
            ? ReadIndex(resource)
            : throw new InvalidOperationException("The typeface is missing from this build.");
    }

    /// <summary>Reads the index: its length, its version, and the number of files; then the path, offset and size of
    /// each. The data follows.</summary>
    private static Dictionary<string, (nint Address, int Size)> ReadIndex(UnmanagedMemoryStream resource)
    {
        var begin = (nint)resource.PositionPointer;
        using BinaryReader reader = new(resource);
        var data = begin + reader.ReadInt32() + sizeof(int);
        reader.ReadInt32();
        Dictionary<string, (nint Address, int Size)> files = [];
        for (var count = reader.ReadInt32(); count > 0; count--)
            files[reader.ReadString()] = (data + reader.ReadInt32(), reader.ReadInt32());
        return files;
    }
}
