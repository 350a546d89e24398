using ContentBuilder.Strings;

namespace ContentBuilder.Playing;

/// <summary>Strings that are plucked or struck: each voice has its own, and all are struck alike.</summary>
internal sealed class Plucking(Body body, Pluck stroke) : IInstrument
{
    private const int Fingers = 2;

    /// <summary>How far an amplifier is driven beyond what it can give; 0 is without one.</summary>
    public double Drive { get; init; }

    public float[] Sound(IEnumerable<Played> notes, double seconds)
    {
        StringInstrument strings = new(body);
        var count = 0;
        foreach (var note in notes)
        {
            strings.Pluck(note.Voice, note.Second, stroke with
            {
                Note = note.Pitch,
                Strength = note.Strength,
                Seed = count++ % Fingers,
                Seconds = Math.Min(stroke.Seconds, 3.5),
            });
        }

        var sound = strings.Sound(seconds);
        if (Drive > 0)
            Amplify(sound);
        return sound;
    }

    /// <summary>Its loudspeaker takes the sharp edges from the tops that are cut off.</summary>
    private void Amplify(float[] sound)
    {
        const double edge = 0.35;
        var gain = Drive / sound.Max(Math.Abs);
        double soft = 0, softer = 0;
        for (var i = 0; i < sound.Length; i++)
        {
            soft += edge * (Math.Tanh(gain * sound[i]) - soft);
            softer += edge * (soft - softer);
            sound[i] = (float)softer;
        }
    }
}
