namespace Spare;

/// <summary>Draws an image for a song: clouds in the colours of its chords, one for each root letter. The same seed
/// always gives the same image.</summary>
internal static class SongAvatar
{
    private const string Letters = "cdefgab";

    /// <summary>How often the image's side is halved. The side has 2 to the power of this number of pixels, plus
    /// one.</summary>
    private const int Subdivisions = 5;

    /// <summary>The size of the random offsets. With more, the clouds are smaller and more distinct.</summary>
    private const float Noise = 1.2f;

    /// <summary>How strongly the densest cloud covers the others.</summary>
    private const float Sharpness = 5;

    public static SceneObject Build(RectNode rect, IEnumerable<string> chords, int seed)
    {
        var used = FindRootLetters(chords);
        if (!used.Contains(true))
            used[0] = true;
        var fields = CreateFields(used, seed, Subdivisions, Noise);
        var colours = Letters.Select(static letter => Theme.ChordColour($"{letter}")).ToArray();
        var side = (1 << Subdivisions) + 1;
        var pixels = new Colour32[side * side];
        for (var i = 0; i < pixels.Length; i++)
            pixels[i] = Mix(i / side, i % side);
        Texture clouds = new(side, side);
        clouds.SetPixels(pixels);
        return new("Clouds")
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta }, new Mask { Radius = 12 },
            new SceneObject("Picture") { RectNode.Fill(), new RawImage { Texture = clouds } },
        };

        Colour32 Mix(int row, int column)
        {
            var sum = Vector3.Zero;
            var weights = 0f;
            for (var letter = 0; letter < colours.Length; letter++)
            {
                if (used[letter])
                {
                    var weight = MathF.Exp(Sharpness * fields[letter][row, column]);
                    var colour = colours[letter];
                    sum += weight * new Vector3(colour.R, colour.G, colour.B);
                    weights += weight;
                }
            }

            var mixed = sum / weights * 255;
            return new((byte)mixed.X, (byte)mixed.Y, (byte)mixed.Z, 255);
        }
    }

    /// <summary>Returns for C, D, E, F, G, A and B whether a chord begins with the letter.</summary>
    internal static bool[] FindRootLetters(IEnumerable<string> chords)
    {
        var tags = new bool[Letters.Length];
        foreach (var chord in chords)
        {
            if (chord.Length > 0 && Letters.IndexOf(char.ToLowerInvariant(chord[0])) is >= 0 and var letter)
                tags[letter] = true;
        }

        return tags;
    }

    /// <summary>Returns a density field for each letter, which is flat for unused ones. All are computed, so that each
    /// looks the same whatever the others are.</summary>
    internal static IReadOnlyList<float[,]> CreateFields(
        IReadOnlyList<bool> used, int seed, int subdivisions, float noise)
    {
        Random random = new(seed);
        var side = (1 << subdivisions) + 1;
        return
        [
            .. used.Select(isUsed =>
                CreateHeightField(random, side, noise) is var field && isUsed ? field : new float[side, side]),
        ];
    }

    /// <summary>Creates a random height field by midpoint displacement: from the corners on, with smaller and smaller
    /// offsets.</summary>
    private static float[,] CreateHeightField(Random random, int side, float noise)
    {
        var last = side - 1;
        var field = new float[side, side];
        foreach (var (row, column) in new[] { (0, 0), (last, 0), (0, last), (last, last) })
            field[row, column] = Jitter(1);
        for (var half = last / 2; half >= 1; half /= 2)
        {
            var range = noise * (half == last / 2 ? side : 2 * half) / side;
            // First the centre of each square, then the middle of its vertical and its horizontal edges.
            for (var column = half; column < last; column += 2 * half)
            {
                for (var row = half; row < last; row += 2 * half)
                {
                    // These neighbours are further away by the root of 2.
                    field[row, column] = 1.41f * Jitter(range)
                        + (field[row - half, column - half] + field[row - half, column + half]
                            + field[row + half, column - half] + field[row + half, column + half]) / 4;
                }
            }

            for (var column = 0; column <= last; column += 2 * half)
            {
                for (var row = half; row < last; row += 2 * half)
                    field[row, column] = Jitter(range) + (field[row - half, column] + field[row + half, column]) / 2;
            }

            for (var column = half; column < last; column += 2 * half)
            {
                for (var row = 0; row <= last; row += 2 * half)
                    field[row, column] = Jitter(range) + (field[row, column - half] + field[row, column + half]) / 2;
            }
        }

        return field;

        float Jitter(float range) => (2 * random.NextSingle() - 1) * range;
    }
}
