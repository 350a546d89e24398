namespace Orvo.Music.Strum;

/// <summary>Provides the strumming patterns by their ids.</summary>
public interface IStrummingProvider
{
    IEnumerable<string> Ids { get; }

    StrummingPattern StrummingForId(string id);

    /// <summary>Returns the URL of a pattern's recording, or null if there is none.</summary>
    string? AudioUrlForId(string id);
}
