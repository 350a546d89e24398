using Orvo.Music.Strum;

namespace Modules.Content.Music;

/// <summary>What is played and strummed in a song.</summary>
public interface IMusicEngineContent
{
    SongStructure SongStructure { get; }

    StrummingPattern Strumming { get; }
}
