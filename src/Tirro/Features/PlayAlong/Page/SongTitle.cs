using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows the song's title and artist.</summary>
internal sealed class SongTitle
{
    /// <summary>The space for each of the playlist's arrows.</summary>
    private const float ArrowWidth = 42;

    private readonly TextLabel _name = BuildLine("Title 1", "text-primary");
    private readonly TextLabel _artist = BuildLine("Caption 1", "text-secondary");
    private SongInformation _song;

    public SongTitle()
    {
        // Shrinks long texts, since the name of the pattern comes last and would be cut off.
        _artist.MinSize = 10;
        _name.MinSize = 15;
        Object = new("Song title")
        {
            new SceneObject("Title") { Anchored.Top(24), _name },
            new SceneObject("Artist") { Anchored.Top(18, 24), _artist },
        };
    }

    public SceneObject Object { get; }

    /// <summary>Whether the title is centred. On a wide page it is aligned to the close button.</summary>
    public bool IsCentred
    {
        set
        {
            _name.Align = _artist.Align = value ? HorizontalAlignment.Center : HorizontalAlignment.Left;
            Show(_song);
        }
    }

    /// <summary>Whether the arrows of a playlist are shown. They stand beside a centred title.</summary>
    public bool HasArrows { private get; set; }

    /// <summary>The position in the playlist, shown in place of the artist.</summary>
    public PlayListSongInfoData? PositionInPlaylist
    {
        private get;
        set
        {
            field = value;
            Show(_song);
        }
    }

    /// <summary>The name of the strumming pattern, which learners know from its lesson.</summary>
    public string? Strumming
    {
        private get;
        set
        {
            field = value;
            Show(_song);
        }
    }

    public void Show(SongInformation song)
    {
        _song = song;
        var margin = HasArrows && _name.Align == HorizontalAlignment.Center ? ArrowWidth : 0;
        Object.Rect.SetOffsets(new(margin, 0), new(-margin, 0));
        _name.Text = song.SongName ?? "";
        var subtitle = PositionInPlaylist is { } position ? $"{position}" : song.Artist ?? "";
        _artist.Text = Strumming is null ? subtitle : $"{subtitle} · {Strumming}";
    }

    private static TextLabel BuildLine(string style, string colour)
    {
        var line = Parts.Label("", style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
        line.Wrap = true;
        line.WithTags = false;
        line.OverflowMode = TextOverflow.Ellipsis;
        return line;
    }
}
