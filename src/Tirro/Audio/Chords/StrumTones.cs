namespace Modules.Audio.Chords;

/// <summary>The tones of a strum, including overtones: MIDI notes with a fraction, and levels in dB below the loudest.
/// Sets of tones are bit masks.</summary>
internal sealed class StrumTones((float Pitch, float Level)[] tones)
{
    /// <summary>The number of tones that fit into a bit mask.</summary>
    public const int MaxTones = 32;

    /// <summary>The semitones from a string's note to its partials.</summary>
    private static readonly float[] Partials = [0, 12, 19.02f, 24, 27.86f, 31.02f, 33.69f, 36, 38.04f, 39.86f];

    /// <summary>The level from which a string is heard, in dB below the loudest tone.</summary>
    private const float FaintDecibels = -30;

    /// <summary>From this level on a tone was certainly played, in dB below the loudest.</summary>
    private const float ClearDecibels = -12;

    /// <summary>The weight of a tone by its level, from 0 to 1.</summary>
    public static float GetWeight(float level) =>
        Math.Clamp((level - FaintDecibels) / (ClearDecibels - FaintDecibels), 0, 1);

    /// <summary>Finds the tones that are partials of a note, up to a tolerance in semitones. Returns them as a bit
    /// mask.</summary>
    public uint PartialsOf(float note, float tolerance)
    {
        var set = 0u;
        for (var i = 0; i < tones.Length; i++)
        {
            foreach (var partial in Partials)
            {
                if (Math.Abs(tones[i].Pitch - note - partial) < tolerance)
                    set |= 1u << i;
            }
        }

        return set;
    }

    /// <summary>Adds up the weights of the tones that aren't in this bit mask.</summary>
    public float WeightWithout(uint explained)
    {
        var weight = 0f;
        for (var i = 0; i < tones.Length; i++)
        {
            if ((explained >> i & 1) == 0)
                weight += GetWeight(tones[i].Level);
        }

        return weight;
    }

    /// <summary>The distance from a note to the nearest tone; infinity if none is near enough.</summary>
    public float DistanceFrom(float note, float tolerance)
    {
        var distances = PitchesBetween(note - tolerance, note + tolerance).Select(pitch => Math.Abs(pitch - note));
        return distances.DefaultIfEmpty(float.PositiveInfinity).Min();
    }

    /// <summary>The tones in a range that are loud enough to be fundamentals.</summary>
    public IEnumerable<float> PitchesBetween(float lowest, float highest) => tones
        .Where(tone => tone.Level > FaintDecibels && tone.Pitch > lowest && tone.Pitch < highest)
        .Select(static tone => tone.Pitch);

    /// <summary>The common deviation of the tones from equal temperament, in semitones.</summary>
    public float FindDetuning()
    {
        // All strings share the deviation that is looked for. Tones further from it don't count.
        const float maxDeviation = 0.15f;
        // Tries each tone as the centre, and keeps the one with the most sound near whole semitones from it.
        var (maxLoudness, detunedPitch) = (0f, 0f);
        foreach (var (centre, _) in tones)
        {
            var (loudness, sum) = (0f, 0f);
            foreach (var (pitch, level) in tones)
            {
                var deviation = pitch - centre - MathF.Round(pitch - centre);
                var weight = Math.Abs(deviation) < maxDeviation ? MathF.Pow(10, level / 20) : 0;
                loudness = loudness + weight;
                sum = sum + weight * deviation;
            }

            if (loudness > maxLoudness)
            {
                maxLoudness = loudness;
                detunedPitch = centre + sum / loudness;
            }
        }

        return detunedPitch - MathF.Round(detunedPitch);
    }
}
