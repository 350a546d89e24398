namespace Tamsil;

/// <summary>Identifies content. Identifiers with the same text are equal.</summary>
public interface IContentIdentifier : IEquatable<IContentIdentifier>
{
    string IdentifierString { get; }
}
