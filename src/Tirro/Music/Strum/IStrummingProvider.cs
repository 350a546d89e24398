namespace Orvo.Music.Strum;

public interface IStrummingProvider
{
    IEnumerable<string> Ids { get; }

    StrummingPattern StrummingForId(string id);

    /// None where a pattern has no recording.
    string? AudioUrlForId(string id);
}
