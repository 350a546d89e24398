namespace Support.Sounds;

/// <summary>Synthesises a band as it leaks from headphones into a microphone: thin, and without bass.</summary>
internal static class SongFromLoudspeaker
{
    private const double Beat = 0.35;

    /// <param name="seconds">How long it plays.</param>
    /// <param name="rms">Its level in the microphone.</param>
    /// <param name="seed">Which song.</param>
    public static float[] Play(double seconds, double rms, int seed)
    {
        var random = new Random(seed);
        var song = Speech.Talk(seconds, 0.05, 180 + 80 * random.NextDouble(), seed);
        var chord = Strum.Chords[0];
        for (var beat = 0; beat * Beat < seconds; beat++)
        {
            if (beat % 4 == 0)
                chord = Strum.Chords[random.Next(Strum.Chords.Length)];
            var notes = Strum.Notes(Strum.Standard, chord.Frets);
            var bass = WaveguideString.Play(new Pluck { Note = notes.Min() - 24, Seconds = 2 * Beat })
                .WithStruckLevel(0.08);
            song.Add(Strum.Play(notes, WaveguideString.Play, 2 * Beat, seed + beat), beat * Beat);
            song.Add(bass, beat * Beat);
            song.Add(Noise.White(0.03, 0.04, seed + beat), (beat + 0.5) * Beat);
        }

        var thin = song.MixedWith(InstrumentBody.BandPass(song, 150, 300).WithGain(-0.9));
        return thin.WithGain(rms / Sound.Rms(thin));
    }
}
