namespace ContentBuilder.Strings;

/// The wooden box: the air in it and the many ways in which its top bends each answer to a few frequencies. A small
/// one is a ukulele, a larger one sounds lower.
internal sealed class Body
{
    /// Neighbours move against each other; otherwise the notes between them would be lost.
    private readonly List<(double Frequency, double Width, double Gain)> _modes =
    [
        (213, 50, 0.62), (395, 80, -0.75), (530, 85, 0.6), (690, 95, -0.62), (860, 105, 0.6),
    ];

    public static Body Ukulele { get; } = new(1);

    public static Body Baritone { get; } = new(0.74);

    public static Body Bass { get; } = new(0.42);

    private Body(double size)
    {
        // Higher up the modes stand so close that only their density and their level matter, not their places.
        Random chance = new(11);
        for (double at = 1010; at < 9000; at += 70 + 0.035 * at * (0.5 + chance.NextDouble()))
        {
            var bright = 0.62 * Math.Pow(at / 1000, -0.2) * (1 + 0.5 * Math.Exp(-Math.Pow((at - 2700) / 1000, 2)));
            var gain = bright * (0.6 + 0.8 * chance.NextDouble()) * (chance.Next(2) * 2 - 1);
            _modes.Add((at, at / (13 + 8 * chance.NextDouble()), gain));
        }

        for (var i = 0; i < _modes.Count; i++)
            _modes[i] = _modes[i] with { Frequency = _modes[i].Frequency * size, Width = _modes[i].Width * size };
    }

    /// What is heard in front of the instrument when the strings pull at its bridge.
    public float[] Sound(float[] force)
    {
        var heard = new float[force.Length];
        foreach (var (frequency, width, gain) in _modes)
            Ring(force, heard, frequency, width, gain);
        return heard;
    }

    private static void Ring(float[] force, float[] heard, double frequency, double width, double gain)
    {
        var radius = Math.Exp(-Math.PI * width / Track.Rate);
        double turn = 2 * radius * Math.Cos(2 * Math.PI * frequency / Track.Rate), fade = radius * radius;
        var entry = gain * (1 - fade) / 2;
        double last = 0, before = 0, past = 0, older = 0;
        for (var i = 0; i < force.Length; i++)
        {
            double now = force[i];
            var value = entry * (now - older) + turn * last - fade * before;
            (before, last, older, past) = (last, value, past, now);
            heard[i] += (float)value;
        }
    }
}
