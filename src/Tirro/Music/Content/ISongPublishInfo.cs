namespace Modules.Content.Music;

/// <summary>Who wrote a song, and who holds the rights.</summary>
public interface ISongPublishInfo
{
    string Uid { get; }

    string Writers { get; }

    string? Publisher { get; }
}
