using Orvo.Music.Strum;

namespace Modules.Content.Music;

/// <summary>The bars and the strumming pattern that <see cref="MusicEngine"/> plays.</summary>
public interface IMusicEngineContent
{
    SongStructure SongStructure { get; }

    StrummingPattern Strumming { get; }
}
