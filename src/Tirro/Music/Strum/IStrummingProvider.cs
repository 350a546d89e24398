namespace Orvo.Music.Strum;

public interface IStrummingProvider
{
    IEnumerable<string> Ids { get; }

    StrummingPattern StrummingForId(string id);

    /// <summary>None where a pattern has no recording.</summary>
    string? AudioUrlForId(string id);
}
