using System.Buffers.Binary;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;

namespace Tirro;

/// <summary>An assembly that lists methods for the compiler that works ahead.</summary>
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

    /// <summary>The builder says of them that they take an object, and so the compiler finds none. They take and return
    /// what the lists themselves do: nothing.</summary>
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
            // What a member takes is the last that its row tells.
            if (names.GetHeapSize(HeapIndex.Blob) > ushort.MaxValue)
                BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(end - sizeof(int)), nothing);
            else
                BinaryPrimitives.WriteUInt16LittleEndian(file.AsSpan(end - sizeof(ushort)), (ushort)nothing);
        }
    }
}
