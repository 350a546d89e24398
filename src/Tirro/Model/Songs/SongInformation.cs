namespace Tirro.Model;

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
