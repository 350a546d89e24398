namespace Support.Sounds;

/// <summary>Simulates the echoes of a room. By default it is furnished, and they last half a second.</summary>
/// <param name="share">The level of the echoes, relative to the sound.</param>
/// <param name="seconds">The time in which an echo fades by 60 dB.</param>
internal sealed class RoomReverb(double share = 0.35, double seconds = 0.45)
{
    private const double FirstEchoSeconds = 0.004;

    private readonly Comb[] _combs =
        [.. new[] { 1557, 1617, 1491, 1422, 1277, 1356 }.Select(delay => new Comb(delay, seconds))];
    private readonly Diffuser[] _diffusers = [new(225), new(556), new(441)];
    private readonly Queue<float> _echoes = new(new float[(int)(FirstEchoSeconds * Sound.Rate)]);

    /// <param name="samples">The sound without echoes.</param>
    /// <param name="share">The level of the echoes, relative to the sound.</param>
    public static float[] Apply(float[] samples, double share = 0.35)
    {
        RoomReverb room = new(share);
        return [.. samples.Select(room.Add)];
    }

    /// <summary>Adds the echoes to the next sample.</summary>
    public float Add(float sample)
    {
        var echo = 0f;
        foreach (var comb in _combs)
            echo += comb.Process(sample);
        foreach (var diffuser in _diffusers)
            echo = diffuser.Process(echo);
        _echoes.Enqueue((float)(echo * share / Math.Sqrt(_combs.Length)));
        return sample + _echoes.Dequeue();
    }

    /// <summary>Repeats the sound again and again, more and more softly.</summary>
    private sealed class Comb(int delay, double seconds)
    {
        private readonly double _feedback = Math.Pow(10, -3 * delay / (seconds * Sound.Rate));
        private readonly (float Sound, float Echo)[] _earlier = new (float, float)[delay];
        private double _damped;
        private int _next;

        public float Process(float sample)
        {
            var (sound, echo) = _earlier[_next];
            _damped += 0.7 * (echo - _damped);
            echo = (float)(sound + _feedback * _damped);
            _earlier[_next] = (sample, echo);
            _next = (_next + 1) % _earlier.Length;
            return echo;
        }
    }

    /// <summary>Makes the echoes denser.</summary>
    private sealed class Diffuser(int delay)
    {
        private readonly (float Sound, float Spread)[] _earlier = new (float, float)[delay];
        private int _next;

        public float Process(float sample)
        {
            var (sound, spread) = _earlier[_next];
            spread = sound + 0.5f * spread - 0.5f * sample;
            _earlier[_next] = (sample, spread);
            _next = (_next + 1) % _earlier.Length;
            return spread;
        }
    }
}
