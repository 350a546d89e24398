using ContentBuilder.Strings;

namespace ContentBuilder.Playing;

/// Strings that are plucked or struck: each voice has its own, and all are struck alike.
internal sealed class Plucking(Body body, Pluck stroke) : IInstrument
{
    private const int Fingers = 2;

    /// What an amplifier makes of it.
    public Func<float, float>? Amplifier { get; init; }

    public float[] Sound(IEnumerable<Played> notes, double seconds)
    {
        StringInstrument strings = new(body);
        var count = 0;
        foreach (var note in notes)
            strings.Pluck(note.Voice, note.Second, stroke with
            {
                Note = note.Pitch, Strength = note.Strength, Seed = count++ % Fingers,
                Seconds = Math.Min(stroke.Seconds, 3.5),
            });
        var sound = strings.Sound(seconds);
        if (Amplifier is { } amplify)
            for (var i = 0; i < sound.Length; i++)
                sound[i] = amplify(sound[i]);
        return sound;
    }
}
