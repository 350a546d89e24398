namespace ContentBuilder;

/// <summary>Where somebody plays: a few early echoes from the walls, then a soft haze.</summary>
internal sealed record Room
{
    /// <summary>Samples that sound takes along each way through the smallest room that one lives in.</summary>
    private static readonly int[] Ways = [1033, 1223, 1427, 1609, 1871, 2089, 2311, 2539];

    private static readonly (double Seconds, double Left, double Right)[] Walls =
        [(0.0041, 0.5, 0.3), (0.0067, 0.26, 0.46), (0.0103, 0.34, 0.2), (0.0139, 0.16, 0.3), (0.0191, 0.2, 0.16)];

    public static Room Parlour { get; } = new();

    /// <summary>The places that a song can name.</summary>
    public static IReadOnlyDictionary<string, Room> All { get; } = new Dictionary<string, Room>
    {
        ["parlour"] = Parlour,
        ["kitchen"] = new() { Size = 0.8, FadingTime = 0.45, Brightness = 0.7 },
        // Only a wall behind, the street and some trees.
        ["outdoors"] = new() { Size = 1.6, FadingTime = 0.35, Brightness = 0.3, Haze = 0.2 },
        ["hall"] = new() { Size = 1.7, FadingTime = 1.2, Brightness = 0.5 },
        ["chapel"] = new() { Size = 2.3, FadingTime = 2.1, Brightness = 0.4 },
    };

    /// <summary>Against a parlour.</summary>
    private double Size { get; init; } = 1;

    /// <summary>In seconds, until all but a thousandth is gone.</summary>
    private double FadingTime { get; init; } = 0.55;

    /// <summary>Curtains, carpets and leaves take the high tones first; 1 leaves them all.</summary>
    private double Brightness { get; init; } = 0.45;

    private double Haze { get; init; } = 0.25;

    /// <summary>The room's answer for the left and the right ear, without the sound itself.</summary>
    public (float[] Left, float[] Right) Answer(float[] sound)
    {
        float[] left = new float[sound.Length], right = new float[sound.Length];
        foreach (var (seconds, toLeft, toRight) in Walls)
        {
            left.Add(sound, seconds * Size, toLeft);
            right.Add(sound, seconds * Size, toRight);
        }

        AddHaze(sound, left, right);
        return (left, right);
    }

    /// <summary>As one microphone in the room hears it.</summary>
    public float[] Mono(float[] sound, double share = 0.2)
    {
        var heard = (float[])sound.Clone();
        heard.Add(Answer(sound).Left, 0, share);
        return heard;
    }

    private void AddHaze(float[] sound, float[] left, float[] right)
    {
        var lines = Ways.Select(way => new float[PrimeFrom((int)(way * Size))]).ToArray();
        var gains = lines.Select(line => (float)Math.Pow(10, -3 * line.Length / (FadingTime * Track.Rate))).ToArray();
        Span<float> echo = stackalloc float[Ways.Length], soft = stackalloc float[Ways.Length];
        soft.Clear();
        Span<int> at = stackalloc int[Ways.Length];
        at.Clear();
        var (brightness, haze) = ((float)Brightness, (float)Haze);
        for (var i = 0; i < sound.Length; i++)
        {
            var sum = 0f;
            for (var way = 0; way < lines.Length; way++)
            {
                soft[way] += brightness * (lines[way][at[way]] - soft[way]);
                echo[way] = gains[way] * soft[way];
                sum += echo[way];
            }

            for (var way = 0; way < lines.Length; way++)
            {
                lines[way][at[way]] = echo[way] - sum * 2 / lines.Length + sound[i];
                at[way] = at[way] + 1 < lines[way].Length ? at[way] + 1 : 0;
            }

            left[i] += haze * (echo[0] - echo[2] + echo[4] - echo[6]);
            right[i] += haze * (echo[1] - echo[3] + echo[5] - echo[7]);
        }
    }

    /// <summary>Ways that share a divisor would meet again and again, and ring.</summary>
    private static int PrimeFrom(int number)
    {
        while (Enumerable.Range(2, (int)Math.Sqrt(number)).Any(divisor => number % divisor == 0))
            number++;
        return number;
    }
}
