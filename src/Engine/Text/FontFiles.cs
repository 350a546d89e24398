using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;
using System.Text;

namespace Engine;

/// The files of the typeface, which are packed into the resources of an assembly that is itself a resource here.
internal static class FontFiles
{
    private static readonly Lazy<Dictionary<string, byte[]>> Files = new(ReadAll);

    public static byte[] Read(FontWeight weight) => Files.Value[$"/Assets/Inter-{weight}.ttf"];

    private static Dictionary<string, byte[]> ReadAll()
    {
        using var assembly = typeof(FontFiles).Assembly.GetManifestResourceStream("Inter") ??
            throw new InvalidOperationException("The typeface is missing from this build.");
        using PEReader portable = new(assembly);
        var metadata = portable.GetMetadataReader();
        var resource = metadata.ManifestResources.Select(metadata.GetManifestResource)
            .First(r => metadata.GetString(r.Name) == "!AvaloniaResources");
        var section = portable.GetSectionData(
            portable.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress + (int)resource.Offset);
        var size = section.GetReader().ReadInt32();
        return Unpack(section.GetContent(sizeof(int), size).ToArray());
    }

    /// The length of the index, its version, the number of files; for each its path, place and size; then the data.
    private static Dictionary<string, byte[]> Unpack(byte[] resource)
    {
        using BinaryReader reader = new(new MemoryStream(resource), Encoding.UTF8);
        var data = reader.ReadInt32() + sizeof(int);
        reader.ReadInt32();
        Dictionary<string, byte[]> files = [];
        for (var count = reader.ReadInt32(); count > 0; count--)
        {
            var path = reader.ReadString();
            var (place, size) = (reader.ReadInt32(), reader.ReadInt32());
            files[path] = resource[(data + place)..(data + place + size)];
        }

        return files;
    }
}
