/*
 * Finds out which types of an assembly use one another, by reading its metadata and IL together
 * with its portable PDB. CompiledUses.Of opens both files; Read first creates a CompiledType for
 * each outermost type with a source file of its own, then walks the signatures and method bodies
 * of all type definitions. Everything named on the way is collected in the shared set _named,
 * which is emptied for each definition and then translated into Uses.
 */
using System.Collections.Immutable;
using System.Reflection;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;

namespace Support;

/// <summary>A compiled type, and the types that its code uses. Nested types belong to their outer type.</summary>
internal sealed class CompiledType(string name, string file)
{
    public string Name { get; } = name;

    public string File { get; } = file;

    /// <summary>The names of the type's constants. Compiled code only contains their values, so their uses have to be
    /// searched in the sources.</summary>
    public List<string> Constants { get; } = [];

    /// <summary>
    /// Includes the type itself if its code names its own members. Types from other assemblies and
    /// types left out by Read do not appear.
    /// </summary>
    public HashSet<CompiledType> Uses { get; } = [];
}

/// <summary>Reads from compiled code which types use one another, without generated code.</summary>
internal sealed class CompiledUses(PEReader image, MetadataReader code, MetadataReader sources)
{
    /// <summary>
    /// An IL instruction has one byte, or two of which this is the first.
    /// </summary>
    private const short FirstOfTwoBytes = 0xFE;

    /// <summary>
    /// The kind of debug record from which FilesOf takes the files of a type.
    /// </summary>
    private static readonly Guid FilesOfType = new("932E74BC-DBA9-4478-8D46-0F32A7BAB3D3");
    /// <summary>
    /// Tells for each instruction what kind of operand follows, and so how many bytes to read or
    /// skip.
    /// </summary>
    private static readonly Dictionary<short, OperandType> Operands = typeof(OpCodes).GetFields()
        .Select(static field => (OpCode)field.GetValue(null)!)
        .ToDictionary(static instruction => instruction.Value, static instruction => instruction.OperandType);

    /// <summary>
    /// Filled as a side effect by the Read overloads and by decoding signatures. It holds the names
    /// of one type definition at a time.
    /// </summary>
    private readonly NamedTypes _named = new();

