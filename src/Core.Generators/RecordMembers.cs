using Microsoft.CodeAnalysis;

namespace Core.Generators;

/// <summary>Lists the members of records for which code is generated.</summary>
internal static class RecordMembers
{
    /// <summary>Returns the members that a "with" expression can set, inherited ones first.</summary>
    public static IEnumerable<(ISymbol Member, ITypeSymbol Type)> Of(INamedTypeSymbol record)
    {
        List<INamedTypeSymbol> hierarchy = [];
        for (var baseType = record; baseType is { SpecialType: SpecialType.None }; baseType = baseType.BaseType)
            hierarchy.Insert(0, baseType);
        return hierarchy.SelectMany(static type => type.GetMembers())
            .Where(static member => !member.IsStatic && member switch
            {
                IPropertySymbol property => property is
                { IsIndexer: false, SetMethod.DeclaredAccessibility: Accessibility.Public },
                IFieldSymbol field => field is { IsReadOnly: false, DeclaredAccessibility: Accessibility.Public },
                _ => false,
            })
            .GroupBy(static member => member.Name)
            .Select(static overrides => overrides.Last())
            .Select(static member => (member, member is IPropertySymbol property
                ? property.Type : ((IFieldSymbol)member).Type));
    }
}
