namespace Tamsil;

/// <summary>Names a piece of content. Two with the same text are equal.</summary>
public interface IContentIdentifier : IEquatable<IContentIdentifier>
{
    string IdentifierString { get; }
}