    /// <summary>
    /// Needs the portable PDB beside the assembly, under the same name. The result is complete
    /// before the readers are disposed, and holds no reference to them.
    /// </summary>
    public static IReadOnlyCollection<CompiledType> Of(string assembly)
    {
        using PEReader image = new(File.OpenRead(assembly));
        using var sources =
            MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(assembly, "pdb")));
        return new CompiledUses(image, image.GetMetadataReader(), sources.GetMetadataReader()).Read();
    }

    private IReadOnlyCollection<CompiledType> Read()
    {
        // All types must be known before the second loop, as code may use a type that is defined
        // later.
        Dictionary<TypeDefinitionHandle, CompiledType> types = [];
        foreach (var type in code.TypeDefinitions.GroupBy(Outermost))
        {
            // A type is kept if at least one of its files lies outside an obj folder, and the
            // first such file is recorded. Types that exist only in generated files, or have no
            // file, get no entry.
            if (type.SelectMany(FilesOf).FirstOrDefault(static file => !file.Contains("/obj/")) is { } file)
                types[type.Key] = new(code.GetString(code.GetTypeDefinition(type.Key).Name), file);
        }

        foreach (var part in code.TypeDefinitions)
        {
            if (types.TryGetValue(Outermost(part), out var type))
            {
                _named.Clear();
                Read(code.GetTypeDefinition(part), type.Constants);
                // A name without an entry gives null, which OfType drops. The union gathers the
                // uses of nested types, such as those compiled from lambdas, in the outer type.
                type.Uses.UnionWith(
                    _named.Select(named => types.GetValueOrDefault(Outermost(named))).OfType<CompiledType>());
            }
        }

        return types.Values;
    }

    /// <summary>
    /// Climbs until a type has no declaring type: for C within B within A it returns A.
    /// </summary>
    private TypeDefinitionHandle Outermost(TypeDefinitionHandle type) =>
        code.GetTypeDefinition(type).GetDeclaringType() is { IsNil: false } outer ? Outermost(outer) : type;

    /// <summary>Returns the source files of a type, by its methods. For a type without methods they are stored
    /// separately.</summary>
    private IEnumerable<string> FilesOf(TypeDefinitionHandle type) =>
        code.GetTypeDefinition(type).GetMethods()
            .Select(method => sources.GetMethodDebugInformation(method).Document)
            .Concat(sources.GetCustomDebugInformation(type).Select(sources.GetCustomDebugInformation)
                .Where(note => sources.GetGuid(note.Kind) == FilesOfType)
                .Select(note => sources.GetBlobReader(note.Value).ReadCompressedInteger())
                .Select(MetadataTokens.DocumentHandle))
            .Where(static file => !file.IsNil)
            .Select(file => sources.GetString(sources.GetDocument(file).Name).Replace('\\', '/'));

    private void Read(TypeDefinition type, List<string> constants)
    {
        Read(type.BaseType);
        foreach (var contract in type.GetInterfaceImplementations())
            Read(code.GetInterfaceImplementation(contract).Interface);
        foreach (var field in type.GetFields().Select(code.GetFieldDefinition))
        {
            // Here and below the decoded result is ignored. Decoding matters only because it adds
            // the types it meets to _named.
            field.DecodeSignature(_named, null);
            // Enum members are literal fields too, so they are listed like constants, for example
            // as Color.Red.
            if (field.Attributes.HasFlag(FieldAttributes.Literal) && !type.IsNested)
                constants.Add($"{code.GetString(type.Name)}.{code.GetString(field.Name)}");
        }

        foreach (var method in type.GetMethods().Select(code.GetMethodDefinition))
        {
            method.DecodeSignature(_named, null);
            // The address is 0 for methods without IL, such as abstract ones.
            if (method.RelativeVirtualAddress > 0)
                Read(image.GetMethodBody(method.RelativeVirtualAddress));
        }
    }

    private void Read(MethodBodyBlock body)
    {
        // A type may occur only as the type of a local variable, without an instruction that names
        // it.
        if (!body.LocalSignature.IsNil)
            code.GetStandaloneSignature(body.LocalSignature).DecodeLocalSignature(_named, null);
        var instructions = body.GetILReader();
        // Each pass must consume an instruction and exactly its operand. One byte too many or too
        // few, and operands would be taken for instructions.
        while (instructions.RemainingBytes > 0)
        {
            short instruction = instructions.ReadByte();
            if (instruction == FirstOfTwoBytes)
                instruction = (short)(FirstOfTwoBytes << 8 | instructions.ReadByte());
            switch (Operands[instruction])
            {
                case OperandType.InlineType or OperandType.InlineMethod or OperandType.InlineField
                    or OperandType.InlineTok:
                    Read(MetadataTokens.EntityHandle(instructions.ReadInt32()));
                    break;
                case OperandType.InlineSwitch:
                    // The operand is a count and then four bytes for each target, so three targets
                    // skip 12 bytes after the count. The count is read in a statement of its own,
                    // because the compound assignment would fetch Offset before the read advanced
                    // it.
                    var length = 4 * instructions.ReadInt32();
                    instructions.Offset += length;
                    break;
                case var operand:
                    // The remaining operands, such as long branch targets, strings, signatures and
                    // 32-bit numbers, take four bytes.
                    instructions.Offset += operand switch
                    {
                        OperandType.InlineNone => 0,
                        OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                        OperandType.InlineVar => 2,
                        OperandType.InlineI8 or OperandType.InlineR => 8,
                        _ => 4,
                    };
                    break;
            }
        }
    }

    /// <summary>
    /// Resolves a token to the types behind it. A reference to a type of another assembly matches
    /// no case and is ignored.
    /// </summary>
    private void Read(EntityHandle named)
    {
        switch (named.Kind)
        {
            // The missing base type of an interface arrives as a nil handle of this kind and must
            // not be collected.
            case HandleKind.TypeDefinition when !named.IsNil:
                _named.Add((TypeDefinitionHandle)named);
                break;
            case HandleKind.TypeSpecification:
                code.GetTypeSpecification((TypeSpecificationHandle)named).DecodeSignature(_named, null);
                break;
            case HandleKind.MethodDefinition:
                _named.Add(code.GetMethodDefinition((MethodDefinitionHandle)named).GetDeclaringType());
                break;
            case HandleKind.FieldDefinition:
                _named.Add(code.GetFieldDefinition((FieldDefinitionHandle)named).GetDeclaringType());
                break;
            case HandleKind.MemberReference:
                // The parent may be a constructed generic type, so a field of Box of int leads
                // through its specification to Box.
                Read(code.GetMemberReference((MemberReferenceHandle)named).Parent);
                break;
            case HandleKind.MethodSpecification:
                var method = code.GetMethodSpecification((MethodSpecificationHandle)named);
                // The signature holds the type arguments of the call. The generic method itself is
                // read afterwards, for its declaring type.
                method.DecodeSignature(_named, null);
                Read(method.Method);
                break;
        }
    }

    /// <summary>Collects the types in signatures.</summary>
    private sealed class NamedTypes : HashSet<TypeDefinitionHandle>, ISignatureTypeProvider<object?, object?>
    {
        /// <summary>
        /// The decoder visits the parts of a signature before the whole. For a list of arrays of
        /// Item, Item has been added here before the array and the list are reported, so the other
        /// methods need not return anything.
        /// </summary>
        public object? GetTypeFromDefinition(MetadataReader reader, TypeDefinitionHandle handle, byte kind) =>
            Add(handle);

        /// <summary>
        /// Decodes with this same set, so that the types inside the specification are collected
        /// too.
        /// </summary>
        public object? GetTypeFromSpecification(
            MetadataReader reader, object? context, TypeSpecificationHandle handle, byte kind) =>
            reader.GetTypeSpecification(handle).DecodeSignature(this, context);

        public object? GetTypeFromReference(MetadataReader reader, TypeReferenceHandle handle, byte kind) => null;

        public object? GetPrimitiveType(PrimitiveTypeCode code) => null;

        public object? GetSZArrayType(object? element) => null;

        public object? GetArrayType(object? element, ArrayShape shape) => null;

        public object? GetByReferenceType(object? element) => null;

        public object? GetPointerType(object? element) => null;

        public object? GetPinnedType(object? element) => null;

        public object? GetGenericInstantiation(object? type, ImmutableArray<object?> arguments) => null;

        public object? GetGenericMethodParameter(object? context, int index) => null;

        public object? GetGenericTypeParameter(object? context, int index) => null;

        public object? GetFunctionPointerType(MethodSignature<object?> signature) => null;

        public object? GetModifiedType(object? modifier, object? type, bool isRequired) => null;
    }
}
