using System.Numerics;

namespace ContentBuilder.Strings;

/// <summary>The wooden box: the air in it and the many ways in which its top bends each answer to a few frequencies. A
/// small one is a ukulele, a larger one sounds lower.</summary>
internal sealed class Body
{
    /// <summary>Neighbours move against each other; otherwise the notes between them would be lost.</summary>
    private readonly List<(double Frequency, double Width, double Gain)> _modes =
    [
        (213, 50, 0.62), (395, 80, -0.75), (530, 85, 0.6), (690, 95, -0.62), (860, 105, 0.6),
    ];

    public static Body Ukulele { get; } = new(1);

    public static Body Baritone { get; } = new(0.74);

    public static Body Guitar { get; } = new(0.56);

    public static Body Bass { get; } = new(0.42);

    /// <summary>A piano's: so large and heavy that no single tone of it stands out.</summary>
    public static Body Board { get; } = new();

    private Body() => _modes = [];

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

    /// <summary>What is heard in front of the instrument when the strings pull at its bridge.</summary>
    public float[] Sound(float[] force)
    {
        if (_modes.Count == 0)
            return force;
        // Each mode rings for itself, so they ring side by side.
        var lanes = Vector<double>.Count;
        var rings = new Ring[(_modes.Count + lanes - 1) / lanes];
        for (var i = 0; i < rings.Length; i++)
            rings[i] = new([.. _modes.Skip(i * lanes).Take(lanes)]);
        var heard = new float[force.Length];
        double past = 0, older = 0;
        for (var i = 0; i < force.Length; i++)
        {
            Vector<double> change = new(force[i] - older), sum = default;
            (past, older) = (force[i], past);
            foreach (ref var ring in rings.AsSpan())
                sum += ring.Move(change);
            heard[i] = (float)Vector.Sum(sum);
        }

        return heard;
    }

    private struct Ring
    {
        private readonly Vector<double> _entry, _turn, _fade;
        private Vector<double> _last, _before;

        public Ring((double Frequency, double Width, double Gain)[] modes)
        {
            Span<double> entry = stackalloc double[Vector<double>.Count], turn = stackalloc double[entry.Length],
                fade = stackalloc double[entry.Length];
            entry.Clear();
            turn.Clear();
            fade.Clear();
            for (var i = 0; i < modes.Length; i++)
            {
                var radius = Math.Exp(-Math.PI * modes[i].Width / Track.Rate);
                turn[i] = 2 * radius * Math.Cos(2 * Math.PI * modes[i].Frequency / Track.Rate);
                fade[i] = radius * radius;
                entry[i] = modes[i].Gain * (1 - fade[i]) / 2;
            }

            (_entry, _turn, _fade) = (new(entry), new(turn), new(fade));
        }

        public Vector<double> Move(Vector<double> change)
        {
            var value = _entry * change + _turn * _last - _fade * _before;
            (_before, _last) = (_last, value);
            return value;
        }
    }
}
