namespace ContentBuilder.Songs;

/// A soft wooden whistle that plays what would be sung. One breath carries all syllables of a slur.
internal static class Whistle
{
    private const double Breath = 0.035;

    /// Overtones against the tone itself.
    private static readonly double[] Overtones = [1, 0.24, 0.11, 0.035];

    /// Notes stand with their first second, their length, and whether they are blown anew.
    public static float[] Play(
        IReadOnlyList<(double Second, double Length, int Pitch, bool Anew)> notes, double seconds)
    {
        var sound = Track.Silence(seconds);
        Random chance = new(2);
        double phase = 0, strength = 0, pitch = notes.Count > 0 ? notes[0].Pitch : 0, air = 0;
        var next = 0;
        for (var i = 0; i < sound.Length; i++)
        {
            var time = (double)i / Track.Rate;
            while (next < notes.Count && notes[next].Second <= time)
                next++;
            var (second, length, target, _) = next > 0 ? notes[next - 1] : default;
            // Blown notes are parted by a short gap.
            var end = second + length - (next < notes.Count && !notes[next].Anew ? 0 : Math.Min(0.05, length * 0.2));
            var sounds = next > 0 && time < end;
            strength += ((sounds ? 1 : 0) - strength) / (Breath * Track.Rate * (sounds ? 0.5 : 0.7));
            if (next > 0)
                pitch += (target - pitch) / (0.008 * Track.Rate);
            var shake = 0.11 * Math.Clamp((time - second - 0.25) / 0.3, 0, 1) * Math.Sin(2 * Math.PI * 5.1 * time);
            phase += Track.Frequency(pitch + shake) / Track.Rate;
            air += 0.2 * (chance.NextDouble() * 2 - 1 - air);
            var tone = 0.02 * air;
            for (var n = 0; n < Overtones.Length; n++)
                tone += Overtones[n] * Math.Sin(2 * Math.PI * (n + 1) * phase);
            sound[i] = (float)(strength * tone);
        }

        return sound;
    }
}
