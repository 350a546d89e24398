namespace Modules.Audio.Chords;

/// <summary>All that rings of a strum, overtones as well: MIDI notes with fraction, and decibels against the loudest. A
/// set of them is a number with a bit for each.</summary>
internal sealed class StrumTones((float Pitch, float Level)[] tones)
{
    public const int MaxTones = 32;

    /// <summary>Semitones from a string's note to its partials.</summary>
    private static readonly float[] Partials = [0, 12, 19.02f, 24, 27.86f, 31.02f, 33.69f, 36, 38.04f, 39.86f];

    /// <summary>In decibels: a string is heard above the first one. What is louder than the second is certainly
    /// played.</summary>
    private const float FaintDecibels = -30;
    private const float PlainDecibels = -12;

    /// <summary>How much a tone counts, from 0 to 1.</summary>
    public static float Weight(float level) =>
        Math.Clamp((level - FaintDecibels) / (PlainDecibels - FaintDecibels), 0, 1);

    /// <summary>Those that a string would bring.</summary>
    public uint PartialsOf(float note, float near)
    {
        var found = 0u;
        for (var i = 0; i < tones.Length; i++)
        {
            foreach (var partial in Partials)
            {
                if (Math.Abs(tones[i].Pitch - note - partial) < near)
                    found |= 1u << i;
            }
        }

        return found;
    }

    /// <summary>The weight of all others.</summary>
    public float WeightWithout(uint explained)
    {
        var left = 0f;
        for (var i = 0; i < tones.Length; i++)
        {
            if ((explained >> i & 1) == 0)
                left += Weight(tones[i].Level);
        }

        return left;
    }

    /// <summary>How far a string's own tone is from this note; infinite if none is near.</summary>
    public float DistanceFrom(float note, float near)
    {
        var least = PitchesBetween(note - near, note + near).Select(pitch => Math.Abs(pitch - note));
        return least.DefaultIfEmpty(float.PositiveInfinity).Min();
    }

    /// <summary>What may be a string's own tone.</summary>
    public IEnumerable<float> PitchesBetween(float lowest, float highest) => tones
        .Where(tone => tone.Level > FaintDecibels && tone.Pitch > lowest && tone.Pitch < highest)
        .Select(static tone => tone.Pitch);

    /// <summary>By how much most tones lie above the keys of a piano, or below them.</summary>
    public float FindDetuning()
    {
        const float same = 0.15f;
        var (most, place) = (0f, 0f);
        foreach (var (middle, _) in tones)
        {
            var (loud, sum) = (0f, 0f);
            foreach (var (pitch, level) in tones)
            {
                var away = pitch - middle - MathF.Round(pitch - middle);
                var weight = Math.Abs(away) < same ? MathF.Pow(10, level / 20) : 0;
                loud = loud + weight;
                sum = sum + weight * away;
            }

            if (loud > most)
            {
                most = loud;
                place = middle + sum / loud;
            }
        }

        return place - MathF.Round(place);
    }
}
