namespace Tamsil;

/// <summary>Identifies content by a text, which alone decides about equality.</summary>
public abstract record ContentIdentifier : IContentIdentifier
{
    public abstract string IdentifierString { get; init; }

    public bool Equals(IContentIdentifier? other) => IdentifierString == other?.IdentifierString;

    public override int GetHashCode() => IdentifierString.GetHashCode();
}

public record GeneralIdentifier(string IdentifierString) : ContentIdentifier
{
    public override string IdentifierString { get; init; } = IdentifierString;

    // The compiler would otherwise create another one.
    public override int GetHashCode() => base.GetHashCode();
}
