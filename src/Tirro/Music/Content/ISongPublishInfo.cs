namespace Modules.Content.Music;

/// Who wrote a song, and who holds the rights.
public interface ISongPublishInfo
{
    string Uid { get; }

    string Writers { get; }

    string? Publisher { get; }
}
