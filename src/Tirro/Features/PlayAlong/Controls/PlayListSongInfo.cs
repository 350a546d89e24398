/*
 * Builds the picture and three lines of text once, in a group that starts transparent and takes no
 * hits. SetSongInfo fills them in and makes the group opaque. HideSongInfo changes only the
 * opacity, so the last song's details stay in place until the next SetSongInfo.
 */
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows which song of a playlist is loading.</summary>
internal sealed class PlayListSongInfo
{
    private const float PictureSize = 72;

    private readonly Group _group = new() { Alpha = 0, IsHitTestVisible = false };
    private readonly SceneObject _avatar =
        SongAvatar2.Build(new() { Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), SizeDelta = new(PictureSize) });
    private readonly TextLabel _songName = BuildLine("Title 1");
    private readonly TextLabel _artist = BuildLine("Caption 1");
    private readonly TextLabel _position = BuildLine("Body 2");

    public PlayListSongInfo() => Object = new("Song of the playlist")
    {
        Anchored.Middle(320, 160, y: 160), _group, _avatar,
        new SceneObject("Title") { Anchored.Top(24, 84), _songName },
        new SceneObject("Artist") { Anchored.Top(18, 110), _artist },
        new SceneObject("Place in the list") { Anchored.Top(20, 136), _position },
    };

    public SceneObject Object { get; }

    public void SetSongInfo(PlayListSongInfoData data)
    {
        _group.Alpha = 1;
        _songName.Text = data.SongName;
        _artist.Text = data.Artist;
        // Interpolation calls the record's own ToString, so song 3 of 8 begins with "3/8".
        _position.Text = $"{data}";
        _avatar.Get<SongAvatar2>()?.SetChords(data.Chords);
    }

    public void HideSongInfo() => _group.Alpha = 0;

    private static TextLabel BuildLine(string style)
    {
        var line = Parts.Label("", style, align: HorizontalAlignment.Center);
        // Names are data, so any markup in them is to appear as written.
        line.WithTags = false;
        line.OverflowMode = TextOverflow.Ellipsis;
        return line;
    }
}
