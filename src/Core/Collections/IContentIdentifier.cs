namespace Tamsil;

/// Names a piece of content. Two with the same text are equal.
public interface IContentIdentifier : IEquatable<IContentIdentifier>
{
    string IdentifierString { get; }
}
