using ContentBuilder.Files;
using Tirro.EarTraining;

namespace ContentBuilder.Ears;

/// <summary>One long recording for ear training: all its slices one after the other, each of the same length.</summary>
internal sealed record Recording(SampleBank Bank, Func<float[]> Render)
{
    /// <summary>A chord's time, and twice that of a note of a melody.</summary>
    public const int ChordLength = 35280, NoteLength = ChordLength / 2;

    /// <summary>Whoever joins two slices hears this much of their neighbours in the recording, on both sides. There a
    /// slice is silent.</summary>
    public const int Joint = 2048;

    public Product File => new($"sounds/ears/{Bank.Name}.wav", () => Wave.File(Render()));

    /// <summary>Sounds of one or more slices each, in the order of the bank.</summary>
    public static Recording Of(SampleBank bank, int sliceLength, IEnumerable<Func<float[]>> sounds)
    {
        Func<float[]>[] all = [.. sounds];
        var length = sliceLength * bank.Subdivide;
        bank.SlicesClip = new(all.Length * length, 1, Track.Rate);
        bank.GenerateSlices();
        return new(bank, () =>
        {
            var recording = new float[all.Length * length];
            Parallel.For(0, all.Length, i =>
            {
                var sound = all[i]();
                var audible = Math.Min(sound.Length, length - 2 * Joint);
                Array.Resize(ref sound, audible);
                sound.FadeOut(0.06).CopyTo(recording.AsSpan(i * length + Joint));
            });
            return recording;
        });
    }
}
