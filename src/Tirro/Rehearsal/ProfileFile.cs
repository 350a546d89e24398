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
        CorrectStaticConstructors(bytes);
        File.WriteAllBytes(file, bytes);
    }

    /// <summary>Corrects the signatures of the static constructors. The builder writes them with a parameter, so the
    /// compiler wouldn't find them. The signature of the lists themselves has neither parameters nor a
    /// result.</summary>
    private static void CorrectStaticConstructors(byte[] assembly)
    {
        using PEReader image = new([.. assembly]);
        var metadata = image.GetMetadataReader();
        var firstMethod = metadata.GetMethodDefinition(metadata.MethodDefinitions.First());
        var emptySignature = MetadataTokens.GetHeapOffset(firstMethod.Signature);
        var rowSize = metadata.GetTableRowSize(TableIndex.MemberRef);
        var rowEnd = image.PEHeaders.MetadataStartOffset + metadata.GetTableMetadataOffset(TableIndex.MemberRef);
        foreach (var member in metadata.MemberReferences)
        {
            rowEnd += rowSize;
            if (!metadata.StringComparer.Equals(metadata.GetMemberReference(member).Name, ".cctor"))
                continue;
            // The signature is the last column of a row.
            if (metadata.GetHeapSize(HeapIndex.Blob) > ushort.MaxValue)
            {
                BinaryPrimitives.WriteInt32LittleEndian(assembly.AsSpan(rowEnd - sizeof(int)), emptySignature);
            }
            else
            {
                BinaryPrimitives.WriteUInt16LittleEndian(
                    assembly.AsSpan(rowEnd - sizeof(ushort)), (ushort)emptySignature);
            }
        }
    }
}
