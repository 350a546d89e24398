using System.Buffers.Binary;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;

namespace Tirro;

/// <summary>Writes the assembly that lists methods for the ahead-of-time compiler.</summary>
internal static class ProfileFile
{
    public static void Write(PersistedAssemblyBuilder profile, string file)
    {
        using MemoryStream stream = new();
        profile.Save(stream);
        var bytes = stream.ToArray();
        MendStaticConstructors(bytes);
        File.WriteAllBytes(file, bytes);
    }

    /// <summary>Corrects the signatures of the static constructors. The builder writes them with a parameter, so the
    /// compiler wouldn't find them. The signature of the lists themselves has neither parameters nor a
    /// result.</summary>
    private static void MendStaticConstructors(byte[] file)
    {
        using PEReader image = new([.. file]);
        var names = image.GetMetadataReader();
        var list = names.GetMethodDefinition(names.MethodDefinitions.First());
        var nothing = MetadataTokens.GetHeapOffset(list.Signature);
        var length = names.GetTableRowSize(TableIndex.MemberRef);
        var end = image.PEHeaders.MetadataStartOffset + names.GetTableMetadataOffset(TableIndex.MemberRef);
        foreach (var member in names.MemberReferences)
        {
            end += length;
            if (!names.StringComparer.Equals(names.GetMemberReference(member).Name, ".cctor"))
                continue;
            // The signature is the last column of a row.
            if (names.GetHeapSize(HeapIndex.Blob) > ushort.MaxValue)
                BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(end - sizeof(int)), nothing);
            else
                BinaryPrimitives.WriteUInt16LittleEndian(file.AsSpan(end - sizeof(ushort)), (ushort)nothing);
        }
    }
}
