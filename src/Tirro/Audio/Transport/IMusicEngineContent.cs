using Orvo.Music.Strum;

namespace Modules.Content.Music;

/// What is played and strummed in a song.
public interface IMusicEngineContent
{
    SongStructure SongStructure { get; }

    StrummingPattern Strumming { get; }
}
