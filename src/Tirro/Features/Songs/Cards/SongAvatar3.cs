using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The picture of a song on its cards: the icon of its genre, on the colours of its first two
/// chords.</summary>
public sealed class SongAvatar3 : Component
{
    private const string DefaultChord = "C";
    private const float Angle = 45;

    private SongAvatar3() { }

    public static SceneObject Build(RectNode rect, string genre, IReadOnlyList<string> chords)
    {
        SongAvatar3 avatar = new();
        var picture = Pictures.Song(rect, SongGenreImageHelper.Unclassified, DefaultChord, DefaultChord).With(avatar);
        avatar.SetGenre(genre);
        avatar.SetChords(chords);
        return picture;
    }

    public void SetGenre(string genre) =>
        Object.GetBelow<Icon>(withInactive: true)?.Shape = Theme.Icon(SongGenreImageHelper.GetImageName(genre));

    /// <summary>Sets the colours. Without chords they stay.</summary>
    public void SetChords(IReadOnlyList<string> chords)
    {
        if (chords is [var first, ..])
        {
            Object.GetOrAdd<RoundedImage>().Gradient = new(
                Theme.ChordColour(first), Theme.ChordColour(chords.ElementAtOrDefault(1) ?? first), Angle);
        }
    }
}
