using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The picture of a song while it loads: stripes in the colours of its chords, wider for chords that are
/// played more often. The same seed always gives the same picture.</summary>
public sealed class SongAvatar2 : Component
{
    private readonly int _seed;
    private readonly SceneObject _stripes = new("Stripes") { RectNode.Fill() };
    private readonly Icon _icon = new() { Colour = Theme.Colour("text-primary") };

    private SongAvatar2(int seed) => _seed = seed;

    /// <summary>A stripe. Its size is a fraction of the picture.</summary>
    internal readonly record struct ColorBand(string Chord, float Size);

    public static SceneObject Build(RectNode rect, int seed = 1)
    {
        SongAvatar2 avatar = new(seed);
        avatar.SetGenre("");
        var size = Math.Min(rect.SizeDelta.X, rect.SizeDelta.Y) / 2;
        return new("Song")
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta }, new Mask { Radius = 12 }, avatar, avatar._stripes,
            new SceneObject("Genre") { Anchored.Middle(size, size), avatar._icon },
        };
    }

    public void SetGenre(string genre) => _icon.Shape = Theme.Icon(SongGenreImageHelper.GetImageName(genre));

    /// <summary>Shows the chords with equal stripes.</summary>
    public void SetChords(IEnumerable<string> chords) =>
        SetChords(chords.Distinct().ToDictionary(static chord => chord, static _ => 1));

    /// <summary>Shows the chords with stripes by how often each is played.</summary>
    public void SetChords(IReadOnlyDictionary<string, int> chords)
    {
        var (isUpright, bands) = Arrange(chords, _seed);
        var offset = 0f;
        _stripes.ReplaceChildren(bands.Select(band =>
        {
            var from = offset;
            var to = offset + band.Size;
            offset = to;
            return new SceneObject(band.Chord)
            {
                new RectNode
                {
                    AnchorMin = isUpright ? new(from, 0) : new(0, from),
                    AnchorMax = isUpright ? new(to, 1) : new(1, to), SizeDelta = Vector2.Zero,
                },
                new RoundedImage { Colour = Theme.ChordColour(band.Chord) },
            };
        }));
    }

    /// <summary>Chooses the direction and the order of the stripes at random, but always the same for a seed.</summary>
    internal static (bool IsUpright, IReadOnlyList<ColorBand> Bands) Arrange(
        IReadOnlyDictionary<string, int> chords, int seed)
    {
        Random random = new(seed);
        var isUpright = random.Next(2) == 0;
        // With the square root, chords that are played rarely stay visible.
        var sum = chords.Values.Sum(static count => MathF.Sqrt(count));
        return (isUpright,
        [
            .. chords
                .Select(chord =>
                    (Band: new ColorBand(chord.Key, MathF.Sqrt(chord.Value) / sum), At: random.NextSingle()))
                .OrderBy(static band => band.At).Select(static band => band.Band),
        ]);
    }
}
