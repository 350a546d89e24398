namespace Engine;

/// <summary>Decodes BlurHash texts: blurred pictures in about 30 characters, which contain the first cosine waves of
/// the colours, up to nine in each direction. Rows of pixels are from bottom to top.</summary>
public static class BlurHash
{
    private const string Digits =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~";

    /// <summary>Decodes the picture. The punch changes its contrast.</summary>
    public static Colour[] Decode(string hash, int width, int height, float punch = 1)
    {
        var (waves, across) = Read(hash, punch);
        var right = Cosines(width, across);
        var down = Cosines(height, waves.Length / across);
        var pixels = new Colour[width * height];
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
            {
                var sum = Vector3.Zero;
                for (var i = 0; i < waves.Length; i++)
                    sum += waves[i] * (right[i % across, x] * down[i / across, height - 1 - y]);
                pixels[y * width + x] = new(ToScreen(sum.X), ToScreen(sum.Y), ToScreen(sum.Z));
            }
        }

        return pixels;
    }

    /// <summary>Returns the average colour of the picture.</summary>
    public static Colour Mean(string hash)
    {
        var light = Read(hash, 1).Waves[0];
        return new(ToScreen(light.X), ToScreen(light.Y), ToScreen(light.Z));
    }

    public static string Encode(ReadOnlySpan<Colour32> pixels, int width, int height, int across = 4, int down = 3)
    {
        if (across is < 1 or > 9 || down is < 1 or > 9)
            throw new ArgumentException($"{across} × {down} waves: there may be from 1 to 9 each way.");
        var right = Cosines(width, across);
        var below = Cosines(height, down);
        var waves = new Vector3[across * down];
        for (var i = 0; i < pixels.Length; i++)
        {
            var x = i % width;
            var y = height - 1 - i / width;
            var pixel = (Colour)pixels[i];
            Vector3 light = new(ToLight(pixel.R), ToLight(pixel.G), ToLight(pixel.B));
            for (var wave = 0; wave < waves.Length; wave++)
                waves[wave] += light * (right[wave % across, x] * below[wave / across, y]);
        }

        for (var i = 0; i < waves.Length; i++)
            waves[i] *= (i == 0 ? 1f : 2f) / pixels.Length;
        return Write(waves, across);
    }

    private static (Vector3[] Waves, int Across) Read(string hash, float punch)
    {
        if (hash.Length < 6 || hash.Any(c => !Digits.Contains(c)))
            throw new FormatException($"\"{hash}\" is no BlurHash.");
        var shape = Number(hash, 0, 1);
        var across = shape % 9 + 1;
        var down = shape / 9 + 1;
        if (hash.Length != 4 + 2 * across * down)
            throw new FormatException($"\"{hash}\" is no BlurHash: it has the wrong length.");
        var most = (Number(hash, 1, 1) + 1) / 166f * punch;
        var mean = Number(hash, 2, 4);
        var waves = new Vector3[across * down];
        waves[0] = new(ToLight((mean >> 16) / 255f), ToLight((mean >> 8 & 255) / 255f), ToLight((mean & 255) / 255f));
        for (var i = 1; i < waves.Length; i++)
        {
            var value = Number(hash, 4 + i * 2, 2);
            waves[i] = new Vector3(Part(value / 361), Part(value / 19 % 19), Part(value % 19)) * most;
        }

        return (waves, across);

        static float Part(int step) => MathF.CopySign((step - 9) * (step - 9) / 81f, step - 9);
    }

    private static string Write(Vector3[] waves, int across)
    {
        var largest = waves.Skip(1).Aggregate(Vector3.Zero, (most, wave) => Vector3.Max(most, Vector3.Abs(wave)));
        var most = Math.Max(largest.X, Math.Max(largest.Y, largest.Z));
        var steps = Math.Clamp((int)MathF.Floor(most * 166 - 0.5f), 0, 82);
        most = (steps + 1) / 166f;
        var mean = (Colour32)new Colour(ToScreen(waves[0].X), ToScreen(waves[0].Y), ToScreen(waves[0].Z));
        return Text(across - 1 + (waves.Length / across - 1) * 9, 1) + Text(steps, 1) +
            Text(mean.R << 16 | mean.G << 8 | mean.B, 4) +
            string.Concat(waves.Skip(1).Select(w => Text((Step(w.X) * 19 + Step(w.Y)) * 19 + Step(w.Z), 2)));

        int Step(float part) =>
            Math.Clamp((int)MathF.Floor(MathF.CopySign(MathF.Sqrt(MathF.Abs(part / most)), part) * 9 + 9.5f), 0, 18);
    }

    /// <summary>Returns the value of each wave at each pixel.</summary>
    private static float[,] Cosines(int pixels, int waves)
    {
        var heights = new float[waves, pixels];
        for (var wave = 0; wave < waves; wave++)
        {
            for (var i = 0; i < pixels; i++)
                heights[wave, i] = MathF.Cos(MathF.PI * wave * i / pixels);
        }

        return heights;
    }

    private static int Number(string text, int from, int count)
    {
        var value = 0;
        for (var i = from; i < from + count; i++)
            value = value * 83 + Digits.IndexOf(text[i]);
        return value;
    }

    private static string Text(int value, int count) =>
        count == 0 ? "" : Text(value / 83, count - 1) + Digits[value % 83];

    /// <summary>Converts an sRGB value to linear light.</summary>
    private static float ToLight(float part) =>
        part <= 0.04045f ? part / 12.92f : MathF.Pow((part + 0.055f) / 1.055f, 2.4f);

    private static float ToScreen(float light)
    {
        light = Math.Clamp(light, 0, 1);
        return light <= 0.0031308f ? light * 12.92f : 1.055f * MathF.Pow(light, 1 / 2.4f) - 0.055f;
    }
}
