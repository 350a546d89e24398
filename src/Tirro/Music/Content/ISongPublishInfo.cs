namespace Modules.Content.Music;

/// <summary>The authors of a song, and the holders of its rights.</summary>
public interface ISongPublishInfo
{
    string Uid { get; }

    string Writers { get; }

    string? Publisher { get; }
}
