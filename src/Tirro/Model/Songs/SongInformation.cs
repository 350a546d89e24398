namespace Tirro.Model;

/// <summary>The title and the artist of a song, for pages that show no more of it.</summary>
public readonly record struct SongInformation
{
    public SongInformation(string artist, string songName)
    {
        SongName = songName;
        Artist = artist;
    }

    public string? SongName { get; }

    public string? Artist { get; }
}
