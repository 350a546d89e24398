using Orvo.Music.Strum;

namespace Modules.Content.Music;

/// <summary>The structure of a song, and its strumming pattern.</summary>
public interface IMusicEngineContent
{
    SongStructure SongStructure { get; }

    StrummingPattern Strumming { get; }
}
