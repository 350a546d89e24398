namespace Engine;

/// <summary>Converts images to BlurHash texts and back. Such a text describes a blurred image in about 30 characters,
/// as a sum of up to nine cosine waves in each direction. Rows of pixels are from bottom to top.</summary>
public static class BlurHash
{
    private const string Digits =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~";

    /// <summary>Returns the pixels of the blurred image.</summary>
    /// <param name="punch">The factor for the contrast.</param>
    public static Colour[] Decode(string hash, int width, int height, float punch = 1)
    {
        var (waves, columns) = ReadWaves(hash, punch);
        var horizontalCosines = Cosines(width, columns);
        var verticalCosines = Cosines(height, waves.Length / columns);
        var pixels = new Colour[width * height];
        for (var y = 0; y < height; y++)
        {
            for (var x = 0; x < width; x++)
            {
                var sum = Vector3.Zero;
                for (var i = 0; i < waves.Length; i++)
                {
                    sum += waves[i] * (
                        horizontalCosines[i % columns, x] * verticalCosines[i / columns, height - 1 - y]);
                }

                pixels[y * width + x] = new(ToSrgb(sum.X), ToSrgb(sum.Y), ToSrgb(sum.Z));
            }
        }

        return pixels;
    }

    /// <summary>Returns the average colour of the image.</summary>
    public static Colour Mean(string hash)
    {
        var light = ReadWaves(hash, 1).Waves[0];
        return new(ToSrgb(light.X), ToSrgb(light.Y), ToSrgb(light.Z));
    }

    public static string Encode(ReadOnlySpan<Colour32> pixels, int width, int height, int columns = 4, int rows = 3)
    {
        if (columns is < 1 or > 9 || rows is < 1 or > 9)
            throw new ArgumentException($"{columns} × {rows} waves: there may be from 1 to 9 each way.");
        var horizontalCosines = Cosines(width, columns);
        var verticalCosines = Cosines(height, rows);
        var waves = new Vector3[columns * rows];
        for (var i = 0; i < pixels.Length; i++)
        {
            var x = i % width;
            var y = height - 1 - i / width;
            var pixel = (Colour)pixels[i];
            Vector3 light = new(ToLinear(pixel.R), ToLinear(pixel.G), ToLinear(pixel.B));
            for (var wave = 0; wave < waves.Length; wave++)
                waves[wave] += light * (horizontalCosines[wave % columns, x] * verticalCosines[wave / columns, y]);
        }

        // The mean square of a cosine is a half, so all waves except the constant one count twice.
        for (var i = 0; i < waves.Length; i++)
            waves[i] *= (i == 0 ? 1f : 2f) / pixels.Length;
        return WriteWaves(waves, columns);
    }

    /// <summary>Reads the waves. The text has one digit for their number, one for the largest amplitude, four for the
    /// mean colour, and two for each other wave.</summary>
    private static (Vector3[] Waves, int Columns) ReadWaves(string hash, float punch)
    {
        if (hash.Length < 6 || hash.Any(c => !Digits.Contains(c)))
            throw new FormatException($"\"{hash}\" is no BlurHash.");
        var waveCounts = DecodeBase83(hash, 0, 1);
        var columns = waveCounts % 9 + 1;
        var rows = waveCounts / 9 + 1;
        if (hash.Length != 4 + 2 * columns * rows)
            throw new FormatException($"\"{hash}\" is no BlurHash: it has the wrong length.");
        var maxAmplitude = (DecodeBase83(hash, 1, 1) + 1) / 166f * punch;
        var mean = DecodeBase83(hash, 2, 4);
        var waves = new Vector3[columns * rows];
        waves[0] = new(
            ToLinear((mean >> 16) / 255f), ToLinear((mean >> 8 & 255) / 255f), ToLinear((mean & 255) / 255f));
        for (var i = 1; i < waves.Length; i++)
        {
            var value = DecodeBase83(hash, 4 + i * 2, 2);
            // Red, green and blue have one of 19 amplitudes each, of which 9 stands for zero. 361 is 19 squared.
            waves[i] = maxAmplitude *
                new Vector3(ToAmplitude(value / 361), ToAmplitude(value / 19 % 19), ToAmplitude(value % 19));
        }

        return (waves, columns);

        static float ToAmplitude(int step) => MathF.CopySign((step - 9) * (step - 9) / 81f, step - 9);
    }

    private static string WriteWaves(Vector3[] waves, int columns)
    {
        var largest = waves.Skip(1).Aggregate(
            Vector3.Zero, (maxAmplitude, wave) => Vector3.Max(maxAmplitude, Vector3.Abs(wave)));
        var maxAmplitude = Math.Max(largest.X, Math.Max(largest.Y, largest.Z));
        var amplitudeDigit = Math.Clamp((int)MathF.Floor(maxAmplitude * 166 - 0.5f), 0, 82);
        maxAmplitude = (amplitudeDigit + 1) / 166f;
        var mean = (Colour32)new Colour(ToSrgb(waves[0].X), ToSrgb(waves[0].Y), ToSrgb(waves[0].Z));
        return EncodeBase83(columns - 1 + (waves.Length / columns - 1) * 9, 1) + EncodeBase83(amplitudeDigit, 1) +
            EncodeBase83(mean.R << 16 | mean.G << 8 | mean.B, 4) +
            string.Concat(waves.Skip(1).Select(w => EncodeBase83((Step(w.X) * 19 + Step(w.Y)) * 19 + Step(w.Z), 2)));

        int Step(float value) =>
            Math.Clamp(
                (int)MathF.Floor(MathF.CopySign(MathF.Sqrt(MathF.Abs(value / maxAmplitude)), value) * 9 + 9.5f), 0, 18);
    }

    /// <summary>Returns the value of each wave at each pixel.</summary>
    private static float[,] Cosines(int pixels, int waves)
    {
        var cosines = new float[waves, pixels];
        for (var wave = 0; wave < waves; wave++)
        {
            for (var i = 0; i < pixels; i++)
                cosines[wave, i] = MathF.Cos(MathF.PI * wave * i / pixels);
        }

        return cosines;
    }

    private static int DecodeBase83(string text, int from, int count)
    {
        var value = 0;
        for (var i = from; i < from + count; i++)
            value = value * 83 + Digits.IndexOf(text[i]);
        return value;
    }

    private static string EncodeBase83(int value, int count) =>
        count == 0 ? "" : EncodeBase83(value / 83, count - 1) + Digits[value % 83];

    /// <summary>Converts an sRGB value to linear light.</summary>
    private static float ToLinear(float value) =>
        value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);

    private static float ToSrgb(float light)
    {
        light = Math.Clamp(light, 0, 1);
        return light <= 0.0031308f ? light * 12.92f : 1.055f * MathF.Pow(light, 1 / 2.4f) - 0.055f;
    }
}
