using System.Numerics;
using Cairnel;
using ContentBuilder.Sounds;

namespace ContentBuilder.Tests;

/// Sounds as the application gets them, and what can be measured of them.
internal static class Rendered
{
    private const int Hop = 512;

    /// The samples after packing and unpacking.
    public static float[] Decode(Piece piece)
    {
        var clip = SoundClip.Decode(Vorbis.File(piece.Render()));
        Assert.Equal((Track.Rate, 1), (clip.Rate, clip.Channels));
        var samples = new float[clip.Frames];
        clip.Read(samples, 0);
        return samples;
    }

    /// By how many cents a sound differs from a note: how fast its lowest tone turns against the true one.
    public static double CentsOff(float[] sound, double note, double from = 0.3, double seconds = 0.4)
    {
        var frequency = Track.Frequency(note);
        var turn = Phase(from + seconds) / Phase(from);
        return 1200 * Math.Log2(1 + turn.Phase / (2 * Math.PI * seconds) / frequency);

        Complex Phase(double second)
        {
            Complex sum = 0;
            var start = (int)(second * Track.Rate);
            const int length = Track.Rate / 10;
            for (var i = 0; i < length; i++)
            {
                var window = 1 - Math.Cos(2 * Math.PI * i / length);
                sum += Complex.FromPolarCoordinates(window * sound[start + i],
                    -2 * Math.PI * frequency * (start + i) / Track.Rate);
            }

            return sum;
        }
    }

    /// What the tuner reads while the sound plays: notes with their fractions, −1 for none.
    public static List<float> Readings(float[] sound)
    {
        PitchClassifier ear = new(Hop);
        List<float> notes = [];
        for (var start = 0; start + Hop <= sound.Length; start += Hop)
        {
            ear.Hear(sound.AsSpan(start, Hop));
            notes.Add(ear.Get(Parameter.F0));
        }

        return notes;
    }
}
