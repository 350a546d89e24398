/*
 * Tries out sound output and microphone input with clips that are computed instead of loaded.
 * Build makes two sources, one for a plucked string and one for a looping beat, and connects them
 * to buttons. A third button turns the microphone consent on and off. Meter listens to the samples
 * while it is enabled and draws their peak as the width of a bar.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>A string to pluck, a looping beat, and the level of the microphone.</summary>
public static class SoundScene
{
    public static SceneObject Build()
    {
        var (string1, beat) =
            (new SoundSource { Clip = Pluck(440, 1.5) }, new SoundSource { Clip = Beat(), IsLooping = true });
        var level = new RectNode { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        return new SceneObject("Sound")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            string1, beat, new Meter { Level = level },
            Text("Sound", "Heading 2", 20, 24),
            Button("Pluck", 96, () => string1.Play()),
            Button("Beat on and off", 160, () => Switch(beat)),
            Button(
                "Listen", 224,
                () => Stage.Running.MicrophoneConsent.IsGiven = !Stage.Running.MicrophoneConsent.IsGiven),
            new SceneObject("Level")
            {
                At(20, 300, 372, 12), new RoundedImage { Radius = 6, Colour = Theme.Colour("bar-track") },
                new SceneObject("Filled") { level, new RoundedImage { Radius = 6, Colour = Theme.Colour("accent1") } },
            },
        };
    }

    private static void Switch(SoundSource source)
    {
        if (source.IsPlaying)
            source.Stop();
        else
            source.Play();
    }

    /// <summary>Synthesises a plucked string: a burst of noise in a delay loop with a low-pass filter.</summary>
    private static SoundClip Pluck(double pitch, double seconds)
    {
        // The length of the delay in samples sets the pitch. At a rate of 44100, for example, 440
        // Hz gives 100.2, cut to 100.
        var period = (int)(Mixer.Rate / pitch);
        var samples = new float[(int)(seconds * Mixer.Rate)];
        for (var i = 0; i < samples.Length; i++)
        {
            // The first period + 1 samples are the noise. The loop needs that one more, because
            // its first sample, at period + 1, reads back to index 0. Averaging two neighbours
            // dulls the tone, and 2 × 0.498 = 0.996 makes it fade slowly.
            samples[i] = i <= period
                ? (float)Math.Sin(i * 12.9898 * i) * 0.5f
                : 0.498f * (samples[i - period] + samples[i - period - 1]);
        }

        return new(samples, 1, Mixer.Rate);
    }

    private static SoundClip Beat()
    {
        // Half a second long, so the loop gives 120 beats a minute.
        SoundClip clip = new(Mixer.Rate / 2, 1, Mixer.Rate);
        // The hit fades to about 1% by its last sample, since exp(-900 / 200) is 0.011, and so
        // ends without an audible step.
        clip.Write([.. Enumerable.Range(0, 900).Select(i => (float)(Math.Sin(i * 0.15) * Math.Exp(-i / 200.0)))], 0);
        return clip;
    }

    private sealed class Meter : Behaviour, IMicrophoneListener
    {
        /// <summary>
        /// Written by OnSamples and read by UpdateStep through Volatile, so the two may run on
        /// different threads.
        /// </summary>
        private float _loudest;

        public RectNode? Level { get; set; }

        public void OnSamples(ReadOnlySpan<float> samples)
        {
            // Starts at zero for each block, so the bar falls again in silence, and an empty block
            // counts as silence.
            var loudest = 0f;
            foreach (var sample in samples)
                loudest = Math.Max(loudest, Math.Abs(sample));
            Volatile.Write(ref _loudest, loudest);
        }

        protected override void EnableStep() => Stage.Running.Microphone.Add(this);

        protected override void DisableStep() => Stage.Running.Microphone.Remove(this);

        protected override void UpdateStep()
        {
            var loudest = Volatile.Read(ref _loudest);
            // Moves the bar only for a change of more than 0.01, which spares needless layout. The
            // width is a share of the track, so a peak above 1 is cut to 1.
            if (Level is not null && Math.Abs(Level.AnchorMax.X - loudest) > 0.01f)
                Level.AnchorMax = new(Math.Min(1, loudest), 1);
        }
    }
}
