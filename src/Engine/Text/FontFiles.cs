using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;
using SkiaSharp;

namespace Engine;

/// The files of the typeface, which are packed into the resources of an assembly that is itself a resource here.
/// They are used where they lie: nothing is unpacked or copied.
internal static unsafe class FontFiles
{
    private static readonly Lazy<Dictionary<string, (nint Place, int Size)>> Files = new(FindAll);

    public static SKData Open(FontWeight weight)
    {
        var (place, size) = Files.Value[$"/Assets/Inter-{weight}.ttf"];
        return SKData.Create(place, size);
    }

    private static Dictionary<string, (nint Place, int Size)> FindAll()
    {
        if (typeof(FontFiles).Assembly.GetManifestResourceStream("Inter") is not UnmanagedMemoryStream assembly)
            throw new InvalidOperationException("The typeface is missing from this build.");
        using PEReader portable = new(assembly.PositionPointer, (int)assembly.Length);
        var metadata = portable.GetMetadataReader();
        var resource = metadata.ManifestResources.Select(metadata.GetManifestResource)
            .First(r => metadata.GetString(r.Name) == "!AvaloniaResources");
        var section = portable.GetSectionData(
            portable.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress + (int)resource.Offset);
        return ReadIndex(section.Pointer + sizeof(int), *(int*)section.Pointer);
    }

    /// The length of the index, its version, the number of files; for each its path, place and size; then the data.
    private static Dictionary<string, (nint Place, int Size)> ReadIndex(byte* resource, int size)
    {
        using BinaryReader reader = new(new UnmanagedMemoryStream(resource, size), Encoding.UTF8);
        var data = (nint)resource + reader.ReadInt32() + sizeof(int);
        reader.ReadInt32();
        Dictionary<string, (nint Place, int Size)> files = [];
        for (var count = reader.ReadInt32(); count > 0; count--)
            files[reader.ReadString()] = (data + reader.ReadInt32(), reader.ReadInt32());
        return files;
    }
}
