namespace ContentBuilder;

/// A small living room: a few early echoes from the walls, then a soft haze that is gone after half a second.
internal static class Room
{
    private const double FadingTime = 0.55;

    /// Samples that sound takes along each way through the room; no two share a divisor.
    private static readonly int[] Ways = [1033, 1223, 1427, 1609, 1871, 2089, 2311, 2539];

    private static readonly (double Seconds, double Left, double Right)[] Walls =
        [(0.0041, 0.5, 0.3), (0.0067, 0.26, 0.46), (0.0103, 0.34, 0.2), (0.0139, 0.16, 0.3), (0.0191, 0.2, 0.16)];

    /// The room's answer for the left and the right ear, without the sound itself.
    public static (float[] Left, float[] Right) Answer(float[] sound)
    {
        float[] left = new float[sound.Length], right = new float[sound.Length];
        foreach (var (seconds, toLeft, toRight) in Walls)
        {
            left.Add(sound, seconds, toLeft);
            right.Add(sound, seconds, toRight);
        }

        AddHaze(sound, left, right);
        return (left, right);
    }

    /// As one microphone in the room hears it.
    public static float[] Mono(float[] sound, double share = 0.2)
    {
        var heard = (float[])sound.Clone();
        heard.Add(Answer(sound).Left, 0, share);
        return heard;
    }

    private static void AddHaze(float[] sound, float[] left, float[] right)
    {
        var lines = Ways.Select(static length => new float[length]).ToArray();
        var gains = Ways.Select(static length => (float)Math.Pow(10, -3 * length / (FadingTime * Track.Rate)))
            .ToArray();
        Span<float> echo = stackalloc float[Ways.Length], soft = stackalloc float[Ways.Length];
        soft.Clear();
        Span<int> at = stackalloc int[Ways.Length];
        at.Clear();
        for (var i = 0; i < sound.Length; i++)
        {
            var sum = 0f;
            for (var way = 0; way < lines.Length; way++)
            {
                // Curtains and carpets take the high tones first.
                soft[way] += 0.45f * (lines[way][at[way]] - soft[way]);
                echo[way] = gains[way] * soft[way];
                sum += echo[way];
            }

            for (var way = 0; way < lines.Length; way++)
            {
                lines[way][at[way]] = echo[way] - sum * 2 / lines.Length + sound[i];
                at[way] = at[way] + 1 < lines[way].Length ? at[way] + 1 : 0;
            }

            left[i] += 0.25f * (echo[0] - echo[2] + echo[4] - echo[6]);
            right[i] += 0.25f * (echo[1] - echo[3] + echo[5] - echo[7]);
        }
    }
}
